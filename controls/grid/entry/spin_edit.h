#pragma once

#include "controls/grid/entry/edit_mask.h"
#include "controls/grid/entry/spin_button.h"

namespace quillbox {

enum TAsgSpinType { sptNormal, sptFloat, sptDate, sptTime };

// A whole number, a decimal number, a date or a time, typed or stepped with two arrows. Of a date
// or time, the field that holds the caret is stepped. Equal bounds are no bounds.
class TAsgSpinEdit : public TEdit {
 public:
  explicit TAsgSpinEdit(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  TAsgSpinType SpinType = sptNormal;
  int MinValue = 0, MaxValue = 100, Increment = 1;
  double MinFloatValue = 0, MaxFloatValue = 100, IncrementFloat = 0;
  TDateTime MinDateValue = 0, MaxDateValue = 0;
  bool EditorEnabled = true;  // false: only the arrows change the value
  bool AutoSelect = true;
  bool ReturnIsTab = false;
  EditMask Mask;

  // A text that is no value reads as the minimum.
  int GetValue() const;
  void SetValue(std::int64_t value);
  double GetFloatValue() const;
  void SetFloatValue(double value);
  TDateTime GetDateValue() const;
  void SetDateValue(TDateTime value);
  TDateTime GetTimeValue() const;
  void SetTimeValue(TDateTime value);
  void BringIntoBounds();

  int GetPrecision() const { return precision_; }
  void SetPrecision(int decimals);  // 0: as many as needed
  TSpinDirection GetDirection() const { return buttons_->GetDirection(); }
  void SetDirection(TSpinDirection direction);
  bool GetSpinFlat() const { return buttons_->GetFlat(); }
  void SetSpinFlat(bool flat) { buttons_->SetFlat(flat); }
  TAsgSpinButton& Buttons() { return *buttons_; }

  virtual bool IsValidChar(char& key);  // may put another character in its place
  virtual void UpClick() { Step(1); }
  virtual void DownClick() { Step(-1); }

  void SetBounds(int left, int top, int width, int height) override;
  void CutToClipboard() override;
  void PasteFromClipboard() override;
  bool CMWantSpecialKey(int key) override { return key == vkReturn && ReturnIsTab; }
  void WMKeyDown(TKeyMessage& m) override;

 protected:
  void KeyPress(char& key) override;
  void DoEnter() override;
  void DoExit() override;
  void GetChildren(const std::function<void(TComponent*)>&) override {}  // its buttons are a part of it

 private:
  std::string FloatText(double value) const;
  std::string DateText(TDateTime value) const;
  void Step(int direction);
  int FieldAtCaret(char separator) const;
  void ShowKeepingCaret(const std::string& text);
  bool FitsDecimalNumber(char& key) const;

  TAsgSpinButton* buttons_;
  int precision_ = 0;
};

}  // namespace quillbox
