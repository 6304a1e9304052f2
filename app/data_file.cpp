#include "app/data_file.h"

#include <regex>

#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/files.h"
#include "platform/base/ini_files.h"
#include "platform/base/numbers.h"
#include "platform/data/engine/engine_api.h"

namespace quillbox {
namespace {

std::string Trimmed(const std::string& text) {
  const auto first = text.find_first_not_of(' ');
  return first == std::string::npos ? "" : text.substr(first, text.find_last_not_of(' ') - first + 1);
}

// "(A) OR (B)" begins and ends with brackets that do not belong together.
bool OuterBracketsMatch(const std::string& text) {
  if (text.size() < 2 || text.front() != '(' || text.back() != ')') return false;
  int depth = 0;
  char quote = 0;
  for (size_t i = 0; i < text.size(); ++i) {
    const char c = text[i];
    if (quote) {
      if (c == quote) quote = 0;
    } else if (c == '"' || c == '\'') {
      quote = c;
    } else if (c == '(') {
      ++depth;
    } else if (c == ')' && --depth == 0) {
      return i + 1 == text.size();
    }
  }
  return false;
}

}  // namespace

std::string FilterFromCondition(const std::string& condition) {
  static const std::regex deleted(R"(^(?:(.*?)\s*\.?AND\.?\s*)?(?:!|\.?NOT\.?)\s*\(?\s*DELETED\(\)\s*\)?$)",
                                  std::regex::icase);
  std::string text = Trimmed(condition);
  std::smatch match;
  if (std::regex_match(text, match, deleted)) text = Trimmed(match[1].str());
  return OuterBracketsMatch(text) ? Trimmed(text.substr(1, text.size() - 2)) : text;
}

bool UseCodePageOf(const std::string& data_file) {
  constexpr int kCompound = 2, kAnsi = 1, kCompatible = 0, kRights = 1;
  TAdsHandle table = 0;
  // A file that cannot be opened gets its message when the program opens it for good.
  if (AdsOpenTable(0, data_file, "", kCompound, kAnsi, kCompatible, kRights, kAdsReadOnly, table) != 0)
    return false;
  CodePage page = ProcessCodePage();
  bool named = false;
  const bool known = AdsGetTableCodePage(table, page, named) == 0 && named;
  AdsCloseTable(table);
  if (!known || page == ProcessCodePage()) return false;
  SetProcessCodePage(page);
  return true;
}

DataFile::DataFile(const CommandLine& line) : name_(line.data_file) {
  if (!FileExists(name_)) throw Exception(Format("File \"%s\" not found.", {name_}));
  table_.SetDatabaseName(ExtractFileDir(name_));
  table_.SetTableName(ExtractFileName(name_));
  table_.SetTableType(ttAdsCDX);
  table_.SetExclusive(true);
  table_.AdsTableOptions().SetAdsOptimizedFilters(false);
  table_.Open();

  for (const auto* names : {&line.text_variables, &line.variables})
    for (const auto& name : *names)
      if (!table_.FindField(name))
        throw Exception(Format("The data file \"%s\" has no variable %s.\r\n\r\nIts variables are: %s",
                               {ExtractFileName(name_), name, [this] {
                                  std::string all;
                                  for (const auto& field : AllFields()) all += (all.empty() ? "" : ", ") + field;
                                  return all;
                                }()}));
  text_variables_ = line.text_variables;
  other_variables_ = line.variables;
  own_index_ = JoinPath(TempFolder(), ChangeFileExt(ExtractFileName(name_), ".CDX"));
  OpenIndex();
  variables_.Load(name_);

  cases_ = std::make_unique<TableCaseSource>(table_, text_variables_, other_variables_);
  cases_->OnValueLabel = [this](const std::string& value, const std::string& variable) {
    return variables_.GetValueLabel(value, variable);
  };
  cases_->OnIsMissing = [this](double value, const std::string& variable) {
    return variables_.IsMissing(FloatToStr(value), variable);
  };
  cases_->OnFormattedMemo = PlainTextOfMemo;
}

std::vector<std::string> DataFile::AllFields() {
  std::vector<std::string> names;
  for (int i = 0; i < table_.FieldCount(); ++i) names.push_back(table_.Fields(i).GetFieldName());
  return names;
}

// The host names the index that carries its record filter; else the index with the
// data file's name is taken, else an order of our own over all records.
void DataFile::OpenIndex() {
  const TIniFile host("Corva32.ini");
  std::string index = host.ReadString("Quillbox", "IndexName", "");
  if (!index.empty() && ExtractFilePath(index).empty()) index = JoinPath(ExtractFileDir(name_), index);
  if (!FileExists(index)) index = ChangeFileExt(name_, ".IDX");
  if (FileExists(index)) {
    table_.CloseAllIndexes();
    table_.OpenIndex(index);
    table_.SetIndexByOrder(1);
    Filter.FilterExpression = FilterFromCondition(table_.GetIndexCondition());
    Filter.FilterActive = !Filter.FilterExpression.empty();
    return;
  }
  table_.CloseAllIndexes();
  table_.CreateIndex(own_index_, "MAIN", "RECNO()", "!DELETED()", "", optCompound);
  table_.SetIndexName("MAIN");
}

}  // namespace quillbox
