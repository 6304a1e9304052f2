#include "wordproc/ui/dialogs/spin_button.h"

#include <algorithm>
#include <array>
#include <utility>

#include "platform/ui/forms.h"

namespace quillbox::wp {
namespace {

constexpr int kRepeatTimer = 1;
constexpr int kArrowRows = 4;

}  // namespace

TWPSpinButton::TWPSpinButton(TComponent* owner) : TCustomControl(owner) {
  control_style_ = csCaptureMouse;
  SetCursor(crArrow);
  SetBounds(0, 0, 20, 25);
}

int TWPSpinButton::RepeatInterval(unsigned milliseconds_held) {
  constexpr std::array kBySecond{300, 200, 100, 66, 50};
  return kBySecond[std::min<size_t>(milliseconds_held / 1000, kBySecond.size() - 1)];
}

void TWPSpinButton::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  TCustomControl::MouseDown(button, shift, x, y);
  if (button != mbLeft) return;
  pressed_ = y > GetHeight() / 2 ? Half::Lower : Half::Upper;
  pressed_at_ = GetTickCount();
  SetTimer(kRepeatTimer, RepeatInterval(0));
  Invalidate();
  FireClick();
}

void TWPSpinButton::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  Release();
  TCustomControl::MouseUp(button, shift, x, y);
}

void TWPSpinButton::Release() {
  if (std::exchange(pressed_, Half::None) == Half::None) return;
  SetMouseCapture(false);
  KillTimer(kRepeatTimer);
  Invalidate();
}

void TWPSpinButton::TimerExpired() {
  if (!GetMouseCapture()) Release();  // the release may have gone to another window
  if (pressed_ == Half::None) return;
  SetTimer(kRepeatTimer, RepeatInterval(GetTickCount() - pressed_at_));
  FireClick();
}

void TWPSpinButton::FireClick() {
  if (const TNotifyEvent& event = pressed_ == Half::Upper ? OnUpClick : OnDownClick) event(this);
}

void TWPSpinButton::Paint() {
  const int middle = GetHeight() / 2;
  PaintHalf(Half::Upper, {0, 0, GetWidth(), middle});
  PaintHalf(Half::Lower, {0, middle, GetWidth(), GetHeight()});
}

void TWPSpinButton::PaintHalf(Half half, const TRect& rect) {
  TCanvas& canvas = Canvas();
  const bool down = pressed_ == half;
  canvas.Brush().SetColor(clBtnFace);
  canvas.FillRect(rect);
  TRect frame = rect;
  canvas.Frame3D(frame, down ? clBtnShadow : clWhite, down ? clWhite : clBtnShadow, 1);

  canvas.Brush().SetColor(IsEnabledWithParents() ? clBtnText : clBtnShadow);
  const int x = rect.Width() / 2 + down;
  const int top = rect.top + (rect.Height() - kArrowRows) / 2 + down;
  for (int row = 0; row < kArrowRows; ++row) {
    const int reach = half == Half::Upper ? row : kArrowRows - 1 - row;
    canvas.FillRect({x - reach, top + row, x + reach + 1, top + row + 1});
  }
}

}  // namespace quillbox::wp
