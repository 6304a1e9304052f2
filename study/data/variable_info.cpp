#include "study/data/variable_info.h"

#include <algorithm>
#include <optional>

#include "engine/tokenizer.h"
#include "platform/base/dates.h"
#include "platform/base/files.h"
#include "platform/base/lists.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"

namespace quillbox::study {
namespace {

// Values in these files have "." whatever the user's separator is; values read from
// a field have the user's.
bool AsNumber(const std::string& text, double& value) {
  int code = 0;
  value = Val(text, code);
  return !text.empty() && (code == 0 || TryStrToFloat(text, value));
}

bool SameValue(const std::string& a, const std::string& b) {
  if (a == b) return true;
  double x, y;
  if (AsNumber(a, x) && AsNumber(b, y)) return x == y && LongDigits(a) == LongDigits(b);
  return TryStrToDate(a, x) && TryStrToDate(b, y) && x == y;  // 1/1/1900
}

// The lines behind `heading`; none when the file is missing or not ours.
std::vector<std::string> ReadLines(const std::string& name, const std::string& heading) {
  if (!FileExists(name)) return {};
  TStringList file;
  file.SetTextStr(TextOfFile(ReadSmallFile(name)));
  if (file.Empty() || !SameLetters(Trimmed(file.Get(0)), heading)) return {};
  std::vector<std::string> lines;
  for (int i = 1; i < file.GetCount(); ++i) lines.emplace_back(TrimmedRight(file.Text(i), " \t"));
  return lines;
}

// ---- .VLB: "[VARIABLE]", and the labels of its values: "1 'North'" ----

constexpr char kLabelsHeading[] = "[Quillbox labels 1]";

std::string VariableOfLabels(const std::string& line) {  // empty when the line names none
  return line.size() > 2 && line.front() == '[' && line.back() == ']' ? line.substr(1, line.size() - 2) : "";
}

// By hand, a tab may part value and label, and other quotes or none may stand around it.
std::optional<std::pair<std::string, std::string>> LabelOfValue(const std::string& line) {
  const auto quote = std::min(line.find(" '"), line.find("\t'"));
  if (quote != line.npos && line.back() == '\'' && line.size() >= quote + 3)
    return std::pair(std::string(TrimmedRight(line.substr(0, quote), " \t")),
                     line.substr(quote + 2, line.size() - quote - 3));
  const size_t blank = line.find_first_of(" \t");
  if (blank == line.npos) return std::nullopt;
  return std::pair(line.substr(0, blank), std::string(Trimmed(line.substr(blank), " \t'\"")));
}

}  // namespace

std::vector<std::string> ColumnsOfVariable(const std::string& line) {
  std::vector<std::string> fields(1);
  for (const char c : line) {
    if (c == '\t')
      fields.emplace_back();
    else
      fields.back() += c;
  }
  fields.resize(std::max<size_t>(fields.size(), 7));
  return fields;
}

void VariableDictionary::Load(const std::string& data_file, const std::vector<std::string>& texts) {
  variables_.clear();
  texts_.clear();
  for (const std::string& name : texts) texts_.insert(FoldedLetters(name));
  for (const auto& line : ReadLines(ChangeFileExt(data_file, ".STR"), kVariablesHeading)) {
    const auto fields = ColumnsOfVariable(line);
    if (fields[0].empty()) continue;
    TVariableInfo& info = variables_[FoldedLetters(fields[0])];
    info.Name = fields[0];
    info.MissingCode = fields[1];
    info.RangeLow = fields[2];
    info.RangeHigh = fields[3];
    info.Flags = static_cast<unsigned>(StrToIntDef(fields[4], 0));
    info.LabelOwner = fields[5];
    info.Label = fields[6];
  }
  TVariableInfo* current = nullptr;
  for (const auto& line : ReadLines(ChangeFileExt(data_file, ".VLB"), kLabelsHeading)) {
    if (const std::string name = VariableOfLabels(line); !name.empty()) {
      current = &variables_[FoldedLetters(name)];
      current->Name = name;
    } else if (const auto label = LabelOfValue(line); label && current) {
      current->ValueLabels.push_back(*label);
    }
  }
}

const TVariableInfo* VariableDictionary::Find(const std::string& name) const {
  const auto it = variables_.find(FoldedLetters(name));
  return it == variables_.end() ? nullptr : &it->second;
}

const std::vector<std::pair<std::string, std::string>>& VariableDictionary::LabelsOf(
    const std::string& name) const {
  static const std::vector<std::pair<std::string, std::string>> none;
  const TVariableInfo* info = Find(name);
  if (!info) return none;
  if (!info->ValueLabels.empty() || info->LabelOwner.empty()) return info->ValueLabels;
  const TVariableInfo* owner = Find(info->LabelOwner);
  return owner ? owner->ValueLabels : none;
}

std::string VariableDictionary::GetValueLabel(const std::string& value, const std::string& name) const {
  const std::string* same_number = nullptr;
  const bool by_number = !texts_.contains(FoldedLetters(name));
  for (const auto& [raw, label] : LabelsOf(name)) {
    if (raw == value) return label;
    if (by_number && !same_number && SameValue(raw, value)) same_number = &label;
  }
  return same_number ? *same_number : value;
}

std::vector<std::string> VariableDictionary::GetRawValues(const std::string& label, const std::string& name) const {
  std::vector<std::string> values;
  for (const auto& [raw, text] : LabelsOf(name))
    if (text == label) values.push_back(raw);
  return values.empty() ? std::vector{label} : values;
}

bool VariableDictionary::IsMissing(const std::string& value, const std::string& name) const {
  if (value.empty()) return true;
  const TVariableInfo* info = Find(name);
  if (!info) return false;
  const bool is_text = texts_.contains(FoldedLetters(name));
  if (is_text ? PlainSpelling(value) == PlainSpelling(info->MissingCode) : SameValue(value, info->MissingCode))
    return true;
  double number, low, high;
  return (info->Flags & TVariableInfo::kMissingRange) && AsNumber(value, number) && AsNumber(info->RangeLow, low) &&
         AsNumber(info->RangeHigh, high) && number >= low && number <= high;
}

}  // namespace quillbox::study
