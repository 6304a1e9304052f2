#include "charting/engine/panel/axis_panel.h"
#include "charting/engine/series/line_series.h"

namespace quillbox::chart {

CHART_TABLE(TAreaSeries, TLineSeries, PUBLISH_PART(AreaLinesPen), PUBLISH(AreaColor), PUBLISH(UseYOrigin),
            PUBLISH(YOrigin), PUBLISH_ENUM(MultiArea, "maNone", "maStacked", "maStacked100"))

TAreaSeries::TAreaSeries(TComponent* owner) : TLineSeries(owner) {}

TMultiArea TAreaSeries::GetMultiArea() const {
  if (GetStacked() == TCustomSeriesStack::Stack100) return TMultiArea::Stacked100;
  return GetStacked() == TCustomSeriesStack::Stack ? TMultiArea::Stacked : TMultiArea::None;
}

void TAreaSeries::SetMultiArea(TMultiArea multi) {
  const TCustomSeriesStack stack = multi == TMultiArea::None      ? TCustomSeriesStack::None
                                   : multi == TMultiArea::Stacked ? TCustomSeriesStack::Stack
                                                                  : TCustomSeriesStack::Stack100;
  const bool alone = !GetParentChart() || GetParentChart()->IsLoading();
  for (TChartSeries* series : alone ? std::vector<TChartSeries*>{this} : GetParentChart()->SeriesList())
    if (&series->Class() == &Class() && static_cast<TAreaSeries*>(series)->GetMultiArea() != multi)
      static_cast<TAreaSeries*>(series)->SetStacked(stack);
}

Extent TAreaSeries::ExtentOn(Direction direction) const {
  Extent extent = TLineSeries::ExtentOn(direction);
  if (direction != MainDirection()) return extent.Flush();
  if (!extent.Empty() && !AxisFor(direction).GetLogarithmic())
    extent.Include(GetUseYOrigin() ? GetYOrigin() : 0, true);
  return extent;
}

double TAreaSeries::FootOf(int index) const {
  const AxisScale& scale = AxisFor(Direction::Y).CurrentScale();
  if (Levels().Stacked()) return scale.ToPixel(Levels().Base(index));
  return GetUseYOrigin() ? scale.ToPixel(GetYOrigin()) : scale.LowPixel();
}

void TAreaSeries::DrawArea(Stage& stage, const Run& top, const Run& foot) const {
  constexpr int kFlatTransparency = 30;  // areas that overlap in a flat chart all stay in sight
  const TColor color = GetColorEachPoint() ? top.color : ColorOr(GetAreaColor(), top.color);
  const Material material{
      Brush().ToFill(color, stage.Is3D() || Levels().Stacked() ? 0 : kFlatTransparency), {}, GetDark3D()};
  const Slab slab = Layer();
  const double face = stage.view.NearZ() > 0 ? slab.back : slab.front;
  const Stroke border =
      stage.Is3D() ? LineStroke(top.color).In(Darker(LineStroke(top.color).color, 0.2)) : LineStroke(top.color);
  const Stroke drop = AreaLinesPen().Around(color);
  std::vector<Point> outline = top.points;
  outline.insert(outline.end(), foot.points.rbegin(), foot.points.rend());
  // Of a stack the lowest area is drawn first, and of a row of coloured pieces the farthest.
  const Point3 order{GetColorEachPoint() ? top.points[0].x : 0, BoundsOf(foot.points).Centre().y, slab.Middle()};
  stage.Place(order, top.indexes[0], [=, &stage] {
    stage.Prism(outline, slab, material);
    for (size_t i = 0; i < top.points.size() && drop.Visible(); ++i)
      stage.Line(AtDepth(top.points[i], face), AtDepth(foot.points[i], face), drop);
    stage.painter.Polyline(stage.Project(top.points, face), border);
  });
}

void TAreaSeries::Draw(Stage& stage) const {
  for (Run& top : Runs(true)) {
    Run foot = top;
    for (size_t i = 0; i < foot.points.size(); ++i) foot.points[i].y = FootOf(foot.indexes[i]);
    AddStairs(top);
    AddStairs(foot);
    DrawArea(stage, top, foot);
  }
  DrawPointers(stage);
}

void TAreaSeries::DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const {
  TChartSeries::DrawSymbol(painter, rect, GetColorEachPoint() ? color : ColorOr(GetAreaColor(), color), index);
}

}  // namespace quillbox::chart
