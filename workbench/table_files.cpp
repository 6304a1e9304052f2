#include "workbench/table_files.h"

#include <algorithm>
#include <functional>

#include "controls/grid/adv_util.h"
#include "controls/grid/export/line_writer.h"
#include "engine/text_functions.h"
#include "platform/base/delimited_text.h"
#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "workbench/file_choice.h"
#include "workbench/grid_reading.h"

namespace quillbox::workbench {
namespace {

// In the order of the formats.
const std::vector<FileKind> kTableKinds = {{"Data files", {".dbf"}},          {"Spreadsheets", {".xlsx"}},
                                           {"HTML pages", {".html", ".htm"}}, {"Comma-separated values", {".csv"}},
                                           {"Tab-separated text", {".tab"}},  {"Plain text", {".txt"}}};

// Delimited text begins with its headings. So the title stands in the corner when that is empty;
// elsewhere a further column has it, and only when it says more than the name. -1: there is no room.
int HeadingForTitle(const TAdvStringGrid& grid, const std::string& title) {
  if (title.empty()) return -1;
  if (grid.GetCellText(0, 0).empty()) return 0;
  return grid.GetFixedRows() == 0 || title.find('\n') == title.npos ? -1 : grid.GetColCount();
}

void WriteDelimitedTable(TAdvStringGrid& grid, const std::string& title, const TableFile& file) {
  const int title_col = HeadingForTitle(grid, title), columns = grid.GetColCount();
  TAdvStringGrid table(nullptr);
  table.EnableHTML = false;
  table.SetColCount(std::max(columns, title_col + 1));
  table.SetRowCount(grid.GetRowCount());
  table.OnGetDisplText = [&](TObject*, int col, int row, std::string& text) {
    if (col < columns) grid.GetCheckCellText(grid.RealColumn(col), row, text);
    if (col == title_col && row == 0) text = ReplaceText(title, "\r\n", "; ");
    KeepTextFromComputing(text);
  };
  table.Delimiter = file.format == TableFormat::Tabs ? '\t' : ',';
  table.SaveToCSV(file.name);
}

// The grid writes in the code page of the study.
void WriteText(const std::string& name, const std::function<void(const std::string& name)>& write) {
  RequireWritable(name);
  const std::string draft = TempFileName("table", ".txt");
  const ScopeExit tidy([&] { DeleteFile(draft); });
  write(draft);
  SaveFile(name, BytesOfTextFile(ReadFile(draft)));
}

}  // namespace

bool AskForTableFile(Workbench& workbench, const std::string& proposal, TableFormat first, TableFile& file) {
  TSaveDialog dialog;
  dialog.FileName = FileNameFor(proposal);
  dialog.Title = "Save " + dialog.FileName;
  dialog.InitialDir = ExtractFileDir(workbench.GetStudy().Data().FileName());
  const auto skipped = static_cast<size_t>(first);
  const std::vector<FileKind> offered(kTableKinds.begin() + skipped, kTableKinds.end());
  const std::optional<ChosenFile> chosen = ChooseFileAndKind(dialog, offered);
  if (!chosen) return false;
  workbench.GetStudy().RefuseOwnFile(chosen->name);
  file = {chosen->name, static_cast<TableFormat>(skipped + chosen->kind)};
  return true;
}

std::string TitleFor(TableFormat format, const std::string& title, const study::Origin& origin,
                     std::optional<int> revision_now) {
  return format == TableFormat::Commas || format == TableFormat::Tabs
             ? title.substr(0, title.find('\r')) + origin.For(study::Reader::Program)
             : title + origin.For(study::Reader::Table, revision_now);
}

bool WriteTable(TAdvStringGrid& grid, const std::string& title, const TableFile& file, TProgress& progress) {
  progress.Status("Saving " + ExtractFileName(file.name));
  grid.SaveTitle = title;
  // Only a page has cells that span columns. Elsewhere the text would stand in each of them.
  const TBaseGrid::LooseRanges single_cells(grid, file.format != TableFormat::Html);
  return ReadGridWithProgress(grid, progress, [&] {
    switch (file.format) {
      case TableFormat::Workbook: return grid.SaveToXLS(file.name);
      case TableFormat::Html: grid.HTMLSettings.BreakLines = true; return grid.SaveToHTML(file.name);
      case TableFormat::Commas:
      case TableFormat::Tabs:
        return WriteText(file.name, [&](const std::string& draft) {
          WriteDelimitedTable(grid, title, {draft, file.format});
        });
      case TableFormat::FixedText:
        return WriteText(file.name, [&](const std::string& draft) { grid.SaveToFixedText(draft); });
      case TableFormat::DataFile: throw Exception("This table cannot be saved as a data file.");
    }
  });
}

bool SaveTableToDisk(Workbench& workbench, const std::string& title, const study::Origin& origin,
                     TAdvStringGrid& grid, PassDisplay* display) {
  TableFile file;
  if (workbench.PassRuns() || !AskForTableFile(workbench, title, TableFormat::Workbook, file)) return false;
  const std::string whole_title = TitleFor(file.format, title, origin, workbench.GetStudy().Revision());
  return workbench.RunTask(
      {"Saved: " + file.name, "Nothing was saved"},
      [&](TProgress& progress) { return WriteTable(grid, whole_title, file, progress); }, display);
}

}  // namespace quillbox::workbench
