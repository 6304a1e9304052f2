#pragma once

#include "wordproc/engine/layout/context.h"

namespace quillbox::wp {

// Spelling as you type: offers words to OnSpellCheckWord and keeps the answers in the
// characters (afsWasChecked, afsMisSpelled, afsHyphen). Only words with an unchecked character
// are offered, so typed characters must not carry afsWasChecked.
class WordCheck {
 public:
  explicit WordCheck(LayoutContext& context) : context_(context) {}

  // Whether a mark for misspelling changed. `at_cursor` also offers the cursor's word.
  bool CheckParagraphWords(TWPParRecord& par, bool at_cursor);
  void UncheckAtCursor();  // the characters on both sides; a recheck is then pending
  void Forget(const TWPParRecord& par);

  bool SpellMarkingOff = false;
  bool CheckHyperlinks = false;
  bool SkipCursorWord = false;         // it is being typed
  TWPParRecord* PendingPar = nullptr;  // it holds the word that was being typed, wherever the cursor is now
  TextPos WordPosition;                // of the word on offer, for the handler

 private:
  bool Process(TWPParRecord& par, int start, int end, bool is_address);
  LayoutContext& context_;
};

}  // namespace quillbox::wp
