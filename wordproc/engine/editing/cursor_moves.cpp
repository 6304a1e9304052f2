#include "wordproc/engine/editing/cursor_moves.h"

#include "wordproc/engine/editing/input.h"
#include "wordproc/engine/editing/steps.h"
#include "wordproc/engine/paint/table_commands.h"

namespace quillbox::wp {
namespace {

bool IsBlank(char16_t c) { return c == u' ' || c == kTab; }

// One character or visible paragraph further. False at the ends of what can be seen.
bool StepVisibly(TextPos& place, bool forward) {
  if (forward ? !IsParEnd(place) : place.offset > 0) return forward ? StepForward(place) : StepBack(place);
  TWPParRecord* neighbour = DisplayableNeighbour(*place.par, forward);
  if (neighbour) place = forward ? TextPos{neighbour, 0} : EndOf(*neighbour);
  return neighbour != nullptr;
}

TextLine VisibleNeighbour(TextLine line, bool up) {
  do line = up ? line.Prev() : line.Next();
  while (line && !line.par->IsDisplayable());
  return line;
}

int StartOfWordBefore(const TWPParRecord& par, int offset, int line_start) {
  --offset;
  while (offset > line_start && IsBlank(par.CharAt(offset))) --offset;
  const bool in_delimiters = WPIsDelimiter(par.CharAt(offset));
  while (offset > line_start && WPIsDelimiter(par.CharAt(offset - 1)) == in_delimiters) --offset;
  return offset;
}

int StartOfNextWord(const TWPParRecord& par, int offset, int line_end) {
  while (offset < line_end && IsBlank(par.CharAt(offset))) ++offset;
  const bool in_delimiters = WPIsDelimiter(par.CharAt(offset));
  while (offset < line_end && WPIsDelimiter(par.CharAt(offset)) == in_delimiters) ++offset;
  while (offset < line_end && IsBlank(par.CharAt(offset))) ++offset;
  return offset;
}

}  // namespace

// ---- What all moves have in common ----

bool CursorMoves::IsFrozen() const { return engine_.View.Has(PaintMode::CursorFrozen); }

// `step` moves the cursor, and answers false when another box has taken it over.
template <class Step>
void CursorMoves::Move(bool forward, bool extend, bool scroll, Step step) {
  if (IsFrozen()) return;
  engine_.Fields.BeforeCursorMove(forward, true);
  engine_.Marking.PrepareSelectionExtend(extend);
  if (!step()) return;
  if (engine_.Fields.AfterCursorMove() && extend)
    engine_.Marking.SetSelectionMark(text_.Cursor, SelectionMark::End);
  Moved(scroll);
}

void CursorMoves::Moved(bool scroll) {
  if (column_ && (column_->par_id != text_.Cursor.par->Id() || column_->offset != text_.Cursor.offset))
    column_.reset();
  engine_.RecheckCursorWord(false);
  engine_.NotifyTextChanged();
  scroll ? engine_.View.KeepCursorVisible() : engine_.View.MakeCursorVisible();
  Fire(engine_.Editing.OnCursorMoved);
  engine_.View.RequestRepaint(kAttributeUpdates);
}

bool CursorMoves::LeaveBox(bool upwards, char16_t key) {
  if (!engine_.Box.Modes.Has(wpemCheckCursorMovement)) return false;
  TWPRTFTextInput* other = nullptr;
  Fire(engine_.Editing.OnEditBoxCursorLeaves, upwards, other, key);
  if (!other || other == &engine_) return false;
  other->ReceiveFlowCursor(upwards, 0, key);
  return true;
}

// ---- Characters and words ----

void CursorMoves::CursorLeft(int count, bool extend, bool scroll) {
  Move(false, extend, scroll, [&] {
    TextPos& cursor = text_.Cursor;
    const int line_start = engine_.Positions.CursorLine()->start;
    while (count > 0) {
      if (IsTextStart(cursor) && LeaveBox(true, 0)) return false;
      const bool changes_line = cursor.offset <= line_start;
      if (!StepVisibly(cursor, false)) engine_.SkipHiddenAtCursor();
      if (changes_line) break;
      if (engine_.Typing.ProgramInsertion || !engine_.Positions.IsInvisible(cursor)) --count;
    }
    return true;
  });
}

void CursorMoves::CursorRight(int count, bool extend, bool scroll) {
  Move(true, extend, scroll, [&] {
    TextPos& cursor = text_.Cursor;
    while (count > 0) {
      if (IsTextEnd(cursor) && LeaveBox(false, 0)) return false;
      const bool counts = IsParEnd(cursor) || !engine_.Positions.IsInvisible(cursor) ||
                          cursor.par->AttrAt(cursor.offset).Style.Has(afsIsInsertpoint);
      if (!StepVisibly(cursor, true)) break;
      if (counts) --count;
    }
    return true;
  });
}

void CursorMoves::CursorWordLeft(int count, bool extend, bool scroll) {
  Move(false, extend, scroll, [&] {
    for (TextPos& cursor = text_.Cursor; count > 0; --count) {
      const int line_start = engine_.Positions.CursorLine()->start;
      if (cursor.offset > line_start)
        cursor.offset = StartOfWordBefore(*cursor.par, cursor.offset, line_start);
      else if (!StepVisibly(cursor, false))
        break;
    }
    return true;
  });
}

void CursorMoves::CursorWordRight(int count, bool extend, bool scroll) {
  Move(true, extend, scroll, [&] {
    for (TextPos& cursor = text_.Cursor; count > 0; --count) {
      if (!IsParEnd(cursor))
        cursor.offset = StartOfNextWord(*cursor.par, cursor.offset, engine_.Positions.CursorLine()->end);
      else if (!StepVisibly(cursor, true))
        break;
    }
    return true;
  });
}

// ---- Lines ----

void CursorMoves::SetPreferredColumn(int x) { column_ = Column{x, text_.Cursor.par->Id(), text_.Cursor.offset}; }

int CursorMoves::PreferredColumn() const {
  const bool holds = column_ && column_->par_id == text_.Cursor.par->Id() && column_->offset == text_.Cursor.offset;
  return holds ? column_->x : engine_.Positions.GetCharX(text_.Cursor);
}

void CursorMoves::CursorLineUp(int count, bool extend, bool table_rows, bool scroll) {
  Move(false, extend, scroll, [&] { return MoveByLines(count, true, table_rows); });
}

void CursorMoves::CursorLineDown(int count, bool extend, bool table_rows, bool scroll) {
  Move(true, extend, scroll, [&] { return MoveByLines(count, false, table_rows); });
}

bool CursorMoves::MoveByLines(int count, bool up, bool table_rows) {
  const TextPositions& positions = engine_.Positions;
  const int column = PreferredColumn();
  const auto go_to = [&](TextLine line) {
    const int last = positions.LastOffsetIn(line);
    text_.Cursor = {line.par, column == kLineEndColumn ? last : std::min(positions.GetCharAtX(line, column), last)};
  };
  table_rows &= text_.EditOptions.Has(wpSpreadsheetCursorMovement);
  for (; count > 0; --count) {
    const TextLine line = positions.CursorLine();
    const bool leaves_cell = line.par->IsCell() && (up ? line.IsFirst() : line.IsLast());
    if (table_rows && leaves_cell && MoveToCellAboveBelow(engine_, up)) {
      if (up) go_to(positions.LastLine(*text_.Cursor.par));
    } else if (const TextLine next = VisibleNeighbour(line, up)) {
      go_to(next);
    } else {
      if (LeaveBox(up, 0)) return false;
      break;
    }
  }
  SetPreferredColumn(column);
  return true;
}

void CursorMoves::MoveToLineEdge(bool end) {
  if (engine_.Fields.IsForm()) return MoveToFieldEdge(end);
  const TextLine line = engine_.Positions.CursorLine();
  text_.Cursor.offset = end ? engine_.Positions.LastOffsetOf(line) : line->start;
}

void CursorMoves::MoveToFieldEdge(bool end) {
  if (end) {
    if (const TextPos mark = engine_.Fields.FindFieldEndAfter()) text_.Cursor = mark;
    return;
  }
  TextPos before = text_.Cursor;
  const TextPos mark = StepBack(before) ? engine_.Fields.FindFieldStartBefore(before) : TextPos();
  text_.Cursor = mark ? TextPos{mark.par, mark.offset + 1} : TextPos{text_.FirstPar(), 0};
}

// ---- Pages ----

// The cursor keeps its place in the line, counted in characters.
void CursorMoves::MoveToLine(TextLine line) {
  const int index = text_.Cursor.offset - engine_.Positions.CursorLine()->start;
  text_.Cursor = {line.par, std::min(line->start + index, engine_.Positions.LastOffsetIn(line))};
}

void CursorMoves::MoveToWindowEdge(bool end) {
  const bool up = !end;
  const int top = engine_.View.ScrollY();
  const int bottom = top + engine_.View.WindowHeight();
  TextLine line = engine_.Positions.CursorLine();
  for (TextLine next; (next = VisibleNeighbour(line, up)); line = next)
    if (up ? next->top < top : next->Bottom() > bottom) break;
  MoveToLine(line);
}

void CursorMoves::WalkOnePage(bool up) {
  const TextLine start = engine_.Positions.CursorLine();
  const int start_top = start->top;
  const auto fits = [&](TextLine line) { return std::abs(line->top - start_top) <= engine_.View.WindowHeight(); };
  while (text_.Cursor.par->IsCell() && MoveToCellAboveBelow(engine_, up))
    if (!fits(engine_.Positions.CursorLine())) break;
  if (text_.Cursor.par != start.par) return;

  const bool shows_pages = !engine_.Layout.Settings.PageView.Empty();
  TextLine line = start;
  TextLine next;
  while ((next = VisibleNeighbour(line, up)) && (fits(next) || line == start)) {
    line = next;
    if (shows_pages && line->page != start->page) break;
  }
  if (next)
    MoveToLine(line);
  else
    text_.Cursor = up ? line.Start() : line.End();
}

void CursorMoves::MoveByPage(bool up, bool extend) {
  TextView& view = engine_.View;
  if (IsFrozen()) return;
  if (!text_.EditOptions.Has(wpMoveCPOnPageUpDown)) {
    view.VScroll(up ? ScrollCommand::PageBack : ScrollCommand::PageForward);
    return view.MakeCursorVisible();
  }
  Move(!up, extend, true, [&] {
    const int old_top = engine_.Positions.CursorLine()->top;
    WalkOnePage(up);
    const int pixels = view.DocToScreen(std::abs(engine_.Positions.CursorLine()->top - old_top));
    up ? view.ScrollUp(pixels) : view.ScrollDown(pixels);
    return true;
  });
}

// ---- By kind, by point and by number ----

void CursorMoves::MoveCursor(CursorMove move, bool extend) {
  const auto jump = [&](bool forward, void (CursorMoves::*go)(bool)) {
    Move(forward, extend, true, [&] {
      (this->*go)(forward);
      return true;
    });
  };
  switch (move) {
    case CursorMove::LineStart: return jump(false, &CursorMoves::MoveToLineEdge);
    case CursorMove::LineEnd: return jump(true, &CursorMoves::MoveToLineEdge);
    case CursorMove::PageUp: return MoveByPage(true, extend);
    case CursorMove::PageDown: return MoveByPage(false, extend);
    case CursorMove::TextStart: return jump(false, &CursorMoves::MoveToTextEdge);
    case CursorMove::TextEnd: return jump(true, &CursorMoves::MoveToTextEdge);
    case CursorMove::Left: return CursorLeft(1, extend);
    case CursorMove::Right: return CursorRight(1, extend);
    case CursorMove::Up: return CursorLineUp(1, extend);
    case CursorMove::Down: return CursorLineDown(1, extend);
    case CursorMove::WordLeft: return CursorWordLeft(1, extend);
    case CursorMove::WordRight: return CursorWordRight(1, extend);
    case CursorMove::WindowTop: return jump(false, &CursorMoves::MoveToWindowEdge);
    case CursorMove::WindowBottom: return jump(true, &CursorMoves::MoveToWindowEdge);
    case CursorMove::SelectionEnd: text_.Cursor = text_.Selection().end; return;
    case CursorMove::SelectionStart: text_.Cursor = text_.Selection().start; return;
    case CursorMove::FieldStart: return jump(false, &CursorMoves::MoveToFieldEdge);
    case CursorMove::FieldEnd: return jump(true, &CursorMoves::MoveToFieldEdge);
  }
}

// A form begins with its first field and ends with its last.
void CursorMoves::MoveToTextEdge(bool end) {
  EditFields& fields = engine_.Fields;
  if (fields.IsForm() && (end ? fields.PrevEditField() : fields.NextEditField())) return;
  text_.Cursor = end ? EndOf(*text_.Edited().Last()) : TextPos{text_.FirstPar(), 0};
}

bool CursorMoves::SetCursorAtPoint(TPoint pixel, bool scroll, bool keep_selection) {
  if (IsFrozen()) return false;
  SelectionMarking& marking = engine_.Marking;
  if (!keep_selection) marking.Extending = false;
  engine_.Fields.BeforeCursorMove(false, false);
  if (!engine_.TWPRTFTextPaint::MoveCursorToPoint(pixel, scroll, false)) return false;
  if (engine_.Fields.IsForm() && engine_.Fields.HotStyleAtCursor() == FieldPlace::Outside)
    engine_.Fields.EnterFieldOfLine(marking.Extending);
  const bool accepted = engine_.Fields.AfterCursorMove();
  if (accepted && keep_selection) {
    // A press and a tremor of the mouse on one spot select nothing.
    const bool stays = text_.Cursor == text_.SelStart && !text_.SelEnd;
    if (!stays)
      marking.SetSelectionMark(text_.Cursor, marking.Extending ? SelectionMark::End : SelectionMark::Anchor);
    marking.Extending = true;
  }
  Moved(scroll);
  return accepted;
}

void CursorMoves::SetCursorPosition(const PositionInfo& wanted) {
  text_.Cursor = engine_.Positions.FindPosition(wanted);
  if (engine_.Typing.SpecialInsertion() || engine_.View.NoScreenUpdate) return;
  engine_.NotifyTextChanged();
  Fire(engine_.Editing.OnCursorMoved);
  engine_.View.RequestRepaint(kAttributeUpdates);
}

}  // namespace quillbox::wp
