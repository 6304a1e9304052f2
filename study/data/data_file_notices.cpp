// What the user should know of the texts in a data file, and of the files beside it.
#include <algorithm>
#include <set>

#include "platform/base/ansi.h"
#include "platform/base/counted.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "study/data/data_file.h"
#include "study/data/hand_written_slips.h"

namespace quillbox::study {

std::vector<std::string> DataFile::Notices() {
  std::vector<std::string> notices = notices_;
  for (const std::string& notice : {LostTextsNotice(), MissingValueSlip(name_, AllFields())})
    if (!notice.empty()) notices.push_back(notice);
  return notices;
}

// Texts differ in length. Where many are as long as the variable, another program has cut them.
std::string DataFile::DoubtOnTexts() {
  constexpr int kLongText = 100, kLongestLetter = 4;  // bytes; a letter is not cut in two
  constexpr size_t kMany = 5;
  std::vector<std::string> cut;
  for (const std::string& name : text_variables_) {
    const int width = table_.GetFieldLength(name);
    if (table_.GetFieldType(name) != TAdsFieldKind::String || width < kLongText) continue;
    const auto fills = [width](size_t bytes) {
      return bytes <= size_t(width) && bytes + kLongestLetter > size_t(width);
    };
    const TField& field = table_.FieldByName(name);
    std::set<std::string, std::less<>> filling;
    VisitRecords([&] {
      const std::string_view text = field.AsText();
      if (fills(text.size()) || fills(AnsiToUtf8(text).size())) filling.emplace(text);
      return filling.size() < kMany;
    });
    if (filling.size() >= kMany) cut.push_back(name);
  }
  if (cut.empty()) return {};
  return Format(
      "Many answers in %s are just as long as the variable, so they seem to be cut.\r\n\r\n"
      "If people could write more, another program has cut their answers: R, when it saves a table without "
      "\"max_nchar\", or LibreOffice Calc, when it opens a table that R has made. Go back to a table from before. "
      "Quillbox's \"docs/files.md\" shows how to change it.",
      {Listed(cut)});
}

// Another program has saved the table without its memos: it knows none, or has not found their file.
std::string DataFile::LostTextsNotice() {
  constexpr size_t kEnough = 20;
  constexpr std::int64_t kHead = 512;
  std::string memos;
  for (const char* extension : {".FPT", ".DBT"})
    if (const std::string file = FileOfTable(name_, extension); FileExists(file) && FileSize(file) > kHead)
      memos = file;
  if (memos.empty()) return {};
  std::vector<const TField*> texts;
  for (const std::string& name : AllFields())
    if (table_.GetFieldType(name) == TAdsFieldKind::Memo) texts.push_back(&table_.FieldByName(name));
  if (!texts.empty()) {
    bool all_empty = table_.GetAdsRecordCount() > 0;
    VisitRecords(
        [&] { return all_empty = std::ranges::all_of(texts, [](const TField* text) { return text->IsNull(); }); });
    if (!all_empty) return {};
    return Format(
        "All long texts of \"%s\" are empty: another program, such as LibreOffice Calc, has not found them and has "
        "saved the table without them. They are still in \"%s\".\r\n\r\n"
        "Put back copies of both files from before. Calc finds the texts when the ending of their file is in small "
        "letters.",
        {ExtractFileName(name_), ExtractFileName(memos)});
  }
  std::vector<std::string> lost;
  for (const std::string& name : text_variables_) {
    const std::vector<std::string> values = ValuesOf(name, kEnough);
    const bool places = std::ranges::all_of(
        values, [](const std::string& value) { return value.find_first_not_of(" 0123456789") == value.npos; });
    if (!values.empty() && places) lost.push_back(name);
  }
  if (lost.empty()) return {};
  return Format(
      "Numbers stand in place of the texts of %s: another program, such as R, has saved \"%s\" without them. "
      "They are still in \"%s\".\r\n\r\n"
      "Put back copies of both files from before, or restore the table with R as Quillbox's \"docs/files.md\" "
      "shows.",
      {Listed(lost), ExtractFileName(name_), ExtractFileName(memos)});
}

}  // namespace quillbox::study
