#pragma once

#include <optional>
#include <string>
#include <vector>

#include "platform/ui/layout.h"
#include "workbench/spelling.h"
#include "workbench/workbench.h"

namespace quillbox {

class CaseEditor;

// The spelling check of the case editor: from the text on the screen on, text after text, and the way back
// through them for its Undo. The editor shows and saves.
class CaseSpelling {
 public:
  CaseSpelling(CaseEditor& editor, workbench::Workbench& workbench);
  void BuildControls(TRow* row);
  void Check();

 private:
  std::string NotChecked() const;  // in this check, for its end
  bool CheckText();                // the one on the screen. False when the check ends there
  bool GoOn();                     // to the next text in question, or to the one of an Undo
  bool Keep();
  std::optional<workbench::CasePlace> NextTextInQuestion();

  CaseEditor& editor_;
  workbench::Workbench& workbench_;
  study::Study& study_;
  spelling::TProofSpell3 spell_;
  workbench::SpellingChoices choices_{spell_, study_};

  std::vector<workbench::CasePlace> texts_;  // by their numbers in this check
  std::vector<std::string> without_room_;    // for their corrections
  bool typed_in_ = false;                    // the first text, before the check
};

}  // namespace quillbox
