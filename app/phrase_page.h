#pragma once

#include "app/main_page.h"
#include "engine/phrase_finder.h"
#include "platform/ui/menus.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

class TAdvStringGrid;

// Runs of words that come back in the texts.
class PhrasePage : public MainPage {
 public:
  explicit PhrasePage(TForm1& main);
  std::string Title() const override { return "Phrase Finder"; }
  void LoadOptions(const OptionsFile& file) override;
  void SaveOptions(OptionsFile& file) const override;
  void TakeOptions(EngineOptions& options) const override;
  void Shown() override { ShowPhraseCount(); }

  void FindPhrases();
  TAdvStringGrid& PhraseGrid() const { return *grid_; }

 private:
  enum Column { kPhrase, kFrequency, kCases, kCasesPercent, kLength };
  void FillGrid(const PhraseList& found);
  void SortPhraseByChange();
  void RemoveBelowMinimum();  // a lower minimum needs a new pass
  void ShowPhraseCount();
  void ToDictionary();
  void ToExclusion();
  void ShowInContext();
  void RemoveRow(int row);  // the last one is emptied

  TSpinEdit* min_words_;
  TSpinEdit* max_words_;
  TSpinEdit* min_frequency_;
  TComboBox* sort_phrase_by_;
  TButton* list_;
  TAdvStringGrid* grid_;
  TPopupMenu* menu_;
  bool found_ = false;  // a pass has run
};

}  // namespace quillbox
