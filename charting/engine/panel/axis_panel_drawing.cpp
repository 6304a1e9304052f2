// How a chart's room is shared out, and in which order its parts are drawn.
#include "charting/engine/panel/axis_panel.h"
#include "charting/engine/series/series.h"
#include "platform/base/scope_guards.h"

namespace quillbox::chart {
namespace {

constexpr int kRestTimer = 0x7C01, kLeftOutTimer = 0x7C02;
constexpr int kRestMilliseconds = 600;

bool AnyHasZValues(const std::vector<TChartSeries*>& all) {
  return std::any_of(all.begin(), all.end(), [](const TChartSeries* series) { return series->HasZValues(); });
}

// Series that stand beside or on top of each other share a layer; the first layer is the front.
std::vector<std::vector<TChartSeries*>> LayersOf(const std::vector<TChartSeries*>& all) {
  std::vector<std::vector<TChartSeries*>> layers;
  for (TChartSeries* series : all) {
    if (series->HasZValues() || !series->UsesAxes()) continue;
    const auto shared = std::find_if(layers.begin(), layers.end(),
                                     [series](const auto& layer) { return series->SharesLayerWith(*layer[0]); });
    if (shared == layers.end())
      layers.push_back({series});
    else
      shared->push_back(series);
  }
  return layers;
}

}  // namespace

void TCustomAxisPanel::EnsureLayout() {
  if (!IsDrawing() && !laying_out_) LayOut(Rect::Of(ClientRect()));
}

const Projection& TCustomAxisPanel::View() {
  EnsureLayout();
  return view_;
}

bool TCustomAxisPanel::ShowsAxes() const {
  const std::vector<TChartSeries*> active = ActiveSeries();
  return active.empty() ||
         std::any_of(active.begin(), active.end(), [](const TChartSeries* s) { return s->UsesAxes(); });
}

bool TCustomAxisPanel::IsShown(const TChartAxis& axis) const {
  if (!GetAxisVisible() || !axis.GetVisible() || !ShowsAxes()) return false;
  if (axis.IsDepthAxis()) return GetView3D();
  if (axis.IsCustom() || !axis.BoundSeries().empty()) return true;
  return ActiveSeries().empty() && (&axis == &left_ || &axis == &bottom_);
}

// Gives every series its stretch of depth and returns the depth of the box.
double TCustomAxisPanel::ArrangeLayers(const Rect& room) {
  constexpr double kOrthogonalShare = 0.55, kFilledShare = 0.7;
  const std::vector<TChartSeries*> active = ActiveSeries();
  const double percent = GetChart3DPercent() / 100.0;
  const double side =
      std::min(room.Width(), room.Height()) * (View3DOptions().GetOrthogonal() ? kOrthogonalShare : 1);
  double depth_share = percent;
  int given = -1;  // a series with Z values fills the box, so its depth is that of the box
  for (const TChartSeries* series : active) {
    depth_share = std::max(depth_share, series->DepthShare(percent));
    if (series->HasZValues()) given = std::max(given, series->GetDepth());
  }
  const double full = !GetView3D() || !ShowsAxes() ? 0
                      : given < 0                  ? side * depth_share
                                                   : std::min<double>(given, side);
  for (TChartSeries* series : active) series->SetLayer({0, full});
  const auto layers = LayersOf(active);
  if (layers.empty()) return full;
  const bool volume = AnyHasZValues(active);
  const double share = full / static_cast<double>(layers.size());
  double front = 0;
  for (const auto& layer : layers) {
    int wanted = -1;
    for (const TChartSeries* series : layer) wanted = std::max(wanted, series->GetDepth());
    const double slot = wanted < 0 || volume ? share : std::min(share, std::max(wanted, 4) * (1 + percent));
    const double most = slot * kFilledShare;
    for (TChartSeries* series : layer) {
      const double half = (series->GetDepth() < 0 ? most : std::min<double>(series->GetDepth(), most)) / 2;
      series->SetLayer({front + slot / 2 - half, front + slot / 2 + half});
    }
    front += slot;
  }
  return front;
}

void TCustomAxisPanel::EqualizeScales() {
  std::vector<TChartAxis*> axes = Axes();
  const bool volume = GetView3D() && AnyHasZValues(ActiveSeries());
  std::erase_if(axes, [&](const TChartAxis* axis) {
    return (axis->IsDepthAxis() && !volume) || axis->GetLogarithmic() || axis->BoundSeries().empty();
  });
  double widest = 0;
  for (const TChartAxis* axis : axes) widest = std::max(widest, axis->CurrentScale().ValueOfPixel());
  for (TChartAxis* axis : axes) axis->SetPixelOf(widest);
}

// A series on both sides is drawn by the scale of one. The other shows the same, unless it has a range or series of
// its own.
void TCustomAxisPanel::MatchSides() {
  for (const auto& [side, first] : {std::pair(&right_, &left_), std::pair(&top_, &bottom_)}) {
    const std::vector<TChartSeries*> bound = side->BoundSeries();
    const auto follows = [side = side, first = first](const TChartSeries* series) {
      return &series->AxisFor(side->GetDirection()) == first;
    };
    if (!bound.empty() && std::all_of(bound.begin(), bound.end(), follows) && side->GetAutomatic() &&
        side->GetLogarithmic() == first->GetLogarithmic())
      side->TakeScaleOf(*first);
  }
}

// Stretches the axes over `plot` and returns the room that they need around it.
Insets TCustomAxisPanel::ArrangeAxes(const Rect& plot, const Rect& room) {
  constexpr double kMostLabelShare = 0.3, kMostOfFlatHeight = 0.4;
  const bool solid = GetView3D() && ShowsAxes();
  view_ = solid ? Projection(plot, box_depth_, View3DOptions()) : Projection(plot);
  axis_views_.clear();
  Insets needed;
  for (TChartAxis* axis : Axes()) axis->Stretch(plot, box_depth_);
  if (GetEqualScales()) EqualizeScales();
  MatchSides();
  for (TChartAxis* axis : Axes()) {
    const double wall = solid ? WallThickness(*axis) : 0;
    if (!axis->IsCustom()) needed.Include({axis == &left_ ? wall : 0, 0, 0, axis == &bottom_ ? wall : 0});
    if (!IsShown(*axis)) continue;
    const double most = axis->GetHorizontal() ? (solid ? kMostLabelShare : kMostOfFlatHeight) * room.Height()
                                              : kMostLabelShare * room.Width();
    needed.Include(axis_views_.emplace_back(*axis, view_, most, wall).Room());
  }
  if (solid && !view_.IsTurned()) {
    const Point shift = Projection::OrthogonalShift(box_depth_, View3DOptions());
    needed.right += shift.x;
    needed.top -= shift.y;
  }
  return needed;
}

void TCustomAxisPanel::LayOut(const Rect& whole) {
  constexpr int kRounds = 2;  // labels depend on the size of the plot, and that on the labels
  if (!layout_stale_ && ToPixels(whole) == ToPixels(whole_)) return;
  const ScopedValue busy(laying_out_, true);
  whole_ = whole;
  const Rect inside = InsideBevels(whole);
  const double across = inside.Width() / 100, down = inside.Height() / 100;
  const Rect room =
      LayOutSurroundings(inside.Without({GetMarginLeft() * across, GetMarginTop() * down,
                                         GetMarginRight() * across + 1, GetMarginBottom() * down + 1}));
  box_depth_ = ArrangeLayers(room);
  Insets needed;
  for (int round = 0; round < kRounds; ++round) needed.Include(ArrangeAxes(room.Without(needed).Rounded(), room));
  ArrangeAxes(room.Without(needed).Rounded(), room);
  for (TChartSeries* series : ActiveSeries()) series->Prepare(view_);
  layout_stale_ = false;
}

Size TCustomAxisPanel::MissingRoom() const {
  Size missing;
  for (const AxisView& axis : axis_views_) {
    missing.width = std::max(missing.width, axis.MissingRoom().width);
    missing.height = std::max(missing.height, axis.MissingRoom().height);
  }
  return missing;
}

TSize TCustomAxisPanel::PictureSize() {
  constexpr int kRounds = 4;  // the room around the plot grows with it
  constexpr double kLongest = 6000;
  const ScopeExit done([this] { layout_stale_ = true; });
  const TSize shown = TCustomPlotPanelExtended::PictureSize();
  TSize size = shown;
  for (int round = 0; round < kRounds; ++round) {
    LayOut(Rect::At({}, {size.cx, size.cy}));
    const Size missing = MissingRoom();
    if ((missing.width > 0 && size.cx + missing.width > kLongest) ||
        (missing.height > 0 && size.cy + missing.height > kLongest))
      return shown;  // a strip that nobody can use
    size.cx += static_cast<int>(std::ceil(missing.width));
    size.cy += static_cast<int>(std::ceil(missing.height));
  }
  return size;
}

void TCustomAxisPanel::DrawSeries(Stage& stage) {
  constexpr double kOverhang = 10;  // points on the edge of a box are still whole
  std::vector<Point> clip;
  if (GetClipPoints() && ShowsAxes())
    clip = stage.Is3D() ? view_.Outline(kOverhang) : view_.Plot().Without({0, 0, -1, -1}).Corners();
  const Painter::Clip clipped(stage.painter, clip);
  const std::vector<TChartSeries*> active = ActiveSeries();
  for (TChartSeries* series : active) {
    stage.BeginSeries(series);
    series->Draw(stage);
  }
  stage.DrawPlaced(AnyHasZValues(active) ? Stage::Order::Cloud : Stage::Order::Layers);
}

Stage::Hit TCustomAxisPanel::SeriesAt(int x, int y) {
  Painter probe(Point(x, y));
  Stage stage(probe, View());
  DrawSeries(stage);
  return stage.FrontmostHit();
}

void TCustomAxisPanel::HoldMarks() {
  turning_ = true;
  SetTimer(kRestTimer, kRestMilliseconds);
}

void TCustomAxisPanel::NoteTurning() {
  const TPoint angles{View3DOptions().GetRotation(), View3DOptions().GetElevation()};
  const std::optional<TPoint> before = std::exchange(shown_angles_, angles);
  if (!view_.IsTurned() || !before || *before == angles) return;
  HoldMarks();
}

int TCustomAxisPanel::MarksLeftOut(const TChartSeries& series) const {
  const auto found = marks_left_out_.find(&series);
  return found == marks_left_out_.end() ? 0 : found->second;
}

// Whoever is told may draw, which cannot be done while this is drawn.
void TCustomAxisPanel::NoteLeftOut() {
  int names = 0;
  for (const AxisView& axis : axis_views_) names += axis.NamesLeftOut();
  if (marks_left_out_ == marks_.LeftOut() && names_left_out_ == names) return;
  marks_left_out_ = marks_.LeftOut();
  names_left_out_ = names;
  SetTimer(kLeftOutTimer, 1);
}

void TCustomAxisPanel::WMTimer(int id) {
  if (id == kLeftOutTimer) {
    KillTimer(id);
    if (OnLeftOut) OnLeftOut(this);
    return;
  }
  if (id != kRestTimer || GetMouseCapture()) return;
  KillTimer(id);
  turning_ = false;
  Invalidate();
}

void TCustomAxisPanel::DrawContents(Painter& painter, const Rect& whole) {
  LayOut(whole);
  if (IsPaintingScreen()) NoteTurning();
  Stage stage(painter, view_);
  const auto draw_grids = [&] {
    for (const AxisView& axis : axis_views_) axis.DrawGrid(stage);
  };
  DrawBehindGrid(stage);
  if (GetAxisBehind()) draw_grids();
  DrawBehindSeries(stage);
  if (OnBeforeDrawSeries) painter.Lend([this] { OnBeforeDrawSeries(this); });
  DrawSeries(stage);
  if (!GetAxisBehind()) draw_grids();
  DrawOverSeries(stage);
  MarkLayout::Options marks{turning_, ToPixels(whole) == ClientRect(), {LegendBounds()}};
  for (const AxisView& axis : axis_views_) {
    axis.Draw(stage);
    std::ranges::move(axis.LabelBoxes(view_), std::back_inserter(marks.taken));
  }
  marks_.Draw(stage, ActiveSeries(), whole, marks);
  if (IsPaintingScreen()) NoteLeftOut();
  DrawSurroundings(stage);
  if (OnAfterDraw) painter.Lend([this] { OnAfterDraw(this); });
}

}  // namespace quillbox::chart
