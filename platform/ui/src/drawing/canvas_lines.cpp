#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <numbers>

#include "platform/ui/src/bridge.h"
#include "platform/ui/src/drawing/qt_canvas.h"
#include "platform/ui/src/drawing/qt_paths.h"

// Lines and the shapes that are outlined by them.
namespace quillbox {
namespace {

using metafile::DashPattern;

bool IsOn(std::span<const int> pattern, int phase) {
  int length = 0;
  for (const int part : pattern) length += part;
  phase %= length;
  bool on = true;
  for (const int part : pattern) {
    if (phase < part) return on;
    phase -= part;
    on = !on;
  }
  return on;
}

// Visits the pixels from `a` up to, not including, `b`.
template <class Visit>
void WalkLine(TPoint a, TPoint b, Visit visit) {
  const int dx = std::abs(b.x - a.x), dy = std::abs(b.y - a.y);
  const int step_x = a.x < b.x ? 1 : -1, step_y = a.y < b.y ? 1 : -1;
  const int length = std::max(dx, dy);
  int error = length / 2;
  for (int i = 0; i < length; ++i) {
    visit(a);
    error -= std::min(dx, dy);
    const bool both = error < 0;
    if (both) error += length;
    if (dx >= dy || both) a.x += step_x;
    if (dy > dx || both) a.y += step_y;
  }
}

}  // namespace

int PainterCanvas::PenWidth() const {
  return std::max(1, static_cast<int>(std::lround(pen_.GetWidth() * GetScale().x)));
}

QPen PainterCanvas::MakePen(int width) const {
  const TPenEndStyle end = width > 1 ? pen_.GetEndStyle() : esFlat;
  return ToQPen({pen_.GetColor(), 1.0 * width, pen_.GetStyle(), end, false, pen_.GetOpacity()});
}

QColor PainterCanvas::PenColor() const { return ToQColor(pen_.GetColor(), pen_.GetOpacity()); }

bool PainterCanvas::JoinedPen() const {
  return state_.smoothing || (PenWidth() > 1 && (pen_.GetOpacity() < kOpaque || pen_.GetEndStyle() != esRound));
}

void PainterCanvas::ApplyPenMode() {
  static constexpr QPainter::CompositionMode kModes[] = {
      QPainter::CompositionMode_SourceOver, QPainter::RasterOp_SourceXorDestination,
      QPainter::RasterOp_NotSourceXorDestination, QPainter::RasterOp_NotDestination};
  if (!Vector()) painter_.setCompositionMode(kModes[pen_.GetMode()]);
}

void PainterCanvas::TakePen(const QBrush& brush) {
  ApplyPenMode();
  painter_.setPen(MakePen(PenWidth()));
  painter_.setBrush(brush);
}

// A line one pixel wide, or any line along an axis: whole pixels everywhere. A wide
// pen is a square that is moved along the line, as long as no round end would show.
void PainterCanvas::Line(TPoint a, TPoint b) {
  if (a == b || !PenVisible()) return;
  const int width = PenWidth();
  const int half = width / 2;
  const QRect reach =
      QRect(QPoint(std::min(a.x, b.x), std::min(a.y, b.y)), QPoint(std::max(a.x, b.x), std::max(a.y, b.y)))
          .adjusted(-width, -width, width, width);
  const bool broken = !DashPattern(pen_.GetStyle()).empty();
  if (!reach.intersects(state_.clip.area.boundingRect())) {
    dash_phase_ += std::max(std::abs(a.x - b.x), std::abs(a.y - b.y));
    return;
  }
  const bool straight = a.x == b.x || a.y == b.y;
  constexpr int kWidestUnrounded = 3;
  if (straight && !broken && (width <= kWidestUnrounded || pen_.GetEndStyle() != esRound)) {
    // The end pixel is left out, on whichever side it lies.
    const int left = a.x <= b.x ? a.x : b.x + 1, top = a.y <= b.y ? a.y : b.y + 1;
    const int across = std::max(1, std::abs(b.x - a.x)), down = std::max(1, std::abs(b.y - a.y));
    QRect covered(left - half, top - half, across + width - 1, down + width - 1);
    if (pen_.GetEndStyle() == esFlat)
      covered = a.y == b.y ? QRect(left, top - half, across, width) : QRect(left - half, top, width, down);
    Fill(covered, PenColor());
  } else if (width == 1 && !Vector() && (straight || (WholePixels() && !state_.smoothing))) {
    ThinLine(a, b);
  } else {
    QPen pen = MakePen(width);
    if (broken) pen.setDashOffset(dash_phase_ / static_cast<double>(width));
    painter_.setPen(pen);
    const double shift = straight && width % 2 == 0 ? 0 : 0.5;
    painter_.drawLine(QPointF(a.x + shift, a.y + shift), QPointF(b.x + shift, b.y + shift));
    dash_phase_ += std::max(std::abs(a.x - b.x), std::abs(a.y - b.y));
  }
}

void PainterCanvas::ThinLine(TPoint a, TPoint b) {
  const auto pattern = DashPattern(pen_.GetStyle());
  const QColor color = PenColor();
  QRect run;  // neighbours in one row or column are filled together
  const auto flush = [&] {
    if (!run.isNull()) Fill(run, color);
    run = QRect();
  };
  WalkLine(a, b, [&](TPoint p) {
    if (!pattern.empty() && !IsOn(pattern, dash_phase_++)) return flush();
    const QRect pixel(p.x, p.y, 1, 1);
    const QRect joined = run | pixel;
    if (!run.isNull() && (joined.width() == 1 || joined.height() == 1)) {
      run = joined;
    } else {
      flush();
      run = pixel;
    }
  });
  flush();
}

void PainterCanvas::LineTo(int x, int y) {
  const Stroke stroke(*this);
  ApplyPenMode();
  Line(ToDevice(position_), ToDevice({x, y}));
  position_ = {x, y};
}

void PainterCanvas::Polyline(std::span<const TPoint> points) {
  const Stroke stroke(*this);
  if (JoinedPen()) {
    TPath path;
    for (const TPoint point : points) path.LineTo(TPointF::Of(point));
    return StrokePath(path);
  }
  dash_phase_ = 0;
  ApplyPenMode();
  for (size_t i = 1; i < points.size(); ++i) Line(ToDevice(points[i - 1]), ToDevice(points[i]));
}

void PainterCanvas::Polygon(std::span<const TPoint> points, bool winding) {
  const Stroke stroke(*this);
  if (points.size() < 2) return;
  if (state_.smoothing) {
    TPath path;
    path.Winding = winding;
    return DrawPath(path.AddPolygon(points));
  }
  QPolygon shape;
  for (const TPoint p : points) shape << ToQPoint(ToDevice(p));
  if (brush_.GetStyle() != bsClear && points.size() > 2) {
    painter_.setPen(Qt::NoPen);
    painter_.setBrush(FillBrush());
    painter_.drawPolygon(shape, winding ? Qt::WindingFill : Qt::OddEvenFill);
  }
  if (!PenVisible()) return;
  if (PenWidth() > 1) {
    TakePen(Qt::NoBrush);
    painter_.drawPolygon(QPolygonF(shape).translated(0.5, 0.5));
  } else {
    ApplyPenMode();
    dash_phase_ = 0;
    for (int i = 0; i < shape.size(); ++i) Line(FromQPoint(shape[i]), FromQPoint(shape[(i + 1) % shape.size()]));
  }
}

// ---- Rectangles ----
void PainterCanvas::Frame(const QRect& r, int width) {
  const int half = pen_.GetStyle() == psInsideFrame ? 0 : width / 2;
  const int left = r.left() - half, top = r.top() - half;
  const int right = r.right() + (pen_.GetStyle() == psInsideFrame ? 1 - width : -half);
  const int bottom = r.bottom() + (pen_.GetStyle() == psInsideFrame ? 1 - width : -half);
  if (DashPattern(pen_.GetStyle()).empty()) {
    const QColor color = PenColor();
    Fill({left, top, right - left + width, width}, color);
    if (bottom > top) Fill({left, bottom, right - left + width, width}, color);
    const int between = bottom - top - width;
    Fill({left, top + width, width, between}, color);
    if (right > left) Fill({right, top + width, width, between}, color);
    return;
  }
  dash_phase_ = 0;
  const TPoint corners[] = {
      {r.left(), r.top()}, {r.right(), r.top()}, {r.right(), r.bottom()}, {r.left(), r.bottom()}};
  for (int i = 0; i < 4; ++i) Line(corners[i], corners[(i + 1) % 4]);
}

void PainterCanvas::Rectangle(const TRect& rect) {
  const Stroke stroke(*this);
  const QRect r = DeviceRect(rect);
  if (r.isEmpty()) return;
  const bool plain = !PenVisible() || pen_.GetMode() == pmCopy;
  Fill(plain ? r : r.adjusted(1, 1, -1, -1), FillBrush());
  if (!PenVisible()) return;
  ApplyPenMode();
  Frame(r, PenWidth());
}

// Dots on every second pixel that show on light and dark grounds alike.
void PainterCanvas::DrawFocusRect(const TRect& rect) {
  const Stroke stroke(*this);
  const QRect r = DeviceRect(rect);
  if (r.width() < 2 || r.height() < 2) return;
  const TColor ground = GetPixel(rect.left, rect.top);
  const bool dark = ground != clNone && RedOf(ground) * 30 + GreenOf(ground) * 59 + BlueOf(ground) * 11 < 12800;
  const QColor color = dark ? QColor(255, 255, 255, 210) : QColor(0, 0, 0, 150);
  for (int x = r.left(); x <= r.right(); x += 2) {
    Fill({x, r.top(), 1, 1}, color);
    if (const int below = x + ((r.height() - 1) & 1); below <= r.right()) Fill({below, r.bottom(), 1, 1}, color);
  }
  for (int y = r.top() + 2; y < r.bottom(); y += 2) Fill({r.left(), y, 1, 1}, color);
  for (int y = r.top() + 1 + (r.width() & 1); y < r.bottom(); y += 2) Fill({r.right(), y, 1, 1}, color);
}

// ---- Round shapes. The painter's outline covers one pixel more than its rectangle. ----
QRectF PainterCanvas::Outline(const QRect& r) const {
  // On fine devices and with smoothing the outline's middle lies between the pixels.
  const double shift = WholePixels() && !state_.smoothing ? 0 : 0.5;
  return QRectF(r.left() + shift, r.top() + shift, r.width() - 1, r.height() - 1);
}

namespace {

// Sixteenths of a degree, anticlockwise from three o'clock.
int DirectionOf(const QRect& r, TPoint p) {
  const double x = p.x - (r.left() + r.width() / 2.0);
  const double y = (r.top() + r.height() / 2.0) - p.y;
  // On an ellipse the painter counts the angle of the circle that was stretched.
  const double angle = std::atan2(y / std::max(1, r.height()), x / std::max(1, r.width()));
  return static_cast<int>(std::lround(angle * 180 * 16 / std::numbers::pi));
}

int SpanOf(int from, int to) {
  const int span = (to - from) % (360 * 16);
  return span <= 0 ? span + 360 * 16 : span;
}

}  // namespace

void PainterCanvas::Ellipse(const TRect& rect) {
  const Stroke stroke(*this);
  const QRect r = DeviceRect(rect);
  if (r.isEmpty()) return;
  TakePen(FillBrush());
  if (PenVisible())
    painter_.drawEllipse(Outline(r));
  else
    painter_.drawEllipse(r);
}

void PainterCanvas::RoundRect(const TRect& rect, int rx, int ry) {
  const Stroke stroke(*this);
  const QRect r = DeviceRect(rect);
  if (r.isEmpty()) return;
  TakePen(FillBrush());
  painter_.drawRoundedRect(PenVisible() ? Outline(r) : QRectF(r), rx * GetScale().x / 2, ry * GetScale().y / 2);
}

void PainterCanvas::Arc(const TRect& rect, TPoint from, TPoint to) {
  const Stroke stroke(*this);
  const QRect r = DeviceRect(rect);
  const int start = DirectionOf(r, ToDevice(from));
  TakePen(Qt::NoBrush);
  painter_.drawArc(Outline(r), start, SpanOf(start, DirectionOf(r, ToDevice(to))));
}

void PainterCanvas::Pie(const TRect& rect, TPoint from, TPoint to) {
  const Stroke stroke(*this);
  const QRect r = DeviceRect(rect);
  const int start = DirectionOf(r, ToDevice(from));
  TakePen(FillBrush());
  painter_.drawPie(Outline(r), start, SpanOf(start, DirectionOf(r, ToDevice(to))));
}

}  // namespace quillbox
