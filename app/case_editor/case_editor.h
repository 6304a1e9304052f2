#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "app/case_editor/case_view.h"
#include "platform/ui/std_controls.h"
#include "workbench/pass_bar.h"
#include "workbench/spelling.h"

namespace quillbox {

// "Text of case": the texts of the study one by one, to read, search, print, correct and check.
// It is the one window that writes into the data file, and does so only when the user has agreed.
class CaseEditor : public TForm {
 public:
  // `editing`: whether "Edit text" is ticked, from one window to the next.
  CaseEditor(workbench::Workbench& workbench, const workbench::CasePlace& place, bool& editing);
  ~CaseEditor() override;
  bool Edit();  // true when the data file has been changed
  // When it cannot be saved, or nobody can be asked any more: puts a text that has been changed beside the data
  // file. Returns the name, empty without a change.
  std::string KeepUnsaved();

 protected:
  void DoShow() override;
  bool CloseQuery() override;
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;

 private:
  using Step = study::Study::Step;
  void BuildCaseRow(TWinControl* parent);
  void BuildCommandRow(TWinControl* parent);
  std::string Title() const;
  std::string SavedText() const { return "Saved: " + Title(); }  // for the status line
  void ShowPlace(const workbench::CasePlace& place);
  void ShowPosition();
  void ShowState();
  void GoTo(Step step);
  void VariableChange();
  bool Changed();  // from what the data file holds
  bool Save();     // false when the user has thought better of it
  bool AgreesToLosses();
  bool MayLeave();  // asks what is to become of the changes
  void Find(bool ask);
  void KwicClick();

  // ---- case_spelling.cpp ----
  void BuildSpellingRow(TRow* row);
  void SpellingOptionsChange();
  void CheckSpelling();
  bool SaveCorrections(bool& agreed);
  bool RegretsLastChange();
  void ChangeAllInThisText();
  std::optional<workbench::CasePlace> NextTextInQuestion();

  workbench::Workbench& workbench_;
  study::Study& study_;
  workbench::CasePlace place_;
  bool& editing_;
  std::unique_ptr<CaseView> plain_, formatted_;
  CaseView* view_ = nullptr;
  spelling::TProofSpell3* spell_ = new spelling::TProofSpell3(this);
  workbench::SpellingChoices spelling_choices_{*spell_, study_};

  TWinControl* text_area_ = nullptr;
  std::vector<TWinControl*> command_rows_;  // off while the spelling is checked
  std::vector<std::pair<Step, TButton*>> steps_;
  TLabel* position_ = nullptr;
  TComboBox* variable_ = nullptr;
  TCheckBox *editable_ = nullptr, *ignore_capitals_ = nullptr, *ignore_numbers_ = nullptr;
  TButton* save_ = nullptr;
  workbench::PassBar* bar_ = nullptr;

  std::string wanted_;          // by the search
  bool found_ = false;          // ... and just selected by it
  std::string kept_, kept_in_;  // what KeepUnsaved has written, and the file
  std::string kwic_word_;       // whose contexts are shown when the window has closed
  bool saved_ = false, checking_ = false;
  bool lost_ = false;  // the memo file does not hold the text
};

}  // namespace quillbox
