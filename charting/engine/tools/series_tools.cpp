#include "charting/engine/tools/series_tools.h"

#include "charting/engine/core/formats.h"
#include "charting/engine/panel/chart.h"
#include "charting/engine/series/pointer.h"
#include "platform/base/filer.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {

CHART_TABLE(TCursorTool, TPlotCustomToolSeries, PUBLISH_ENUM(Style, "cssHorizontal", "cssVertical", "cssBoth"),
            PUBLISH(Snap), PUBLISH(FollowMouse), PUBLISH(XValue), PUBLISH(YValue))
CHART_TABLE(TDrawLineTool, TPlotCustomToolSeries, PUBLISH_ENUM(Button, "mbLeft", "mbRight", "mbMiddle"),
            PUBLISH(EnableDraw), PUBLISH(EnableSelect))
CHART_TABLE(TChartImageTool, TPlotCustomToolSeries, PUBLISH_PART(Picture))
CHART_TABLE(TNearestTool, TPlotCustomToolSeries, PUBLISH(DrawLine),
            PUBLISH_ENUM(Style, "hsNone", "hsCircle", "hsRectangle", "hsDiamond"), PUBLISH(Size))
CHART_TABLE(TMarksTipTool, TPlotCustomToolSeries, PUBLISH_ENUM(Style, CHART_MARK_STYLE_NAMES),
            PUBLISH_ENUM(MouseAction, "mtmMove", "mtmClick"), PUBLISH(MouseDelay))
CHART_TABLE(TDragMarksTool, TPlotCustomToolSeries)

namespace {

using Kind = ToolMouseEvent::Kind;
constexpr double kReach = 4;  // pixels within which the pointer grasps a line

struct Nearest {
  const TChartSeries* series;
  int index;
  Point at;
};

std::optional<Nearest> NearestPoint(const std::vector<TChartSeries*>& among, const Projection& view, Point p) {
  std::optional<Nearest> nearest;
  for (const TChartSeries* series : among)
    for (int i = series->FirstOnPage(), end = series->EndOnPage(); i < end; ++i) {
      const auto anchor = series->IsDrawn(i) ? series->AnchorOf(i, view) : std::nullopt;
      if (anchor && (!nearest || (anchor->point - p).Length() < (nearest->at - p).Length()))
        nearest = {series, i, anchor->point};
    }
  return nearest;
}

Stage::Hit MarkAmong(const std::vector<TChartSeries*>& among, Point p) {
  for (auto series = among.rbegin(); series != among.rend(); ++series)
    if (const int index = (*series)->Marks().Clicked(p); index >= 0) return {*series, index};
  return {};
}

}  // namespace

Point TCursorTool::Crossing() const {
  const Projection& view = GetParentChart()->View();
  Point p = view.Plot().Centre();
  if (!std::isnan(GetXValue())) p.x = AxisFor(Direction::X).Scale().ToPixel(GetXValue());
  if (!std::isnan(GetYValue())) p.y = AxisFor(Direction::Y).Scale().ToPixel(GetYValue());
  if (GetSnap() && GetSeries())
    if (const auto nearest = NearestPoint(Targets(), view, p)) p = nearest->at;
  return view.Plot().Nearest(p);
}

TCursorTool::Grip TCursorTool::GripAt(Point p) const {
  if (!GetParentChart()->View().Plot().Grown(kReach).Contains(p)) return {};
  const Point off = p - Crossing();
  return {GetStyle() != TCursorToolStyle::Horizontal && std::abs(off.x) <= kReach,
          GetStyle() != TCursorToolStyle::Vertical && std::abs(off.y) <= kReach};
}

void TCursorTool::DrawOver(Stage& stage) {
  const Point p = Crossing();
  const Rect& plot = stage.view.Plot();
  const Stroke stroke = Pen().ToStroke(kTextColor);
  if (GetStyle() != TCursorToolStyle::Horizontal) stage.painter.Line({p.x, plot.top}, {p.x, plot.bottom}, stroke);
  if (GetStyle() != TCursorToolStyle::Vertical) stage.painter.Line({plot.left, p.y}, {plot.right, p.y}, stroke);
}

bool TCursorTool::Mouse(const ToolMouseEvent& event) {
  if (event.kind == Kind::Up) held_ = {};
  if (event.kind == Kind::Down && event.button == mbLeft && !GetFollowMouse()) held_ = GripAt(event.at);
  const Rect plot = GetParentChart()->View().Plot();
  const bool follows = GetFollowMouse() && plot.Contains(event.at), held = held_.upright || held_.level;
  if (event.kind != Kind::Move || !(follows || held)) return held;
  const Point p = plot.Nearest(event.at);
  const Point values(AxisFor(Direction::X).Scale().ToValue(p.x), AxisFor(Direction::Y).Scale().ToValue(p.y));
  if (follows || held_.upright) SetXValue(values.x);
  if (follows || held_.level) SetYValue(values.y);
  if (OnChange) OnChange(this);
  return held;
}

TCursor TCursorTool::CursorAt(Point p) {
  const Grip grip = GetFollowMouse() ? Grip() : GripAt(p);
  return grip.upright && grip.level ? crSizeAll : grip.upright ? crHSplit : grip.level ? crVSplit : crDefault;
}

Point TDrawLineTool::PixelsOf(Point values) const {
  return {AxisFor(Direction::X).Scale().ToPixel(values.x), AxisFor(Direction::Y).Scale().ToPixel(values.y)};
}

Point TDrawLineTool::ValuesOf(Point pixels) const {
  return {AxisFor(Direction::X).Scale().ToValue(pixels.x), AxisFor(Direction::Y).Scale().ToValue(pixels.y)};
}

void TDrawLineTool::AddLine(const Line& line) {
  lines_.push_back(line);
  Changed();
}

void TDrawLineTool::DefineProperties(TFiler& filer) {
  TPlotCustomToolSeries::DefineProperties(filer);
  const auto read = [this](TReader& reader) {
    for (reader.ReadListBegin(); !reader.EndOfList();) {
      Line& line = lines_.emplace_back();
      for (double* value : {&line.from.x, &line.from.y, &line.to.x, &line.to.y}) *value = reader.ReadFloat();
    }
    reader.ReadListEnd();
  };
  const auto write = [this](TWriter& writer) {
    writer.WriteListBegin();
    for (const Line& line : lines_)
      for (const double value : {line.from.x, line.from.y, line.to.x, line.to.y}) writer.WriteFloat(value);
    writer.WriteListEnd();
  };
  filer.DefineProperty("Lines", read, write, !lines_.empty());
}

int TDrawLineTool::LineAt(Point p) const {
  for (int i = static_cast<int>(lines_.size()) - 1; i >= 0 && GetEnableSelect(); --i)
    if (DistanceToSegment(p, PixelsOf(lines_[i].from), PixelsOf(lines_[i].to)) <= kReach) return i;
  return -1;
}

void TDrawLineTool::DrawOver(Stage& stage) {
  const Painter::Clip clip(stage.painter, stage.view.Plot());
  for (const Line& line : lines_)
    stage.painter.Line(PixelsOf(line.from), PixelsOf(line.to), Pen().ToStroke(kTextColor));
}

void TDrawLineTool::DrawOverlay(Stage& stage) {
  if (selected_ < 0 || !GetEnableSelect()) return;
  for (const Point end : {lines_[selected_].from, lines_[selected_].to})
    stage.painter.Rectangle(Rect::Around(PixelsOf(end), {6, 6}), clWhite, {kTextColor});
}

bool TDrawLineTool::Press(Point p) {
  last_ = p;
  selected_ = LineAt(p);
  GetParentChart()->InvalidateOverlay();
  if (selected_ >= 0) {
    moving_from_ = (PixelsOf(lines_[selected_].to) - p).Length() > kReach;
    moving_to_ = !moving_from_ || (PixelsOf(lines_[selected_].from) - p).Length() > kReach;
  } else if (GetEnableDraw() && GetParentChart()->View().Plot().Contains(p)) {
    selected_ = static_cast<int>(lines_.size());
    lines_.push_back({ValuesOf(p), ValuesOf(p)});
    moving_to_ = true;
  }
  return selected_ >= 0;
}

bool TDrawLineTool::Mouse(const ToolMouseEvent& event) {
  if (event.kind == Kind::Down) return event.button == GetButton() && Press(event.at);
  if ((!moving_from_ && !moving_to_) || event.kind == Kind::Leave || selected_ < 0) return false;
  Line& line = lines_[selected_];
  if (event.kind == Kind::Move) {
    const Point step = event.at - std::exchange(last_, event.at);
    if (moving_from_) line.from = ValuesOf(PixelsOf(line.from) + step);
    if (moving_to_) line.to = ValuesOf(PixelsOf(line.to) + step);
  } else {
    moving_from_ = moving_to_ = false;
    const bool only_a_click = (PixelsOf(line.to) - PixelsOf(line.from)).Length() < kReach;
    if (only_a_click) lines_.erase(lines_.begin() + std::exchange(selected_, -1));
  }
  Changed();
  return true;
}

TCursor TDrawLineTool::CursorAt(Point p) { return LineAt(p) >= 0 ? crPlotHand : crDefault; }

void TChartImageTool::DrawBehind(Stage& stage) {
  if (Picture().Empty()) return;
  Rect rect = stage.view.Plot();
  if (const TChartSeries* series = GetSeries(); series && series->GetCount() > 1) {
    const AxisScale &across = AxisFor(Direction::X).Scale(), &down = AxisFor(Direction::Y).Scale();
    rect =
        Rect::Between({across.ToPixel(series->XValues().MinValue()), down.ToPixel(series->YValues().MinValue())},
                      {across.ToPixel(series->XValues().MaxValue()), down.ToPixel(series->YValues().MaxValue())});
  }
  const Painter::Clip clip(stage.painter, stage.Project(stage.view.Plot().Corners(), stage.view.FarZ()));
  stage.painter.Picture(BoundsOf(stage.Project(rect.Corners(), stage.view.FarZ())), *Picture().GetGraphic());
}

TNearestTool::TNearestTool(TComponent* owner) : TPlotCustomToolSeries(owner) { Brush().SetStyle(bsClear); }

bool TNearestTool::Mouse(const ToolMouseEvent& event) {
  pointer_ = event.kind == Kind::Leave ? std::nullopt : std::optional(event.at);
  GetParentChart()->InvalidateOverlay();
  return false;
}

void TNearestTool::DrawOverlay(Stage& stage) {
  static constexpr TSeriesPointerStyle kSigns[] = {psSmallDot, psCircle, psRectangle, psDiamond};
  const auto nearest = pointer_ ? NearestPoint(Targets(), stage.view, *pointer_) : std::nullopt;
  if (!nearest) return;
  const Material material{Brush().ToFill(nearest->series->GetValueColor(nearest->index), 60),
                          Pen().ToStroke(kTextColor)};
  if (GetDrawLine()) stage.painter.Line(*pointer_, nearest->at, material.edge);
  if (GetStyle() != TNearestToolStyle::None)
    DrawSign(stage.painter, kSigns[static_cast<int>(GetStyle())],
             Rect::Around(nearest->at, {2 * GetSize(), 2 * GetSize()}), material);
}

TMarksTipTool::TMarksTipTool(TComponent* owner) : TPlotCustomToolSeries(owner), timer_(new TTimer(this)) {
  timer_->OnTimer = [this](TObject*) { Show(true); };
}

void TMarksTipTool::Show(bool shown) {
  timer_->SetEnabled(false);
  if (std::exchange(shown_, shown) != shown && GetParentChart()) GetParentChart()->InvalidateOverlay();
}

std::string TMarksTipTool::TipAt(Point p) const {
  Stage::Hit hit = GetParentChart()->SeriesAt(ToPixel(p.x), ToPixel(p.y));
  if (!hit.series) hit = MarkAmong(Targets(), p);  // on a map the marks are all there is to point at
  if (!hit.series || (GetSeries() && hit.series != GetSeries())) return {};
  return hit.index >= 0 ? hit.series->MarkText(hit.index, GetStyle()) : SeriesTitleOrName(*hit.series);
}

bool TMarksTipTool::Mouse(const ToolMouseEvent& event) {
  const bool by_click = GetMouseAction() == TMarkToolMouseAction::Click;
  const std::string tip = event.kind == Kind::Leave ? std::string() : TipAt(event.at);
  if (tip != tip_) {
    Show(false);
    tip_ = tip;
  }
  if (tip.empty() || shown_ || event.kind != (by_click ? Kind::Down : Kind::Move)) return false;
  at_ = event.at;
  if (GetMouseDelay() == 0) {
    Show(true);
  } else {
    timer_->SetInterval(GetMouseDelay());
    timer_->SetEnabled(true);
  }
  return false;
}

void TMarksTipTool::DrawOverlay(Stage& stage) {
  if (!shown_) return;
  TPlotCustomShape look;
  look.SetColor(clInfoBk);
  look.Font().SetColor(clInfoText);
  const Rect rect = Rect::At(at_ + Point(4, 20), look.SizeAround(look.Font().ToStyle().Measure(tip_)));
  look.DrawWithText(stage.painter, rect.MovedInto(Rect::Of(GetParentChart()->ClientRect()).Grown(-1)), tip_);
}

Stage::Hit TDragMarksTool::MarkAt(Point p) const { return MarkAmong(Targets(), p); }

bool TDragMarksTool::Mouse(const ToolMouseEvent& event) {
  if (event.kind == Kind::Up) dragged_ = nullptr;
  if (event.kind == Kind::Down && event.button == mbLeft) {
    const Stage::Hit hit = MarkAt(event.at);
    dragged_ = hit.series;
    index_ = hit.index;
    last_ = ToPixel(event.at);
  }
  const TSeriesMarkPosition* now = dragged_ ? dragged_->Marks().Positions().GetPosition(index_) : nullptr;
  if (!now || event.kind != Kind::Move) return now != nullptr;
  TSeriesMarkPosition moved = *now;
  const TPoint step = ToPixel(event.at) - std::exchange(last_, ToPixel(event.at));
  moved.left_top = moved.left_top + step;
  moved.arrow_to = moved.arrow_to + step;
  moved.custom = moved.keep_arrow_start = true;
  dragged_->Marks().Positions().SetPosition(index_, moved);
  Changed();
  return true;
}

TCursor TDragMarksTool::CursorAt(Point p) { return dragged_ || MarkAt(p).series ? crPlotHand : crDefault; }

}  // namespace quillbox::chart
