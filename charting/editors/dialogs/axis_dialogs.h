#pragma once

#include "charting/engine/core/formats.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

// The dialogs that ask for an increment and for a bound. The caller sets their public fields, shows them
// modally and reads the fields after OK; what cannot be read keeps them open.
namespace quillbox::chart {

class TAxisIncrement : public TForm {
 public:
  explicit TAxisIncrement(TComponent* owner);
  bool IsDateTime = false;
  bool IsExact = false;  // one of the standard steps
  double Increment = 0;  // of dates: in days
  int Step = kDateTimeStepCount;

  TRadioGroup* RadioGroup1;
  TComboBox* CBSteps;
  TEdit* ECustom;
  TCheckBox* CBExact;
  TButton *BitBtn1, *BitBtn2;

 protected:
  void DoShow() override;

 private:
  bool IsStandard() const { return RadioGroup1->GetItemIndex() == 0; }
  void KindChosen();
  double ReadIncrement() const;
  bool filling_ = false;
};

std::string GetDateTimeStepText(int step);
std::string GetIncrementText(bool is_date_time, bool exact, const std::string& value_format, double value);

class TAxisMaxMin : public TForm {
 public:
  explicit TAxisMaxMin(TComponent* owner);
  bool IsDateTime = false;
  double Value = 0;

  TEdit *EMaximum, *EMinimum;  // the date or the plain value; the time
  TButton* BOk;

 protected:
  void DoShow() override;

 private:
  double ReadValue() const;
  TLabel *date_label_, *time_label_;
};

}  // namespace quillbox::chart
