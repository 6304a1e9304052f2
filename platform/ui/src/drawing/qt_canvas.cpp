#include "platform/ui/src/drawing/qt_canvas.h"

#include <algorithm>

#include "platform/base/numbers.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/drawing/qt_paths.h"

namespace quillbox {

PainterCanvas::PainterCanvas(QPainter& painter, QImage* image, int ppi_x, int ppi_y, bool printer)
    : painter_(painter), image_(image), ppi_x_(ppi_x), ppi_y_(ppi_y), printer_(printer) {
  if (ppi_x != font_.GetPixelsPerInch()) {
    const int size = font_.GetSize();
    font_.SetPixelsPerInch(ppi_x);
    font_.SetSize(size);
  }
  DeviceChanged();
}

void PainterCanvas::DeviceChanged() {
  painter_.setRenderHint(QPainter::Antialiasing, state_.smoothing);
  painter_.setRenderHint(QPainter::TextAntialiasing, true);
  // Pictures in a PDF would be JPEG otherwise, which blurs text and ends at 65,500 pixels.
  painter_.setRenderHint(QPainter::LosslessImageRendering, printer_);
  state_.clip.paths.clear();
  if (painter_.hasClipping()) {
    state_.clip.area = painter_.clipRegion();
  } else {
    // A widget counts in its own pixels from its own corner, other devices in theirs.
    const QPaintDevice* device = painter_.device();
    const bool widget = device->devType() == QInternal::Widget;
    const QTransform placed = widget ? painter_.worldTransform() : painter_.deviceTransform();
    state_.clip.area = placed.inverted().mapRect(QRectF(0, 0, device->width(), device->height())).toAlignedRect();
  }
  state_.fixed_clip = state_.clip;
  for (State& saved : saved_) saved.clip = saved.fixed_clip = state_.clip;
}

std::unique_ptr<TCanvas> MakePainterCanvas(QPainter& painter, QImage* image, int ppi_x, int ppi_y, bool printer) {
  return std::make_unique<PainterCanvas>(painter, image, ppi_x, ppi_y, printer);
}

// ---- Coordinates ----
namespace {

int Rounded(double value) {
  constexpr double kFarthest = 1 << 29;
  return static_cast<int>(std::lround(std::clamp(value, -kFarthest, kFarthest)));
}

}  // namespace

void PainterCanvas::SetScale(double x, double y) {
  if (!(x > 0 && y > 0 && std::isfinite(x * y))) throw EInvalidOperation("The scale of a canvas must be above 0");
  state_.mapping = Mapping::Scaled;
  state_.scale = {x, y};
}

TPointF PainterCanvas::GetScale() const {
  if (state_.mapping == Mapping::TenthMillimetres) return {ppi_x_ / 254.0, ppi_y_ / 254.0};
  return state_.mapping == Mapping::Scaled ? state_.scale : TPointF{1, 1};
}

TPointF PainterCanvas::ToDeviceF(TPointF p) const {
  const TPointF scale = GetScale();
  return TPointF::Of(state_.origin) + TPointF{p.x * scale.x, p.y * scale.y * Downwards()};
}

TPoint PainterCanvas::ToDevice(TPoint p) const {
  if (state_.mapping == Mapping::Pixels) return {p.x + state_.origin.x, p.y + state_.origin.y};
  if (state_.mapping == Mapping::Scaled)
    return state_.origin + TPoint{Rounded(p.x * state_.scale.x), Rounded(p.y * state_.scale.y)};
  return {state_.origin.x + MulDiv(p.x, ppi_x_, 254), state_.origin.y - MulDiv(p.y, ppi_y_, 254)};
}

TPoint PainterCanvas::FromDevice(TPoint p) const {
  if (state_.mapping == Mapping::Pixels) return {p.x - state_.origin.x, p.y - state_.origin.y};
  if (state_.mapping == Mapping::Scaled)
    return {Rounded((p.x - state_.origin.x) / state_.scale.x), Rounded((p.y - state_.origin.y) / state_.scale.y)};
  return {MulDiv(p.x - state_.origin.x, 254, ppi_x_), -MulDiv(p.y - state_.origin.y, 254, ppi_y_)};
}

QRect PainterCanvas::DeviceRect(const TRect& rect) const {
  const TPoint a = ToDevice(rect.TopLeft());
  const TPoint b = ToDevice(rect.BottomRight());
  return QRect(std::min(a.x, b.x), std::min(a.y, b.y), std::abs(b.x - a.x), std::abs(b.y - a.y));
}

// ---- Clipping ----
TRect PainterCanvas::ClipRect() const {
  const QRect r = state_.clip.area.boundingRect();
  const TPoint a = FromDevice({r.left(), r.top()});
  const TPoint b = FromDevice({r.right() + 1, r.bottom() + 1});
  return {a.x, a.y, b.x, b.y};
}

void PainterCanvas::SendClip(const Clip& clip) {
  // Qt takes an empty region for "no clipping".
  painter_.setClipRegion(clip.area.isEmpty() ? QRegion(-9, -9, 1, 1) : clip.area);
  if (clip.area.isEmpty()) return;
  // It works out every row of a path, also those far outside the picture.
  constexpr int kNear = 1000;
  QPainterPath near;
  near.addRect(clip.area.boundingRect().adjusted(-kNear, -kNear, kNear, kNear));
  for (const auto& path : clip.paths) {
    const QPainterPath whole = ToQPath(*path);
    const bool reaches_far = !near.boundingRect().contains(whole.controlPointRect());
    painter_.setClipPath(reaches_far ? whole.intersected(near) : whole, Qt::IntersectClip);
  }
}

void PainterCanvas::NarrowClip(TPath device_path) {
  const QRectF bounds = ToQPath(device_path).controlPointRect();
  if (device_path.IsRect()) {
    state_.clip.area &= QRect(bounds.topLeft().toPoint(), bounds.bottomRight().toPoint() - QPoint(1, 1));
    return;
  }
  state_.clip.area &= bounds.toAlignedRect();
  state_.clip.paths.push_back(std::make_shared<TPath>(std::move(device_path)));
}

void PainterCanvas::IntersectClipPath(const TPath& path) {
  NarrowClip(DevicePath(path));
  ApplyClip();
}

void PainterCanvas::ResetClip() {
  state_.clip = state_.fixed_clip;
  ApplyClip();
}

void PainterCanvas::IntersectClipRect(const TRect& rect) {
  state_.clip.area &= DeviceRect(rect);
  ApplyClip();
}

void PainterCanvas::ExcludeClipRect(const TRect& rect) {
  state_.clip.area -= DeviceRect(rect);
  ApplyClip();
}

void PainterCanvas::Save() { saved_.push_back(state_); }

void PainterCanvas::Restore() {
  if (saved_.empty()) return;
  const State left = std::exchange(state_, std::move(saved_.back()));
  saved_.pop_back();
  if (left.smoothing != state_.smoothing) SetSmoothing(state_.smoothing);
  if (left.clip != state_.clip) ApplyClip();
}

// ---- Fills ----
QBrush PainterCanvas::FillBrush() const {
  return ToQBrush({brush_.GetColor(), brush_.GetStyle(), brush_.GetOpacity()});
}

void PainterCanvas::Fill(const QRect& rect, const QBrush& brush) {
  // Far outside the picture the raster engine's coordinates overflow.
  const QRect visible = rect & state_.clip.area.boundingRect();
  if (visible.isEmpty() || brush.style() == Qt::NoBrush) return;
  if (brush.style() == Qt::SolidPattern)
    painter_.fillRect(visible, brush.color());
  else
    painter_.fillRect(visible, brush);
}

void PainterCanvas::FillRect(const TRect& rect) {
  const Stroke stroke(*this);
  Fill(DeviceRect(rect), FillBrush());
}

void PainterCanvas::InvertRect(const TRect& rect) {
  if (Vector()) return;
  const Stroke stroke(*this);
  painter_.setCompositionMode(QPainter::RasterOp_SourceXorDestination);
  Fill(DeviceRect(rect), Qt::white);
}

void PainterCanvas::FrameRect(const TRect& rect) {
  const Stroke stroke(*this);
  const QRect r = DeviceRect(rect);
  if (r.isEmpty()) return;
  const QBrush brush(ToQColor(brush_.GetColor(), brush_.GetOpacity()));
  Fill({r.left(), r.top(), r.width(), 1}, brush);
  Fill({r.left(), r.bottom(), r.width(), 1}, brush);
  Fill({r.left(), r.top() + 1, 1, r.height() - 2}, brush);
  Fill({r.right(), r.top() + 1, 1, r.height() - 2}, brush);
}

void PainterCanvas::GradientFill(const TRect& rect, TColor from, TColor to, bool vertical) {
  const Stroke stroke(*this);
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
  const Stroke stroke(*this);
  const TPoint p = ToDevice({x, y});
  Fill({p.x, p.y, 1, 1}, ToQColor(color));
}

}  // namespace quillbox
