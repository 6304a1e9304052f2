#include "charting/engine/drawing/stage.h"

#include <array>

namespace quillbox::chart {
namespace {

Point3 NormalOf(std::span<const Point3> corners) {
  Point3 normal;
  for (size_t i = 0; i < corners.size(); ++i) {
    const Point3 a = corners[i], b = corners[(i + 1) % corners.size()];
    normal = normal + Point3{(a.y - b.y) * (a.z + b.z), (a.z - b.z) * (a.x + b.x), (a.x - b.x) * (a.y + b.y)};
  }
  const double length = std::sqrt(Dot(normal, normal));
  return length > 0 ? normal * (1 / length) : normal;
}

Point3 CentreOf(std::span<const Point3> corners) {
  Point3 sum;
  for (const Point3 corner : corners) sum = sum + corner;
  return sum * (1.0 / static_cast<double>(corners.size()));
}

// The light comes from above: a front keeps its colour, a top is lighter, sides are darker.
double Darkness(Point3 normal) { return 0.26 * normal.x * normal.x + 0.2 * normal.y; }

}  // namespace

std::vector<Point> Stage::Project(std::span<const Point> points, double z) const {
  std::vector<Point> projected;
  projected.reserve(points.size());
  for (const Point p : points) projected.push_back(Project(AtDepth(p, z)));
  return projected;
}

void Stage::Defer(Point3 centre, int index, std::function<void()> draw) {
  placed_.push_back({{Bounded(centre.x), Bounded(centre.y), Bounded(centre.z)}, series_, index, std::move(draw)});
}

void Stage::NoteHit(TChartSeries* series, int index) {
  if (painter.TakeHit()) hit_ = {series, index};
}

void Stage::DrawPlaced(Order order) {
  const Point3 eye = view.Eye();
  std::vector<std::pair<std::array<double, 3>, size_t>> queue;
  queue.reserve(placed_.size());
  for (size_t i = 0; i < placed_.size(); ++i) {
    const Point3 off = placed_[i].centre - eye;
    if (order == Order::Layers)
      queue.push_back({{-std::abs(off.z), -std::abs(off.x), -std::abs(off.y)}, i});
    else
      queue.push_back({{-view.Distance(placed_[i].centre), 0, 0}, i});
  }
  std::sort(queue.begin(), queue.end());
  for (const auto& entry : queue) {
    const Placed& thing = placed_[entry.second];
    thing.draw();
    NoteHit(thing.series, thing.index);
  }
  placed_.clear();
}

void Stage::DrawFace(std::span<const Point3> corners, Point3 outward, const Material& material) {
  std::vector<Point> points;
  for (const Point3 corner : corners) points.push_back(Project(corner));
  const Fill fill = material.shaded ? material.fill.Shaded(Darkness(outward) * material.contrast) : material.fill;
  // Smoothed faces that meet leave a pale seam, unless each has an edge in its own colour.
  const bool seamless = !material.edge.Visible() && fill.opacity == kOpaque && !fill.gradient;
  painter.Polygon(points, fill, seamless ? Stroke{fill.color} : material.edge);
}

void Stage::Face(std::span<const Point3> corners, const Material& material) {
  const Point3 normal = NormalOf(corners);
  DrawFace(corners, view.Faces(corners[0], normal) ? normal : normal * -1, material);
}

void Stage::Box(const Rect& front, Slab slab, const Material& material) {
  if (Is3D())
    Prism(front.Corners(), slab, material);
  else
    painter.Rectangle(front, material.fill, material.edge);
}

void Stage::Prism(std::span<const Point> outline, Slab slab, const Material& material) {
  if (outline.empty()) return;
  if (!Is3D()) return painter.Polygon(outline, material.fill, material.edge);
  const double cap_z = view.Eye().z > slab.back ? slab.back : slab.front;
  std::vector<Point3> cap;
  for (const Point p : outline) cap.push_back(AtDepth(p, cap_z));
  const double turn = NormalOf(cap).z >= 0 ? 1 : -1;

  struct Side {
    std::array<Point3, 4> corners;
    Point3 outward;
    double distance;
  };
  std::vector<Side> sides;
  for (size_t i = 0; i < outline.size() && slab.Thickness() > 0; ++i) {
    const Point a = outline[i], b = outline[(i + 1) % outline.size()];
    const Point3 outward = AtDepth((b - a).Unit().Across() * -turn, 0);
    if (!view.Faces(AtDepth(a, slab.front), outward)) continue;
    sides.push_back({{AtDepth(a, slab.front), AtDepth(b, slab.front), AtDepth(b, slab.back), AtDepth(a, slab.back)},
                     outward,
                     Bounded(view.Distance(AtDepth((a + b) * 0.5, 0)))});
  }
  std::stable_sort(sides.begin(), sides.end(),
                   [](const Side& a, const Side& b) { return a.distance > b.distance; });
  constexpr size_t kRoundFrom = 16;  // corners; the sides of something round have no edges between them
  Material side_material = material;
  if (outline.size() >= kRoundFrom) side_material.edge = {};
  for (const Side& side : sides) DrawFace(side.corners, side.outward, side_material);
  if (view.Eye().z < slab.front || view.Eye().z > slab.back) DrawFace(cap, {0, 0, -1}, material);
}

void Stage::Frustum(std::span<const Point3> base, std::span<const Point3> top, const Material& material,
                    bool smooth) {
  const Point3 inside = (CentreOf(base) + CentreOf(top)) * 0.5;
  const auto draw_if_seen = [&](std::span<const Point3> corners, const Material& face) {
    Point3 outward = NormalOf(corners);
    if (Dot(CentreOf(corners) - inside, outward) < 0) outward = outward * -1;
    if (view.Faces(corners[0], outward)) DrawFace(corners, outward, face);
  };
  const Material side{material.fill, smooth ? Stroke{} : material.edge, material.shaded};
  std::vector<Point> seen;
  for (size_t i = 0; i < base.size(); ++i) {
    const size_t next = (i + 1) % base.size();
    const Point3 corners[] = {base[i], base[next], top[next], top[i]};
    draw_if_seen(corners, side);
    seen.insert(seen.end(), {Project(base[i]), Project(top[i])});
  }
  draw_if_seen(base, material);
  draw_if_seen(top, material);
  if (smooth) painter.Polygon(ConvexHull(std::move(seen)), {}, material.edge);
}

}  // namespace quillbox::chart
