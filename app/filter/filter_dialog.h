#pragma once

#include <string>
#include <vector>

#include "engine/case_filter.h"
#include "engine/options.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"
#include "study/data/data_file.h"

namespace quillbox {

// "Case Filter": by a condition on the variables, and by the categories in the texts.
class TOpFilter : public TForm {
 public:
  TOpFilter(study::DataFile& data, const std::vector<std::string>& categories,
            CodesMode codes_counted = CodesMode::AllText);
  bool Ask(CaseFilter& filter);  // true when `filter` is to be used, be it a new one or none at all

 private:
  void BuildCondition(TWinControl* parent, CodesMode codes_counted);
  void BuildCodes(TWinControl* parent, const std::vector<std::string>& categories);
  void VariableChange();
  void OfferValues();
  void AddTerm();
  void UpdateCodes();
  void Apply();
  CaseFilter Chosen() const;  // raises when the condition cannot be used

  study::DataFile& data_;
  TComboBox* variable_;
  TComboBox* comparison_;
  TComboBox* value_;
  TComboBox* joint_;
  TEdit* condition1_;
  TComboBox* code_list1_;
  TComboBox* code_boolean_;
  TComboBox* code_list2_;
  TRadioButton* contains_;
  TRadioButton* does_not_contain_;
};

}  // namespace quillbox
