#pragma once

#include "charting/engine/functions/function.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {

// The period of a function. Nothing is written before Apply. Its caption is the function's name.
class TFormPeriod : public TForm {
 public:
  explicit TFormPeriod(TComponent* owner);
  void SetFunction(TPlotFunction* function);
  void SetFunctionName(const std::string& name);
  void Apply();
  TButton* BApply = nullptr;  // of the editor around it; every change enables it

  TLabel *LCalc, *BLabel;
  TRadioButton *RBNum, *RBRange;
  TEdit* ENum;
  TCheckBox* CBAll;
  TButton* BChange;
  TRadioGroup* RGAlign;

 protected:
  void DoShow() override;

 private:
  TNotifyEvent Changing(std::function<void()> step);
  void SetNumberMode(bool on);
  void UpdateLabel();
  void ChangeRange();

  TRef<TPlotFunction> function_;
  bool is_date_time_ = false, filling_ = false;
};

}  // namespace quillbox::chart
