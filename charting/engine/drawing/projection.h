#pragma once

#include "charting/engine/core/published.h"
#include "charting/engine/drawing/geometry.h"

namespace quillbox::chart {

class TView3DOptions : public TChartPart {
  CHART_CLASS
  using TChartPart::TChartPart;
  // Any angle is taken and drawn; 360 and 0 look straight at the front.
  CHART_VALUE(int, Rotation, 345)
  CHART_VALUE(int, Elevation, 345)
  CHART_RANGE(int, Zoom, 100, 1, 5000)
  CHART_RANGE(int, HorizOffset, 0, -100'000, 100'000)
  CHART_RANGE(int, VertOffset, 0, -100'000, 100'000)
  CHART_RANGE(int, Perspective, 15, 0, 100)
  CHART_VALUE(bool, Orthogonal, true)  // the front stays flat and depth runs off at OrthoAngle
  CHART_RANGE(int, OrthoAngle, 45, 0, 90)
  CHART_VALUE(bool, ZoomText, false)
};

// From the chart's box (the plot rectangle with a depth) to the picture.
class Projection {
 public:
  Projection() = default;
  explicit Projection(const Rect& plot) : plot_(plot) {}  // flat
  Projection(const Rect& plot, double depth, const TView3DOptions& view);

  // How far the back of an orthogonal box lies to the right of and above its front.
  static Point OrthogonalShift(double depth, const TView3DOptions& view);

  bool Is3D() const { return kind_ != Kind::Flat; }
  bool IsTurned() const { return kind_ == Kind::Turned; }
  const Rect& Plot() const { return plot_; }
  double Depth() const { return depth_; }
  double TextScale() const { return text_scale_; }
  double Scale() const { return scale_; }

  Point Project(Point3 p) const;
  Point3 Eye() const { return eye_; }  // far away without perspective
  bool Faces(Point3 on_face, Point3 outward) const { return Dot(eye_ - on_face, outward) > 0; }
  double Distance(Point3 p) const;  // along the line of sight; larger is farther
  // The sides of the box as the viewer has them.
  double NearZ() const { return eye_.z > depth_ ? depth_ : 0; }
  double FarZ() const { return depth_ - NearZ(); }
  bool SeesLeftFromOutside() const { return Is3D() && eye_.x < plot_.left; }
  std::vector<Point> Outline(double margin = 0) const;

 private:
  enum class Kind { Flat, Orthogonal, Turned };
  void Turn(int rotation, int elevation);
  double FillingScale(int rotation, int elevation);
  double FittedScale(int zoom);

  Kind kind_ = Kind::Flat;
  Rect plot_;
  double depth_ = 0, scale_ = 1, text_scale_ = 1;
  Point offset_, shift_;
  Point3 centre_, right_{1, 0, 0}, down_{0, 1, 0}, away_{0, 0, 1};
  Point3 eye_{0, 0, -1e9};
  double eye_distance_ = 1e9;
};

}  // namespace quillbox::chart
