#include "platform/ui/up_down.h"

#include "platform/ui/src/look/look.h"

namespace quillbox {
namespace {

constexpr int kWidth = 18;
constexpr int kRepeatTimer = 1;
constexpr int kFirstRepeat = 400, kNextRepeat = 60;  // milliseconds

}  // namespace

TUpDown::TUpDown(TComponent* owner, int min, int max)
    : TCustomControl(owner), min_(min), max_(std::max(min, max)), position_(std::clamp(0, min_, max_)) {
  control_style_ = csCaptureMouse;
}

void TUpDown::Step(int steps) {
  const int old = position_;
  SetPosition(old + steps * Increment);
  if (position_ != old && OnChange) OnChange(this);
}

TSize TUpDown::PreferredSize() { return {kWidth, ControlHeight(Font())}; }

void TUpDown::Paint() {
  const int middle = ClientHeight() / 2;
  const auto state = [&](int arrow) {
    return !IsEnabledWithParents() ? unsigned{fcInactive} : held_ == arrow ? unsigned{fcPushed} : 0U;
  };
  Canvas().DrawFrameControl({0, 0, ClientWidth(), middle + 1}, TFrameControl::ScrollUp, state(1));
  Canvas().DrawFrameControl({0, middle, ClientWidth(), ClientHeight()}, TFrameControl::ScrollDown, state(-1));
}

void TUpDown::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  const auto life = Life();
  TCustomControl::MouseDown(button, shift, x, y);
  if (life.expired() || button != mbLeft) return;
  held_ = y < ClientHeight() / 2 ? 1 : -1;
  Invalidate();
  SetTimer(kRepeatTimer, kFirstRepeat);
  Step(held_);
}

void TUpDown::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  Release();
  TCustomControl::MouseUp(button, shift, x, y);
}

void TUpDown::Release() {
  held_ = 0;
  KillTimer(kRepeatTimer);
  Invalidate();
}

void TUpDown::WMTimer(int) {
  if (!CurrentShift().left) return Release();  // the release went to another window
  SetTimer(kRepeatTimer, kNextRepeat);
  Step(held_);
}

void TUpDown::WMMouseWheel(TWheelMessage& m) {
  m.handled = true;
  Step(m.delta > 0 ? 1 : -1);
}

void TUpDown::KeyDown(int& key, TShiftState shift) {
  const auto life = Life();
  TCustomControl::KeyDown(key, shift);
  if (life.expired() || (key != vkUp && key != vkDown)) return;
  Step(key == vkUp ? 1 : -1);
  key = 0;
}

}  // namespace quillbox
