#pragma once

#include "platform/ui/std_controls.h"

namespace quillbox {

enum TSpinDirection { spVertical, spHorizontal };

// A button with an arrow that goes on clicking while it is held down.
class TAdvTimerSpeedButton : public TSpeedButton {
 public:
  explicit TAdvTimerSpeedButton(TComponent* owner);
  TFrameControl Arrow = TFrameControl::ScrollUp;  // shown when it has no glyph
  bool Repeats = true;
  bool Marked = false;  // the keyboard's Space would press it
  TBitmap& Glyph() { return glyph_; }
  int GetNumGlyphs() const { return images_; }
  void SetNumGlyphs(int count);  // 1 to 4
  void Paint() override;

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

 private:
  void Repeat();
  TTimer* timer_ = nullptr;
};

// Two such buttons, for up and down.
class TAsgSpinButton : public TCustomControl {
 public:
  explicit TAsgSpinButton(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TSpinDirection GetDirection() const { return direction_; }
  void SetDirection(TSpinDirection direction);
  // An empty glyph is the plain arrow.
  TBitmap& UpGlyph() { return up_->Glyph(); }
  TBitmap& DownGlyph() { return down_->Glyph(); }
  int GetUpNumGlyphs() const { return up_->GetNumGlyphs(); }
  void SetUpNumGlyphs(int count) { up_->SetNumGlyphs(count); }
  int GetDownNumGlyphs() const { return down_->GetNumGlyphs(); }
  void SetDownNumGlyphs(int count) { down_->SetNumGlyphs(count); }
  bool GetFlat() const { return up_->Flat; }
  void SetFlat(bool flat);
  TRef<TWinControl> FocusControl;  // takes the focus when a button is pressed
  TNotifyEvent OnUpClick, OnDownClick;

  void SetBounds(int left, int top, int width, int height) override;
  unsigned WantedKeys() const override { return kWantArrows; }
  void WMSetFocus(TWinControl* previous) override { Mark(*chosen_, true); }
  void WMKillFocus(TWinControl* next) override { Mark(*chosen_, false); }

 protected:
  void KeyDown(int& key, TShiftState shift) override;
  void GetChildren(const std::function<void(TComponent*)>&) override {}  // its buttons are parts of it

 private:
  TAdvTimerSpeedButton* AddButton(const TNotifyEvent& event);
  void Mark(TAdvTimerSpeedButton& button, bool focused);
  int LeastWidth() const;

  TSpinDirection direction_ = spVertical;
  TAdvTimerSpeedButton *up_, *down_, *chosen_;
};

}  // namespace quillbox
