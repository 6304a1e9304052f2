#include "app/options_page.h"

#include "app/form_parts.h"
#include "app/main_form.h"

namespace quillbox {

// Groups in two columns: texts and words on the left, cases and results on the right.
OptionsPage::OptionsPage(TForm1& main) : MainPage(main) {
  auto* columns = Make<TRow>(this);
  columns->CrossAlign = TCrossAlign::Start;
  columns->Spacing = 16;
  auto* left = Make<TColumn>(columns);
  auto* right = Make<TColumn>(columns);
  for (TColumn* column : {left, right}) {
    column->Spacing = 12;
    column->SetStretch(1);
  }

  auto* words = AddGroup(left, "Words");
  AddCheck(words, "Case sensitive", "Case sensitive", &EngineOptions::CaseSensitive);
  AddCheck(words, "Accept &numeric characters", "Numeric characters", &EngineOptions::ProcessNumeric);
  auto* valid = Make<TRow>(words);
  valid_char2_ = MakeLabelled<TEdit>(valid, "&Valid characters:", "_'-");
  valid_char2_->SetCharCase(ecUpperCase);
  valid_char2_->SetWidthInChars(16);
  valid_char2_->OnChange = [this](TObject*) { main_.SetRecountNeeded(); };

  auto* brackets = AddGroup(left, "Brackets and braces");
  auto* only = AddCheck(brackets, "Process &only text within brackets", "Only brackets", &EngineOptions::InBracket);
  auto* ignore =
      AddCheck(brackets, "Don't process text within brackets", "Ignore brackets", &EngineOptions::IgnoreBracket);
  AddCheck(brackets, "Don't process text within &braces", "Ignore braces", &EngineOptions::InBraces);
  const auto exclude = [this](TCheckBox* box, TCheckBox* other) {
    box->OnClick = [this, box, other](TObject*) {
      if (box->GetChecked()) other->SetChecked(false);
      main_.SimplyReActivate();
    };
  };
  exclude(only, ignore);
  exclude(ignore, only);

  auto* limits = Make<TTable>(AddGroup(left, "Words to analyse"), 3);
  AddMinimum(limits, "Add words with:", "case occurrence higher or equal to:", &EngineOptions::ForceInclude,
             &EngineOptions::MinStatR, &EngineOptions::MinStat, "Add words", "Add words by cases",
             "Minimum frequency");
  AddMinimum(limits, "Remove words with:", "case occurrence less than:", &EngineOptions::ForceExclude,
             &EngineOptions::MinStatR2, &EngineOptions::MinStat2, "Remove words", "Remove words by cases",
             "Removal frequency");

  auto* cases = AddGroup(right, "Cases");
  auto* sample = Make<TRow>(cases);
  AddCheck(sample, "Random &sample: 1 out of:", "Random sample", &EngineOptions::SampleOnly);
  AddNumber(sample, "Sample size", &EngineOptions::SkipSize, 1, 100, 5);

  auto* records = AddGroup(right, "Records of each case");
  auto* cross_info =
      AddCheck(records, "Disable crosstab and cluster (faster)", "Disable crosstab", &EngineOptions::CrossInfo);
  cross_info->OnClick = [this](TObject*) { main_.CrossInfoClick(); };
  auto* place = Make<TRow>(records);
  auto* memory = Make<TRadioButton>(place, "Memory (faster)");
  auto* disk = Make<TRadioButton>(place, "Disk (slower)");
  memory->SetChecked(true);
  disk->OnClick = memory->OnClick = [this](TObject*) { main_.SimplyReActivate(); };
  checks_.push_back({"Work on disk", &EngineOptions::WorkOnDisk, disk});

  auto* results = AddGroup(right, "Results");
  auto* decimals = Make<TRow>(results);
  pct_decimals_ = MakeLabelled<TSpinEdit>(decimals, "Percent decimal places:", 1, 3, 1);
  AddCheck(results, "Show paragraph marks as \xB6   (KWIC list)", "Paragraph marks", &EngineOptions::ParagraphMarks)
      ->OnClick = {};
}

TWinControl* OptionsPage::AddGroup(TWinControl* parent, const std::string& caption) {
  auto* box = Make<TGroupBox>(parent, caption);
  auto* column = Make<TColumn>(box);
  column->SetAlign(alClient);
  column->Padding = 8;
  column->CrossAlign = TCrossAlign::Start;
  return column;
}

TCheckBox* OptionsPage::AddCheck(TWinControl* parent, const std::string& caption, const char* key,
                                 bool EngineOptions::*field) {
  auto* box = Make<TCheckBox>(parent, caption);
  box->OnClick = [this](TObject*) { main_.SimplyReActivate(); };
  checks_.push_back({key, field, box});
  return box;
}

TSpinEdit* OptionsPage::AddNumber(TWinControl* parent, const char* key, int EngineOptions::*field, int min, int max,
                                  int value) {
  auto* number = Make<TSpinEdit>(parent, min, max, value);
  number->OnChange = [this](TObject*) { main_.SimplyReActivate(); };
  numbers_.push_back({key, field, number});
  return number;
}

void OptionsPage::AddMinimum(TWinControl* parent, const std::string& caption, const std::string& by_cases,
                             bool EngineOptions::*active, bool EngineOptions::*cases, int EngineOptions::*minimum,
                             const char* active_key, const char* cases_key, const char* minimum_key) {
  AddCheck(parent, caption, active_key, active);
  auto* choice = Make<TColumn>(parent);
  choice->Spacing = 2;
  auto* frequency = Make<TRadioButton>(choice, "frequency");
  auto* occurrence = Make<TRadioButton>(choice, by_cases);
  frequency->SetChecked(true);
  frequency->OnClick = occurrence->OnClick = [this](TObject*) { main_.SimplyReActivate(); };
  checks_.push_back({cases_key, cases, occurrence});
  AddNumber(parent, minimum_key, minimum, 1, 10000, 30);
}

// ---- Options ----

bool OptionsPage::IsOn(const Check& check) {
  if (auto* box = dynamic_cast<TCheckBox*>(check.control)) return box->GetChecked();
  return static_cast<TRadioButton*>(check.control)->GetChecked();
}

void OptionsPage::Set(const Check& check, bool on) {
  if (auto* box = dynamic_cast<TCheckBox*>(check.control)) {
    box->SetChecked(on);
    return;
  }
  // The other button of the pair stands beside it.
  TWinControl* parent = check.control->GetParent();
  for (int i = 0; i < parent->ControlCount(); ++i)
    if (auto* button = dynamic_cast<TRadioButton*>(parent->Controls(i)))
      if ((button == check.control) == on) button->SetChecked(true);
}

void OptionsPage::LoadOptions(const OptionsFile& file) {
  for (const Check& check : checks_) Set(check, file.ReadBool(check.key, IsOn(check)));
  for (const Number& number : numbers_)
    number.control->SetValue(file.ReadInteger(number.key, number.control->GetValue()));
  valid_char2_->SetText(file.ReadString("Valid characters", "_'-"));
  pct_decimals_->SetValue(file.ReadInteger("Percent decimals", 1));
}

void OptionsPage::SaveOptions(OptionsFile& file) const {
  for (const Check& check : checks_) file.WriteBool(check.key, IsOn(check));
  for (const Number& number : numbers_) file.WriteInteger(number.key, number.control->GetValue());
  file.WriteString("Valid characters", valid_char2_->GetText());
  file.WriteInteger("Percent decimals", PctDecimals());
}

void OptionsPage::TakeOptions(EngineOptions& options) const {
  for (const Check& check : checks_) options.*check.field = IsOn(check);
  for (const Number& number : numbers_) options.*number.field = number.control->GetValue();
  options.ValidChar2 = valid_char2_->GetText();
}

}  // namespace quillbox
