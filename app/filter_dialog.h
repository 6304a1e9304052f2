#pragma once

#include <string>
#include <vector>

#include "engine/case_filter.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

class DataFile;
class TForm1;

// Lets the user choose the cases to analyse. True when `filter` is to be used, be it
// a new one or none at all.
bool AskForCaseFilter(TForm1& main, CaseFilter& filter);

// "Case Filter": by a condition on the variables, and by the categories in the texts.
class TOpFilter : public TForm {
 public:
  TOpFilter(DataFile& data, const std::vector<std::string>& categories);
  bool Ask(CaseFilter& filter);

 private:
  void BuildCondition(TWinControl* parent);
  void BuildCodes(TWinControl* parent, const std::vector<std::string>& categories);
  void VariableChange();
  void AddTerm();
  void UpdateCodes();
  CaseFilter Chosen() const;  // raises when the condition cannot be used

  DataFile& data_;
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
