#pragma once

#include "platform/ui/text_controls.h"
#include "wordproc/document/defs/options.h"
#include "wordproc/ui/dialogs/spin_button.h"

namespace quillbox::wp {

using TWPValueEditFormatValue = TEvent<TWPEditUnit, int /*value*/, std::string& /*text*/>;

// A measure that is held in twips and shown in a unit of the user's choice.
class TWPValueEdit : public TEdit {
 public:
  explicit TWPValueEdit(TComponent* owner);
  const ClassInfo& Class() const override { return Info(); }
  static const ClassInfo& Info();
  void GetChildren(const std::function<void(TComponent*)>& visit) override {}  // it makes its button itself

  EnumSet<TWPEditUnit> AvailableUnits{euInch, euCm, euPt};  // in the menu of the right button
  bool EditorEnabled = true;                                // off: only the arrows change it
  bool AllowNegative = false;
  bool AutoSelect = true;
  int Precision = 2;
  TNotifyEvent OnUnitChange, OnUpClick, OnDownClick;
  TWPValueEditFormatValue OnFormatValue;

  int GetValue();  // a text that is no number becomes "0"
  void SetValue(int value);
  TWPEditUnit GetUnitType() const { return unit_; }
  void SetUnitType(TWPEditUnit unit);
  void UpClick() { Step(1, OnUpClick); }
  void DownClick() { Step(-1, OnDownClick); }
  void FormatValue(int value);  // shows it; fires nothing
  int ClampValue(int value) const;
  bool IsValidChar(char c) const;
  int GetMinHeight();

  void CutToClipboard() override;
  void PasteFromClipboard() override;
  void WMRButtonUp(TMouseMessage& m) override;
  void CMEnter() override;
  void CMExit() override;
  TSize PreferredSize() override;
  TSize MinimumSize() override { return PreferredSize(); }

 protected:
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;
  void Change() override;
  void AlignControls(TRect& rect) override;

 private:
  int TypedValue();
  void ShowValue(int value);
  void Step(int direction, const TNotifyEvent& event);
  void ShowUnitMenu(TPoint screen);

  TWPSpinButton* button_;
  TWPEditUnit unit_ = euTwips;
  bool rewriting_ = false;
  // While the text is what was shown, the value is exact: a dialog that is only looked at rounds nothing.
  std::string shown_text_;
  int shown_value_ = 0;
};

}  // namespace quillbox::wp
