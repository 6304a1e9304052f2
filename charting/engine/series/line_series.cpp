#include "charting/engine/series/line_series.h"

#include "charting/engine/panel/axis_panel.h"

namespace quillbox::chart {

CHART_TABLE(TCustomSeries, TChartSeries, PUBLISH_PART(LinePen), PUBLISH_PART(Pointer),
            PUBLISH_ENUM(Stacked, "cssNone", "cssOverlap", "cssStack", "cssStack100"), PUBLISH(ClickableLine))
CHART_TABLE(TLineSeries, TCustomSeries, PUBLISH(Stairs), PUBLISH(InvertedStairs), PUBLISH(Dark3D),
            PUBLISH(LineHeight), PUBLISH_PART(OutLine))
CHART_TABLE(THorizLineSeries, TLineSeries)
CHART_TABLE(TBezierSeries, TCustomSeries)
CHART_TABLE(TFastLineSeries, TCustomSeries, PUBLISH(DrawAllPoints))

namespace {

constexpr int kThinnedFrom = 4000;  // points

// Keeps the first, the highest, the lowest and the last point of each column of pixels, which is all
// that can be seen of it.
void KeepExtremes(std::vector<Point>& points, std::vector<int>& indexes, double Point::*along,
                  double Point::*across) {
  size_t kept = 0;
  for (size_t first = 0, end = 0; first < points.size(); first = end) {
    const double column = std::floor(points[first].*along);
    size_t low = first, high = first;
    for (end = first + 1; end < points.size() && points[end].*along >= column && points[end].*along < column + 1;
         ++end) {
      if (points[end].*across < points[low].*across) low = end;
      if (points[end].*across > points[high].*across) high = end;
    }
    size_t previous = points.size();
    for (const size_t i : {first, std::min(low, high), std::max(low, high), end - 1}) {
      if (i == std::exchange(previous, i)) continue;
      points[kept] = points[i];
      indexes[kept++] = indexes[i];
    }
  }
  points.resize(kept);
  indexes.resize(kept);
}

}  // namespace

void TCustomSeries::SeriesColorChanged(TColor old) { LetPenFollow(LinePen(), old); }

Stroke TCustomSeries::LineStroke(TColor point_color) const {
  const Stroke stroke = LinePen().ToStroke(point_color);
  return point_color == GetSeriesColor() ? stroke : stroke.In(point_color);
}

bool TCustomSeries::SharesLayerWith(const TChartSeries& other) const {
  return GetStacked() != TCustomSeriesStack::None && &other.Class() == &Class() &&
         static_cast<const TCustomSeries&>(other).GetStacked() == GetStacked();
}

Stack TCustomSeries::MakeStack() const {
  if (GetStacked() < TCustomSeriesStack::Stack) return Stack(*this);
  std::vector<TChartSeries*> peers = ActivePeers();
  std::erase_if(peers, [this](const TChartSeries* peer) { return !SharesLayerWith(*peer); });
  return {*this, peers, GetStacked() == TCustomSeriesStack::Stack100, Stack::Signs::Together};
}

Extent TCustomSeries::ExtentOn(Direction direction) const {
  const bool stacked = direction == MainDirection() && GetStacked() >= TCustomSeriesStack::Stack;
  return stacked ? MakeStack().Range() : TChartSeries::ExtentOn(direction);
}

Insets TCustomSeries::Room() const {
  Insets room = TChartSeries::Room();
  const Insets pointer = Pointer().Room();
  if (Marks().GetVisible()) room.top += pointer.top;
  room.Include(pointer);
  return room;
}

Point3 TCustomSeries::PlaceOf(int index) const {
  const Point values = Oriented(SecondaryValueList()[index], stack_.Top(index));
  return AtDepth(PixelsOf(values.x, values.y), Layer().Middle());
}

std::optional<TChartSeries::MarkAnchor> TCustomSeries::AnchorOf(int index, const Projection& view) const {
  std::optional<MarkAnchor> anchor = TChartSeries::AnchorOf(index, view);
  if (anchor) anchor->clearance = Pointer().Clearance();
  return anchor;
}

std::vector<TCustomSeries::Run> TCustomSeries::Runs(bool thinned) const {
  constexpr size_t kThinnedEvery = 16'384;  // points; keeps a long run within the processor's cache
  const AxisScale& along = AxisFor(SecondaryDirection()).CurrentScale();
  const AxisScale& across = AxisFor(MainDirection()).CurrentScale();
  const TChartValueList& places = SecondaryValueList();
  const bool horizontal = IsHorizontal();
  thinned = thinned && GetCount() > kThinnedFrom;
  const auto thin = [&](Run& run) {
    KeepExtremes(run.points, run.indexes, horizontal ? &Point::y : &Point::x, horizontal ? &Point::x : &Point::y);
  };
  std::vector<Run> runs;
  bool joined = false;
  size_t thin_at = kThinnedEvery;
  for (int i = FirstOnPage(), end = EndOnPage(); i < end; ++i) {
    if (!IsDrawn(i)) {
      joined = false;
      continue;
    }
    // A segment has the colour of the point that it leads to.
    const TColor color = GetValueColor(i);
    if (!joined)
      runs.push_back({{}, {}, color});
    else if (color != runs.back().color)
      runs.push_back({{runs.back().points.back()}, {runs.back().indexes.back()}, color});
    joined = true;
    Run& run = runs.back();
    const double a = along.ToPixel(places[i]), b = across.ToPixel(stack_.Top(i));
    run.points.push_back(horizontal ? Point(b, a) : Point(a, b));
    run.indexes.push_back(i);
    if (!thinned || run.points.size() < thin_at) continue;
    thin(run);
    thin_at = 2 * run.points.size() + kThinnedEvery;
  }
  if (thinned) std::for_each(runs.begin(), runs.end(), thin);
  return runs;
}

void TCustomSeries::DrawFlatRun(Stage& stage, const Run& run, const Stroke& stroke, double z) const {
  if (!stage.painter.Probing()) {
    stage.Place(AtDepth(run.points[0], z), -1, [&stage, points = stage.Project(run.points, z), stroke] {
      stage.painter.Polyline(points, stroke);
    });
    return;
  }
  for (size_t i = 1; i < run.points.size() && GetClickableLine(); ++i) {
    const Point3 from = AtDepth(run.points[i - 1], z), to = AtDepth(run.points[i], z);
    stage.Place(from, run.indexes[i - 1], [&stage, from, to, stroke] { stage.Line(from, to, stroke); });
  }
}

void TCustomSeries::DrawPointer(Stage& stage, int index, Point3 place) const {
  Pointer().Draw(stage, place, GetValueColor(index), Pointer().HalfSize(), PointerHalfDepth());
}

std::shared_ptr<Stamps> TCustomSeries::MakeStamps(Stage& stage) const {
  constexpr int kStampedFrom = 500, kLargestStamp = 40;
  const Size half = Pointer().HalfSize();
  const double corner =
      std::hypot(half.width, half.height, stage.Is3D() ? std::max(half.width, PointerHalfDepth()) : 0);
  const int reach =
      ToPixel(corner * std::max(1.0, stage.view.Scale() * 1.3) + Pointer().Pen().ToStroke().width + 1);
  if (GetCount() < kStampedFrom || reach > kLargestStamp || !PointersLookAlike() || !stage.painter.DrawsPixels())
    return {};
  return std::make_shared<Stamps>(stage, reach, [this, half](Stage& on, Point3 centre, TColor color) {
    Pointer().Draw(on, centre, color, half, PointerHalfDepth());
  });
}

void TCustomSeries::DrawPointers(Stage& stage) const {
  if (!Pointer().GetVisible()) return;
  const std::shared_ptr<Stamps> stamps = MakeStamps(stage);
  const Rect reach = stage.view.Plot().Grown(stage.view.Plot().Width(), stage.view.Plot().Height());
  for (int i = FirstOnPage(), end = EndOnPage(); i < end; ++i) {
    if (!IsDrawn(i)) continue;
    const Point3 place = PlaceOf(i);
    if (stage.Is3D() ? !InsideBox(place, stage.view) : !reach.Contains(place.Flat())) continue;
    // In its layer a sign comes after the line that it sits on.
    const double order_z = HasZValues() ? place.z : place.z + (stage.view.NearZ() > 0 ? 0.5 : -0.5);
    stage.Place({place.x, place.y, order_z}, i, [this, &stage, i, place, stamps] {
      if (stamps)
        stamps->Put(place, GetValueColor(i));
      else
        DrawPointer(stage, i, place);
    });
  }
}

void TCustomSeries::DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const {
  Stroke stroke = LineStroke(color);
  stroke.width = std::min(stroke.width, ToPixel(rect.Height() / 2) + 1);
  painter.Line({rect.left, rect.Centre().y}, {rect.right, rect.Centre().y}, stroke);
  if (Pointer().GetVisible()) Pointer().DrawSymbol(painter, rect, color);
}

void TLineSeries::AddStairs(Run& run) const {
  if (!GetStairs()) return;
  Run stairs{{run.points[0]}, {run.indexes[0]}, run.color};
  for (size_t i = 1; i < run.points.size(); ++i) {
    const Point from = run.points[i - 1], to = run.points[i];
    stairs.points.insert(stairs.points.end(),
                         {GetInvertedStairs() != IsHorizontal() ? Point(from.x, to.y) : Point(to.x, from.y), to});
    stairs.indexes.insert(stairs.indexes.end(), {run.indexes[GetInvertedStairs() ? i : i - 1], run.indexes[i]});
  }
  for (Point& p : stairs.points) p = {std::round(p.x), std::round(p.y)};
  run = std::move(stairs);
}

void TLineSeries::DrawBand(Stage& stage, const Run& run) const {
  const Fill fill = Brush().ToFill(run.color);
  Stroke edge = LinePen().GetColor() == GetSeriesColor() ? LinePen().ToStroke().In(Darker(run.color, 0.25))
                                                         : LinePen().Around(run.color);
  edge.width = (edge.width + 1) / 2;
  const Material material{fill, OutLine().GetVisible() ? OutLine().ToStroke() : edge, GetDark3D()};
  const Slab slab = Layer();
  const Point height = Oriented(0, GetLineHeight());
  for (size_t i = 1; i < run.points.size(); ++i) {
    const Point a = run.points[i - 1], b = run.points[i];
    stage.Place(AtDepth((a + b) * 0.5, slab.Middle()), run.indexes[i - 1], [&stage, a, b, slab, height, material] {
      if (height == Point())
        stage.Face(std::array{AtDepth(a, slab.front), AtDepth(b, slab.front), AtDepth(b, slab.back),
                              AtDepth(a, slab.back)},
                   material);
      else
        stage.Prism(std::array{a, b, b + height, a + height}, slab, material);
    });
  }
}

void TLineSeries::Draw(Stage& stage) const {
  for (Run& run : Runs(true)) {
    AddStairs(run);
    if (stage.Is3D()) {
      if (GetClickableLine() || !stage.painter.Probing()) DrawBand(stage, run);
      continue;
    }
    const Stroke stroke = LineStroke(run.color);
    if (Stroke outline = OutLine().ToStroke(); outline.Visible()) {
      outline.width = stroke.width + 2 * outline.width;
      DrawFlatRun(stage, run, outline, 0);
    }
    DrawFlatRun(stage, run, stroke, 0);
    // A point without neighbours would not be seen at all.
    const bool lone = run.points.size() == 1 && !GetColorEachPoint() && stroke.Visible();
    const Rect dot = Rect::Around(run.points[0], {stroke.width + 2, stroke.width + 2});
    if (lone) stage.Place({}, run.indexes[0], [&] { stage.painter.Ellipse(dot, stroke.color, {}); });
  }
  DrawPointers(stage);
}

TBezierSeries::TBezierSeries(TComponent* owner) : TCustomSeries(owner) {
  Pointer().SetVisible(true);
  Pointer().SetHorizSize(3);
  Pointer().SetVertSize(3);
}

// Between two points a cubic curve, whose direction at each is that from its left to its right neighbour.
void TBezierSeries::Draw(Stage& stage) const {
  constexpr int kSteps = 16;
  const auto place = [this](int index, int fallback) {
    return PlaceOf(index >= 0 && index < GetCount() && IsDrawn(index) ? index : fallback).Flat();
  };
  for (const Run& run : Runs(true)) {
    Run curve{{run.points[0]}, {run.indexes[0]}, run.color};
    for (size_t i = 1; i < run.points.size(); ++i) {
      const int from = run.indexes[i - 1], to = run.indexes[i];
      const Point a = run.points[i - 1], d = run.points[i];
      const Point b = a + (d - place(from - 1, from)) * (1.0 / 6), c = d - (place(to + 1, to) - a) * (1.0 / 6);
      for (int step = 1; step <= kSteps; ++step) {
        const double t = 1.0 * step / kSteps, u = 1 - t;
        curve.points.push_back(a * (u * u * u) + b * (3 * u * u * t) + c * (3 * u * t * t) + d * (t * t * t));
        curve.indexes.push_back(from);
      }
    }
    DrawFlatRun(stage, curve, LineStroke(run.color), Layer().Middle());
  }
  DrawPointers(stage);
}

TFastLineSeries::TFastLineSeries(TComponent* owner) : TCustomSeries(owner) { LinePen().SetWidth(1); }

void TFastLineSeries::Draw(Stage& stage) const {
  for (Run& run : Runs(GetDrawAllPoints())) {
    const auto same_column = [](Point a, Point b) { return std::floor(a.x) == std::floor(b.x); };
    if (!GetDrawAllPoints() && !stage.painter.Probing())
      run.points.erase(std::unique(run.points.begin(), run.points.end(), same_column), run.points.end());
    DrawFlatRun(stage, run, LineStroke(run.color), Layer().Middle());
  }
}

void TFastLineSeries::PrepareForGallery(bool enabled) {
  constexpr int kManyPoints = 80;
  TCustomSeries::PrepareForGallery(enabled);
  FillSampleValues(kManyPoints, GetSeriesColor());
}

}  // namespace quillbox::chart
