#include "wordproc/ui/printing/printer_wrapper.h"

#include "wordproc/ui/base/context.h"

namespace quillbox::wp {

PrintingState& WPPrinting() { return WPContext().Printing; }

std::optional<DeviceMode> TWPPrinterWrapper::GetPrinter() {
  const TPrinter& printer = Printer();
  const TPaper paper = printer.GetPaper();
  return DeviceMode{printer.MakesCopies(), paper.code, paper.size, printer.GetPaperSource(),
                    printer.GetOrientation()};
}

void TWPPrinterWrapper::SetPrinter(const DeviceMode& mode) {
  TPrinter& printer = Printer();
  printer.SetPaperSource(mode.source);
  if (printer.Printing()) return;
  if (mode.paper_code == kCustomPaper || !printer.SetPaper(mode.paper_code)) printer.SetPaperSize(mode.paper_size);
  printer.SetOrientation(mode.orientation);
}

std::vector<TPaper> TWPPrinterWrapper::GetPapers() {
  return Printer().Printers().empty() ? std::vector<TPaper>() : Printer().Papers();
}

TPoint TWPPrinterWrapper::GetPhysicalOffset() {
  const TRect paper = Printer().PaperRect();
  return GetOrientation() == poLandscape ? TPoint{-paper.top, -paper.left} : TPoint{-paper.left, -paper.top};
}

}  // namespace quillbox::wp
