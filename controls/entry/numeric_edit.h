#pragma once

#include "platform/ui/std_controls.h"

namespace quillbox {

// An edit for one number. It lets nothing else be typed, and the point of the user's
// country however it is typed.
class TNumEdit : public TEdit {
 public:
  using TEdit::TEdit;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  bool IntegerOnly = false;
  bool PositiveOnly = false;
  // On leaving, a number outside is replaced by the nearer limit.
  bool RangeCheck = false;
  double RangeMinimum = 0;  // also what a text that is no number reads as
  double RangeMaximum = 0;

  double GetValue() const;  // an empty text is 0
  void SetValue(double value);

  void CMExit() override;

 protected:
  void KeyPress(char& key) override;
  void CreateWnd() override;
};

// Takes point and comma alike; an empty text is 0. Raises EConvertError.
double NumEditTextToFloat(const std::string& text);

}  // namespace quillbox
