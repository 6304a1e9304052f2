#pragma once

#include "platform/ui/layout.h"
#include "platform/ui/list_controls.h"
#include "platform/ui/std_controls.h"
#include "workbench/workbench.h"

namespace quillbox {

// Which coded segments of formatted memos count. It shows itself when the study has any.
class CodedSegmentsBox : public TColumn, private study::StudyListener {
 public:
  CodedSegmentsBox(TComponent* owner, workbench::Workbench& workbench);

  void FindCodes();  // reads the cases the first time

 private:
  void OptionsChanged() override;
  void ListCodes(const CodedSegments& segments);
  void TakeChoice();

  workbench::Workbench& workbench_;
  std::vector<std::string> listed_;   // chosen ones that the cases lack, then those that they have
  size_t gone_ = 0;                   // how many they lack
  bool known_ = false;                // the cases have been read
  std::vector<TRadioButton*> modes_;  // in the order of CodesMode
  TCheckListBox* codes_ = nullptr;
  TLabel* hint_ = nullptr;
  bool showing_ = false;  // the controls are being set, and not by the user
};

}  // namespace quillbox
