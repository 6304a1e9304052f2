#include "platform/ui/path.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace quillbox {

TPath& TPath::MoveTo(TPointF to) {
  figure_start_ = steps_.size();
  steps_.push_back({Kind::Move, to});
  return *this;
}

TPath& TPath::LineTo(TPointF to) {
  if (!Open()) return MoveTo(to);
  steps_.push_back({Kind::Line, to});
  return *this;
}

TPath& TPath::CurveTo(TPointF first_control, TPointF second_control, TPointF to) {
  if (!Open()) MoveTo(first_control);
  steps_.push_back({Kind::Control, first_control});
  steps_.push_back({Kind::Control, second_control});
  steps_.push_back({Kind::Curve, to});
  return *this;
}

TPath& TPath::ArcTo(const TRectF& bounds, double start_degrees, double sweep_degrees) {
  if (!std::isfinite(start_degrees) || !std::isfinite(sweep_degrees)) return *this;
  constexpr double kRadians = std::numbers::pi / 180;
  const double rx = std::abs(bounds.Width()) / 2, ry = std::abs(bounds.Height()) / 2;
  const auto place = [&](double a) { return bounds.Center() + TPointF{rx * std::cos(a), -ry * std::sin(a)}; };
  const auto heading = [&](double a) { return TPointF{-rx * std::sin(a), -ry * std::cos(a)}; };

  // One curve follows a quarter of an ellipse closely enough.
  const double sweep = std::clamp(sweep_degrees, -360.0, 360.0);
  const int pieces = static_cast<int>(std::ceil(std::abs(sweep) / 90));
  double angle = start_degrees * kRadians;
  LineTo(place(angle));
  for (int i = 0; i < pieces; ++i) {
    const double next = angle + sweep * kRadians / pieces;
    const double reach = 4.0 / 3 * std::tan((next - angle) / 4);
    CurveTo(place(angle) + heading(angle) * reach, place(next) - heading(next) * reach, place(next));
    angle = next;
  }
  return *this;
}

TPath& TPath::Close() {
  if (Open()) steps_.push_back({Kind::Close, steps_[figure_start_].to});
  return *this;
}

TPath& TPath::AddPolyline(std::span<const TPointF> points) {
  if (points.empty()) return *this;
  MoveTo(points.front());
  for (const TPointF point : points.subspan(1)) LineTo(point);
  return *this;
}

TPath& TPath::AddPolygon(std::span<const TPointF> points) {
  return points.empty() ? *this : AddPolyline(points).Close();
}

TPath& TPath::AddPolygon(std::span<const TPoint> points) {
  std::vector<TPointF> corners;
  corners.reserve(points.size());
  for (const TPoint point : points) corners.push_back(TPointF::Of(point));
  return AddPolygon(corners);
}

TPath& TPath::AddRect(const TRectF& r) {
  const TPointF corners[] = {{r.left, r.top}, {r.right, r.top}, {r.right, r.bottom}, {r.left, r.bottom}};
  return AddPolygon(corners);
}

TPath& TPath::AddRoundRect(const TRectF& rect, double radius_x, double radius_y) {
  const auto [left, right] = std::minmax(rect.left, rect.right);
  const auto [top, bottom] = std::minmax(rect.top, rect.bottom);
  const double across = std::min(2 * std::abs(radius_x), right - left);
  const double down = std::min(2 * std::abs(radius_y), bottom - top);
  MoveTo({right, top + down / 2});
  ArcTo({right - across, top, right, top + down}, 0, 90);
  ArcTo({left, top, left + across, top + down}, 90, 90);
  ArcTo({left, bottom - down, left + across, bottom}, 180, 90);
  ArcTo({right - across, bottom - down, right, bottom}, 270, 90);
  return Close();
}

TPath& TPath::AddEllipse(const TRectF& bounds) {
  return MoveTo({std::max(bounds.left, bounds.right), bounds.Center().y}).ArcTo(bounds, 0, 360).Close();
}

TPath& TPath::AddPie(const TRectF& bounds, double start_degrees, double sweep_degrees) {
  return MoveTo(bounds.Center()).ArcTo(bounds, start_degrees, sweep_degrees).Close();
}

TPath& TPath::Add(const TPath& other) {
  if (other.Empty()) return *this;
  figure_start_ = steps_.size() + other.figure_start_;
  steps_.insert(steps_.end(), other.steps_.begin(), other.steps_.end());
  return *this;
}

TRectF TPath::Bounds() const {
  if (Empty()) return {};
  const TPointF first = steps_.front().to;
  TRectF r{first.x, first.y, first.x, first.y};
  for (const Step& step : steps_) {
    r = {std::min(r.left, step.to.x), std::min(r.top, step.to.y), std::max(r.right, step.to.x),
         std::max(r.bottom, step.to.y)};
  }
  return r;
}

bool TPath::IsRect() const {
  if (steps_.size() != 5 || steps_[4].to != steps_[0].to) return false;
  for (size_t i = 1; i < 4; ++i)
    if (steps_[i].kind != Kind::Line) return false;
  const TPointF a = steps_[0].to, b = steps_[1].to, c = steps_[2].to, d = steps_[3].to;
  return (a.y == b.y && b.x == c.x && c.y == d.y && d.x == a.x) ||
         (a.x == b.x && b.y == c.y && c.x == d.x && d.y == a.y);
}

}  // namespace quillbox
