#pragma once

#include "platform/ui/std_controls.h"

namespace quillbox {

// A round dial for a whole number, turned with the mouse or the keys. Its range covers
// 300 degrees, from the lower left over the top to the lower right.
class TKnob : public TCustomControl {
 public:
  explicit TKnob(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  int GetPosition() const { return position_; }
  void SetPosition(int position) { SetParams(position, min_, max_); }  // clamped; always runs OnChange
  int GetMin() const { return min_; }
  void SetMin(int min) { SetParams(position_, min, max_); }
  int GetMax() const { return max_; }
  void SetMax(int max) { SetParams(position_, min_, max); }
  void SetParams(int position, int min, int max);
  int PageSize = 10;
  bool GetSpringLoaded() const { return spring_loaded_; }  // back to 0 when it is let go
  void SetSpringLoaded(bool on);
  TColor GetLineColor() const { return line_color_; }
  void SetLineColor(TColor color);
  // Shows the number and, behind it, the knob's caption as its unit. Borrowed.
  TLabel* GetPositionLabel() const { return label_; }
  void SetPositionLabel(TLabel* label);
  TNotifyEvent OnChange;

  // Anticlockwise from the right, in degrees.
  int IndicatorAngle() const;
  int PositionForAngle(int angle) const;
  int AngleAt(TPoint p) const;  // of the pointer, within the range

  TSize PreferredSize() override { return {40, 40}; }
  void SetBounds(int left, int top, int width, int height) override;  // stays square
  void Paint() override;
  unsigned WantedKeys() const override { return kWantArrows; }
  void WMSetFocus(TWinControl* previous) override;
  void WMKillFocus(TWinControl* next) override;
  void CMMouseLeave() override;
  void CMTextChanged() override;
  void CMEnabledChanged() override;
  void CMVisibleChanged() override;

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
  void KeyDown(int& key, TShiftState shift) override;
  void Notification(TComponent* component, TOperation operation) override;

 private:
  float Factor() const;  // degrees for each step
  void ShowInLabel(int position);

  int min_ = 0, max_ = 127, position_ = 0;
  bool spring_loaded_ = false;
  bool dragging_ = false;
  TColor line_color_ = clActiveCaption;
  TLabel* label_ = nullptr;
};

}  // namespace quillbox
