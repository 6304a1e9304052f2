#include "platform/ui/src/qt_canvas.h"

#include <algorithm>

#include "platform/base/numbers.h"
#include "platform/ui/src/bitmap_impl.h"
#include "platform/ui/src/bridge.h"

namespace quillbox {

PainterCanvas::PainterCanvas(QPainter& painter, QImage* image, int ppi_x, int ppi_y, bool printer)
    : painter_(painter), image_(image), ppi_x_(ppi_x), ppi_y_(ppi_y), printer_(printer) {
  painter_.setRenderHint(QPainter::Antialiasing, false);
  painter_.setRenderHint(QPainter::TextAntialiasing, true);
  if (ppi_x != font_.GetPixelsPerInch()) {
    const int size = font_.GetSize();
    font_.SetPixelsPerInch(ppi_x);
    font_.SetSize(size);
  }
  if (painter_.hasClipping()) {
    clip_ = painter_.clipRegion();
  } else {
    // A widget counts in its own pixels from its own corner, other devices in theirs.
    const QPaintDevice* device = painter_.device();
    const bool widget = device->devType() == QInternal::Widget;
    const QTransform placed = widget ? painter_.worldTransform() : painter_.deviceTransform();
    clip_ = placed.inverted().mapRect(QRectF(0, 0, device->width(), device->height())).toAlignedRect();
  }
}

std::unique_ptr<TCanvas> MakePainterCanvas(QPainter& painter, QImage* image, int ppi_x, int ppi_y, bool printer) {
  return std::make_unique<PainterCanvas>(painter, image, ppi_x, ppi_y, printer);
}

TCanvas& MeasuringCanvas() {
  static TBitmap pixel(1, 1);
  TCanvas& canvas = pixel.Canvas();
  return canvas;
}

// ---- Coordinates ----
TPoint PainterCanvas::ToDevice(TPoint p) const {
  if (mapping_ == Mapping::Pixels) return {p.x + origin_.x, p.y + origin_.y};
  return {origin_.x + MulDiv(p.x, ppi_x_, 254), origin_.y - MulDiv(p.y, ppi_y_, 254)};
}

TPoint PainterCanvas::FromDevice(TPoint p) const {
  if (mapping_ == Mapping::Pixels) return {p.x - origin_.x, p.y - origin_.y};
  return {MulDiv(p.x - origin_.x, 254, ppi_x_), -MulDiv(p.y - origin_.y, 254, ppi_y_)};
}

QRect PainterCanvas::DeviceRect(const TRect& rect) const {
  const TPoint a = ToDevice(rect.TopLeft());
  const TPoint b = ToDevice(rect.BottomRight());
  return QRect(std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y));
}

// ---- Clipping ----
TRect PainterCanvas::ClipRect() const {
  const QRect r = clip_.boundingRect();
  const TPoint a = FromDevice({r.left(), r.top()});
  const TPoint b = FromDevice({r.right() + 1, r.bottom() + 1});
  return {a.x, a.y, b.x, b.y};
}

void PainterCanvas::ApplyClip() {
  // Qt takes an empty region for "no clipping".
  painter_.setClipRegion(clip_.isEmpty() ? QRegion(-9, -9, 1, 1) : clip_);
}

void PainterCanvas::IntersectClipRect(const TRect& rect) {
  clip_ &= DeviceRect(rect);
  ApplyClip();
}

void PainterCanvas::ExcludeClipRect(const TRect& rect) {
  clip_ -= DeviceRect(rect);
  ApplyClip();
}

void PainterCanvas::Save() { saved_.push_back({clip_, origin_, mapping_}); }

void PainterCanvas::Restore() {
  if (saved_.empty()) return;
  const State state = std::move(saved_.back());
  saved_.pop_back();
  origin_ = state.origin;
  mapping_ = state.mapping;
  if (clip_ == state.clip) return;
  clip_ = state.clip;
  ApplyClip();
}

// ---- Fills ----
QBrush PainterCanvas::FillBrush() const {
  if (brush_.GetBitmap()) return QBrush(brush_.GetBitmap()->impl().Copy());
  static constexpr Qt::BrushStyle kStyles[] = {Qt::SolidPattern, Qt::NoBrush,         Qt::HorPattern,
                                               Qt::VerPattern,   Qt::FDiagPattern,    Qt::BDiagPattern,
                                               Qt::CrossPattern, Qt::DiagCrossPattern};
  return QBrush(ToQColor(brush_.GetColor()), kStyles[brush_.GetStyle()]);
}

void PainterCanvas::Fill(const QRect& rect, const QBrush& brush) {
  // Far outside the picture the raster engine's coordinates overflow.
  const QRect visible = rect & clip_.boundingRect();
  if (visible.isEmpty() || brush.style() == Qt::NoBrush) return;
  if (brush.style() == Qt::SolidPattern)
    painter_.fillRect(visible, brush.color());
  else
    painter_.fillRect(visible, brush);
}

void PainterCanvas::FillRect(const TRect& rect) { Fill(DeviceRect(rect), FillBrush()); }

void PainterCanvas::FrameRect(const TRect& rect) {
  const QRect r = DeviceRect(rect);
  if (r.isEmpty()) return;
  const QBrush brush(ToQColor(brush_.GetColor()));
  Fill({r.left(), r.top(), r.width(), 1}, brush);
  Fill({r.left(), r.bottom(), r.width(), 1}, brush);
  Fill({r.left(), r.top() + 1, 1, r.height() - 2}, brush);
  Fill({r.right(), r.top() + 1, 1, r.height() - 2}, brush);
}

void PainterCanvas::GradientFill(const TRect& rect, TColor from, TColor to, bool vertical) {
  const QRect r = DeviceRect(rect);
  const int length = vertical ? r.height() : r.width();
  const int bands = std::min(length, 256);
  const TColor a = ColorToRGB(from);
  const TColor b = ColorToRGB(to);
  const auto mix = [&](int x, int y, int band) { return x + MulDiv(y - x, band, std::max(1, bands - 1)); };
  for (int band = 0; band < bands; ++band) {
    const int start = MulDiv(length, band, bands);
    const int end = MulDiv(length, band + 1, bands);
    const QColor color(mix(RedOf(a), RedOf(b), band), mix(GreenOf(a), GreenOf(b), band),
                       mix(BlueOf(a), BlueOf(b), band));
    if (vertical)
      Fill({r.left(), r.top() + start, r.width(), end - start}, color);
    else
      Fill({r.left() + start, r.top(), end - start, r.height()}, color);
  }
}

// ---- Single pixels ----
TColor PainterCanvas::GetPixel(int x, int y) const {
  if (!image_) return clNone;
  const TPoint p = ToDevice({x, y});
  const QPointF at = painter_.deviceTransform().map(QPointF(p.x + 0.5, p.y + 0.5));
  const QPoint pixel(static_cast<int>(std::floor(at.x())), static_cast<int>(std::floor(at.y())));
  if (!image_->rect().contains(pixel)) return clNone;
  const QRgb rgb = image_->pixel(pixel);
  return RGB(qRed(rgb), qGreen(rgb), qBlue(rgb));
}

void PainterCanvas::SetPixel(int x, int y, TColor color) {
  const TPoint p = ToDevice({x, y});
  Fill({p.x, p.y, 1, 1}, ToQColor(color));
}

}  // namespace quillbox
