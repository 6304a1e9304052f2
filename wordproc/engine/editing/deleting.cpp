#include "wordproc/engine/editing/deleting.h"

#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/protection.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/engine/editing/input.h"
#include "wordproc/engine/editing/steps.h"
#include "wordproc/engine/paint/table_commands.h"

namespace quillbox::wp {
namespace {

bool IsRowSelected(TWPParRecord& cell) {
  const TWPParRecord* behind = LastCellOfRow(cell).Next();
  for (const TWPParRecord* one = &FirstCellOfRow(cell); one != behind; one = one->Next())
    if (!one->Has(parCellSelected)) return false;
  return true;
}

}  // namespace

bool SelectionDeleting::DeleteSelection(bool by_delete_key) {
  if (in_progress_ || engine_.ReadOnly || (text_.CellSelCount == 0 && !text_.HasTextSelection())) return false;
  engine_.Selection.ForgetGivenRange();
  const UndoGroup outer(text_, UndoAction::DeleteSelection);
  text_.History.ForceNewUndoLevel();
  bool deleted = false;
  if (text_.CellSelCount > 0) {
    deleted = DeleteCells(by_delete_key);
  } else {
    const ScopedValue in_progress(in_progress_, true);
    deleted = engine_.ClearingCells ? DeleteRows(text_.Selection()) : DeleteText(by_delete_key);
  }
  if (deleted) {
    engine_.Marking.HideSelection();
    engine_.Box.RequestFlowIn();
    if (!engine_.Typing.InputInProgress()) engine_.FormatAndShow();
  }
  if (!engine_.Typing.InputInProgress()) engine_.View.MakeCursorVisible();
  return deleted;
}

// ---- Text ----

bool SelectionDeleting::DeleteText(bool by_delete_key) {
  TextRange range = text_.Selection();
  if (range.start == range.end) return false;
  // Behind the rest of a word, the blank still parts it from the next one.
  const bool blank_is_spare = range.start.offset == 0 || range.start.par->CharAt(range.start.offset - 1) == u' ';
  const bool takes_blank = by_delete_key && blank_is_spare && !text_.EditOptions.Has(wpDontDeleteExtraSpace) &&
                           range.end.par->CharAt(range.end.offset) == u' ' &&
                           MayChange({range.end, {range.end.par, range.end.offset + 1}});
  const bool tests_all = text_.ProtectedProp.Has(ppProtectSelectedTextToo) || LiesInProtectedText(range);
  if (const TextPos resisting = tests_all ? FirstProtected(range) : TextPos()) {
    text_.Cursor = resisting;
    DoProtectedChange(text_, resisting, resisting.par->Has(parProtected));
    return false;
  }
  if (engine_.Fields.IsForm() && !text_.Switches.IgnoreProtection && !engine_.Fields.IsInOneField(range))
    return false;

  range.end.offset += takes_blank;
  ExtraBlanksDeleted += takes_blank;
  if (IsWholeLoneCell(range)) return DeleteRows(range);
  Remove(range);
  return true;
}

void SelectionDeleting::Remove(TextRange range) {
  const unsigned first_id = range.start.par->Id();
  {
    const ScopedValue tested(text_.Switches.ProtectionSuspended, true);
    const ScopedValue unasked(text_.Events.OnTestProtection, nullptr);
    text_.Cursor = DeleteRange(text_, range);
  }
  if (TWPParRecord& par = *text_.Cursor.par; par.Id() == first_id && par.Empty() && !par.Attr.Style.Empty()) {
    text_.History.SaveUndo(&par, SnapshotKind::Text);
    par.Attr.Style = {};
    par.MarkChanged();
  }
}

bool SelectionDeleting::IsWholeLoneCell(TextRange range) const {
  TWPParRecord& par = *range.start.par;
  if (!par.IsCell() || par.ParFlags.HasAny({parCellHasPrev, parCellHasNext}) || !par.Next()) return false;
  return range.start.offset == 0 && range.end == EndOf(par) && engine_.Positions.FirstLine(par).IsLast();
}

// ---- Cells ----

bool SelectionDeleting::DeleteCells(bool by_delete_key) {
  const std::vector<TWPParRecord*> cells = engine_.Marking.TargetParagraphs();
  const bool guards = text_.ProtectedProp.HasAll({ppParProtected, ppProtectSelectedTextToo});
  const auto may_go = [guards](const TWPParRecord* cell) {
    return cell->Empty() && !(guards && cell->Has(parProtected));
  };
  if (cells.empty() || (engine_.Fields.IsForm() && !text_.Switches.IgnoreProtection)) return false;
  const bool all_go = IsWholeTableSelected(text_) || std::all_of(cells.begin(), cells.end(), may_go);
  if (!by_delete_key || !all_go) {
    if (engine_.Editing.OnClearCells)
      Fire(engine_.Editing.OnClearCells);
    else
      ClearCellContents(engine_);
    return true;
  }
  // Cells go only with their whole row; a block has the same columns in all its rows.
  const ScopedValue in_progress(in_progress_, true);
  const auto in_whole_row = [](TWPParRecord* cell) { return IsRowSelected(*cell); };
  if (std::all_of(cells.begin(), cells.end(), in_whole_row)) DeleteRows({{cells.front(), 0}, EndOf(*cells.back())});
  return true;
}

// All rows that the range touches.
bool SelectionDeleting::DeleteRows(TextRange range) {
  range = {{&FirstCellOfRow(*range.start.par), 0}, EndOf(LastCellOfRow(*range.end.par))};
  if (text_.ProtectedProp.Has(ppProtectSelectedTextToo) && FirstProtected(range)) return false;
  TWPParRecord* par = range.start.par;
  text_.Cursor = range.start;  // it goes on to what follows
  for (int count = ParagraphsBetween(*par, *range.end.par); count > 0; --count) par = DeleteParagraph(text_, *par);
  return true;
}

// ---- Protection ----

bool SelectionDeleting::LiesInProtectedText(TextRange range) const {
  const ScopedValue quiet(text_.Switches.QuietProtection, true);
  const ScopedValue by_itself(text_.Switches.CheckingRange, true);
  TextPos last = range.end;
  TextPos before = range.start;
  StepBack(last);
  if (!IsProtectedPos(text_, range.start) && !IsProtectedPos(text_, last)) return false;
  return (StepBack(before) && IsProtectedPos(text_, before)) || IsProtectedPos(text_, range.end);
}

TextPos SelectionDeleting::FirstProtected(TextRange range) const {
  const ScopedValue quiet(text_.Switches.QuietProtection, true);
  const ScopedValue by_itself(text_.Switches.CheckingRange, true);
  for (TextPos place = range.start; IsBefore(place, range.end); StepForward(place))
    if (IsProtectedPos(text_, place)) return place;
  return {};
}

bool SelectionDeleting::MayChange(TextRange range) {
  if (engine_.Fields.IsForm() && !text_.Switches.IgnoreProtection && !engine_.Fields.IsInOneField(range))
    return false;
  return !FirstProtected(range);
}

}  // namespace quillbox::wp
