#pragma once

#include "app/pages/result_page.h"
#include "workbench/option_controls.h"

namespace quillbox {

// The words or categories of the last count with their frequencies.
class FrequencyPage : public ResultPage {
 public:
  FrequencyPage(TComponent* owner, workbench::Workbench& workbench);
  std::string Title() const override { return "&Frequencies"; }
  bool ShowsCounts() const override { return true; }
  void Shown() override { ShowState(); }

 private:
  enum Source { kAll, kIncluded, kLeftover };

  void OptionsChanged() override;
  void CountBegins() override;
  void CountEnded() override;
  void SavingOptions(study::OptionsFile& file) override;
  void Remake() override { workbench_.Recount(); }
  std::string StateText() const override;

  void FillWordGrid();
  bool Shows(const std::string& word) const;  // in the chosen source
  void UpdateSortWordListItems();
  void TakeOut(const std::vector<std::string>& words);
  void ShowInContext();
  void ToDictionary();
  void ToExclusion();
  void RemoveClick();

  study::CountPtr count_;  // that the grid shows
  int decimals_ = 0;       // of the percentages in it
  workbench::OptionControls options_;
  TComboBox* show_;
  TComboBox* sort_word_list_;
};

}  // namespace quillbox
