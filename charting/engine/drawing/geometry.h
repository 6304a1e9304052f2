#pragma once

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>
#include <type_traits>
#include <utility>
#include <vector>

#include "platform/base/geometry.h"

// Places between the pixels, and the shapes made of them.
namespace quillbox::chart {

inline constexpr double kPi = std::numbers::pi;
constexpr double Radians(double degrees) { return degrees * kPi / 180; }

// A coordinate that takes whole numbers as well, so that they may stand in braces.
template <class T>
concept Number = std::is_arithmetic_v<T>;

struct Point {
  constexpr Point() = default;
  constexpr Point(Number auto px, Number auto py) : x(px), y(py) {}
  double x = 0, y = 0;
  friend Point operator+(Point a, Point b) { return {a.x + b.x, a.y + b.y}; }
  friend Point operator-(Point a, Point b) { return {a.x - b.x, a.y - b.y}; }
  friend Point operator*(Point a, double factor) { return {a.x * factor, a.y * factor}; }
  friend bool operator==(const Point&, const Point&) = default;
  double Length() const { return std::sqrt(x * x + y * y); }
  Point Unit() const { return Length() > 0 ? *this * (1 / Length()) : Point(); }
  Point Across() const { return {-y, x}; }
};
inline double Turn(Point a, Point b) { return a.x * b.y - a.y * b.x; }  // above 0 when b lies clockwise of a

// In the chart's box: x and y as on the screen, z away from the viewer.
struct Point3 {
  double x = 0, y = 0, z = 0;
  friend Point3 operator+(Point3 a, Point3 b) { return {a.x + b.x, a.y + b.y, a.z + b.z}; }
  friend Point3 operator-(Point3 a, Point3 b) { return {a.x - b.x, a.y - b.y, a.z - b.z}; }
  friend Point3 operator*(Point3 a, double factor) { return {a.x * factor, a.y * factor, a.z * factor}; }
  Point Flat() const { return {x, y}; }
};
inline Point3 AtDepth(Point p, double z) { return {p.x, p.y, z}; }
inline double Dot(Point3 a, Point3 b) { return a.x * b.x + a.y * b.y + a.z * b.z; }

struct Size {
  constexpr Size() = default;
  constexpr Size(Number auto w, Number auto h) : width(w), height(h) {}
  double width = 0, height = 0;
  friend bool operator==(const Size&, const Size&) = default;
  Size Turned(double degrees) const;  // of the upright rectangle around it
};

struct Insets {
  double left = 0, top = 0, right = 0, bottom = 0;
  void Include(const Insets& other);
};

struct Rect {
  double left = 0, top = 0, right = 0, bottom = 0;
  friend bool operator==(const Rect&, const Rect&) = default;

  static Rect At(Point corner, Size size) {
    return {corner.x, corner.y, corner.x + size.width, corner.y + size.height};
  }
  static Rect Around(Point centre, Size size) { return At(centre - Point(size.width, size.height) * 0.5, size); }
  static Rect Between(Point a, Point b) {
    return {std::min(a.x, b.x), std::min(a.y, b.y), std::max(a.x, b.x), std::max(a.y, b.y)};
  }
  static Rect Of(const TRect& r) { return Between({r.left, r.top}, {r.right, r.bottom}); }
  double Width() const { return right - left; }
  double Height() const { return bottom - top; }
  Size GetSize() const { return {Width(), Height()}; }
  Point Centre() const { return {(left + right) / 2, (top + bottom) / 2}; }
  bool Empty() const { return !(right > left && bottom > top); }
  bool Contains(Point p) const { return p.x >= left && p.x <= right && p.y >= top && p.y <= bottom; }
  bool Overlaps(const Rect& o) const {
    return left < o.right && o.left < right && top < o.bottom && o.top < bottom;
  }
  Rect Grown(double dx, double dy) const { return {left - dx, top - dy, right + dx, bottom + dy}; }
  Rect Grown(double d) const { return Grown(d, d); }
  Rect Moved(Point by) const { return {left + by.x, top + by.y, right + by.x, bottom + by.y}; }
  Rect Without(const Insets& insets) const;  // never turns inside out
  Rect Rounded() const { return {std::round(left), std::round(top), std::round(right), std::round(bottom)}; }
  Rect MovedInto(const Rect& room) const {
    return At({std::max(room.left, std::min(left, room.right - Width())),
               std::max(room.top, std::min(top, room.bottom - Height()))},
              GetSize());
  }
  Point Nearest(Point p) const {
    return {std::max(left, std::min(p.x, right)), std::max(top, std::min(p.y, bottom))};
  }
  std::vector<Point> Corners() const { return {{left, top}, {right, top}, {right, bottom}, {left, bottom}}; }
};

// Any number, not-a-number too, as a coordinate that every canvas can take.
inline double Bounded(double value) {
  constexpr double kFar = 1e6;
  return value > -kFar ? std::min(value, kFar) : -kFar;
}
inline int ToPixel(double value) { return static_cast<int>(std::floor(Bounded(value) + 0.5)); }
inline TPoint ToPixel(Point p) { return {ToPixel(p.x), ToPixel(p.y)}; }
inline TRect ToPixels(const Rect& r) {
  return {ToPixel(r.left), ToPixel(r.top), ToPixel(r.right), ToPixel(r.bottom)};
}

Rect BoundsOf(std::span<const Point> points);
bool PolygonContains(std::span<const Point> polygon, Point p);
double DistanceToSegment(Point p, Point a, Point b);
std::vector<Point> ConvexHull(std::vector<Point> points);
// Angles in degrees, anticlockwise from three o'clock; both ends are among the points.
Point OnEllipse(Point centre, Size radii, double degrees);
std::vector<Point> ArcPoints(Point centre, Size radii, double from, double to);
std::vector<Point> ArrowOutline(Point from, Point tip, double head_width, double head_length, double shaft_width);

}  // namespace quillbox::chart
