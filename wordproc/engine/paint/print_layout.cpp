#include "wordproc/engine/paint/print_layout.h"

#include "platform/base/files.h"
#include "platform/base/numbers.h"
#include "platform/ui/printers.h"

namespace quillbox::wp {
namespace {

constexpr int kTenthMillimetresPerInch = 254;

}  // namespace

PrintLayout::PrintLayout(TWPRTFTextPaint& engine) : engine_(engine), paint_mode_(engine.View.paint_mode_) {
  engine.View.paint_mode_ = (paint_mode_ & PaintModes{PaintMode::NoShading}) | PaintModes{PaintMode::Printing};
  engine.View.ApplySettings();
}

PrintLayout::~PrintLayout() {
  engine_.View.paint_mode_ = paint_mode_;
  IgnoringErrors([this] { engine_.View.Reshow(); });
}

PagePlacement PlacementOn(const TPrinter& printer) {
  return {.corner = printer.PaperRect().TopLeft(),
          .pixels_per_inch_x = 1.0 * printer.PixelsPerInchX(),
          .pixels_per_inch_y = 1.0 * printer.PixelsPerInchY()};
}

void PrintToPdf(TWPRTFTextPaint& engine, const std::string& file_name) {
  const PrintLayout paper(engine);
  const PageBlock& page = engine.Text.Header.Page;
  const auto tenths = [](int twips) { return MulDiv(twips, kTenthMillimetresPerInch, kTwipsPerInch); };
  TPrinter printer;
  printer.SetOutputFile(file_name);
  printer.SetPaperSize({tenths(std::min(page.Width, page.Height)), tenths(std::max(page.Width, page.Height))});
  printer.SetOrientation(page.Width > page.Height ? poLandscape : poPortrait);
  PrintJob job(printer, ExtractFileName(file_name));
  PagePlacement placement = PlacementOn(printer);
  placement.mirror_margins = page.MarginMirror;
  for (int index = 0; index < engine.Layout.PageCount(); ++index) {
    if (index > 0) printer.NewPage();
    engine.Painter.PaintPage(printer.Canvas(), index, placement);
  }
  job.Finish();
}

}  // namespace quillbox::wp
