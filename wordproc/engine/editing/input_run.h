#pragma once

#include <string_view>

#include "wordproc/engine/editing/typing.h"

namespace quillbox::wp {

// One string on its way into the text; for TextTyping alone. Ordinary characters go in as
// blocks, and nothing is laid out before the end unless an edit box must be asked.
class InputRun : public EditingPart {
 public:
  using EditingPart::EditingPart;

  void Take(std::u16string_view chars);
  RepaintLevel Finish();  // has the text shown
  bool InsertedAny() const { return inserted_; }

  // ---- deleting_keys.cpp ----
  bool DeleteAt(TextPos place);  // a character or a paragraph's end

 private:
  // ---- input_run.cpp ----
  size_t PlainLength(std::u16string_view chars) const;
  bool IsDropped(char16_t c) const;
  void TakeKey(char16_t key);
  void TakeCharacters(std::u16string_view chars);
  size_t InsertSome(std::u16string_view chars);
  bool MakeRoom(bool by_delete_key);
  void NotifyBeforeChange();
  bool CursorIsProtected();
  void Reach(RepaintLevel level) { level_ = std::max(level_, level); }
  void CheckEditBox();

  // ---- paragraph_keys.cpp ----
  void NewParagraph(bool on_new_page);
  void PageBreak();
  void InsertBetweenMergedCells();
  void InsertFirstParagraph();
  void Split(bool on_new_page);
  void GiveStyleForNewParagraph(TWPParRecord& par);
  void GiveNextStyle(TWPParRecord& par);
  void TakeWritingAttr(TWPParRecord& par);
  void ParagraphCreated(TWPParRecord& par);

  // ---- deleting_keys.cpp ----
  void Backspace();
  void Delete();
  bool TakesSelection();
  bool RemoveHyphenPoint();
  void BackspaceAtParagraphStart();
  void RemoveNumbering(TWPParRecord& par);
  void ResetLastParagraph(TWPParRecord& par);

  RepaintLevel level_ = RepaintLevel::None;
  char16_t previous_ = 0;
  bool inserted_ = false;
  bool selection_deleted_ = false;  // by the last MakeRoom
  bool page_break_ = false;
  bool ended_ = false;  // the rest of the string is dropped
};

}  // namespace quillbox::wp
