#include <algorithm>

#include "controls/grid/printing/printed_cells.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/printers.h"
#include "workbench/grid_reading.h"
#include "workbench/table_files.h"

namespace quillbox::workbench {
namespace {

// Wide tables lie on their side, unless the user decides otherwise.
TPrinterOrientation BestOrientation(const TAdvStringGrid& grid) {
  constexpr int kUprightPage = 800;
  int width = 0;
  for (int col = 0; col < grid.GetColCount() && width <= kUprightPage; ++col) width += grid.GetColWidth(col);
  return width > kUprightPage ? poLandscape : poPortrait;
}

// All but the first, which the user words. Cut off at the paper's edge, a long filter would read as another one.
void BreakWideNotes(TStringList& lines, const TPrintSettings& settings) {
  const int paper = static_cast<int>(254.0 * Printer().PageWidth() / Printer().PixelsPerInchX());
  const int room = paper - settings.LeftSize - settings.RightSize;
  TFont font;
  PrintedCells::SetPrintFont(font, settings.HeaderFont);
  for (int i = 1; i < lines.GetCount(); ++i) {
    const std::string line = lines.Get(i);
    auto end = static_cast<size_t>(std::max(font.Metrics().Fitting(line, room), 1));
    if (end >= line.size()) continue;
    if (const size_t blank = line.rfind(' ', end - 1); blank != line.npos && blank > end / 2) end = blank + 1;
    lines.Put(i, line.substr(0, end));
    lines.Insert(i + 1, line.substr(end));
  }
}

void SetUpPages(TAdvStringGrid& grid, const std::string& heading, const std::string& notes) {
  TPrintSettings& settings = grid.PrintSettings;
  settings.JobName = heading;
  settings.TitleText.clear();
  settings.TitleLines.SetTextStr(heading + notes);
  settings.Title = ppTopLeft;
  settings.BoldTitle = true;
  settings.PageNr = ppBottomCenter;
  settings.Date = ppTopRight;
  settings.DateFormat = Formats().short_date_format;
  settings.Borders = pbHorizontal;
  settings.RepeatFixedRows = settings.RepeatFixedCols = true;
  settings.ColumnSpacing = 10;
  settings.LeftSize = settings.RightSize = settings.HeaderSize = settings.FooterSize = 100;
  settings.TitleSpacing = 20;
  settings.Orientation = Printer().GetOrientation();
  BreakWideNotes(settings.TitleLines, settings);
}

// Bold and slanted as on the screen, without its colours.
void LookAsOnScreen(TAdvStringGrid& grid) {
  grid.OnGetCellPrintColor = [&grid](TObject*, int row, int col, TGridDrawState state, TBrush&, TFont& font) {
    TBrush brush;
    TFont shown;
    if (row < grid.GetFixedRows()) shown.SetStyle(fsBold);
    if (grid.OnGetCellColor) grid.OnGetCellColor(&grid, row, col, state, brush, shown);
    font.SetStyle(shown.GetStyle());
  };
}

}  // namespace

// The pages are counted again after the dialog, where the user may have chosen other paper.
bool PrintTheGrid(Workbench& workbench, const std::string& title, const study::Origin& origin, TAdvStringGrid& grid,
                  PassDisplay* display) {
  if (workbench.PassRuns()) return false;
  // The user words the first line; the others say how the figures came about.
  std::string heading = title.substr(0, title.find('\r'));
  const std::string notes =
      title.substr(heading.size()) + origin.For(study::Reader::Table, workbench.GetStudy().Revision());
  if (!InputQuery("Print", "Title:", heading)) return false;
  Printer().SetOrientation(BestOrientation(grid));
  SetUpPages(grid, heading, notes);
  const ScopeExit restore([&, look = grid.OnGetCellPrintColor] { grid.OnGetCellPrintColor = look; });
  if (!grid.OnGetCellPrintColor) LookAsOnScreen(grid);
  const auto run = [&](const std::string& done, const std::string& status, const std::function<void()>& work) {
    return workbench.RunTask(
        {done, "Nothing was printed"},
        [&](TProgress& progress) {
          progress.Status(status);
          return ReadGridWithProgress(grid, progress, work);
        },
        display);
  };

  PrintRange range;
  if (!run("", "Counting the pages", [&] { range.to = grid.PrintedPages(); })) return false;
  if (!ChoosePrinter(heading, range)) return false;
  SetUpPages(grid, heading, notes);
  grid.OnPrintStart = [range](TObject*, int pages, int& from, int& to) {
    from = range.from;
    to = range.LastOf(pages);
  };
  return run("Printed: " + heading, "Printing", [&] { grid.Print(); });
}

}  // namespace quillbox::workbench
