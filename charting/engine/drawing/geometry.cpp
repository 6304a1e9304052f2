#include "charting/engine/drawing/geometry.h"

namespace quillbox::chart {

Size Size::Turned(double degrees) const {
  if (degrees == 0) return *this;
  const double cos = std::abs(std::cos(Radians(degrees))), sin = std::abs(std::sin(Radians(degrees)));
  return {width * cos + height * sin, width * sin + height * cos};
}

void Insets::Include(const Insets& other) {
  *this = {std::max(left, other.left), std::max(top, other.top), std::max(right, other.right),
           std::max(bottom, other.bottom)};
}

Rect Rect::Without(const Insets& insets) const {
  Rect rest{left + insets.left, top + insets.top, right - insets.right, bottom - insets.bottom};
  if (rest.right < rest.left) rest.left = rest.right = Centre().x;
  if (rest.bottom < rest.top) rest.top = rest.bottom = Centre().y;
  return rest;
}

Rect BoundsOf(std::span<const Point> points) {
  if (points.empty()) return {};
  Rect bounds = Rect::At(points[0], {});
  for (const Point p : points)
    bounds = {std::min(bounds.left, p.x), std::min(bounds.top, p.y), std::max(bounds.right, p.x),
              std::max(bounds.bottom, p.y)};
  return bounds;
}

bool PolygonContains(std::span<const Point> polygon, Point p) {
  bool inside = false;
  for (size_t i = 0; i < polygon.size(); ++i) {
    const Point a = polygon[i], b = polygon[(i + 1) % polygon.size()];
    if ((a.y > p.y) != (b.y > p.y) && p.x < a.x + (p.y - a.y) / (b.y - a.y) * (b.x - a.x)) inside = !inside;
  }
  return inside;
}

double DistanceToSegment(Point p, Point a, Point b) {
  const Point along = b - a;
  const double square = along.x * along.x + along.y * along.y;
  const double share =
      square > 0 ? std::clamp(((p.x - a.x) * along.x + (p.y - a.y) * along.y) / square, 0.0, 1.0) : 0;
  return (p - (a + along * share)).Length();
}

std::vector<Point> ConvexHull(std::vector<Point> points) {
  if (points.size() < 3) return points;
  for (Point& p : points) p = {Bounded(p.x), Bounded(p.y)};
  std::sort(points.begin(), points.end(), [](Point a, Point b) { return a.x != b.x ? a.x < b.x : a.y < b.y; });
  std::vector<Point> hull;
  for (int half = 0; half < 2; ++half) {
    const size_t start = hull.size();
    for (const Point p : points) {
      while (hull.size() >= start + 2 && Turn(hull.back() - hull[hull.size() - 2], p - hull.back()) <= 0)
        hull.pop_back();
      hull.push_back(p);
    }
    hull.pop_back();
    std::reverse(points.begin(), points.end());
  }
  return hull;
}

Point OnEllipse(Point centre, Size radii, double degrees) {
  return centre + Point(radii.width * std::cos(Radians(degrees)), -radii.height * std::sin(Radians(degrees)));
}

std::vector<Point> ArcPoints(Point centre, Size radii, double from, double to) {
  constexpr double kDegreesPerStep = 2;
  const int steps = std::clamp(ToPixel(std::abs(to - from) / kDegreesPerStep), 1, 360);
  std::vector<Point> points;
  for (int i = 0; i <= steps; ++i) points.push_back(OnEllipse(centre, radii, from + (to - from) * i / steps));
  return points;
}

std::vector<Point> ArrowOutline(Point from, Point tip, double head_width, double head_length, double shaft_width) {
  const Point along = (tip - from).Unit();
  const Point neck = tip - along * std::min(head_length, (tip - from).Length());
  const Point shaft = along.Across() * (shaft_width / 2), head = along.Across() * (head_width / 2);
  return {from + shaft, neck + shaft, neck + head, tip, neck - head, neck - shaft, from - shaft};
}

}  // namespace quillbox::chart
