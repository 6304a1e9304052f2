#include "charting/engine/drawing/projection.h"

namespace quillbox::chart {
namespace {
constexpr double kFarAway = 1e9;
}

CHART_TABLE(TView3DOptions, TPersistent, PUBLISH(Rotation), PUBLISH(Elevation), PUBLISH(Zoom), PUBLISH(HorizOffset),
            PUBLISH(VertOffset), PUBLISH(Perspective), PUBLISH(Orthogonal), PUBLISH(OrthoAngle), PUBLISH(ZoomText))

Point Projection::OrthogonalShift(double depth, const TView3DOptions& view) {
  const double angle = Radians(view.GetOrthoAngle());
  return {depth * std::cos(angle), -depth * std::sin(angle)};
}

Projection::Projection(const Rect& plot, double depth, const TView3DOptions& view)
    : kind_(view.GetOrthogonal() ? Kind::Orthogonal : Kind::Turned), plot_(plot), depth_(depth) {
  centre_ = AtDepth(plot.Centre(), depth / 2);
  if (view.GetZoomText()) text_scale_ = view.GetZoom() / 100.0;
  if (kind_ == Kind::Orthogonal) {
    shift_ = OrthogonalShift(1, view);
    away_ = {-shift_.x, -shift_.y, 1};
    eye_ = centre_ - away_ * kFarAway;
    scale_ = view.GetZoom() / 100.0;
  } else {
    // At the strongest perspective the eye is one diagonal away from the centre: never inside the box.
    const double diagonal = std::max(1.0, std::hypot(plot.Width(), plot.Height(), depth));
    if (view.GetPerspective() > 0) eye_distance_ = diagonal * 100 / view.GetPerspective();
    // At a steep angle the box shrinks rather than be cut off. That bound gives way as the user zooms in.
    const double usual = FittedScale(view.GetZoom()), beyond = std::max(1.0, view.GetZoom() / 100.0);
    scale_ = std::min(usual, FillingScale(view.GetRotation(), view.GetElevation()) * beyond * beyond);
  }
  offset_ = {view.GetHorizOffset(), view.GetVertOffset()};
}

void Projection::Turn(int rotation, int elevation) {
  const double yaw = -Radians(rotation % 360), pitch = -Radians(elevation % 360);
  const Point3 level_away{-std::sin(yaw), 0, std::cos(yaw)};
  right_ = {std::cos(yaw), 0, std::sin(yaw)};
  away_ = level_away * std::cos(pitch) + Point3{0, std::sin(pitch), 0};
  down_ = Point3{0, std::cos(pitch), 0} - level_away * std::sin(pitch);
  eye_ = centre_ - away_ * eye_distance_;
}

// Turns the box, which is not scaled yet, and returns the scale at which it just fills its rectangle.
double Projection::FillingScale(int rotation, int elevation) {
  Turn(rotation, elevation);
  if (plot_.Empty()) return 1;
  const Rect seen = BoundsOf(Outline());
  const Point centre = plot_.Centre();
  const double half_width = std::max(centre.x - seen.left, seen.right - centre.x);
  const double half_height = std::max(centre.y - seen.top, seen.bottom - centre.y);
  return std::min(plot_.Width() / 2 / half_width, plot_.Height() / 2 / half_height);
}

// At 100 percent the box fills its rectangle when it is seen from a usual angle. Small zooms are taken
// as they are.
double Projection::FittedScale(int zoom) {
  constexpr int kUsualRotation = 338, kUsualElevation = 342;
  constexpr double kKneeZoom = 75;
  const double fit = FillingScale(kUsualRotation, kUsualElevation);
  const double knee = std::min(kKneeZoom / 100, 0.95 * fit);
  if (zoom <= kKneeZoom) return knee * zoom / kKneeZoom;
  if (zoom <= 100) return knee + (fit - knee) * (zoom - kKneeZoom) / (100 - kKneeZoom);
  return fit * zoom / 100;
}

Point Projection::Project(Point3 p) const {
  if (kind_ == Kind::Flat) return p.Flat();
  const Point centre = centre_.Flat();
  if (kind_ == Kind::Orthogonal) return centre + (p.Flat() + shift_ * p.z - centre) * scale_ + offset_;
  const Point3 from_centre = p - centre_;
  const double distance = std::max(eye_distance_ + Dot(from_centre, away_), eye_distance_ / 10);
  return centre + Point(Dot(from_centre, right_), Dot(from_centre, down_)) * (scale_ * eye_distance_ / distance) +
         offset_;
}

double Projection::Distance(Point3 p) const { return Dot(p - centre_, away_); }

std::vector<Point> Projection::Outline(double margin) const {
  if (!Is3D()) return plot_.Grown(margin).Corners();
  std::vector<Point> corners;
  for (const Point corner : plot_.Grown(margin).Corners())
    for (const double z : {-margin, depth_ + margin}) corners.push_back(Project(AtDepth(corner, z)));
  return ConvexHull(std::move(corners));
}

}  // namespace quillbox::chart
