#pragma once

#include "platform/ui/controls.h"

namespace quillbox::wp {

// Two arrows that repeat their click, the faster the longer one is held.
class TWPSpinButton : public TCustomControl {
 public:
  explicit TWPSpinButton(TComponent* owner);

  TNotifyEvent OnUpClick, OnDownClick;
  void Release();
  void TimerExpired();
  static int RepeatInterval(unsigned milliseconds_held);

  void Paint() override;
  void WMTimer(int) override { TimerExpired(); }

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

 private:
  enum class Half { None, Upper, Lower };
  void FireClick();
  void PaintHalf(Half half, const TRect& rect);

  Half pressed_ = Half::None;
  unsigned pressed_at_ = 0;
};

}  // namespace quillbox::wp
