#pragma once

#include <functional>
#include <string>

#include "analysis/clustering/options.h"
#include "study/study.h"
#include "workbench/form_parts.h"

namespace quillbox::dendrogram {

// The group "Clustering" of the options page.
class ClusteringChoices {
 public:
  ClusteringChoices(TColumn* page, study::Study& study);
  std::function<void()> OnChange;  // the clustering is out of date

  bool OfCases() const { return cluster_records_->GetChecked(); }
  clustering::CooccurrenceOptions Cooccurrence() const;
  std::string CaseLabelVariable() const;  // empty: none

  // Offers only what is not too many in the last count.
  void FitToCount();
  void Save(study::OptionsFile& file) const;

 private:
  void AddKeywordChoices(TWinControl* parent);
  void AddCaseChoices(TWinControl* parent);
  void Load(const study::OptionsFile& file);
  void ShowChosen();
  void Changed();

  study::Study& study_;
  TRadioButton *cluster_word_, *cluster_records_;
  TTable *word_panel_, *record_panel_;
  TComboBox *occ_indicator_, *coefficient_, *var_list_;
  TRow* window_row_;
  TSpinEdit* window_word_;
};

}  // namespace quillbox::dendrogram
