#include "charting/engine/series/grid_series.h"

namespace quillbox::chart {

CHART_TABLE(TSurfaceSeries, TCustom3DGridSeries, PUBLISH(WireFrame), PUBLISH(DotFrame), PUBLISH(SmoothPalette),
            PUBLISH_PART(SideBrush))
CHART_TABLE(TWaterFallSeries, TSurfaceSeries, PUBLISH_PART(WaterLines))
CHART_TABLE(TColorGridSeries, TCustom3DGridSeries)

namespace {
constexpr int kSmoothSteps = 4;  // on each side of a mesh
}

void TSurfaceSeries::SetFrame(Frame frame, bool on) {
  if (on == (frame_ == frame)) return;
  frame_ = on ? frame : Frame::Solid;
  Changed();
}

void TSurfaceSeries::DrawDots(Stage& stage) const {
  for (const auto& node : TheGrid().nodes) {
    const Point3 place = OnGrid(node[0], node[1], YValues()[node[2]]);
    const TColor color = GetValueColor(node[2]);
    stage.Place(place, node[2], [&stage, place, color] {
      stage.painter.Ellipse(Rect::Around(stage.Project(place), {4, 4}), color, {Darker(color, 0.25)});
    });
  }
}

void TSurfaceSeries::DrawMesh(Stage& stage, int column, int row, const std::array<int, 4>& points) const {
  const auto height = [&](double u, double v) {
    return std::lerp(std::lerp(YValues()[points[0]], YValues()[points[1]], u),
                     std::lerp(YValues()[points[3]], YValues()[points[2]], u), v);
  };
  const auto part = [&](double u, double v, double size) {
    const auto corner = [&](double du, double dv) {
      return OnGrid(column + u + du, row + v + dv, height(u + du, v + dv));
    };
    return std::vector{corner(0, 0), corner(size, 0), corner(size, size), corner(0, size)};
  };
  const TColor color = ColorOfFace(points[0], height(0.5, 0.5));
  const std::vector<Point3> whole = part(0, 0, 1);
  if (!GetWireFrame() && !GetSmoothPalette()) return PlaceFace(stage, whole, points[0], color);

  std::vector<std::pair<std::vector<Point3>, Material>> faces;
  constexpr double kSize = 1.0 / kSmoothSteps;
  for (int i = 0; i < kSmoothSteps && !GetWireFrame(); ++i)
    for (int k = 0; k < kSmoothSteps; ++k) {
      const TColor shade = ColorOfFace(points[0], height((i + 0.5) * kSize, (k + 0.5) * kSize));
      faces.emplace_back(part(i * kSize, k * kSize, kSize), Material{Brush().ToFill(shade), {}, false});
    }
  faces.emplace_back(whole, Material{{}, Pen().Around(color), false});
  Point3 centre = (whole[0] + whole[2]) * 0.5;
  centre.y = stage.view.Plot().bottom;
  stage.Place(centre, points[0], [&stage, faces = std::move(faces)] {
    for (const auto& face : faces) stage.Face(face.first, face.second);
  });
}

// Where the surface ends, a wall goes down to the floor.
void TSurfaceSeries::DrawSides(Stage& stage, int column, int row, const std::array<int, 4>& points) const {
  const bool outer[] = {row == 0, column + 2 == GetNumXValues(), row + 2 == GetNumZValues(), column == 0};
  const double floor = stage.view.Plot().bottom;
  const Material material{SideBrush().ToFill(kFrameColor), {}, true};
  for (size_t side = 0; side < points.size(); ++side) {
    if (!outer[side]) continue;
    const Point3 a = PlaceOf(points[side]), b = PlaceOf(points[(side + 1) % points.size()]);
    const std::array wall{a, b, Point3{b.x, floor, b.z}, Point3{a.x, floor, a.z}};
    stage.Place((wall[2] + wall[3]) * 0.5, points[side], [&stage, wall, material] { stage.Face(wall, material); });
  }
}

void TSurfaceSeries::Draw(Stage& stage) const {
  if (GetDotFrame()) return DrawDots(stage);
  const bool sides = stage.Is3D() && SideBrush().ToFill(kFrameColor).Visible();
  ForEachMesh([&](int column, int row, const std::array<int, 4>& points) {
    DrawMesh(stage, column, row, points);
    if (sides) DrawSides(stage, column, row, points);
  });
}

void TWaterFallSeries::Draw(Stage& stage) const {
  if (GetDotFrame()) return DrawDots(stage);
  const Grid& grid = TheGrid();
  const double floor = stage.view.Plot().bottom;
  for (auto node = grid.nodes.rbegin(); node != grid.nodes.rend(); ++node) {
    const int index = (*node)[2], next = grid.IndexAt((*node)[0] + 1, (*node)[1]);
    if (next < 0) continue;
    const Point3 a = PlaceOf(index), b = PlaceOf(next);
    const TColor color = ColorOfFace(index, YValues()[index] / 2 + YValues()[next] / 2);
    Fill fill = GetWireFrame() ? Fill() : Brush().ToFill(color);
    if (GetSmoothPalette() && fill.Visible())
      fill.gradient = {gdTopBottom, color, clNone, ColorAt(YValues().MinValue())};
    const std::array curtain{a, b, Point3{b.x, floor, b.z}, Point3{a.x, floor, a.z}};
    // Whole rows hide each other, so only the row counts for the order.
    stage.Place({stage.view.Plot().Centre().x, floor, a.z}, index, [this, &stage, curtain, fill, color] {
      stage.Face(curtain, {fill, {}, false});
      stage.Line(curtain[1], curtain[2], WaterLines().Around(color));
      stage.Line(curtain[2], curtain[3], {SideBrush().ToFill(kAxisColor).color});
      stage.Line(curtain[0], curtain[1], Pen().ToStroke(Darker(color, 0.45)));
    });
  }
}

TColorGridSeries::TColorGridSeries(TComponent* owner) : TCustom3DGridSeries(owner) { Pen().SetColor(clWhite); }

Extent TColorGridSeries::ExtentOn(Direction direction) const {
  const Extent extent = TCustom3DGridSeries::ExtentOn(direction);
  if (direction == Direction::Y && !SeenFromAbove()) return extent;
  const int lines = direction == Direction::X ? GetNumXValues() : GetNumZValues();
  return extent.Widened(lines > 1 ? (extent.max - extent.min) / (lines - 1) / 2 : 0.5, true);
}

// A mark stands on its tile.
std::optional<TChartSeries::MarkAnchor> TColorGridSeries::AnchorOf(int index, const Projection& view) const {
  Point3 place = PlaceOf(index);
  if (view.Is3D()) place.y = view.Plot().bottom;
  if (!InsideBox(place, view)) return std::nullopt;
  return MarkAnchor{view.Project(place), {}, 0, MarkAnchor::Freedom::None};
}

void TColorGridSeries::Draw(Stage& stage) const {
  for (const auto& node : TheGrid().nodes) {
    std::vector<Point3> tile;
    for (const Point corner : Rect::Around({node[0], node[1]}, {1, 1}).Corners()) {
      const Point3 p = OnGrid(corner.x, corner.y, 0);
      tile.push_back(stage.Is3D() ? Point3{p.x, stage.view.Plot().bottom, p.z}
                                  : Point3{std::round(p.x), std::round(p.y), 0});
    }
    PlaceFace(stage, std::move(tile), node[2], GetValueColor(node[2]));
  }
}

}  // namespace quillbox::chart
