#include "app/pages/options_page.h"

#include "workbench/form_parts.h"

namespace quillbox {

using namespace workbench;

namespace {

TColumn* AddOptionGroup(TWinControl* parent, const std::string& caption) {
  TColumn* group = AddGroup(parent, caption);
  group->Spacing = 5;
  group->CrossAlign = TCrossAlign::Start;
  return group;
}

}  // namespace

// Groups in two columns: words on the left; cases, results and coded segments on the right.
OptionsPage::OptionsPage(TComponent* owner, Workbench& workbench) : MainPage(owner, workbench), options_(study_) {
  Padding = 8;
  auto* columns = Make<TRow>(this);
  columns->CrossAlign = TCrossAlign::Start;
  columns->Spacing = 8;
  auto* left = Make<TColumn>(columns);
  auto* right = Make<TColumn>(columns);
  for (TColumn* column : {left, right}) {
    column->Spacing = 6;
    column->SetStretch(1);
  }
  BuildWords(left);
  BuildCases(right);
  segments_ = Make<CodedSegmentsBox>(right, workbench);
}

void OptionsPage::BuildWords(TWinControl* parent) {
  TColumn* words = AddOptionGroup(parent, "Words");
  options_.AddCheck(words, "Case sensitive", &Options::CaseSensitive)
      ->SetHint("Dictionary and exclusion list then find a word only as it is written there");
  options_.AddCheck(words, "Accept &numeric characters", &Options::ProcessNumeric);
  auto* valid = MakeLabelled<TEdit>(Make<TRow>(words), "&Valid characters:");
  valid->SetCharCase(ecUpperCase);
  valid->SetWidthInChars(16);
  options_.Tie(valid, &Options::ValidChar2);

  TColumn* brackets = AddOptionGroup(parent, "[Brackets] and {braces}");
  options_.AddCheck(brackets, "Process &only text within brackets", &Options::InBracket, &Options::IgnoreBracket);
  options_.AddCheck(brackets, "Don't process text within brackets", &Options::IgnoreBracket, &Options::InBracket);
  options_.AddCheck(brackets, "Don't process text within &braces", &Options::InBraces);

  auto* limits = Make<TTable>(AddOptionGroup(parent, "Words to analyse"), 3);
  AddMinimum(limits, "Add words with:", "case occurrence higher or equal to:", &Options::ForceInclude,
             &Options::MinStatR, &Options::MinStat);
  AddMinimum(limits, "Remove words with:", "case occurrence less than:", &Options::ForceExclude,
             &Options::MinStatR2, &Options::MinStat2);
}

void OptionsPage::BuildCases(TWinControl* parent) {
  auto* sample = Make<TRow>(AddOptionGroup(parent, "Cases"));
  options_.AddCheck(sample, "Random &sample: 1 out of:", &Options::SampleOnly);
  options_.Tie(Make<TSpinEdit>(sample, 1, 100), &Options::SkipSize);

  TColumn* records = AddOptionGroup(parent, "Records of each case");
  options_.AddCheck(records, "Disable crosstab and cluster (faster)", &Options::CrossInfo);
  options_.AddEitherOr(Make<TColumn>(records), "Memory (faster)", "Disk (slower)", &Options::WorkOnDisk);

  TColumn* results = AddOptionGroup(parent, "Results");
  options_.Tie(MakeLabelled<TSpinEdit>(Make<TRow>(results), "Percent decimal places:", 1, 3),
               &Options::PctDecimals);
  options_.AddCheck(results, "Show paragraph marks as \xB6   (KWIC list)", &Options::ParagraphMarks);
}

void OptionsPage::AddMinimum(TWinControl* table, const std::string& caption, const std::string& by_cases,
                             bool Options::*active, bool Options::*cases, int Options::*minimum) {
  options_.AddCheck(table, caption, active);
  auto* choice = Make<TColumn>(table);
  choice->Spacing = 2;
  options_.AddEitherOr(choice, "frequency", by_cases, cases);
  options_.Tie(Make<TSpinEdit>(table, 1, 10000), minimum);
}

}  // namespace quillbox
