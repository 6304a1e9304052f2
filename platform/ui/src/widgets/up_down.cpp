#include "platform/ui/up_down.h"

#include "platform/base/numbers.h"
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

void TUpDown::SetRange(int min, int max) {
  const int position = GetPosition();
  min_ = min;
  max_ = std::max(min, max);
  if (position < min_ || position > max_) SetPosition(position);
  position_ = std::clamp(position, min_, max_);
}

int TUpDown::GetPosition() const {
  if (!associate_) return position_;
  return static_cast<int>(std::clamp<std::int64_t>(StrToIntDef(associate_->GetText(), position_), min_, max_));
}

void TUpDown::SetPosition(int position) {
  position_ = std::clamp(position, min_, max_);
  if (associate_) associate_->SetText(IntToStr(position_));
}

void TUpDown::SetAssociate(TEdit* edit) {
  if (associate_) associate_->RemoveHook(this);
  associate_ = edit;
  if (!edit) return;
  edit->AddHook(this, [this](TControlEvent& event) {
    if (event.kind != TControlEvent::Kind::KeyDown || !GetEnabled()) return;
    event.handled = event.key->handled = StepByKey(event.key->key);
  });
  SetPosition(position_);
}

void TUpDown::Step(int steps) {
  const int old = GetPosition();
  std::int64_t wanted = old + std::int64_t{steps} * Increment;
  if (Wrap && wanted > max_) wanted = old == max_ ? min_ : max_;
  if (Wrap && wanted < min_) wanted = old == min_ ? max_ : min_;
  const int position = static_cast<int>(std::clamp<std::int64_t>(wanted, min_, max_));
  if (position == old) return SetPosition(position);  // the edit may show something else
  const auto life = Life();
  bool allow = true;
  if (OnChanging) OnChanging(this, position, allow);
  if (life.expired() || !allow) return;
  SetPosition(position);
  if (!life.expired() && OnChange) OnChange(this);
}

bool TUpDown::StepByKey(int key) {
  if (key != vkUp && key != vkDown) return false;
  Step(key == vkUp ? 1 : -1);
  return true;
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
  if (!life.expired() && StepByKey(key)) key = 0;
}

}  // namespace quillbox
