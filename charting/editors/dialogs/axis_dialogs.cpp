#include "charting/editors/dialogs/axis_dialogs.h"

#include <cmath>

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"
#include "charting/engine/core/texts.h"
#include "platform/base/numbers.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/layout.h"

namespace quillbox::chart {
namespace {

constexpr std::array<const char*, kDateTimeStepCount> kStepNames = {
    "One Millisecond", "One Second",   "Five Seconds", "Ten Seconds",     "Fifteen Seconds", "Thirty Seconds",
    "One Minute",      "Five Minutes", "Ten Minutes",  "Fifteen Minutes", "Thirty Minutes",  "One Hour",
    "Two Hours",       "Six Hours",    "Twelve Hours", "One Day",         "Two Days",        "Three Days",
    "One Week",        "Half Month",   "One Month",    "Two Months",      "Three Months",    "Four Months",
    "Six Months",      "One Year"};
constexpr double kOneSecond = 1.0 / 86'400;

std::string SpanText(double days) {
  if (days < 1) return TimeToStr(days > 0 ? days : kOneSecond);
  const double whole = std::floor(days);
  return days == whole ? FloatToStr(whole) : FloatToStr(whole) + ' ' + TimeToStr(days - whole);
}

double ReadSpan(const std::string& text) {
  if (const size_t blank = text.find(' '); blank != std::string::npos)
    return StrToFloat(text.substr(0, blank)) + StrToTime(text.substr(blank + 1));
  int error_place = 0;
  double days = Val(text, error_place);
  return error_place == 0 || TryStrToTime(text, days) ? days : StrToFloat(text);
}

TColumn* MakeDialogBody(TForm& dialog, const std::string& caption) {
  dialog.SetCaption(caption);
  dialog.SetBorderStyle(bsDialog);
  dialog.SetPosition(poScreenCenter);
  auto* body = Make<TColumn>(&dialog);
  body->Padding = body->Spacing = 10;
  body->SetMinSize(280, 0);
  return body;
}

TButton* AddCheckedOk(TButtonRow& buttons, TForm& dialog, std::function<void()> read) {
  TButton* ok = buttons.AddButton("OK", mrOk);
  ok->OnClick = [&dialog, read = std::move(read)](TObject*) {
    try {
      read();
    } catch (const Exception& error) {
      dialog.SetModalResult(mrNone);
      ShowMessage(Format(PlotConst::kIncorrectValue, {error.Message()}));
    }
  };
  return ok;
}

}  // namespace

std::string GetDateTimeStepText(int step) { return Translated(kStepNames.at(step)); }

std::string GetIncrementText(bool is_date_time, bool exact, const std::string& value_format, double value) {
  if (!is_date_time) return FormatFloat(value_format, value);
  const int step = FindDateTimeStep(value);
  if (exact && step != kDateTimeStepCount) return GetDateTimeStepText(step);
  return value == 1 ? TimeToStr(value) : SpanText(value);
}

TAxisIncrement::TAxisIncrement(TComponent* owner) : TForm(owner) {
  TColumn* body = MakeDialogBody(*this, "Axis Increment");
  auto* row = Make<TRow>(body);
  RadioGroup1 = Make<TRadioGroup>(row, "Increment:");
  RadioGroup1->Items().Add("&Standard:");
  RadioGroup1->Items().Add("&Custom:");
  auto* label = Make<TLabel>(row, "&Increment:");
  label->SetName("Label1");
  auto* values = Make<TColumn>(row);
  values->SetStretch(1);
  CBSteps = Make<TComboBox>(values);
  CBSteps->SetDropDownCount(18);
  for (const char* name : kStepNames) CBSteps->Items().Add(name);
  label->FocusControl = ECustom = Make<TEdit>(values);
  CBExact = Make<TCheckBox>(body, "&Exact Date Time");
  auto* buttons = Make<TButtonRow>(body);
  BitBtn1 = AddCheckedOk(*buttons, *this, [this] { Increment = ReadIncrement(); });
  BitBtn2 = buttons->AddButton("Cancel", mrCancel);

  RadioGroup1->OnClick = [this](TObject*) { KindChosen(); };
  CBSteps->OnChange = [this](TObject*) { Step = CBSteps->GetItemIndex(); };
  CBExact->OnClick = [this](TObject*) {
    if (!filling_ && !CBExact->GetChecked()) RadioGroup1->SetItemIndex(1);
  };
}

void TAxisIncrement::DoShow() {
  ShowControls(IsDateTime, {RadioGroup1, CBSteps, CBExact});
  static_cast<TControl*>(FindComponent("Label1"))->SetVisible(!IsDateTime);
  ECustom->SetHint(IsDateTime ? "Enter [Number of Days] [hh:mm:ss]" : "");
  const bool was_exact = IsExact;
  RadioGroup1->SetItemIndex(IsDateTime && IsExact && Step != kDateTimeStepCount ? 0 : 1);
  if (!IsDateTime) IsExact = was_exact;  // it says nothing about a plain number
  PlotTranslateControl(*this);
  TForm::DoShow();
}

void TAxisIncrement::KindChosen() {
  const ScopedValue filling(filling_, true);
  IsExact = IsStandard();
  CBExact->SetChecked(IsExact);
  EnableControls(IsExact, {CBExact, CBSteps});
  ECustom->SetEnabled(!IsExact);
  if (IsExact) {
    CBSteps->SetItemIndex(Step == kDateTimeStepCount ? 0 : Step);
    SetActiveControl(CBSteps);
  } else {
    ECustom->SetText(IsDateTime ? SpanText(Increment) : FloatToStr(Increment));
    ECustom->SelectAll();
    SetActiveControl(ECustom);
  }
}

double TAxisIncrement::ReadIncrement() const {
  if (!IsDateTime) return StrToFloat(ECustom->GetText());
  return IsStandard() ? DateTimeSteps().at(CBSteps->GetItemIndex()) : ReadSpan(ECustom->GetText());
}

TAxisMaxMin::TAxisMaxMin(TComponent* owner) : TForm(owner) {
  TColumn* body = MakeDialogBody(*this, "Axis Maximum and Minimum");
  auto* table = Make<TTable>(body, 2);
  table->StretchColumn = 1;
  date_label_ = Make<TLabel>(table, "&Date:");
  date_label_->FocusControl = EMaximum = Make<TEdit>(table);
  time_label_ = Make<TLabel>(table, "&Time:");
  time_label_->FocusControl = EMinimum = Make<TEdit>(table);
  auto* buttons = Make<TButtonRow>(body);
  BOk = AddCheckedOk(*buttons, *this, [this] { Value = ReadValue(); });
  buttons->AddButton("Cancel", mrCancel);
}

void TAxisMaxMin::DoShow() {
  ShowControls(IsDateTime, {time_label_, EMinimum});
  ShowControls(!IsDateTime || Value >= 1, {date_label_, EMaximum});
  if (IsDateTime) {
    EMaximum->SetHint("Enter Date");
    EMinimum->SetHint("Enter Time");
    if (Value >= 1 && IsValidDate(Value)) EMaximum->SetText(DateToStr(Value));
    if (IsValidDate(Value)) EMinimum->SetText(TimeToStr(Value));
  } else {
    date_label_->SetCaption(PlotConst::kValue);
    EMaximum->SetText(FloatToStr(Value));
  }
  EMaximum->SelectAll();
  PlotTranslateControl(*this);
  TForm::DoShow();
}

double TAxisMaxMin::ReadValue() const {
  if (!IsDateTime) return StrToFloat(EMaximum->GetText());
  if (!EMaximum->GetVisible()) return StrToTime(EMinimum->GetText());
  return StrToDateTime(EMaximum->GetText() + ' ' + EMinimum->GetText());
}

}  // namespace quillbox::chart
