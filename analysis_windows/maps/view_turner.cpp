#include "analysis_windows/maps/view_turner.h"

#include <cstdlib>

namespace quillbox::maps {

namespace {

constexpr int kDegreesAcrossChart = 100;
constexpr int kFirstAmplitude = 13, kAmplitude = 25;

int DragDegrees(int pixels, int extent) {
  return extent > 0 ? static_cast<int>(Round(static_cast<double>(pixels) * kDegreesAcrossChart / extent)) : 0;
}

}  // namespace

void ViewTurner::BeginDrag(TPoint pointer, ViewAngles view) {
  drag_start_ = pointer;
  base_ = view;
  dragging_ = true;
}

ViewAngles ViewTurner::DragTo(TPoint pointer, TSize chart) const {
  return {base_.rotation + DragDegrees(pointer.x - drag_start_.x, chart.cx),
          base_.elevation + DragDegrees(drag_start_.y - pointer.y, chart.cy)};
}

void ViewTurner::EndDrag(ViewAngles view) {
  base_ = view;
  rotation_.offset = elevation_.offset = 0;
  dragging_ = false;
}

void ViewTurner::StartRocking(ViewAngles view) {
  base_ = view;
  rotation_.offset = elevation_.offset = 0;
  first_swing_ = true;
}

ViewAngles ViewTurner::Rock() {
  const int amplitude = first_swing_ ? kFirstAmplitude : kAmplitude;
  if (std::abs(rotation_.offset) >= amplitude) first_swing_ = false;
  Step(rotation_, amplitude);
  Step(elevation_, kAmplitude);
  return {base_.rotation + rotation_.offset, base_.elevation + elevation_.offset};
}

void ViewTurner::Step(Swing& swing, int amplitude) {
  if (std::abs(swing.offset) >= amplitude) swing.up = !swing.up;
  swing.offset += swing.up ? 1 : -1;
  if (swing.offset == 0) swing.up = random_.Next(2) == 0;
}

}  // namespace quillbox::maps
