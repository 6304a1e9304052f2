#pragma once

#include "platform/ui/std_controls.h"

namespace quillbox {

// The small button inside an edit: a glyph in its middle, or a caption of a few dots.
class TAdvSpeedButton : public TSpeedButton {
 public:
  explicit TAdvSpeedButton(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  bool IsWinXP = false;  // it lights up under the pointer
  TBitmap& Glyph() { return glyph_; }
  int GetNumGlyphs() const { return images_; }
  void SetNumGlyphs(int count);  // 1 to 4
  void Paint() override;
};

// The window that holds such a button.
class TAsgEditButton : public TCustomControl {
 public:
  explicit TAsgEditButton(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TAdvSpeedButton& Button() { return *button_; }  // has glyph, caption and Flat
  std::string GetButtonCaption() const { return button_->GetCaption(); }
  void SetButtonCaption(const std::string& caption) { button_->SetCaption(caption); }
  TBitmap& Glyph() { return button_->Glyph(); }
  int GetNumGlyphs() const { return button_->GetNumGlyphs(); }
  void SetNumGlyphs(int count) { button_->SetNumGlyphs(count); }
  bool GetFlat() const { return button_->Flat; }
  void SetFlat(bool flat) { button_->Flat = flat; }
  TRef<TWinControl> FocusControl;  // takes the focus after a click
  void SetBounds(int left, int top, int width, int height) override;

 protected:
  void GetChildren(const std::function<void(TComponent*)>&) override {}  // its button is a part of it

 private:
  void Released();
  TAdvSpeedButton* button_;
  bool held_ = false;
};

// An edit with a button at its right edge, which F4 presses too.
class TAsgEditBtn : public TEdit {
 public:
  explicit TAsgEditBtn(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  bool EditorEnabled = true;  // false: only the button changes the text
  bool AutoSelect = true;
  TNotifyEvent OnClickBtn;
  int GetButtonWidth() const { return holder_->GetWidth(); }
  void SetButtonWidth(int width);
  std::string GetButtonCaption() const { return holder_->GetButtonCaption(); }
  void SetButtonCaption(const std::string& caption) { holder_->SetButtonCaption(caption); }
  TBitmap& Glyph() { return holder_->Glyph(); }
  bool GetIsWinXP() const { return holder_->Button().IsWinXP; }
  void SetIsWinXP(bool on) { holder_->Button().IsWinXP = on; }
  bool GetRightAlign() const { return right_align_; }
  void SetRightAlign(bool on);
  TAsgEditButton& ButtonHolder() { return *holder_; }

  virtual void ClickBtn(TObject* sender);
  void SetBounds(int left, int top, int width, int height) override;
  void CutToClipboard() override;
  void PasteFromClipboard() override;
  void WMChar(TKeyMessage& m) override;

 protected:
  virtual void SetEditRect();  // places what stands right of the text
  void KeyDown(int& key, TShiftState shift) override;
  void DoEnter() override;
  void GetChildren(const std::function<void(TComponent*)>&) override {}  // what stands in it is a part of it

 private:
  TAsgEditButton* holder_;
  bool right_align_ = false;
};

// A number with a unit behind it; the button offers the units.
class TAsgUnitEditBtn : public TAsgEditBtn {
 public:
  explicit TAsgUnitEditBtn(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  TStringList Units;
  std::string GetUnitID() const { return unit_->GetCaption(); }
  void SetUnitID(const std::string& unit);
  int GetUnitSpace() const { return unit_space_; }
  void SetUnitSpace(int pixels);  // a longer unit takes what it needs
  void ClickBtn(TObject* sender) override;

 protected:
  void SetEditRect() override;

 private:
  TPanel* unit_;
  static constexpr int kUnitSpace = 20;
  int unit_space_ = kUnitSpace;
};

}  // namespace quillbox
