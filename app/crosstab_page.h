#pragma once

#include "analysis/crosstab/page_rules.h"
#include "analysis/crosstab/statistics.h"
#include "analysis/crosstab/table.h"
#include "app/main_page.h"
#include "platform/ui/menus.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

class TAdvStringGrid;

// Words or categories against the values of a variable, with statistics. Which choices
// the lists offer and what follows from them stands in CrosstabChoices.
class CrosstabPage : public MainPage {
 public:
  explicit CrosstabPage(TForm1& main);
  std::string Title() const override { return "&Crosstab"; }
  void LoadOptions(const OptionsFile& file) override;
  void SaveOptions(OptionsFile& file) const override;
  void Shown() override;
  void CountStarts() override;
  void CountsChanged() override;
  void OptionsChanged() override;

  bool Built() const { return built_; }  // the table is that of the last count
  TAdvStringGrid& CrossGrid() const { return *grid_; }

 private:
  TComboBox* AddList(TWinControl* parent, const std::string& caption, int CrosstabChoices::*choice,
                     void (CrosstabChoices::*changed)());
  void ChoiceMade(int CrosstabChoices::*choice, int value, void (CrosstabChoices::*changed)());
  void ShowChoices();  // lists and controls as the choices allow
  void BuildCrosstab();
  bool Compute();  // table and statistics in the order of the keywords; false when refused
  void FillGrid();
  void ShowState();
  void ShowInContext();
  void ToExclusionList();
  void RemoveFromCategorization();

  struct List {
    TLabel* label;
    TComboBox* box;
    int CrosstabChoices::*choice;
  };
  List& ListOf(int CrosstabChoices::*choice);

  CrosstabChoices choices_;
  CrosstabTable table_;
  CrosstabStatistics statistics_;
  bool built_ = false;

  TRow* panel3_[2];
  std::vector<List> lists_;
  TRadioButton *one_tail_, *two_tails_, *abs_freq_, *rel_freq_;
  TRow *tails_, *freq_panel_;
  TAdvStringGrid* grid_;
  TPopupMenu* menu_;
};

}  // namespace quillbox
