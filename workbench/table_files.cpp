#include "workbench/table_files.h"

#include "engine/text_functions.h"
#include "platform/base/collation.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/dialogs.h"
#include "workbench/grid_reading.h"

namespace quillbox::workbench {
namespace {

struct TableKind {
  TableFormat format;
  const char* kind;
  const char* extension;
};
constexpr TableKind kTableKinds[] = {
    {TableFormat::DataFile, "Data files", ".dbf"},     {TableFormat::Workbook, "Spreadsheets", ".xlsx"},
    {TableFormat::Html, "HTML pages", ".html"},        {TableFormat::Commas, "Comma-separated values", ".csv"},
    {TableFormat::Tabs, "Tab-separated text", ".tab"}, {TableFormat::FixedText, "Plain text", ".txt"},
};

std::string FileNameFor(const std::string& title) {
  std::string name = title.substr(0, title.find('\r'));
  std::erase_if(name, [](char c) { return std::string_view("/\\:*?\"<>|").find(c) != std::string_view::npos; });
  return name;
}

// Delimited text begins with its headings, so the title stands in one that is empty: in the
// corner, or elsewhere when it has more to say than its name. -1: there is no room for it.
int HeadingForTitle(const TAdvStringGrid& grid, const std::string& title) {
  if (title.empty() || grid.GetFixedRows() == 0) return -1;
  const int candidates = title.find('\n') == title.npos ? 1 : grid.GetColCount();
  for (int col = 0; col < candidates; ++col)
    if (grid.GetCellText(col, 0).empty()) return col;
  return -1;
}

void WriteDelimitedTable(TAdvStringGrid& grid, const std::string& title, const TableFile& file) {
  const int col = HeadingForTitle(grid, title);
  if (col >= 0) grid.SetCells(col, 0, ReplaceText(title, "\r\n", "; "));
  const ScopeExit restore([&] {
    if (col >= 0) grid.SetCells(col, 0, "");
  });
  grid.Delimiter = file.format == TableFormat::Tabs ? '\t' : ',';
  grid.SaveToCSV(file.name);
}

}  // namespace

bool AskForTableFile(Workbench& workbench, const std::string& proposal, TableFormat first, TableFile& file) {
  const std::span<const TableKind> offered = std::span(kTableKinds).subspan(static_cast<size_t>(first));
  TSaveDialog dialog;
  dialog.FileName = FileNameFor(proposal);
  dialog.Title = "Save " + dialog.FileName;
  dialog.InitialDir = ExtractFileDir(workbench.GetStudy().Data().FileName());
  for (const TableKind& info : offered)
    dialog.Filter +=
        Format("%s%s (*%s)|*%s", {dialog.Filter.empty() ? "" : "|", info.kind, info.extension, info.extension});
  dialog.DefaultExt = offered.front().extension + 1;
  if (!dialog.Execute()) return false;

  // An ending that names a format chooses it. Any other is a part of the name: "wave 1.2".
  for (const TableKind& info : offered) {
    if (!AnsiSameText(ExtractFileExt(dialog.FileName), info.extension)) continue;
    file = {dialog.FileName, info.format};
    workbench.GetStudy().RefuseOwnFile(file.name);
    return true;
  }
  const TableKind& chosen = offered[std::min(static_cast<size_t>(dialog.FilterIndex - 1), offered.size() - 1)];
  file = {dialog.FileName + chosen.extension, chosen.format};
  workbench.GetStudy().RefuseOwnFile(file.name);
  return !FileExists(file.name) ||
         ConfirmYesNo(Format("\"%s\" exists already. Do you want to replace it?", {ExtractFileName(file.name)}));
}

bool WriteTable(TAdvStringGrid& grid, const std::string& title, const TableFile& file, TProgress& progress) {
  progress.Status("Saving " + ExtractFileName(file.name));
  grid.SaveTitle = title;
  return ReadGridWithProgress(grid, progress, [&] {
    switch (file.format) {
      case TableFormat::Workbook: return grid.SaveToXLS(file.name);
      case TableFormat::Html: return grid.SaveToHTML(file.name);
      case TableFormat::Commas:
      case TableFormat::Tabs: return WriteDelimitedTable(grid, title, file);
      case TableFormat::FixedText: return grid.SaveToFixedText(file.name);
      case TableFormat::DataFile: throw Exception("This table cannot be saved as a data file.");
    }
  });
}

bool SaveTableToDisk(Workbench& workbench, const std::string& title, TAdvStringGrid& grid, PassDisplay* display) {
  TableFile file;
  if (workbench.PassRuns() || !AskForTableFile(workbench, title, TableFormat::Workbook, file)) return false;
  bool saved = false;
  workbench.RunPass(
      [&](TProgress& progress) {
        const FinalStatus status(progress, saved, "Saved: " + file.name, "Nothing was saved");
        saved = WriteTable(grid, title, file, progress);
      },
      display);
  return saved;
}

}  // namespace quillbox::workbench
