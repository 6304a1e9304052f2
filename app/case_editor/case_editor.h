#pragma once

#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"
#include "workbench/workbench.h"

namespace quillbox {

// One text of one case, to correct. A text with formatting is only shown, since it would lose it.
class CaseEditor : public TForm {
 public:
  CaseEditor(study::Study& study, const workbench::CasePlace& place);
  bool Edit();  // true when the data file has been changed

 private:
  void Save();

  study::Study& study_;
  const workbench::CasePlace place_;
  TMemo* memo_;
  std::string shown_;  // as the memo gave it back before any change
  bool saved_ = false;
};

}  // namespace quillbox
