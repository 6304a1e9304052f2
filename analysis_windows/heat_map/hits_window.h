#pragma once

#include "analysis/heat_map/hits.h"
#include "analysis_windows/frame/analysis_form.h"
#include "controls/grid/adv_grid.h"
#include "controls/memo/keyword_memo.h"

namespace quillbox::heat_map {

struct HitList {
  study::CountPtr count;
  std::string with;                   // what the groups are values of
  std::vector<std::string> keywords;  // that were sought
  std::vector<std::string> groups;    // the labels of all columns
  std::vector<HeatHit> hits;
};

// The hits in a table, and below it the text of the chosen one. It keeps its place and the
// additional variable in the program's ini file.
class THitDlg : public TAnalysisForm {
 public:
  static constexpr int kMostHits = 200000;

  THitDlg(workbench::Workbench& workbench, const HitList& list);

 protected:
  void DoShow() override;
  void DoHide() override;

 private:
  void BuildTools(TRow* tools, const std::string& with);
  void BuildGrid(TWinControl* parent, const HitList& list);
  void BuildMemo(TWinControl* parent, const HitList& list);
  int RecordOf(int row) const;
  void ShowTextOf(int row);

  void AddVarChange();
  bool ReadAdditionalVariable(const std::string& field, std::vector<std::string>& texts);
  void ShowAdditionalVariable(const std::string& field, const std::vector<std::string>& texts);
  void FitLastColumn();
  void FitRows();

  study::Study& study_;
  const study::CountPtr count_;
  bool hit_numeric_ = false, hit_memo_column_ = false;  // what the additional variable is
  bool fitting_ = false;
  TComboBox* add_var_;
  TAdvStringGrid* hit_grid_;
  memo::TKeywordMemo* memo_;
};

}  // namespace quillbox::heat_map
