// The printer engine's dealings with the device: paper, dead edges, the beginning and end of a job.
#include "platform/base/numbers.h"
#include "wordproc/engine/paint/text_paint.h"
#include "wordproc/ui/printing/printer_engine.h"
#include "wordproc/ui/printing/printer_wrapper.h"

namespace quillbox::wp {
namespace {

int ToTenthMillimetres(int twips) { return static_cast<int>(Round(TwipsToCm(twips) * 100)); }

}  // namespace

// 0 when no known paper has that size.
int TWPPrinterEngine::ChoosePaperCode(int width, int height, int wanted, int present) const {
  if (wanted > 0 && wanted != kCustomPaper) return wanted;
  int index = PaperDefs.IndexOfCode(present);
  if (index < 0 || PaperDefs.Items(index).ComparePaperSize(width, height) != 0)
    index = PaperDefs.IndexOfSize(width, height);
  const int code = index < 0 ? 0 : PaperDefs.Items(index).DEFCode;
  return code == kCustomPaper ? 0 : code;
}

bool TWPPrinterEngine::ApplyPageToPrinter(int width, int height, bool landscape, int paper_source, int paper_code) {
  TWPPrinterWrapper& printer = GlobalPrinterWrapper();
  const std::optional<DeviceMode> before = printer.GetPrinter();
  driver_copies_ = before && before->makes_copies;
  if (!before) return false;

  DeviceMode mode = *before;
  if (paper_source > 0) mode.source = static_cast<TPaperSource>(paper_source);
  if (!printer.GetPrinting()) {
    const TSize size{ToTenthMillimetres(width), ToTenthMillimetres(height)};
    const int code = ChoosePaperCode(width, height, paper_code, mode.paper_code);
    const bool large_enough = mode.paper_size.cx >= size.cx && mode.paper_size.cy >= size.cy;
    if (code > 0 ? code != mode.paper_code : mode.paper_code != kCustomPaper || !large_enough) {
      mode.paper_code = code > 0 ? code : kCustomPaper;
      mode.paper_size = size;
    }
    mode.orientation = landscape ? poLandscape : poPortrait;
  }
  if (mode == *before) return false;
  printer.SetPrinter(mode);
  return printer.GetPrinting();
}

void TWPPrinterEngine::ReadPhysicalOffsets() {
  const TPoint edge = GlobalPrinterWrapper().GetPhysicalOffset();
  const TSize resolution = GlobalPrinterWrapper().GetResolution();
  physical_offsets_ = {MulDiv(edge.x, kTwipsPerInch, resolution.cx), MulDiv(edge.y, kTwipsPerInch, resolution.cy)};
  if (engine_.Text.Header.Page.Landscape) std::swap(physical_offsets_.x, physical_offsets_.y);
}

void TWPPrinterEngine::SetJobTitle(bool number_file_name) {
  if (!PrintTitle.empty()) return GlobalPrinterWrapper().SetTitle(PrintTitle);
  const std::string& file_name = engine_.Text.Io.LastFileName;
  const std::string number = IntToStr(WPPrinting().JobCounter++);
  if (file_name.empty()) return GlobalPrinterWrapper().SetTitle("Printing " + number);
  GlobalPrinterWrapper().SetTitle(number_file_name ? file_name + " " + number : file_name);
}

void TWPPrinterEngine::BeginPrint(int) {
  PrintingState& state = WPPrinting();
  if (state.NestingLevel > 0) {
    ++state.NestingLevel;
    return;
  }
  driver_copies_ = false;
  const TTextHeader& header = engine_.Text.Header;
  if (!GetPrintOptions().Has(wpDoNotChangePrinterDefaults))
    ApplyPageToPrinter(header.GetPageWidth(), header.GetPageHeight(), header.Page.Landscape, 0, 0);

  TWPPrinterWrapper& printer = GlobalPrinterWrapper();
  if (!printer.GetPrinting()) {
    SetJobTitle(false);
    const int copies = printer.GetCopies();
    printer.SetCopies(driver_copies_ ? std::max(1, NumberOfCopies) : 1);
    try {
      printer.BeginDoc();
    } catch (...) {
      printer.SetCopies(copies);
      throw;
    }
    saved_copies_ = copies;
  }
  state.NestingLevel = 1;
  state.SheetPrinted = false;
}

void TWPPrinterEngine::EndPrint() { EndPrint(false); }

void TWPPrinterEngine::EndPrint(bool abandon) {
  int& level = WPPrinting().NestingLevel;
  if (level == 0 || --level > 0) return;
  TWPPrinterWrapper& printer = GlobalPrinterWrapper();
  const int copies = std::exchange(saved_copies_, 0);
  abandon ? printer.Abort() : printer.EndDoc();
  if (copies > 0) printer.SetCopies(copies);
}

}  // namespace quillbox::wp
