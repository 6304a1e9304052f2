#pragma once

#include <climits>
#include <optional>

#include "wordproc/engine/editing/part.h"
#include "wordproc/engine/layout/positions.h"

namespace quillbox::wp {

enum class CursorMove {
  LineStart,  // in a form these two are the ends of the field
  LineEnd,
  PageUp,  // these two only scroll, unless wpMoveCPOnPageUpDown is on
  PageDown,
  TextStart,
  TextEnd,
  Left,
  Right,
  Up,
  Down,
  WordLeft,
  WordRight,
  WindowTop,
  WindowBottom,
  SelectionEnd,  // these two do nothing else
  SelectionStart,
  FieldStart,
  FieldEnd,
};

// Moving the cursor. `extend` takes the end of the selection along; without it a selection stays
// as it is (see Marking.HideSelection). `scroll` brings the cursor into the window.
class CursorMoves : public EditingPart {
 public:
  using EditingPart::EditingPart;

  void MoveCursor(CursorMove move, bool extend = false);
  // Invisible characters do not count. Leftwards, a change of line ends the move.
  void CursorLeft(int count = 1, bool extend = false, bool scroll = true);
  void CursorRight(int count = 1, bool extend = false, bool scroll = true);
  void CursorWordLeft(int count = 1, bool extend = false, bool scroll = true);
  void CursorWordRight(int count = 1, bool extend = false, bool scroll = true);
  // `table_rows` goes from row to row with wpSpreadsheetCursorMovement.
  void CursorLineUp(int count = 1, bool extend = false, bool table_rows = true, bool scroll = true);
  void CursorLineDown(int count = 1, bool extend = false, bool table_rows = true, bool scroll = true);

  // The x at which the next move up or down aims, in layout units; else it is that of the cursor.
  static constexpr int kLineEndColumn = INT_MAX;
  void SetPreferredColumn(int x);
  void ForgetPreferredColumn() { column_.reset(); }

  // To a pixel of the window. With `keep_selection` the selection ends there while
  // Marking.Extending is on; else it is anchored there, and that is switched on. False when refused.
  bool SetCursorAtPoint(TPoint pixel, bool scroll, bool keep_selection);
  void SetCursorPosition(const PositionInfo& wanted);  // see Positions.FindPosition; it does not scroll

  // To the box before or behind, if OnEditBoxCursorLeaves names one; that one is given `key`.
  bool LeaveBox(bool upwards, char16_t key);

 private:
  struct Column {
    int x;
    unsigned par_id;  // it holds while the cursor stays here
    int offset;
  };
  template <class Step>
  void Move(bool forward, bool extend, bool scroll, Step step);
  void Moved(bool scroll);
  bool IsFrozen() const;
  bool MoveByLines(int count, bool up, bool table_rows);
  void MoveToLine(TextLine line);
  void WalkOnePage(bool up);
  void MoveByPage(bool up, bool extend);
  void MoveToWindowEdge(bool end);
  void MoveToLineEdge(bool end);
  void MoveToFieldEdge(bool end);
  void MoveToTextEdge(bool end);
  int PreferredColumn() const;

  std::optional<Column> column_;
};

}  // namespace quillbox::wp
