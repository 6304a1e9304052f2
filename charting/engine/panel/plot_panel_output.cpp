// A panel as a picture, on the clipboard and on paper.
#include "charting/engine/panel/plot_panel.h"
#include "platform/base/numbers.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/printers.h"

namespace quillbox::chart {
namespace {

TRect RectOf(TSize size) { return {0, 0, size.cx, size.cy}; }

}  // namespace

std::unique_ptr<TBitmap> TCustomPlotPanel::CreateBitmapImage(const TRect& rect, TColor ground) {
  auto bitmap = std::make_unique<TBitmap>(std::max(0, rect.Width()), std::max(0, rect.Height()));
  if (bitmap->Empty()) return bitmap;
  bitmap->Fill(ground);
  Draw(bitmap->Canvas(), {0, 0, rect.Width(), rect.Height()});
  return bitmap;
}

std::unique_ptr<TMetafile> TCustomPlotPanel::CreateMetafileImage(bool enhanced, const TRect& rect) {
  const TRect whole{0, 0, std::max(1, rect.Width()), std::max(1, rect.Height())};
  auto metafile = std::make_unique<TMetafile>(
      TMetafile::Record(whole.right, whole.bottom, [&](TCanvas& canvas) { Draw(canvas, whole); }));
  metafile->SetEnhanced(enhanced);
  return metafile;
}

void TCustomPlotPanel::DrawStretched(TCanvas& canvas, const TRect& rect, TSize size) {
  if (rect.Empty() || size.cx <= 0 || size.cy <= 0) return;
  const SavedCanvas saved(canvas);
  const TPoint corner = canvas.ToDevice(rect.TopLeft());
  const TPointF scale = canvas.GetScale();
  canvas.SetOrigin(corner.x, corner.y);
  canvas.SetScale(scale.x * rect.Width() / size.cx, scale.y * rect.Height() / size.cy);
  Draw(canvas, {0, 0, size.cx, size.cy});
}

void TCustomPlotPanel::CopyToClipboardBitmap() {
  Clipboard().SetGraphic(*CreateBitmapImage(RectOf(PictureSize())));
}

void TCustomPlotPanel::CopyToClipboardMetafile(bool enhanced) {
  Clipboard().SetGraphic(*CreateMetafileImage(enhanced, RectOf(PictureSize())));
}

void TCustomPlotPanel::SaveToBitmapFile(const std::string& name) {
  CreateBitmapImage(RectOf(PictureSize()))->SaveToFile(name);
}

void TCustomPlotPanel::SaveToMetafile(const std::string& name, bool enhanced) {
  CreateMetafileImage(enhanced, RectOf(PictureSize()))->SaveToFile(name);
}

TRect TCustomPlotPanel::CalcProportionalMargins() const {
  constexpr int kLeastMargin = 15, kMostMargin = 49;
  const double page_width = 1.0 * Printer().PageWidth() / Printer().PixelsPerInchX();
  const double page_height = 1.0 * Printer().PageHeight() / Printer().PixelsPerInchY();
  if (ClientRect().Empty() || !(page_width > 0 && page_height > 0))
    return {kLeastMargin, kLeastMargin, kLeastMargin, kLeastMargin};
  // Above 1 the panel is wider in shape than the page.
  const double wideness = ClientWidth() * page_height / (ClientHeight() * page_width);
  const auto margin = [&](double share) {
    return std::min(kMostMargin, ToPixel((100 - (100 - 2 * kLeastMargin) * std::min(share, 1.0)) / 2));
  };
  return {margin(wideness), margin(1 / wideness), margin(wideness), margin(1 / wideness)};
}

TRect TCustomPlotPanel::CalcPrinterRect() {
  if (PrintProportional) PrintMargins = CalcProportionalMargins();
  const int width = Printer().PageWidth(), height = Printer().PageHeight();
  return {MulDiv(PrintMargins.left, width, 100), MulDiv(PrintMargins.top, height, 100),
          width - MulDiv(PrintMargins.right, width, 100), height - MulDiv(PrintMargins.bottom, height, 100)};
}

TRect TCustomPlotPanel::ScaleRectToPrintResolution(const TRect& rect) const {
  const int percent = 100 - std::clamp(PrintResolution, -100, 0);
  return TRect::Sized(rect.left, rect.top, MulDiv(rect.Width(), percent, 100), MulDiv(rect.Height(), percent, 100));
}

// As many pixels as the panel has, in the shape of the target: letters are never stretched one way.
TSize TCustomPlotPanel::PrintLayoutSize(const TRect& target) const {
  const TRect own = ScaleRectToPrintResolution(ClientRect());
  if (target.Empty() || own.Empty()) return {target.Width(), target.Height()};
  const double scale = std::sqrt(1.0 * own.Width() * own.Height() / target.Width() / target.Height());
  return {std::max(1, ToPixel(target.Width() * scale)), std::max(1, ToPixel(target.Height() * scale))};
}

void TCustomPlotPanel::PrintPartialRect(const TRect& rect) {
  const ScopedValue printing(Printing, true);
  DrawStretched(Printer().Canvas(), rect, PrintLayoutSize(rect));
}

void TCustomPlotPanel::PrintChart() {
  PrintJob job(Printer(), GetName());
  PrintPartialRect(CalcPrinterRect());
  job.Finish();
}

}  // namespace quillbox::chart
