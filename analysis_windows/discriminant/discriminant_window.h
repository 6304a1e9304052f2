#pragma once

#include "analysis/discriminant/listing.h"
#include "analysis_windows/frame/analysis_form.h"
#include "analysis_windows/frame/crosstab_input.h"

namespace quillbox {

// The columns of the crosstab must be the values of a further variable.
class TDiscriminantDlg : public TAnalysisForm {
 public:
  TDiscriminantDlg(workbench::Workbench& workbench, const CrosstabInput& input);
  bool ResultsCurrent() const { return results_current_; }

 private:
  void BuildOptionsPage(TColumn* page);
  void BuildPredictors(TRow* row);
  void BuildPriors(TColumn* column);
  void BuildOutputs(TColumn* column);

  void SettingModified();
  void PredListClickCheck();
  void CheckAll(bool checked);
  void ComputeDF();
  void ShowReason(const std::string& text);  // in place of the listing

  DiscriminantCases data_;
  DiscriminantOptions options_;
  bool results_current_ = false;

  TCheckListBox* pred_list_;
  TCheckBox* auto_;
  TMemo* classification_edit_;
};

}  // namespace quillbox
