// The commands that ask about printing.
#include "platform/ui/printers.h"
#include "wordproc/engine/paint/print_layout.h"
#include "wordproc/ui/dialogs/print_progress.h"
#include "wordproc/ui/printing/printer_engine.h"
#include "wordproc/ui/printing/printer_wrapper.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {
namespace {

constexpr double kTenthsPerCm = 100;

int PagesOnPaper(TWPRTFTextPaint& engine) {
  const PrintLayout paper(engine);
  return engine.Layout.PageCount();
}

}  // namespace

bool EditorCommands::PrintDialog() {
  TWPPrinterEngine& printer = editor_.PrintParameter();
  const int pages = PagesOnPaper(engine_);
  PrintRange range{.to = pages};
  // The dialog shows the paper that will be used, not that of the program's last job.
  const TTextHeader& header = text_.Header;
  if (!printer.GetPrintOptions().Has(wpDoNotChangePrinterDefaults))
    printer.ApplyPageToPrinter(header.GetPageWidth(), header.GetPageHeight(), header.Page.Landscape, 0, 0);
  if (!ChoosePrinter(printer.PrintTitle, range)) return false;
  const bool collated = Printer().GetCollate();
  const ScopedValue copies(printer.NumberOfCopies, collated ? 1 : range.copies);
  printer.PageRange = wprAllPages;
  return PrintWithProgress(printer, (range.LastOf(pages) - range.from + 1) * range.copies,
                           [&] { printer.PrintPages(range.from, range.to, collated ? range.copies : 1); });
}

bool EditorCommands::PrinterSetupDialog() {
  TTextHeader& header = text_.Header;
  TWPPrinterWrapper& device = GlobalPrinterWrapper();
  editor_.PrintParameter().ApplyPageToPrinter(header.GetPageWidth(), header.GetPageHeight(), header.Page.Landscape,
                                              -1, 0);
  const std::optional<DeviceMode> before = device.GetPrinter();
  if (!device.SetUp()) return false;
  editor_.PrintParameter().PaperDefs.LoadPaperList(true);
  if (device.GetPrinter() == before || !editor_.CanEdit()) return true;

  const PageBlock page = header.Page;
  const SeparateStep step(text_, UndoAction::ChangePage);
  text_.History.SaveUndo(text_.Cursor.par, SnapshotKind::PageLayout);
  header.BeginUpdate();
  header.SetLandscape(false);
  ReadPaperFromPrinter();
  header.SetLandscape(device.GetOrientation() == poLandscape);
  header.EndUpdate();
  if (header.Page != page) editor_.Changed();
  return true;
}

// The page must be upright.
void EditorCommands::ReadPaperFromPrinter() {
  const std::optional<DeviceMode> mode = GlobalPrinterWrapper().GetPrinter();
  if (!mode) return;
  const TWPPaperDefinitionCollection& papers = editor_.PrintParameter().PaperDefs;
  TSize size{CmToTwips(mode->paper_size.cx / kTenthsPerCm), CmToTwips(mode->paper_size.cy / kTenthsPerCm)};
  if (const int index = papers.IndexOfCode(mode->paper_code); index >= 0 && mode->paper_code != kCustomPaper)
    size = {papers.Items(index).Width, papers.Items(index).Height};
  if (size.cx <= 0 || size.cy <= 0) return;
  text_.Header.SetPageWidth(size.cx);
  text_.Header.SetPageHeight(size.cy);
}

}  // namespace quillbox::wp
