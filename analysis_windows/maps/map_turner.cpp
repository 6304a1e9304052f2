#include "analysis_windows/maps/map_turner.h"

#include "charting/engine/chart.h"

namespace quillbox::maps {

namespace {

constexpr int kMillisecondsOfStep = 100;

}  // namespace

MapTurner::MapTurner(chart::TChart& chart)
    : TComponent(&chart), chart_(chart), timer_(new TTimer(this, kMillisecondsOfStep)), ground_(chart.GetColor()) {
  timer_->OnTimer = [this](TObject*) { Tick(); };
  // The right button is left to the chart's menu and to scrolling.
  chart_.OnMouseDown = [this](TObject*, TMouseButton button, TShiftState, int x, int y) {
    if (rotate_mode_ && button == mbLeft) turner_.BeginDrag({x, y}, View());
  };
  chart_.OnMouseMove = [this](TObject*, TShiftState, int x, int y) {
    if (turner_.Dragging()) SetView(turner_.DragTo({x, y}, {chart_.GetWidth(), chart_.GetHeight()}));
  };
  chart_.OnMouseUp = [this](TObject*, TMouseButton, TShiftState, int, int) {
    if (turner_.Dragging()) turner_.EndDrag(View());
  };
  SetRotateMode(true);
}

void MapTurner::SetRotateMode(bool on) {
  rotate_mode_ = on;
  if (turner_.Dragging()) turner_.EndDrag(View());
  chart_.SetCursor(on ? crRotate : crDefault);
}

void MapTurner::UseMouse(bool to_turn, bool to_zoom) {
  SetRotateMode(to_turn);
  chart_.SetAllowZoom(to_zoom);
  if (to_zoom) chart_.SetCursor(crZoom);
}

void MapTurner::SetRocking(bool on) {
  if (on) turner_.StartRocking(View());
  timer_->SetEnabled(on);
}

void MapTurner::Tick() {
  if (!turner_.Dragging() && chart_.Showing()) SetView(turner_.Rock());
}

void MapTurner::ShowWalls(bool shown) {
  chart_.SetView3DWalls(shown);
  chart_.BackWall().Pen().SetVisible(shown);
  if (chart_.GetSeriesCount() > 0) chart_.GetSeries(0)->Marks().SetClip(shown);
  chart_.SetClipPoints(shown);
  chart_.SetBorderStyle(shown ? bsNone : bsSingle);
  const TColor now = chart_.GetColor();
  if (!shown) ground_ = now;
  chart_.SetColor(!shown ? clWhite : now == clWhite ? ground_ : now);
}

ViewAngles MapTurner::View() const {
  return {chart_.View3DOptions().GetRotation(), chart_.View3DOptions().GetElevation()};
}

void MapTurner::SetView(ViewAngles view) {
  chart_.View3DOptions().SetRotation(view.rotation);
  chart_.View3DOptions().SetElevation(view.elevation);
}

}  // namespace quillbox::maps
