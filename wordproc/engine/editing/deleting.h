#pragma once

#include <optional>

#include "wordproc/engine/editing/part.h"

namespace quillbox::wp {

// How the selection leaves the text.
class SelectionDeleting : public EditingPart {
 public:
  using EditingPart::EditingPart;

  // One undo step. `by_delete_key` takes a blank behind the selection along, and removes a whole table and rows
  // of empty selected cells; other selected cells are only emptied. False without a selection, and when
  // protection refuses: the cursor then stands at the first protected character.
  bool DeleteSelection(bool by_delete_key);
  bool InProgress() const { return in_progress_; }
  int ExtraBlanksDeleted = 0;  // only ever counted up

  // Whether no character of the range is protected or, in a form, outside its fields. Reports nothing.
  bool MayChange(TextRange range);

 private:
  bool DeleteCells(bool by_delete_key);
  bool DeleteText(bool by_delete_key);
  bool DeleteRows(TextRange range);
  void Remove(TextRange range);
  bool IsWholeLoneCell(TextRange range) const;
  bool LiesInProtectedText(TextRange range) const;
  TextPos FirstProtected(TextRange range) const;

  bool in_progress_ = false;
};

}  // namespace quillbox::wp
