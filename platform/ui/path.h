#pragma once

#include <span>
#include <vector>

#include "platform/base/colors.h"
#include "platform/base/geometry.h"

// Shapes whose corners may lie between the pixels.
namespace quillbox {

struct TPointF {
  double x = 0;
  double y = 0;
  static TPointF Of(TPoint p) { return {static_cast<double>(p.x), static_cast<double>(p.y)}; }
  friend bool operator==(const TPointF&, const TPointF&) = default;
  friend TPointF operator+(TPointF a, TPointF b) { return {a.x + b.x, a.y + b.y}; }
  friend TPointF operator-(TPointF a, TPointF b) { return {a.x - b.x, a.y - b.y}; }
  friend TPointF operator*(TPointF a, double factor) { return {a.x * factor, a.y * factor}; }
};

struct TRectF {
  double left = 0;
  double top = 0;
  double right = 0;
  double bottom = 0;
  static TRectF Of(const TRect& r) { return {1.0 * r.left, 1.0 * r.top, 1.0 * r.right, 1.0 * r.bottom}; }
  double Width() const { return right - left; }
  double Height() const { return bottom - top; }
  TPointF Center() const { return {(left + right) / 2, (top + bottom) / 2}; }
  friend bool operator==(const TRectF&, const TRectF&) = default;
};

// Figures of straight and curved lines: to be drawn, filled or clipped to.
class TPath {
 public:
  // A curve is three steps: two of Control, then one of Curve.
  enum class Kind : unsigned char { Move, Line, Control, Curve, Close };
  struct Step {
    Kind kind = Kind::Move;
    TPointF to;
  };

  TPath& MoveTo(TPointF to);
  TPath& LineTo(TPointF to);  // begins a figure when there is none
  TPath& CurveTo(TPointF first_control, TPointF second_control, TPointF to);
  // A line to the start of an arc of the ellipse in `bounds`, then the arc. Degrees
  // run from three o'clock towards smaller y; a negative sweep goes the other way.
  TPath& ArcTo(const TRectF& bounds, double start_degrees, double sweep_degrees);
  TPath& Close();

  // Figures of their own.
  TPath& AddPolyline(std::span<const TPointF> points);
  TPath& AddPolygon(std::span<const TPointF> points);
  TPath& AddPolygon(std::span<const TPoint> points);
  TPath& AddRect(const TRectF& rect);
  TPath& AddRoundRect(const TRectF& rect, double radius_x, double radius_y);
  TPath& AddEllipse(const TRectF& bounds);
  TPath& AddPie(const TRectF& bounds, double start_degrees, double sweep_degrees);
  TPath& Add(const TPath& other);

  bool Empty() const { return steps_.empty(); }
  std::span<const Step> Steps() const { return steps_; }
  TRectF Bounds() const;  // of its points, those that steer curves included
  bool IsRect() const;    // nothing but one upright rectangle

  template <class Map>
  TPath Mapped(const Map& map) const {
    TPath result = *this;
    for (Step& step : result.steps_) step.to = map(step.to);
    return result;
  }

  bool Winding = false;  // where figures overlap: inside as well, or inside and outside in turn

 private:
  bool Open() const { return !steps_.empty() && steps_.back().kind != Kind::Close; }
  std::vector<Step> steps_;
  size_t figure_start_ = 0;
};

// Colours that run into each other along the line between two points, or in circles
// around the first that reach the second.
struct TGradient {
  enum class Kind { Linear, Radial };
  Kind kind = Kind::Linear;
  TPointF from, to;
  std::vector<TColor> colors;  // evenly spaced
  int opacity = 255;
};

}  // namespace quillbox
