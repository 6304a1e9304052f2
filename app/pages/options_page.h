#pragma once

#include "app/pages/coded_segments_box.h"
#include "app/pages/main_page.h"
#include "workbench/option_controls.h"

namespace quillbox {

// How texts are cut into words, which cases and words count, and where the per-case
// records are kept.
class OptionsPage : public MainPage {
 public:
  OptionsPage(TComponent* owner, workbench::Workbench& workbench);
  std::string Title() const override { return "O&ptions"; }
  void Shown() override { segments_->FindCodes(); }
  void FilterChanged() override { segments_->FindCodes(); }

 private:
  using Options = study::Options;
  void BuildWords(TWinControl* parent);
  void BuildCases(TWinControl* parent);
  // "Add words with: (frequency | case occurrence) ... : n", a row of a table
  void AddMinimum(TWinControl* table, const std::string& caption, const std::string& by_cases,
                  bool Options::*active, bool Options::*cases, int Options::*minimum);

  workbench::OptionControls options_;
  CodedSegmentsBox* segments_ = nullptr;
};

}  // namespace quillbox
