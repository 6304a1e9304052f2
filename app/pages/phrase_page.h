#pragma once

#include <set>

#include "app/pages/result_page.h"
#include "workbench/option_controls.h"

namespace quillbox {

// Runs of words that come back in the texts.
class PhrasePage : public ResultPage {
 public:
  PhrasePage(TComponent* owner, workbench::Workbench& workbench);
  std::string Title() const override { return "Phrase Finder"; }
  bool IsOutdated() const override;
  void Shown() override { ShowState(); }

 private:
  void OptionsChanged() override;
  void SavingOptions(study::OptionsFile& file) override;
  void Remake() override;
  std::string StateText() const override;
  std::string OutdatedText() const override { return "  (out of date: press Go)"; }
  void ShowState() override;

  void FillGrid();
  void HandOver(bool (workbench::Workbench::*to_list)(const std::vector<std::string>&));
  void ShowInContext();

  workbench::OptionControls options_;
  TSpinEdit* max_words_;
  TComboBox* sort_phrase_by_;
  TButton* list_;

  std::shared_ptr<const PhraseList> found_;  // null before the first search
  study::Options searched_with_;
  study::Options shown_with_;          // a higher minimum needs no new search
  std::set<std::string> handed_over_;  // to a list since the search, and no longer shown
};

}  // namespace quillbox
