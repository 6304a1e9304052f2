// What surrounds the plot of a chart, and its zoom.
#include "charting/engine/panel/chart.h"

namespace quillbox::chart {

CHART_TABLE(TCustomChart, TCustomAxisPanel, PUBLISH_PART(Title), PUBLISH_PART(SubTitle), PUBLISH_PART(SubFoot),
            PUBLISH_PART(Foot), PUBLISH_PART(Legend), PUBLISH_PART(LeftWall), PUBLISH_PART(RightWall),
            PUBLISH_PART(BottomWall), PUBLISH_PART(BackWall),
            PUBLISH_ENUM(AllowPanning, "pmNone", "pmHorizontal", "pmVertical", "pmBoth"),
            PUBLISH_ENUM(ScrollMouseButton, "mbLeft", "mbRight", "mbMiddle"))
CHART_TABLE(TChart, TCustomChart)

TCustomChart::TCustomChart(TComponent* owner) : TCustomAxisPanel(owner) {}

TCustomChart::~TCustomChart() { Destroying(); }

void TCustomChart::BeforeDestruction() {
  Tools().Clear();
  TCustomAxisPanel::BeforeDestruction();
}

void TCustomChart::RemoveAllSeries() {
  while (GetSeriesCount() > 0) RemoveSeries(SeriesList().back());
}

TChartSeries* TCustomChart::GetFirstActiveSeries() const {
  const std::vector<TChartSeries*> active = ActiveSeries();
  return active.empty() ? nullptr : active[0];
}

std::string TCustomChart::GetAxisDisplayName(const TChartAxis& axis) {
  if (!axis.Title().GetCaption().empty()) return axis.Title().GetCaption();
  if (axis.IsCustom()) return PlotConst::kCustomAxis + std::to_string(axis.GetIndex());
  if (axis.IsDepthAxis()) return PlotConst::kDepthAxis;
  if (axis.GetHorizontal()) return &axis == &TopAxis() ? PlotConst::kTopAxis : PlotConst::kBottomAxis;
  return &axis == &LeftAxis() ? PlotConst::kLeftAxis : PlotConst::kRightAxis;
}

std::string TCustomChart::LegendText(const TChartSeries& series, int index) const {
  return Legend().ValueText(series, index);
}

void TCustomChart::ForgetAxis(TChartAxis& axis) {
  for (TPlotCustomTool* tool : Tools()) tool->Forget(axis);
  if (before_zoom_)
    std::erase_if(before_zoom_->ranges, [&axis](const auto& entry) { return entry.first == &axis; });
  TCustomAxisPanel::ForgetAxis(axis);
}

void TCustomChart::SeriesRemoved(TChartSeries& series) {
  for (TPlotCustomTool* tool : Tools()) tool->Forget(series);
}

Rect TCustomChart::LayOutSurroundings(const Rect& room) {
  Rect rest = room;
  for (TChartTitle* title : {&Title(), &SubTitle()}) rest = title->LayOut(*this, rest, true);
  for (TChartTitle* foot : {&Foot(), &SubFoot()}) rest = foot->LayOut(*this, rest, false);
  return Legend().LayOut(*this, rest);
}

double TCustomChart::WallThickness(const TChartAxis& axis) const {
  if (!GetView3DWalls() || axis.GetOtherSide() || axis.GetPositionPercent() != 0) return 0;
  const TChartWall& wall = axis.GetDirection() == Direction::Y ? LeftWall() : BottomWall();
  return wall.GetVisible() ? wall.GetSize() : 0;
}

void TCustomChart::DrawWalls(Stage& stage, bool those_in_front) {
  if (!GetView3DWalls() || !ShowsAxes()) return;
  for (const TChartWall* wall : {&BackWall(), &LeftWall(), &BottomWall(), &RightWall()})
    if (wall->HidesPoints(stage.view) == those_in_front) wall->Draw(stage);
}

Size TCustomChart::MissingRoom() const {
  const Size of_axes = TCustomAxisPanel::MissingRoom();
  return {of_axes.width, std::max(of_axes.height, Legend().MissingHeight())};
}

void TCustomChart::DrawBehindGrid(Stage& stage) {
  DrawWalls(stage, false);
  if (!GetBackImageInside()) return;
  const std::vector<Point> back = stage.Project(stage.view.Plot().Corners(), stage.view.FarZ());
  const Painter::Clip clip(stage.painter, back);
  DrawBackImage(stage.painter, BoundsOf(back));
}

void TCustomChart::DrawBehindSeries(Stage& stage) {
  for (TPlotCustomTool* tool : Tools().ActiveTools()) tool->DrawBehind(stage);
}

void TCustomChart::DrawOverSeries(Stage& stage) { DrawWalls(stage, true); }

void TCustomChart::DrawSurroundings(Stage& stage) {
  Legend().Draw(stage.painter);
  for (const TChartTitle* title : {&Title(), &SubTitle(), &SubFoot(), &Foot()}) title->Draw(stage.painter);
  for (TPlotCustomTool* tool : Tools().ActiveTools()) tool->DrawOver(stage);
}

void TCustomChart::RememberView() {
  if (!before_zoom_) before_zoom_ = ViewState();
  const TView3DOptions& options = View3DOptions();
  if (View().IsTurned()) {
    if (!before_zoom_->magnification)
      before_zoom_->magnification = {options.GetZoom(), options.GetHorizOffset(), options.GetVertOffset()};
  } else if (before_zoom_->ranges.empty()) {
    for (TChartAxis* axis : Axes()) before_zoom_->ranges.emplace_back(axis, axis->SaveRange());
  }
}

void TCustomChart::ZoomOnce(const Rect& rect) {
  const Projection view = View();
  if (view.IsTurned()) {
    TView3DOptions& options = View3DOptions();
    const Point offset(options.GetHorizOffset(), options.GetVertOffset());
    const Point from_origin = rect.Centre() - view.Plot().Centre() - offset;
    const double wanted = std::min(view.Plot().Width() / rect.Width(), view.Plot().Height() / rect.Height());
    options.SetZoom(ToPixel(options.GetZoom() * wanted));
    const Point moved = from_origin * -(View().Scale() / view.Scale());
    options.SetHorizOffset(ToPixel(moved.x));
    options.SetVertOffset(ToPixel(moved.y));
    return;
  }
  // Setting bounds makes the layout stale but leaves the scales as they are.
  for (TChartAxis* axis : Axes()) {
    if (axis->IsDepthAxis() || axis->BoundSeries().empty()) continue;
    const AxisScale& scale = axis->CurrentScale();
    if (axis->GetHorizontal())
      axis->SetMinMax(scale.ToValue(rect.left), scale.ToValue(rect.right));
    else
      axis->SetMinMax(scale.ToValue(rect.top), scale.ToValue(rect.bottom));
  }
}

void TCustomChart::ZoomToRect(const TRect& rect) {
  Rect target = Rect::Of(rect);
  if (target.Empty() || View().Plot().Empty()) return;
  RememberView();
  // Each step of an animation goes a part of the way that is left, and sees the target anew.
  for (int left = Zoom().GetAnimated() && Showing() ? Zoom().GetAnimatedSteps() : 0; left > 1; --left) {
    const Rect plot = View().Plot();
    const auto towards = [left](double from, double to) { return from + (to - from) / left; };
    const Rect step{towards(plot.left, target.left), towards(plot.top, target.top),
                    towards(plot.right, target.right), towards(plot.bottom, target.bottom)};
    ZoomOnce(step);
    Repaint();
    const Rect now = View().Plot();
    const auto seen = [&](double x, double y) {
      return Point(now.left + (x - step.left) * now.Width() / step.Width(),
                   now.top + (y - step.top) * now.Height() / step.Height());
    };
    target = Rect::Between(seen(target.left, target.top), seen(target.right, target.bottom));
  }
  ZoomOnce(target);
  if (OnZoom) OnZoom(this);
}

void TCustomChart::ScrollBy(int dx, int dy) {
  RememberView();
  if (View().IsTurned()) {
    View3DOptions().SetHorizOffset(View3DOptions().GetHorizOffset() + dx);
    View3DOptions().SetVertOffset(View3DOptions().GetVertOffset() + dy);
  } else {
    for (TChartAxis* axis : Axes()) {
      const int pixels = axis->GetHorizontal() ? dx : dy;
      if (pixels != 0 && !axis->IsDepthAxis() && !axis->BoundSeries().empty()) axis->Scroll(pixels);
    }
  }
  if (OnScroll) OnScroll(this);
}

void TCustomChart::UndoZoom() {
  const std::optional<ViewState> before = std::exchange(before_zoom_, std::nullopt);
  if (!before) return;
  for (const auto& entry : before->ranges) entry.first->RestoreRange(entry.second);
  if (before->magnification) {
    const auto [zoom, horizontal, vertical] = *before->magnification;
    View3DOptions().SetZoom(zoom);
    View3DOptions().SetHorizOffset(horizontal);
    View3DOptions().SetVertOffset(vertical);
  }
  if (OnUndoZoom) OnUndoZoom(this);
}

}  // namespace quillbox::chart
