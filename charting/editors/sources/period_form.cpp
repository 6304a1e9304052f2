#include "charting/editors/sources/period_form.h"

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"
#include "charting/editors/dialogs/axis_dialogs.h"
#include "charting/engine/series/series.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/layout.h"

namespace quillbox::chart {

TFormPeriod::TFormPeriod(TComponent* owner) : TForm(owner) {
  auto* column = Make<TColumn>(this);
  column->Padding = column->Spacing = 10;
  column->CrossAlign = TCrossAlign::Start;
  LCalc = Make<TLabel>(column, "Calculate every:");
  auto* table = Make<TTable>(column, 3);
  RBNum = Make<TRadioButton>(table, "&Number of points:");
  ENum = Make<TEdit>(table, "0");
  ENum->SetWidthInChars(10);
  CBAll = Make<TCheckBox>(table, "All &points");
  RBRange = Make<TRadioButton>(table, "&Range of values:");
  BChange = Make<TButton>(table, "&Change...");
  BLabel = Make<TLabel>(table);
  RGAlign = Make<TRadioGroup>(column, "Alignment:");
  RGAlign->SetColumns(3);
  for (const char* item : {"&First", "C&enter", "&Last"}) RGAlign->Items().Add(item);

  RBNum->OnClick = Changing([this] {
    SetNumberMode(true);
    ENum->FocusIfPossible();
  });
  RBRange->OnClick = Changing([this] {
    SetNumberMode(false);
    BChange->FocusIfPossible();
  });
  CBAll->OnClick = Changing([this] {
    if (CBAll->GetChecked()) ENum->SetText("0");
  });
  ENum->OnChange = Changing([this] { UpdateLabel(); });
  RGAlign->OnClick = Changing([] {});
  BChange->OnClick = Changing([this] { ChangeRange(); });
}

TNotifyEvent TFormPeriod::Changing(std::function<void()> step) {
  return [this, step = std::move(step)](TObject*) {
    if (filling_) return;
    if (BApply) BApply->SetEnabled(true);
    step();
  };
}

void TFormPeriod::DoShow() {
  if (!function_) SetFunction(dynamic_cast<TPlotFunction*>(TagObject));
  TForm::DoShow();
}

void TFormPeriod::SetFunctionName(const std::string& name) {
  SetCaption(name);
  LCalc->SetCaption(Format(Translated("Calculate %s every:"), {name}));
}

void TFormPeriod::SetFunction(TPlotFunction* function) {
  const ScopedValue filling(filling_, true);
  TagObject = function;
  function_ = function;
  if (!function) return SetNumberMode(true);
  const TChartSeries* source = function->ParentSeries() ? function->ParentSeries()->GetDataSource() : nullptr;
  is_date_time_ = source && source->XValues().GetDateTime();
  const bool moving = dynamic_cast<TPlotMovingFunction*>(function) != nullptr;
  const bool by_number = moving || function->GetPeriodStyle() != psRange;
  (by_number ? RBNum : RBRange)->SetChecked(true);
  RBRange->SetEnabled(!moving);
  RGAlign->SetItemIndex(function->GetPeriodAlign());
  ENum->SetText(FloatToStr(by_number ? std::nearbyint(function->GetPeriod()) : function->GetPeriod()));
  SetFunctionName(GetCaption());
  UpdateLabel();
  SetNumberMode(by_number);
}

void TFormPeriod::SetNumberMode(bool on) {
  ENum->SetEnabled(on);
  CBAll->SetEnabled(on && !CBAll->GetChecked());
  BChange->SetEnabled(!on);
}

void TFormPeriod::UpdateLabel() {
  const std::string text = ENum->GetText();
  const double period = text.empty() ? 0 : StrToFloat(text);
  BLabel->SetCaption(text.empty() ? text : GetIncrementText(is_date_time_, true, "", period));
  const ScopedValue filling(filling_, true);
  CBAll->SetChecked(period == 0);
  SetNumberMode(!RBRange->GetChecked());
}

void TFormPeriod::ChangeRange() {
  RBRange->SetChecked(true);
  const Scoped<TAxisIncrement> dialog(new TAxisIncrement(this));
  dialog->SetCaption(Translated("Period range"));
  dialog->IsDateTime = is_date_time_;
  dialog->IsExact = true;
  dialog->Increment = StrToFloatDef(ENum->GetText(), function_ ? function_->GetPeriod() : 0);
  dialog->Step = FindDateTimeStep(dialog->Increment);
  if (dialog->ShowModal() == mrOk) ENum->SetText(FloatToStr(dialog->Increment));
}

void TFormPeriod::Apply() {
  if (!function_) return;
  // Read first: a text that is no number must change nothing.
  const double period = ENum->GetText().empty() ? 0 : StrToFloat(ENum->GetText());
  function_->BeginUpdate();
  function_->SetPeriodAlign(static_cast<TFunctionPeriodAlign>(RGAlign->GetItemIndex()));
  function_->SetPeriodStyle(RBNum->GetChecked() ? psNumPoints : psRange);
  function_->SetPeriod(period);
  function_->EndUpdate();
}

}  // namespace quillbox::chart
