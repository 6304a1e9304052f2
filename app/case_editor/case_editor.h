#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/case_editor/case_spelling.h"
#include "app/case_editor/case_view.h"
#include "platform/ui/std_controls.h"
#include "workbench/pass_bar.h"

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

  // ---- For the spelling check ----
  CaseView& View() { return *view_; }
  const workbench::CasePlace& Place() const { return place_; }
  std::string Title() const;
  void ShowPlace(const workbench::CasePlace& place);
  void SetChecking(bool on);
  bool Changed();             // from what the data file holds
  bool Save();                // false when the user has thought better of it
  bool SavesUnasked = false;  // she has said "Yes to all", which holds while the window is open
  workbench::PassBar& StatusLine() { return *bar_; }

 protected:
  void DoShow() override;
  bool CloseQuery() override;
  void KeyDown(int& key, TShiftState shift) override;
  void KeyPress(char& key) override;

 private:
  using Step = study::Study::Step;
  void BuildCaseRow(TWinControl* parent);
  void BuildEditRow(TRow* row);
  void BuildCommandRow(TWinControl* parent);
  void ShowPosition();
  void ShowState();
  void TellObstacle();
  void GoTo(Step step);
  void VariableChange();
  bool AgreesToLosses();
  bool MayLeave();  // asks what is to become of the changes
  void Find(bool ask);
  void KwicClick();

  workbench::Workbench& workbench_;
  study::Study& study_;
  workbench::CasePlace place_;
  bool& editing_;
  std::unique_ptr<CaseView> plain_, formatted_;
  CaseView* view_ = nullptr;
  CaseSpelling spelling_{*this, workbench_};

  TWinControl* text_area_ = nullptr;
  std::vector<TWinControl*> command_rows_;  // off while the spelling is checked
  std::vector<std::pair<Step, TButton*>> steps_;
  TLabel* position_ = nullptr;
  TComboBox* variable_ = nullptr;
  TCheckBox* editable_ = nullptr;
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
