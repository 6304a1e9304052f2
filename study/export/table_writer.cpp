#include <set>

#include "platform/base/ansi.h"
#include "platform/base/delimited_text.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/base/text_tools.h"
#include "study/export/data_export.h"

namespace quillbox::study {

std::vector<std::string> FieldNames(const std::vector<ExportColumn>& columns) {
  constexpr size_t kLongest = 10;
  std::vector<std::string> names;
  std::set<std::string> used;
  for (const ExportColumn& column : columns) {
    std::string name;
    for (const char c : UpperCase(column.title)) name += (c >= 'A' && c <= 'Z') || IsDigit(c) ? c : '_';
    if (name.empty() || !(name[0] >= 'A' && name[0] <= 'Z')) name = "V" + name;
    name.resize(std::min(name.size(), kLongest));
    const std::string start = name;
    for (int number = 2; used.contains(name); ++number) {
      const std::string tail = "_" + IntToStr(number);
      name = start.substr(0, kLongest - tail.size()) + tail;
    }
    used.insert(name);
    names.push_back(name);
  }
  return names;
}

namespace {

constexpr size_t kMostFields = 255;
constexpr char kUtf8[] = "UTF-8";
const std::string kTitlesHeading = "Variable\tContent\r\n";

// The user was asked about the table alone: a text beside it that is not ours stays.
std::string NameForTitles(const std::string& table) {
  std::string name = ChangeFileExt(table, ".txt");
  for (int number = 2; FileExists(name) && !TextOfFile(ReadFile(name)).starts_with(kTitlesHeading); ++number)
    name = ChangeFileExt(table, "_" + IntToStr(number) + ".txt");
  return name;
}

std::string FieldList(const std::vector<ExportColumn>& columns, const std::vector<std::string>& names, bool utf8) {
  std::string fields;
  for (size_t i = 0; i < columns.size(); ++i) {
    const ExportColumn& column = columns[i];
    const int width = column.type == 'C' && utf8 ? column.width_in_utf8 : column.width;
    fields += names[i] + "," +
              (column.type == 'C' && width > kWidestText
                   ? "M,10,0;"
                   : std::string(1, column.type) + "," + IntToStr(width) + "," + IntToStr(column.decimals) + ";");
  }
  return fields;
}

// False when it was stopped.
bool WriteDraft(const std::string& draft, const ExportRows& rows, const std::vector<std::string>& names,
                const std::string& encoding, TProgress& progress) {
  TAdsTable table;
  table.SetDatabaseName(ExtractFileDir(draft));
  table.SetTableType(ttAdsCDX);
  table.CreateTable(draft, ttAdsCDX, false, 64, FieldList(rows.Columns(), names, encoding == kUtf8), encoding);
  table.SetTableName(ExtractFileName(draft));
  table.SetExclusive(true);
  table.Open();
  std::vector<TField*> targets;
  for (const std::string& field : names) targets.push_back(&table.FieldByName(field));
  for (int row = 0; row < rows.Count() && !progress.Stopped(); ++row) {
    if (row % 16 == 0) progress.Percent(100.0 * (row + 1) / rows.Count());
    table.Append();
    for (size_t i = 0; i < targets.size(); ++i) {
      const std::string text = rows.Cell(row, static_cast<int>(i));
      if (!text.empty()) targets[i]->SetAsString(text);
    }
    table.Post();
  }
  return !progress.Stopped();
}

}  // namespace

std::vector<std::string> CompanionsOfDataFile(const std::string& name) {
  return {FileOfTable(name, ".FPT"), FileOfTable(name, ".CDX"), FileOfTable(name, ".CPG"), NameForTitles(name)};
}

bool WriteDataFile(const std::string& name, const ExportRows& rows, const std::string& encoding,
                   TProgress& progress) {
  const std::vector<ExportColumn>& columns = rows.Columns();
  if (columns.size() > kMostFields)
    throw Exception(
        Format("A data file holds at most %d variables, and this result has %d. Save it as a table instead, or "
               "analyse fewer words.",
               {static_cast<int>(kMostFields), static_cast<int>(columns.size())}));
  const std::vector<std::string> names = FieldNames(columns);

  // Made in the run's own folder first: the user's file changes only when it is whole.
  const std::string draft = TempFileName("export", ".dbf"), memos = ChangeFileExt(draft, ".fpt");
  const ScopeExit tidy([&] {
    for (const std::string& file : {memos, ChangeFileExt(draft, ".cpg"), draft}) DeleteFile(file);
  });
  const auto write_in = [&](const std::string& chosen) { return WriteDraft(draft, rows, names, chosen, progress); };
  try {
    if (!write_in(encoding)) return false;
  } catch (const EDatabaseError&) {  // a label may hold a character that the table's own texts never have
    if (encoding == kUtf8) throw;
    if (!write_in(kUtf8)) return false;
  }
  progress.Status("Copying " + ExtractFileName(name) + " to its folder");
  if (!ReplaceTableFiles(name, draft, progress)) return false;
  if (!FileExists(memos)) DeleteFile(FileOfTable(name, ".FPT"));  // of the table that was there

  std::string changed;
  for (size_t i = 0; i < columns.size(); ++i)
    if (names[i] != columns[i].title) changed += names[i] + "\t" + columns[i].title + "\r\n";
  if (changed.empty())
    DeleteFile(NameForTitles(name));  // it told of the old table
  else
    SaveFile(NameForTitles(name), BytesOfTextFile(kTitlesHeading + changed));
  return true;
}

}  // namespace quillbox::study
