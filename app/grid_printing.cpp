#include "app/main_form.h"
#include "controls/grid/adv_grid.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/printers.h"

namespace quillbox {
namespace {

// Wide tables lie on their side, unless the user decides otherwise.
TPrinterOrientation BestOrientation(const TAdvStringGrid& grid) {
  constexpr int kUprightPage = 800;
  int width = 0;
  for (int col = 0; col < grid.GetColCount(); ++col) width += grid.GetColWidth(col);
  return width > kUprightPage ? poLandscape : poPortrait;
}

}  // namespace

// The printer is chosen before the pages are counted, since their size follows from it.
void TForm1::PrintTheGrid(const std::string& title, TAdvStringGrid& grid) {
  if (RunningPass::Active()) return;
  std::string heading = title;
  if (!InputQuery("Print", "Title:", heading)) return;
  Printer().SetOrientation(BestOrientation(grid));
  PrintRange range;
  if (!ChoosePrinter(range)) return;

  TPrintSettings& settings = grid.PrintSettings;
  settings.JobName = settings.TitleText = heading;
  settings.Title = ppTopLeft;
  settings.PageNr = ppBottomCenter;
  settings.Date = ppTopRight;
  settings.Borders = pbHorizontal;
  settings.RepeatFixedRows = settings.RepeatFixedCols = true;
  settings.ColumnSpacing = 10;
  settings.HeaderSize = 100;
  settings.FooterSize = 100;
  settings.Orientation = Printer().GetOrientation();
  Printer().SetCopies(range.copies);
  grid.OnPrintStart = [range](TObject*, int pages, int& from, int& to) {
    from = range.all ? 1 : range.from;
    to = range.all ? pages : std::min(range.to, pages);
  };
  const WaitCursor wait;
  grid.Print();
}

}  // namespace quillbox
