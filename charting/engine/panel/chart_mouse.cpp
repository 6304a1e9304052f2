// What the mouse does on a chart.
#include "charting/engine/panel/chart.h"

namespace quillbox::chart {

bool TCustomChart::TellTools(const ToolMouseEvent& event) {
  const std::vector<TPlotCustomTool*> tools = Tools().ActiveTools();
  if (!tools.empty()) EnsureLayout();
  return std::any_of(tools.rbegin(), tools.rend(), [&event](TPlotCustomTool* tool) { return tool->Mouse(event); });
}

void TCustomChart::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  const TRef<TCustomChart> self(this);
  CancelMouse = false;
  TCustomAxisPanel::MouseDown(button, shift, x, y);
  if (!self || CancelMouse || TellTools({ToolMouseEvent::Kind::Down, button, {x, y}})) return;
  EnsureLayout();
  if (TChartSeries* series = button == mbLeft ? Legend().CheckBoxAt({x, y}) : nullptr)
    return series->SetActive(!series->GetActive());
  for (TChartSeries* series : ActiveSeries())
    if (button == mbLeft && series->Press({x, y})) return;
  if (const Stage::Hit hit = OnClickSeries ? SeriesAt(x, y) : Stage::Hit(); hit.series) {
    OnClickSeries(this, hit.series, hit.index, button, shift, x, y);
    // A handler that showed a window has used up the press.
    if (!self || CancelMouse || (button == mbLeft && !GetMouseCapture())) return;
  }
  if (!ShowsAxes()) return;
  if (GetAllowZoom() && button == Zoom().GetMouseButton())
    drag_ = Drag{Drag::Kind::Zoom, button, {x, y}, {x, y}};
  else if (GetAllowPanning() != TPanningMode::None && button == GetScrollMouseButton())
    drag_ = Drag{Drag::Kind::Scroll, button, {x, y}, {x, y}};
}

void TCustomChart::MouseMove(TShiftState shift, int x, int y) {
  constexpr int kLeastScroll = 4;  // pixels; less is a click, which opens the menu
  const TRef<TCustomChart> self(this);
  TCustomAxisPanel::MouseMove(shift, x, y);
  if (!self) return;
  if (drag_ && (CancelMouse || !(shift.left || shift.right || shift.middle))) {
    drag_.reset();
    InvalidateOverlay();
  }
  if (!drag_) {
    TellTools({ToolMouseEvent::Kind::Move, mbLeft, {x, y}});
    return;
  }
  const TPoint step = TPoint{x, y} - drag_->to;
  if (drag_->kind == Drag::Kind::Scroll && !drag_->moved && std::abs(step.x) + std::abs(step.y) < kLeastScroll)
    return;
  drag_->to = {x, y};
  drag_->moved = true;
  if (drag_->kind == Drag::Kind::Zoom) return InvalidateOverlay();
  ScrollBy(GetAllowPanning() == TPanningMode::Vertical ? 0 : step.x,
           GetAllowPanning() == TPanningMode::Horizontal ? 0 : step.y);
}

void TCustomChart::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  if (drag_ && drag_->button == button) {
    Drag drag = *std::exchange(drag_, std::nullopt);
    drag.to = {x, y};
    InvalidateOverlay();
    if (drag.kind == Drag::Kind::Zoom && !CancelMouse) EndZoomDrag(drag);
  }
  TellTools({ToolMouseEvent::Kind::Up, button, {x, y}});
  TCustomAxisPanel::MouseUp(button, shift, x, y);
}

void TCustomChart::WMRButtonUp(TMouseMessage& m) {
  if (drag_ && drag_->button == mbRight && drag_->moved)
    MouseUp(mbRight, m.shift, m.x, m.y);  // the end of a drag opens no menu
  else
    TCustomAxisPanel::WMRButtonUp(m);
}

void TCustomChart::CMMouseLeave() {
  TellTools({ToolMouseEvent::Kind::Leave, mbLeft, {}});
  TCustomAxisPanel::CMMouseLeave();
}

Rect TCustomChart::ZoomFrame(const Drag& drag) {
  Rect frame = Rect::Between({drag.from.x, drag.from.y}, {drag.to.x, drag.to.y});
  const Rect plot = View().Plot();
  if (Zoom().GetDirection() == TZoomDirection::Horizontal) return {frame.left, plot.top, frame.right, plot.bottom};
  if (Zoom().GetDirection() == TZoomDirection::Vertical) return {plot.left, frame.top, plot.right, frame.bottom};
  return frame;
}

void TCustomChart::EndZoomDrag(const Drag& drag) {
  const Rect frame = ZoomFrame(drag);
  if (std::min(frame.Width(), frame.Height()) < std::max(1, Zoom().GetMinimumPixels())) return;
  if (drag.to.x < drag.from.x && drag.to.y < drag.from.y && IsZoomed())
    UndoZoom();
  else
    ZoomToRect(ToPixels(frame));
}

void TCustomChart::PaintOverlay(TCanvas& canvas) {
  constexpr int kFrameTransparency = 85;
  if (!drag_ && Tools().GetCount() == 0) return;
  Painter painter(canvas);
  Stage stage(painter, View());
  for (TPlotCustomTool* tool : Tools().ActiveTools()) tool->DrawOverlay(stage);
  if (drag_ && drag_->kind == Drag::Kind::Zoom && drag_->moved)
    painter.Rectangle(ZoomFrame(*drag_), Zoom().Brush().ToFill(DefaultPaletteColor(0), kFrameTransparency),
                      Zoom().Pen().ToStroke());
}

TCursor TCustomChart::CursorAt(TPoint p) {
  for (TPlotCustomTool* tool : Tools().ActiveTools()) {
    EnsureLayout();
    if (const TCursor cursor = tool->CursorAt({p.x, p.y}); cursor != crDefault) return cursor;
  }
  const auto has_cursor = [](const TChartSeries* series) { return series && series->GetCursor() != crDefault; };
  if (std::any_of(SeriesList().begin(), SeriesList().end(), has_cursor))
    if (const TChartSeries* series = SeriesAt(p.x, p.y).series; has_cursor(series)) return series->GetCursor();
  return GetCursor();
}

}  // namespace quillbox::chart
