#pragma once

#include <memory>

#include "analysis/crosstab/page_rules.h"
#include "analysis/crosstab/sorted_crosstab.h"
#include "app/pages/result_page.h"

namespace quillbox {

struct CrosstabInput;
namespace row_chart {
class TGraphDlg;
}

// Words or categories against the values of a variable, with statistics. Which choices
// the lists offer and what follows from them stands in CrosstabChoices.
class CrosstabPage : public ResultPage {
 public:
  CrosstabPage(TComponent* owner, workbench::Workbench& workbench);
  std::string Title() const override { return "Cross&tab"; }
  std::string Choices() const override;
  bool ShowsCounts() const override { return true; }
  void Shown() override;
  void CountArrived() override;

 private:
  struct List {
    TLabel* label;
    TComboBox* box;
    int CrosstabChoices::*choice;
  };

  void CountBegins() override;
  void CountEnded() override;
  void SavingOptions(study::OptionsFile& file) override;
  void Remake() override;
  std::string StateText() const override;

  // ---- The choices (crosstab_page_choices.cpp) ----
  void BuildChoices();
  TComboBox* AddList(TWinControl* parent, const std::string& caption, int CrosstabChoices::*choice,
                     void (CrosstabChoices::*changed)());
  TRadioButton* AddSwitch(TWinControl* parent, const std::string& caption, bool CrosstabChoices::*choice,
                          bool value);
  void LoadChoices(const study::OptionsFile& file);
  void ChoiceMade(const std::function<void()>& change);
  void ShowList(int CrosstabChoices::*choice, const std::vector<std::string>& items, bool visible);
  void ShowChoices();  // lists and controls as the choices allow
  std::string WithText() const;

  // ---- The analyses (crosstab_page_analyses.cpp) ----
  void BuildAnalysisButtons();
  void ShowState() override;
  bool PrepareFor(const TButton& analysis);  // false: there is no table for it
  CrosstabInput AnalysisInput() const;
  void ChartRowClick();
  void HeatBtnClick();
  void PCOChartClick();
  void DiscriminantBtnClick();

  void BuildCrosstab();
  void FillGrid();
  void ShowInContext();
  void ToExclusionList();

  CrosstabChoices choices_;
  int opened_with_ = -1;  // what it is tabulated with until she chooses
  // What the grid shows, and the count that it was made of. ItemOfRow leads from a row of the
  // grid, which the user may sort, to a row of the crosstab.
  study::CountPtr count_;
  std::shared_ptr<const SortedCrosstab> crosstab_;
  bool whole_ = false;        // it was not stopped
  bool own_recount_ = false;  // for a choice of this page, which must survive it

  TRow* commands_ = nullptr;  // buttons at the end of the first row
  std::vector<List> lists_;
  TRadioButton *one_tail_ = nullptr, *two_tails_ = nullptr, *abs_freq_ = nullptr, *rel_freq_ = nullptr;
  TRow *tails_ = nullptr, *freq_panel_ = nullptr;
  TButton *chart_row_ = nullptr, *heat_btn_ = nullptr, *pco_chart_ = nullptr, *discriminant_btn_ = nullptr;
  TMenuItem* chart_rows_item_ = nullptr;
  std::shared_ptr<row_chart::TGraphDlg> graph_dlg_;  // kept, so that the chart keeps its look
};

}  // namespace quillbox
