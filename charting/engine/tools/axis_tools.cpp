#include "charting/engine/tools/axis_tools.h"

#include "charting/engine/panel/chart.h"
#include "charting/engine/panel/custom_place.h"

namespace quillbox::chart {

CHART_TABLE(TColorLineTool, TPlotCustomToolAxis, PUBLISH(Value), PUBLISH(AllowDrag), PUBLISH(DragRepaint),
            PUBLISH(NoLimitDrag))
CHART_TABLE(TColorBandTool, TPlotCustomToolAxis, PUBLISH(StartValue), PUBLISH(EndValue), PUBLISH(Color),
            PUBLISH(Transparency), PUBLISH(DrawBehind), PUBLISH_PART(Gradient))
CHART_TABLE(TAxisArrowTool, TPlotCustomToolAxis, PUBLISH(Length),
            PUBLISH_ENUM(Position, "aaStart", "aaEnd", "aaBoth"), PUBLISH(ScrollPercent), PUBLISH(ScrollInverted))
CHART_TABLE(TAnnotationTool, TPlotCustomTool, PUBLISH(Text),
            PUBLISH_ENUM(Position, "ppLeftTop", "ppLeftBottom", "ppRightTop", "ppRightBottom"), PUBLISH_PART(Shape))
CHART_TABLE(TPageNumTool, TAnnotationTool)
CHART_TABLE(TRotateTool, TPlotCustomTool)

namespace {

using Kind = ToolMouseEvent::Kind;

// The strip of the plot between two values of an axis.
Rect StripOf(const TChartAxis& axis, const Rect& plot, double from, double to) {
  const double a = axis.Scale().ToPixel(from), b = axis.Scale().ToPixel(to);
  return axis.GetHorizontal() ? Rect::Between({a, plot.top}, {b, plot.bottom})
                              : Rect::Between({plot.left, a}, {plot.right, b});
}

}  // namespace

void TColorLineTool::DrawAt(Stage& stage, double value) const {
  const Rect line = StripOf(*GetAxis(), stage.view.Plot(), value, value);
  if (!GetNoLimitDrag() && !stage.view.Plot().Grown(0.5).Contains(line.Centre())) return;
  const double z = stage.view.NearZ();
  const Stroke stroke = Pen().ToStroke(DefaultPaletteColor(5));
  stage.Line({line.left, line.top, z}, {line.right, line.bottom, z}, stroke);
  if (stage.Is3D()) stage.Line({line.left, line.bottom, z}, {line.left, line.bottom, stage.view.FarZ()}, stroke);
}

void TColorLineTool::DrawOver(Stage& stage) {
  if (GetAxis()) DrawAt(stage, GetValue());
}

void TColorLineTool::DrawOverlay(Stage& stage) {
  if (GetAxis() && dragged_to_ && !GetDragRepaint()) DrawAt(stage, *dragged_to_);
}

bool TColorLineTool::IsAt(Point p) const {
  constexpr double kReach = 4;
  if (!GetAxis() || !GetAllowDrag()) return false;
  const Projection& view = GetParentChart()->View();
  const Rect line = StripOf(*GetAxis(), view.Plot(), GetValue(), GetValue());
  return DistanceToSegment(p, view.Project({line.left, line.top, view.NearZ()}),
                           view.Project({line.right, line.bottom, view.NearZ()})) <= kReach;
}

bool TColorLineTool::Mouse(const ToolMouseEvent& event) {
  if (!GetAxis()) return false;
  const AxisScale& scale = GetAxis()->Scale();
  const double along = GetAxis()->GetHorizontal() ? event.at.x : event.at.y;
  if (event.kind == Kind::Down && event.button == mbLeft && IsAt(event.at)) {
    dragged_to_ = GetValue();
    grasped_at_ = along - scale.ToPixel(GetValue());
  }
  if (!dragged_to_) return false;
  if (event.kind == Kind::Move) {
    const double value = scale.ToValue(along - grasped_at_);
    dragged_to_ = GetNoLimitDrag() ? value : std::clamp(value, scale.Low(), scale.High());
  }
  if (GetDragRepaint() || event.kind == Kind::Up) SetValue(*dragged_to_);
  if (event.kind == Kind::Up) dragged_to_.reset();
  GetParentChart()->InvalidateOverlay();
  return true;
}

TCursor TColorLineTool::CursorAt(Point p) {
  return !IsAt(p) ? crDefault : GetAxis()->GetHorizontal() ? crHSplit : crVSplit;
}

TColorBandTool::TColorBandTool(TComponent* owner) : TPlotCustomToolAxis(owner) {}

void TColorBandTool::DrawBand(Stage& stage, double z) const {
  if (!GetAxis()) return;
  const Rect& plot = stage.view.Plot();
  const Rect strip = StripOf(*GetAxis(), plot, GetStartValue(), GetEndValue());
  const Rect band =
      Rect::Between(plot.Nearest({strip.left, strip.top}), plot.Nearest({strip.right, strip.bottom})).Rounded();
  const Fill plain = Brush().ToFill(GetColor(), GetTransparency());
  Fill fill = Gradient().Or(plain);
  fill.opacity = plain.opacity;
  stage.painter.Polygon(stage.Project(band.Corners(), z), fill, Pen().ToStroke(GetColor()));
}

void TColorBandTool::DrawBehind(Stage& stage) {
  if (GetDrawBehind()) DrawBand(stage, stage.view.FarZ());
}

void TColorBandTool::DrawOver(Stage& stage) {
  if (!GetDrawBehind()) DrawBand(stage, stage.view.NearZ());
}

std::vector<Point> TAxisArrowTool::Arrow(int end) const {
  if (!GetAxis() || GetPosition() == (end < 0 ? TAxisArrowToolPosition::End : TAxisArrowToolPosition::Start))
    return {};
  const Projection& view = GetParentChart()->View();
  const AxisScale& scale = GetAxis()->Scale();
  const auto seen = [&](int side) {
    return view.Project(AxisView::OnLine(*GetAxis(), view, side < 0 ? scale.LowPixel() : scale.HighPixel()));
  };
  const double length = GetLength();
  return ArrowOutline(seen(end) - (seen(end) - seen(-end)).Unit() * length, seen(end), length * 0.7, length * 0.6,
                      length * 0.25);
}

int TAxisArrowTool::EndAt(Point p) const {
  for (const int end : {-1, 1})
    if (const std::vector<Point> arrow = Arrow(end); !arrow.empty() && BoundsOf(arrow).Contains(p)) return end;
  return 0;
}

void TAxisArrowTool::DrawOver(Stage& stage) {
  for (const int end : {-1, 1})
    stage.painter.Polygon(Arrow(end), Brush().ToFill(kAxisColor), Pen().Around(kAxisColor));
}

bool TAxisArrowTool::Mouse(const ToolMouseEvent& event) {
  const int end = event.kind == Kind::Down && event.button == mbLeft ? EndAt(event.at) : 0;
  if (end == 0) return false;
  const AxisScale& scale = GetAxis()->Scale();
  GetAxis()->Scroll((scale.LowPixel() - scale.HighPixel()) * GetScrollPercent() / 100 *
                    (GetScrollInverted() ? -end : end));
  return true;
}

void TAnnotationTool::DrawOver(Stage& stage) {
  constexpr double kMargin = 6;
  const std::string text = ShownText();
  if (text.empty() || !Shape().GetVisible()) return;
  const Size size = Shape().SizeAround(Shape().Font().ToStyle().Measure(text));
  const Rect room = GetParentChart()->Whole().Grown(-kMargin);
  const bool left = GetPosition() <= TAnnotationPosition::LeftBottom;
  const bool top = GetPosition() == TAnnotationPosition::LeftTop || GetPosition() == TAnnotationPosition::RightTop;
  const Point corner(left ? room.left : room.right - size.width, top ? room.top : room.bottom - size.height);
  const Rect rect = Shape().Place(Rect::At(corner, size)).Moved(CustomPlaceShift(Shape(), *GetParentChart()));
  Shape().DrawWithText(stage.painter, rect, text, taLeftJustify);
}

TPageNumTool::TPageNumTool(TComponent* owner) : TAnnotationTool(owner) { SetText(PlotConst::kPageOfPages); }

std::string TPageNumTool::ShownText() const {
  std::string text = GetText();
  for (const int number : {GetParentChart()->GetPage(), GetParentChart()->PageCount()})
    if (const size_t place = text.find("%d"); place != std::string::npos)
      text.replace(place, 2, std::to_string(number));
  return text;
}

bool TRotateTool::Mouse(const ToolMouseEvent& event) {
  constexpr double kDegreesAcross = 180;
  TCustomChart& chart = *GetParentChart();
  TView3DOptions& view = chart.View3DOptions();
  if (event.kind == Kind::Up) pressed_at_.reset();
  if (event.kind == Kind::Down && event.button == mbLeft) {
    pressed_at_ = event.at;
    angles_at_press_ = {view.GetRotation() % 360, view.GetElevation() % 360};
  }
  if (!pressed_at_ || event.kind != Kind::Move) return pressed_at_.has_value();
  const auto turned = [](int start, double pixels, int size) {
    return 360 - (720 - start - ToPixel(pixels / std::max(1, size) * kDegreesAcross) % 360) % 360;
  };
  chart.SetView3D(true);
  view.SetOrthogonal(false);
  view.SetRotation(turned(angles_at_press_.x, event.at.x - pressed_at_->x, chart.GetWidth()));
  view.SetElevation(turned(angles_at_press_.y, pressed_at_->y - event.at.y, chart.GetHeight()));
  return true;
}

}  // namespace quillbox::chart
