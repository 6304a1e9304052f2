#include "controls/grid/adv_util.h"
#include "controls/grid/editing/inplace_edit.h"
#include "controls/grid/parts.h"

// The grid's own side of editing: what may be edited, the current cell, the focus.
namespace quillbox {

bool TAdvStringGrid::CanEditCell(int col, int row) {
  if (!HasOption(goEditing) && !MouseActions.RangeSelectAndEdit) return false;
  bool can_edit = true, fixed = false;
  DoCanEditCell(col, row, can_edit);
  DoIsFixedCell(col, row, fixed);
  return can_edit && !fixed;
}

bool TAdvStringGrid::IsPasswordCellAt(int col, int row) {
  bool password = false;
  DoIsPasswordCell(col, row, password);
  return password;
}

bool TAdvStringGrid::CanEditShow() const {
  if (parts_->destroying || parts_->editing.Validating() || !TBaseGrid::CanEditShow()) return false;
  auto* self = const_cast<TAdvStringGrid*>(this);  // the owner is asked
  const TGridCoord base = GetBaseCell(RealCurrentCol(), GetRow());
  return !IsControlCell(base.x, base.y) && !self->IsFixedCell(GetCol(), GetRow()) &&
         self->CanEditCell(base.x, base.y);
}

bool TAdvStringGrid::SelectCell(int col, int row) {
  GridEditing& editing = parts_->editing;
  bool allow = true;
  const int old_col = GetCol(), old_row = GetRow();
  const bool moves = row != old_row || col != old_col;
  if (row != old_row && OnRowChanging) OnRowChanging(this, old_row, row, allow);
  if (col != old_col && OnColChanging) OnColChanging(this, old_col, col, allow);
  if (moves && !editing.Advancing() && OnCellChanging) OnCellChanging(this, old_row, old_col, row, col, allow);
  if (!allow || IsFixedCell(col, row)) return false;
  if (HasNodeRows() && col == 0 && !HasOption(goRowSelect)) return false;
  if (moves && (editing.Validating() || !editing.Finish())) return false;
  if (!TBaseGrid::SelectCell(col, row)) return false;
  if (ActiveCellShow || !RowIndicator.Empty()) {
    for (const int r : {old_row, row}) RepaintCell(RealColumn(0), r);
    for (const int c : {old_col, col}) RepaintCell(RealColumn(c), 0);
  }
  EditingStarted(col, row);
  RepaintFooterPanel();
  return true;
}

void TAdvStringGrid::AdvanceCell(int col, int row, bool forward, bool open_control, bool force) {
  if (Navigation.AdvanceOnEnter || force)
    parts_->editing.Advance({col, row}, forward, open_control, Navigation.AdvanceDirection);
}

// ---- The editors ----

CellEditors& TAdvStringGrid::Editors() { return parts_->editing.editors; }
TAdvInplaceEdit* TAdvStringGrid::CreateTextEditor() { return new TAdvInplaceEdit(this); }
TAdvInplaceEdit* TAdvStringGrid::InplaceEditor() const { return parts_->editing.editors.TextIfMade(); }

void TAdvStringGrid::SetMaxEditLength(int length) {
  max_edit_length_ = length;
  if (TAdvInplaceEdit* editor = InplaceEditor()) editor->LengthLimit = length;
}

void TAdvStringGrid::ShowCellEditor(int col, int row) {
  MoveColRow(col, row, true, true);
  if (CellSpan(col, row).Contains(GetCol(), GetRow())) ShowEditor();
}

void TAdvStringGrid::CloseCellEditor() { parts_->editing.Close(); }
void TAdvStringGrid::HideEditor() { parts_->editing.Close(); }
void TAdvStringGrid::PlaceEditor() { parts_->editing.Place(); }
void TAdvStringGrid::ShowEditorChar(char typed) { parts_->editing.OpenWith(typed); }

void TAdvStringGrid::UpdateEditor(bool take_focus) {
  if (editor_mode_ || HasOption(goAlwaysShowEditor)) parts_->editing.Open(take_focus);
}

void TAdvStringGrid::BeforeCellsMove() {
  if (parts_->editing.IsOpen()) CloseCellEditor();
  parts_->markup_controls.Done();
}

// ---- Texts ----

std::string TAdvStringGrid::GetEditText(int col, int row) {
  const int real = RealColumn(col);
  const bool rich = CellTextKind(StoredText(real, row), false) == TextKind::RichText;
  std::string text = EditWithTags && !rich ? GetCellText(real, row) : PlainCellText(real, row);
  if (OnGetEditText) OnGetEditText(this, real, row, text);
  return text;
}

std::string TAdvStringGrid::GetEditMask(int col, int row) {
  std::string mask;
  if (OnGetEditMask) OnGetEditMask(this, RealColumn(col), row, mask);
  return mask;
}

void TAdvStringGrid::SetEditText(int col, int row, const std::string& text) {
  parts_->editing.Write(RealColumn(col), row, text);
  if (OnSetEditText) OnSetEditText(this, RealColumn(col), row, text);
}

void TAdvStringGrid::StoreEditorValue(int col, int row, const std::string& text) { SetCellText(col, row, text); }
void TAdvStringGrid::RestoreEditText() { parts_->editing.RestoreStartText(); }
void TAdvStringGrid::EditingStarted(int col, int row) { parts_->editing.Snapshot(col, row); }
bool TAdvStringGrid::ValidateCell(std::string& text) { return parts_->editing.Validate(text); }

// ---- Changes ----

void TAdvStringGrid::CellWritten(int col, int row) {
  TBaseGrid::CellWritten(col, row);
  if (editor_mode_) parts_->editing.CellWritten(col, row);
  if (row == GetRow()) RepaintFooterPanel();
}

void TAdvStringGrid::CellChanged(int col, int row) { UpdateFooter(col); }
void TAdvStringGrid::AllCellsChanged() { UpdateFooter(-1); }

void TAdvStringGrid::CellsChanged(const TGridRect& rect) {
  if (OnCellsChanged) OnCellsChanged(this, rect);
  std::erase_if(parts_->change_listeners, [](const ChangeListener& entry) { return !entry.listener; });
  for (const ChangeListener& entry : std::vector(parts_->change_listeners)) {
    if (entry.listener) entry.changed(rect);
  }
  UpdateFooter(-1);
}

void TAdvStringGrid::AddChangeListener(TComponent* listener, std::function<void(const TGridRect&)> changed) {
  parts_->change_listeners.push_back({listener, std::move(changed)});
}

// ---- The focus ----

void TAdvStringGrid::DoEnter() {
  TBaseGrid::DoEnter();
  EditingStarted(GetCol(), GetRow());
}

void TAdvStringGrid::DoExit() {
  parts_->editing.Leave();
  TBaseGrid::DoExit();
}

void TAdvStringGrid::WMSetFocus(TWinControl* previous) {
  TBaseGrid::WMSetFocus(previous);
  parts_->editing.FocusArrived();
  if ((GetRowCount() == 1 && FixedRowAlways) || (GetColCount() == 1 && FixedColAlways)) HideSelection();
}

}  // namespace quillbox
