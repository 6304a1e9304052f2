#pragma once

#include "app/main_page.h"
#include "platform/ui/menus.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

class TAdvStringGrid;

// The words or categories of the last count with their frequencies.
class FrequencyPage : public MainPage {
 public:
  explicit FrequencyPage(TForm1& main);
  std::string Title() const override { return "&Frequencies"; }
  void LoadOptions(const OptionsFile& file) override;
  void SaveOptions(OptionsFile& file) const override;
  void TakeOptions(EngineOptions& options) const override;
  void Shown() override;
  void CountStarts() override;
  void CountsChanged() override;
  void OptionsChanged() override;

  void FillWordGrid();
  TAdvStringGrid& WordGrid() const { return *grid_; }

 private:
  enum Source { kAll, kIncluded, kLeftover };
  bool Shows(const std::string& word) const;  // in the chosen source
  void ShowState();
  void ShowChange();
  void SortWordListChange();
  void UpdateSortWordListItems();
  void ToDictionary();
  void ToExclusion();
  void RemoveClick();
  void TakeOut(const std::vector<std::string>& words);
  void ShowInContext();

  int decimals_ = 0;  // of the percentages in the grid
  TComboBox* show_;
  TComboBox* sort_word_list_;
  TAdvStringGrid* grid_;
  TPopupMenu* menu_;
};

}  // namespace quillbox
