#include <map>

#include "charting/engine/series/grid_series.h"

namespace quillbox::chart {

CHART_TABLE(TCustomTriSurfaceSeries, TCustom3DPaletteSeries, PUBLISH_PART(Border))
CHART_TABLE(TTriSurfaceSeries, TCustomTriSurfaceSeries)

namespace {

using Triangle = std::array<int, 3>;
using EdgeCounts = std::map<std::pair<int, int>, int>;

void CountEdges(const Triangle& triangle, EdgeCounts& edges) {
  for (size_t i = 0; i < triangle.size(); ++i)
    ++edges[std::minmax(triangle[i], triangle[(i + 1) % triangle.size()])];
}

struct Circumscribed {
  Triangle corners;
  Point centre;
  double radius;
};

Circumscribed Circumscribe(const std::vector<Point>& points, const Triangle& corners) {
  const Point a = points[corners[0]], b = points[corners[1]] - a, c = points[corners[2]] - a;
  const double b2 = b.x * b.x + b.y * b.y, c2 = c.x * c.x + c.y * c.y;
  const Point centre = Point(c.y * b2 - b.y * c2, b.x * c2 - c.x * b2) * (0.5 / (b.x * c.y - b.y * c.x));
  return {corners, a + centre, centre.Length()};
}

// Delaunay's triangles of different points in the unit square, sorted by x. Each new point removes the
// triangles whose circles hold it, and is joined to the rim of the hole.
std::vector<Triangle> Triangulate(std::vector<Point> points) {
  constexpr double kFar = 200;
  const int count = static_cast<int>(points.size());
  points.insert(points.end(), {{-kFar, -kFar}, {kFar, -kFar}, {0.5, kFar}});
  std::vector<Circumscribed> open{Circumscribe(points, {count, count + 1, count + 2})};
  std::vector<Triangle> done;
  // Rounding could spoil a hole's rim; a plane never has more triangles than this.
  for (int i = 0; i < count && open.size() + done.size() < 4 * points.size(); ++i) {
    EdgeCounts edges;
    std::erase_if(open, [&](const Circumscribed& circle) {
      const Point off = points[i] - circle.centre;
      if (off.x > circle.radius)
        done.push_back(circle.corners);
      else if (!(off.Length() >= circle.radius * (1 - 1e-12)))
        CountEdges(circle.corners, edges);
      else
        return false;
      return true;
    });
    for (const auto& edge : edges)
      if (edge.second == 1) open.push_back(Circumscribe(points, {edge.first.first, edge.first.second, i}));
  }
  for (const Circumscribed& circle : open) done.push_back(circle.corners);
  std::erase_if(done, [count](const Triangle& t) { return std::max({t[0], t[1], t[2]}) >= count; });
  return done;
}

}  // namespace

const std::vector<std::array<int, 3>>& TCustomTriSurfaceSeries::Triangles() const {
  if (triangles_) return *triangles_;
  const AxisScale across(XValues().MinValue(), XValues().MaxValue(), 0, 1, false),
      along(ZValues().MinValue(), ZValues().MaxValue(), 0, 1, false);
  std::map<std::pair<double, double>, int> sorted;
  for (int i = 0; i < GetCount(); ++i)
    if (IsComplete(i)) sorted.emplace(std::pair(across.ToPixel(XValues()[i]), along.ToPixel(ZValues()[i])), i);
  std::vector<Point> points;
  std::vector<int> indexes;
  for (const auto& entry : sorted) {
    points.emplace_back(entry.first.first, entry.first.second);
    indexes.push_back(entry.second);
  }
  triangles_ = Triangulate(std::move(points));
  for (Triangle& triangle : *triangles_)
    for (int& corner : triangle) corner = indexes[corner];
  return *triangles_;
}

void TCustomTriSurfaceSeries::Draw(Stage& stage) const {
  const Stroke border = Border().ToStroke(kTextColor);
  EdgeCounts edges;
  for (const Triangle& t : Triangles()) {
    const double height = YValues()[t[0]] / 3 + YValues()[t[1]] / 3 + YValues()[t[2]] / 3;
    PlaceFace(stage, {PlaceOf(t[0]), PlaceOf(t[1]), PlaceOf(t[2])}, t[0], ColorOfFace(t[0], height));
    if (border.Visible()) CountEdges(t, edges);
  }
  for (const auto& edge : edges) {
    if (edge.second > 1) continue;
    const Point3 a = PlaceOf(edge.first.first), b = PlaceOf(edge.first.second);
    stage.Place({(a.x + b.x) / 2, stage.view.Plot().bottom, (a.z + b.z) / 2}, edge.first.first,
                [&stage, a, b, border] { stage.Line(a, b, border); });
  }
}

// Like the seeds of a sunflower.
void TCustomTriSurfaceSeries::AddSampleValues(int count, RandomGenerator& random) {
  constexpr double kGoldenAngle = 137.5078;
  for (int i = 0; i < count; ++i) {
    const double radius = 50 * std::sqrt((i + 0.5) / count);
    const Point p = OnEllipse({50, 50}, {radius, radius}, i * kGoldenAngle);
    AddXYZ(std::round(p.x), SampleHeight(p.x / 100, p.y / 100) + random.Next(3), std::round(p.y));
  }
}

}  // namespace quillbox::chart
