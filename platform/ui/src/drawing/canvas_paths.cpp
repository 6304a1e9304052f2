// Shapes between the pixels.
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/drawing/qt_canvas.h"
#include "platform/ui/src/drawing/qt_paths.h"

namespace quillbox {

TPath PainterCanvas::DevicePath(const TPath& path) const {
  return path.Mapped([this](TPointF p) { return ToDeviceF(p); });
}

void PainterCanvas::PaintPath(const TPath& path, bool stroked, bool filled) {
  const Stroke stroke(*this);
  stroked = stroked && PenVisible();
  QPainterPath shape = ToQPath(DevicePath(path));
  if (stroked && PenWidth() % 2 == 1 && (state_.smoothing || !WholePixels())) shape.translate(0.5, 0.5);
  if (filled) painter_.fillPath(shape, FillBrush());
  if (!stroked) return;
  QPen pen = MakePen(PenWidth());
  pen.setJoinStyle(pen_.GetEndStyle() == esRound ? Qt::RoundJoin : Qt::MiterJoin);
  ApplyPenMode();
  painter_.strokePath(shape, pen);
}

void PainterCanvas::FillGradient(const TPath& path, const TGradient& gradient) {
  if (gradient.colors.empty()) return;
  const Stroke stroke(*this);
  const QLineF line(ToQPointF(ToDeviceF(gradient.from)), ToQPointF(ToDeviceF(gradient.to)));
  QGradient colors = QLinearGradient(line.p1(), line.p2());
  if (gradient.kind == TGradient::Kind::Radial) colors = QRadialGradient(line.p1(), line.length());
  const double last = std::max(1.0, static_cast<double>(gradient.colors.size()) - 1);
  for (size_t i = 0; i < gradient.colors.size(); ++i)
    colors.setColorAt(static_cast<double>(i) / last, ToQColor(gradient.colors[i], gradient.opacity));
  painter_.fillPath(ToQPath(DevicePath(path)), colors);
}

void PainterCanvas::SetSmoothing(bool on) {
  state_.smoothing = on;
  painter_.setRenderHint(QPainter::Antialiasing, on);
}

}  // namespace quillbox
