#include "controls/grid/entry/spin_button.h"

#include <algorithm>

#include "platform/base/reference_property.h"

namespace quillbox {
namespace {
constexpr int kFirstPause = 400, kRepeatPause = 100;  // milliseconds
constexpr int kUprightWidth = 15, kLevelWidth = 20, kFirstHeight = 25;

void DrawArrow(TCanvas& canvas, TPoint middle, TFrameControl arrow) {
  const int dx = arrow == TFrameControl::ScrollLeft ? -1 : arrow == TFrameControl::ScrollRight ? 1 : 0;
  const int dy = arrow == TFrameControl::ScrollUp ? -1 : arrow == TFrameControl::ScrollDown ? 1 : 0;
  const TPoint tip{middle.x + 2 * dx, middle.y + 2 * dy};
  const TPoint corners[] = {
      tip, {tip.x - 3 * (dx + dy), tip.y - 3 * (dy + dx)}, {tip.x - 3 * (dx - dy), tip.y - 3 * (dy - dx)}};
  canvas.Pen().SetColor(clBtnText);
  canvas.Brush().SetColor(clBtnText);
  canvas.Polygon(corners);
}
}  // namespace

// ---- One button ----

TAdvTimerSpeedButton::TAdvTimerSpeedButton(TComponent* owner) : TSpeedButton(owner) {
  Flat = false;
  glyph_.OnChange = [this](TObject*) { Invalidate(); };
}

void TAdvTimerSpeedButton::SetNumGlyphs(int count) {
  images_ = std::clamp(count, 1, 4);
  Invalidate();
}

void TAdvTimerSpeedButton::Paint() {
  TSpeedButton::Paint();
  if (glyph_.Empty()) DrawArrow(Canvas(), {GetWidth() / 2, GetHeight() / 2}, Arrow);
  if (Marked) Canvas().DrawFocusRect(ClientRect());
}

void TAdvTimerSpeedButton::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  TSpeedButton::MouseDown(button, shift, x, y);
  if (!Repeats || button != mbLeft) return;
  if (!timer_) {
    timer_ = new TTimer(this);
    timer_->OnTimer = [this](TObject*) { Repeat(); };
  }
  timer_->SetInterval(kFirstPause);
  timer_->SetEnabled(true);
}

void TAdvTimerSpeedButton::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  if (timer_) timer_->SetEnabled(false);
  TSpeedButton::MouseUp(button, shift, x, y);
}

// The timer rests during the click, so an error in it is not repeated.
void TAdvTimerSpeedButton::Repeat() {
  timer_->SetEnabled(false);
  if (!pressed_ || !GetMouseCapture()) return;
  const TRef<TControl> alive(this);
  Click();
  if (!alive) return;
  timer_->SetInterval(kRepeatPause);
  timer_->SetEnabled(true);
}

// ---- The pair ----

const ClassInfo& TAsgSpinButton::Info() {
  using T = TAsgSpinButton;
  static const ClassInfo info =
      ClassTable<T>("TAsgSpinButton", TCustomControl::Info())
          .Property("Cursor", &T::GetCursor, &T::SetCursor, std::int64_t{crArrow})
          .Enumeration("Direction", {"spVertical", "spHorizontal"}, &T::GetDirection, &T::SetDirection, spVertical)
          .Object<TBitmap>("UpGlyph", &T::UpGlyph)
          .Object<TBitmap>("DownGlyph", &T::DownGlyph)
          .Property("UpNumGlyphs", &T::GetUpNumGlyphs, &T::SetUpNumGlyphs, std::int64_t{1})
          .Property("DownNumGlyphs", &T::GetDownNumGlyphs, &T::SetDownNumGlyphs, std::int64_t{1})
          .Add(ReferenceField("FocusControl", &T::FocusControl));
  return info;
}
const ClassInfo& TAsgSpinButton::Class() const { return Info(); }

TAsgSpinButton::TAsgSpinButton(TComponent* owner)
    : TCustomControl(owner), up_(AddButton(OnUpClick)), down_(AddButton(OnDownClick)), chosen_(up_) {
  down_->Arrow = TFrameControl::ScrollDown;
  SetCursor(crArrow);
  TAsgSpinButton::SetBounds(0, 0, kUprightWidth, kFirstHeight);
}

TAdvTimerSpeedButton* TAsgSpinButton::AddButton(const TNotifyEvent& event) {
  auto* button = new TAdvTimerSpeedButton(this);
  button->SetParent(this);
  button->SetCursor(crArrow);
  button->OnClick = [this, &event](TObject*) {
    if (event) event(this);
  };
  button->OnMouseDown = [this, button](TObject*, TMouseButton pressed, TShiftState, int, int) {
    if (pressed != mbLeft) return;
    Mark(*button, Focused());
    if (FocusControl && FocusControl->FocusIfPossible()) return;
    if (GetTabStop()) FocusIfPossible();
  };
  return button;
}

void TAsgSpinButton::Mark(TAdvTimerSpeedButton& button, bool focused) {
  chosen_->Marked = false;
  chosen_ = &button;
  button.Marked = focused;
  Invalidate();
}

int TAsgSpinButton::LeastWidth() const { return direction_ == spVertical ? kUprightWidth : kLevelWidth; }

void TAsgSpinButton::SetDirection(TSpinDirection direction) {
  direction_ = direction;
  up_->Arrow = direction == spVertical ? TFrameControl::ScrollUp : TFrameControl::ScrollRight;
  down_->Arrow = direction == spVertical ? TFrameControl::ScrollDown : TFrameControl::ScrollLeft;
  SetBounds(GetLeft(), GetTop(), Loading() ? GetWidth() : LeastWidth(), GetHeight());
}

void TAsgSpinButton::SetFlat(bool flat) {
  up_->Flat = down_->Flat = flat;
  Invalidate();
}

void TAsgSpinButton::SetBounds(int left, int top, int width, int height) {
  width = std::max(width, LeastWidth());
  TCustomControl::SetBounds(left, top, width, height);
  if (direction_ == spVertical) {
    up_->SetBounds(0, 0, width, height / 2);
    down_->SetBounds(0, height / 2 - 1, width, height - height / 2 + 1);
  } else {
    down_->SetBounds(0, 0, width / 2, height);
    up_->SetBounds(width / 2 + 1, 0, width - width / 2 - 1, height);
  }
}

void TAsgSpinButton::KeyDown(int& key, TShiftState shift) {
  TCustomControl::KeyDown(key, shift);
  if (key != vkUp && key != vkDown && key != vkSpace) return;
  if (key != vkSpace) Mark(key == vkUp ? *up_ : *down_, Focused());
  key = 0;
  chosen_->Click();
}

}  // namespace quillbox
