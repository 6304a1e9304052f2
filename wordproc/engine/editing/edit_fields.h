#pragma once

#include "wordproc/engine/editing/part.h"

namespace quillbox::wp {

// Where a place lies with regard to the fields of a form.
enum class FieldPlace { Outside, AfterStart, BeforeEnd, InEmpty, Inside };

// A text as a form: with ppAllExceptForEditFields only what stands between WPFieldStartChar and
// WPFieldEndChar can be changed, and the cursor stays there.
class EditFields : public EditingPart {
 public:
  using EditingPart::EditingPart;
  bool IsForm() const { return text_.ProtectedProp.Has(ppAllExceptForEditFields); }

  // Before a field's end mark this switches overwriting off.
  FieldPlace HotStyleAtPos(TextPos place);
  FieldPlace HotStyleAtCursor() { return HotStyleAtPos(text_.Cursor); }
  int EditFieldRef() const { return reference_; }  // the insert point of the field that these found; else 0
  // In a form it also makes the writing attribute that of the field's text.
  bool CanInputChar(char16_t c);
  bool IsInOneField(TextRange range) const;
  bool SelectionInEditField() const;  // false unless it is being extended

  // The nearest such mark at or before, at or after the place; none when there is none. No place is the cursor.
  TextPos FindFieldStartBefore(TextPos place = {}) const;
  TextPos FindFieldEndAfter(TextPos place = {}) const;
  // The cursor goes to the start of the next field, to the end of the one before. No place is the
  // start or the end of the text. False when there is none.
  bool NextEditField(TextPos from = {});
  bool PrevEditField(TextPos from = {});
  // After a click beside the fields; a selection that is `extended` ends at the edge of its own.
  void EnterFieldOfLine(bool extended);

  // Around every move of the cursor. The second fires OnEditFieldFocus; it answers false when the
  // new place was refused, and the cursor is back or, with `jump`, in the next field in that direction.
  void BeforeCursorMove(bool forward, bool jump);
  bool AfterCursorMove();

 private:
  struct Before {  // absolute positions, since a handler may change the text; -1 for none
    int cursor = 0;
    int sel_start = -1;
    int sel_end = -1;
    int field = 0;
    bool forward = false;
    bool jump = false;
  };
  bool ChangeFocus();
  bool Refuses(int field, bool entering) const;
  void GoBack();

  Before before_;
  int reference_ = 0;
};

}  // namespace quillbox::wp
