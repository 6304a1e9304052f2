#pragma once

#include <algorithm>

#include "platform/ui/controls.h"

namespace quillbox {

// Two arrows that step a whole number. TSpinEdit has an edit as well, which shows it.
class TUpDown : public TCustomControl {
 public:
  explicit TUpDown(TComponent* owner, int min = 0, int max = 100);
  int Increment = 1;
  int GetPosition() const { return position_; }
  void SetPosition(int position) { position_ = std::clamp(position, min_, max_); }
  TNotifyEvent OnChange;  // after a step of the user

  TSize PreferredSize() override;
  void Paint() override;
  void WMTimer(int id) override;
  void WMMouseWheel(TWheelMessage& m) override;
  unsigned WantedKeys() const override { return kWantArrows; }

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
  void KeyDown(int& key, TShiftState shift) override;

 private:
  void Step(int steps);
  void Release();
  int min_, max_;
  int position_;
  int held_ = 0;  // the arrow under the pressed button: 1 up, -1 down
};

}  // namespace quillbox
