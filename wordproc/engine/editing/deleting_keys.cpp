#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/protection.h"
#include "wordproc/engine/editing/input.h"
#include "wordproc/engine/editing/input_run.h"
#include "wordproc/engine/editing/steps.h"

// Backspace and Delete.
namespace quillbox::wp {

// Whether the key was for the selection, deleted or not.
bool InputRun::TakesSelection() {
  NotifyBeforeChange();
  return !MakeRoom(true) || selection_deleted_;
}

void InputRun::Backspace() {
  if (TakesSelection()) return;
  if (engine_.Fields.IsForm()) {
    const FieldPlace place = engine_.Fields.HotStyleAtCursor();
    ended_ = place == FieldPlace::AfterStart || place == FieldPlace::InEmpty;
  }
  if (ended_ || RemoveHyphenPoint()) return;
  if (text_.Cursor.offset == 0) return BackspaceAtParagraphStart();
  TextPos before = text_.Cursor;
  StepBack(before);
  // Recorded now, so that undo finds the cursor as it was.
  if (engine_.Deleting.MayChange({before, text_.Cursor})) text_.History.SaveUndo(before.par, SnapshotKind::Text);
  DeleteAt(text_.Cursor = before);
}

// At the start of a line that a word was hyphenated into, the hyphen goes first.
bool InputRun::RemoveHyphenPoint() {
  const TextPos cursor = text_.Cursor;
  if (IsParEnd(cursor) || !cursor.par->AttrAt(cursor.offset).Style.Has(afsHyphen)) return false;
  if (engine_.Positions.CursorLine()->start != cursor.offset || CursorIsProtected()) return false;
  text_.History.SaveUndo(cursor.par, SnapshotKind::Text);
  cursor.par->ChangeAttrs(cursor.offset, cursor.offset + 1,
                          [](TWPCharAttrRecord& attr) { attr.Style.Remove(afsHyphen); });
  Reach(RepaintLevel::Window);
  return true;
}

void InputRun::BackspaceAtParagraphStart() {
  TWPParRecord& par = *text_.Cursor.par;
  const bool may_change = !CursorIsProtected();
  if (par.Has(parNewPage) && may_change) {
    text_.History.SaveUndo(&par, SnapshotKind::Properties);
    par.ParFlags.Remove(parNewPage);
    par.MarkChanged();
    page_break_ = true;
    Reach(RepaintLevel::Window);
  }
  if (!par.Prev() && engine_.Moves.LeaveBox(true, kBackspace)) {
    ended_ = true;
    return;
  }
  const bool is_numbered = par.Number != 0 || par.NumLevel != 0;
  if (is_numbered && par.Empty() && may_change && (!par.Prev() || !par.Prev()->Empty()))
    return RemoveNumbering(par);

  TWPParRecord* before = DisplayableNeighbour(par, false);
  if (!before || par.IsCell()) return;
  const bool is_neighbour = before == par.Prev();
  if (is_neighbour && DeleteAt(EndOf(*before))) return;
  if (before->IsCell()) return;  // the key stops at a table, or held down it would eat the last cell
  text_.Cursor = EndOf(*before);
  if (is_neighbour || before->Empty()) return;
  StepBack(text_.Cursor);  // hidden paragraphs stay between the two
  DeleteAt(text_.Cursor);
}

void InputRun::RemoveNumbering(TWPParRecord& par) {
  text_.History.SaveUndo(&par, SnapshotKind::Properties);
  par.Number = par.NumLevel = 0;
  if (!text_.EditOptions.Has(wpNoAutomaticHangingBulletsAndNumbers)) ResolveHangingIndent(par);
  par.MarkChanged();
  Reach(RepaintLevel::Window);
  Fire(engine_.Editing.OnUpdateParAttr, par);
}

void InputRun::Delete() {
  if (TakesSelection()) return;
  if (engine_.Fields.IsForm()) {
    const FieldPlace place = engine_.Fields.HotStyleAtCursor();
    ended_ = place == FieldPlace::BeforeEnd || place == FieldPlace::InEmpty;
  }
  if (ended_) return;
  TextPos& cursor = text_.Cursor;
  if (TWPParRecord* next = IsParEnd(cursor) ? cursor.par->Next() : nullptr) {
    const bool before_table = next->IsCell() && !cursor.par->IsCell() && !cursor.par->Empty();
    TWPParRecord* visible = DisplayableNeighbour(*cursor.par, true);
    if (!visible) return;
    if (before_table || visible != next) cursor = {visible, 0};
  }
  if (IsTextEnd(cursor) && cursor.par->Empty()) return ResetLastParagraph(*cursor.par);
  DeleteAt(cursor);
}

bool InputRun::DeleteAt(TextPos place) {
  TWPParRecord& par = *place.par;
  const bool joins = IsParEnd(place);
  if (joins) {
    TWPParRecord* next = par.Next();
    if (!next || (next->IsCell() && !par.Empty())) return false;
    if (par.Empty() && text_.EditOptions.Has(wpDontJoinParsWithDifferentStyles) && next->StyleNo != par.StyleNo)
      return false;
    if (const ScopedValue overwriting(text_.Inserting, false); !par.Empty() && IsProtectedPos(text_, {next, 0}))
      return false;
    page_break_ |= next->Has(parNewPage);
  }
  if (!DeleteChar(text_, place)) return false;
  if (!joins && par.Empty()) TakeWritingAttr(par);
  const bool floats_in_cell = text_.Cursor.par->ParFlags.HasAny({parCellVertCenter, parCellVertBottom});
  Reach(joins || floats_in_cell ? RepaintLevel::Window : RepaintLevel::Lines);
  engine_.Box.RequestFlowIn();
  return true;
}

// Where nothing is left to delete, the format goes. A cell with neighbours stays a cell.
void InputRun::ResetLastParagraph(TWPParRecord& par) {
  if (par.Has(parCellHasPrev) || IsProtectedPos(text_, text_.Cursor)) return;
  ParProperties plain = par.Properties();
  plain.BrdLines = {};
  plain.Color = plain.Shading = plain.NumLevel = 0;
  plain.ParFlags = par.ParFlags & ParFlagSet{parMultSpacing};
  plain.Number = plain.NumberStart = plain.OutlineLevel = 0;
  plain.Tabs.reset();
  if (!text_.EditOptions.Has(wpNoAutomaticHangingBulletsAndNumbers)) ResolveHangingIndent(plain);
  if (plain == par.Properties()) return;

  text_.History.SaveUndo(&par, SnapshotKind::Properties);
  par.Properties() = plain;
  par.NumberValue = 0;
  par.SetCell(nullptr);
  par.ParObjects.reset();
  par.MarkChanged();
  Reach(RepaintLevel::Window);
  Fire(engine_.Editing.OnUpdateParAttr, par);
  Fire(engine_.Editing.OnCursorMoved);
}

}  // namespace quillbox::wp
