#pragma once

#include <string>

#include "wordproc/engine/finding/finder.h"
#include "wordproc/ui/base/part.h"

namespace quillbox {
class TFindDialog;
class TReplaceDialog;
}  // namespace quillbox

namespace quillbox::wp {

// Find and replace. The two dialogs serve all editors; they act on the active one.
class EditorSearch : public RichTextPart {
 public:
  explicit EditorSearch(TWPCustomRichText& editor);

  void FindDialog();
  void ReplaceDialog();
  TWPTextFinder& TextFinder();
  char16_t DialogWildcard = u'*';  // for any characters in what the dialogs look for; 0: none

  // ---- What the dialogs' buttons do ----
  bool Find(const TFindDialog& dialog);  // from the selection or the cursor on; says "Text not found"
  void Replace(const TReplaceDialog& dialog);

  // ---- Word by word, for a spell checker ----
  TWPTextFinder& SearchStart();
  std::u16string SearchNext();  // empty at the end
  void SearchSelect();
  TPoint SearchSelectAndLocate();  // on the screen, below the line of the word
  int SearchCursorY() const;       // likewise
  void SearchReplace(std::u16string_view text);
  void SearchSetPending() { out_of_step_ = true; }  // the next word is the one behind the cursor

 private:
  void Prepare(const TFindDialog& dialog, int position);
  bool FoundIsSelected() const;
  bool SelectionIsHit(const TFindDialog& dialog);
  bool WantsEarlierHits(const TFindDialog& dialog);
  void ReplaceAll(const TReplaceDialog& dialog);
  TPoint BelowLineOf(TextPos place) const;

  TWPTextFinder dialog_finder_;
  TWPTextFinder word_finder_;
  bool out_of_step_ = false;
};

}  // namespace quillbox::wp
