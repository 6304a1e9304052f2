#pragma once

#include "platform/ui/text_controls.h"

namespace quillbox {

// Two arrows that step a whole number, alone or beside the edit that shows it. Where
// edit and arrows need not be two things, TSpinEdit is both.
class TUpDown : public TCustomControl {
 public:
  explicit TUpDown(TComponent* owner, int min = 0, int max = 100);
  int GetMin() const { return min_; }
  int GetMax() const { return max_; }
  void SetRange(int min, int max);
  int Increment = 1;
  bool Wrap = false;  // a step beyond one end leads to the other

  // What is typed in the edit counts as far as it is a number in the range.
  int GetPosition() const;
  void SetPosition(int position);  // clamped; the edit shows it and fires its OnChange
  // The edit's arrow keys step as well.
  void SetAssociate(TEdit* edit);

  void Step(int steps);           // as the user does
  TEvent<int, bool&> OnChanging;  // the position to come; false refuses it
  TNotifyEvent OnChange;          // after a step of the user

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
  bool StepByKey(int key);
  void Release();
  int min_, max_;
  int position_;
  int held_ = 0;  // the arrow under the pressed button: 1 up, -1 down
  TRef<TEdit> associate_;
};

}  // namespace quillbox
