#include "study/data/hand_written_slips.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/base/lists.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"
#include "study/data/variable_info.h"

namespace quillbox::study {
namespace {

constexpr std::size_t kLongestField = 10;

// A host always writes whether the range holds.
bool HasRangeWithoutSign(const std::string& line) {
  const std::vector<std::string> columns = ColumnsOfVariable(line);
  return Trimmed(columns[4]).empty() && !(Trimmed(columns[2]).empty() && Trimmed(columns[3]).empty());
}

// A spreadsheet's heading as the table has it: "Age group" is AGE_GROUP, "Satisfaction" is SATISFACTI.
std::string AsField(std::string_view heading) {
  std::string name = UpperCase(heading.substr(0, kLongestField));
  std::replace_if(
      name.begin(), name.end(), [](char c) { return !IsDigit(c) && !(c >= 'A' && c <= 'Z'); }, '_');
  return name;
}

// Statistics programs leave a heading as it is, and keep ten bytes of UTF-8: "Wie sehr ärgert" is "Wie sehr".
std::string FirstBytes(std::string_view heading) {
  std::size_t letters = 0, bytes = 0;
  for (; letters < heading.size(); ++letters)
    if ((bytes += AnsiToUtf8(heading.substr(letters, 1)).size()) > kLongestField) break;
  return std::string(TrimmedRight(heading.substr(0, letters)));
}

bool IsNameOf(const std::string& field, std::string_view heading) {
  const bool is_ascii =
      std::none_of(field.begin(), field.end(), [](char c) { return static_cast<unsigned char>(c) > 127; });
  return SameLetters(field, FirstBytes(heading)) || (is_ascii && AsField(field) == AsField(heading));
}

bool IsField(const std::vector<std::string>& fields, std::string_view text) {
  return std::any_of(fields.begin(), fields.end(),
                     [&](const std::string& field) { return SameLetters(field, text); });
}

// Headings of one beginning become one name and its numbered twins: HOW_SATISF and HOW_SATIS2.
std::string FieldsLike(const std::vector<std::string>& fields, std::string_view heading) {
  const std::string wanted = AsField(heading);
  std::string names;
  for (const std::string& field : fields) {
    const bool is_twin = !names.empty() && wanted.size() == kLongestField &&
                         AsField(field).starts_with(wanted.substr(0, kLongestField - 3)) && IsDigit(field.back());
    if (IsNameOf(field, heading) || is_twin) names += (names.empty() ? "" : " or ") + field;
  }
  return names;
}

}  // namespace

std::string MissingValueSlip(const std::string& data_file, const std::vector<std::string>& fields) {
  const std::string name = ChangeFileExt(data_file, ".STR");
  if (!FileExists(name)) return {};
  TStringList lines;
  lines.SetTextStr(TextOfFile(ReadSmallFile(name)));
  for (int i = 0; i < lines.GetCount(); ++i) {
    const std::string line(Trimmed(lines.Get(i)));
    const std::string variable = line.substr(0, line.find('\t')), word = variable.substr(0, variable.find(' '));
    if (i == 0 && !SameLetters(line, kVariablesHeading)) {
      if (FieldsLike(fields, variable).empty() && !IsField(fields, word)) return {};  // another program's file
      return Format("The missing values in \"%s\" are not used. Put this line before the others:\r\n\r\n%s",
                    {name, kVariablesHeading});
    }
    if (IsField(fields, variable)) {
      if (!HasRangeWithoutSign(line)) continue;
      return Format(
          "The range of missing values of %s is not used. In line %d of \"%s\", write the variable, a missing "
          "value or nothing, the two ends of the range and a 1, with one tab between them.",
          {variable, i + 1, name});
    }
    const std::string like = FieldsLike(fields, variable);
    if (!like.empty() && variable != line)
      return Format(
          "The missing values of \"%s\" are not used, as the table has no variable of this name. In line %d of "
          "\"%s\", write the name that the table has, such as %s.",
          {variable, i + 1, name, like});
    if (IsField(fields, word))
      return Format(
          "The missing values of %s are not used. In line %d of \"%s\", put one tab between the columns, not "
          "blanks.",
          {word, i + 1, name});
  }
  return {};
}

}  // namespace quillbox::study
