#pragma once

#include <functional>

#include "charting/engine/drawing/painter.h"
#include "charting/engine/drawing/projection.h"

namespace quillbox::chart {

class TChartSeries;

// A stretch of depth, from front to back.
struct Slab {
  double front = 0, back = 0;
  double Middle() const { return (front + back) / 2; }
  double Thickness() const { return back - front; }
};

// How the faces of a solid are drawn.
struct Material {
  Fill fill;
  Stroke edge;
  bool shaded = true;
  double contrast = 1;  // of its shades
};

// Where series draw: a painter behind a projection. Things are placed, and drawn from the farthest to
// the nearest; solids show only the faces that look at the viewer. In a flat view each is its front.
class Stage {
 public:
  Stage(Painter& painter, const Projection& projection) : painter(painter), view(projection) {}
  Painter& painter;
  const Projection& view;

  bool Is3D() const { return view.Is3D(); }
  Point Project(Point3 p) const { return view.Project(p); }
  std::vector<Point> Project(std::span<const Point> points, double z) const;

  // What `draw` draws belongs to the point with this index; -1 for the series as a whole.
  template <class Draw>
  void Place(Point3 centre, int index, Draw draw) {
    if (Is3D()) return Defer(centre, index, std::move(draw));
    draw();
    NoteHit(series_, index);
  }
  void BeginSeries(TChartSeries* series) { series_ = series; }
  // Layers: rows of solids on a grid. Cloud: small things anywhere in the box.
  enum class Order { Layers, Cloud };
  void DrawPlaced(Order order);

  struct Hit {
    TChartSeries* series = nullptr;
    int index = -1;
  };
  Hit FrontmostHit() const { return hit_; }  // of a painter that probes

  void Line(Point3 from, Point3 to, const Stroke& stroke) { painter.Line(Project(from), Project(to), stroke); }
  void Face(std::span<const Point3> corners, const Material& material);  // seen from both sides
  void Box(const Rect& front, Slab slab, const Material& material);
  void Prism(std::span<const Point> outline, Slab slab, const Material& material);
  // Between two parallel rings with as many corners each; a ring may have shrunk to a point.
  // A smooth one has no edges between its sides.
  void Frustum(std::span<const Point3> base, std::span<const Point3> top, const Material& material, bool smooth);

 private:
  struct Placed {
    Point3 centre;
    TChartSeries* series;
    int index;
    std::function<void()> draw;
  };
  void Defer(Point3 centre, int index, std::function<void()> draw);
  void NoteHit(TChartSeries* series, int index);
  void DrawFace(std::span<const Point3> corners, Point3 outward, const Material& material);

  std::vector<Placed> placed_;
  TChartSeries* series_ = nullptr;
  Hit hit_;
};

}  // namespace quillbox::chart
