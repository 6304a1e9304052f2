#pragma once

#include "spell/ui/dialog_control.h"
#include "spell/ui/two_column_list.h"

namespace quillbox::spelling {

// The options, the main dictionaries in use, and the dictionary that takes added words. Every
// change holds at once.
class TSpellCheckConfigDialog : public BoundDialog {
 public:
  explicit TSpellCheckConfigDialog(TComponent* owner = nullptr) : BoundDialog(owner) {}

 protected:
  void DialogControlConfigurationAvailable() override;

 private:
  TColumn* AddGroup(TWinControl* parent, TSpellLanguageString caption);
  void AddOptions(TWinControl* parent);
  void AddDictionaries(TWinControl* parent);
  void ShowOptions();
  void FillMainDictionaries();
  void FillCustomCombo();
  void MainDictionariesChange();
  void ResetButtonClick();

  std::vector<TCheckBox*> options_;  // the tag of each is its option
  TwoColumnList<TCheckListBox>* main_ = nullptr;
  Words main_files_;  // by row; the row after them looks for more
  TComboBox* custom_ = nullptr;
};

}  // namespace quillbox::spelling
