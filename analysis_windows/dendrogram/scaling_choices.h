#pragma once

#include <functional>

#include "analysis/scaling/scaling.h"
#include "controls/entry/numeric_edit.h"
#include "study/options_file.h"
#include "workbench/form_parts.h"

namespace quillbox::dendrogram {

// The group "Multidimensional scaling options" of the options page.
class ScalingChoices {
 public:
  ScalingChoices(TColumn* page, const study::OptionsFile& file);
  std::function<void()> OnChange;  // both maps are out of date

  // With the user's seed; without one, with a new one at every call.
  scaling::ScalingOptions Options(int dimensions) const;
  bool Classical() const { return classic_->GetChecked(); }
  bool Animated() const { return animation_->GetChecked(); }

  // The random starts that were tried, so that the user can have the best one again.
  void AddSeedHistory(const scaling::ScalingOptions& run, double stress);
  void ClearSeedHistory();
  void Save(study::OptionsFile& file) const;

 private:
  void AddLimits(TWinControl* parent);
  void AddStart(TWinControl* parent);
  void SeedHistoryDblClick();
  void SetOptions();
  void Changed();

  TSpinEdit *tolerance_value_, *max_iterations_;
  TEdit* tolerance_text_;
  TCheckBox* animation_;
  TRadioButton *classic_, *random_location_;
  TLabel* seed_label_;
  TNumEdit* random_seed_;
  TListBox* seed_history_;
};

}  // namespace quillbox::dendrogram
