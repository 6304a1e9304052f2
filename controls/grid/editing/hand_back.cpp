#include "controls/grid/editing/cell_editor.h"
#include "controls/grid/parts.h"
#include "platform/base/scope_guards.h"

// The way of a text from the cell into the editor and back.
namespace quillbox {

void GridEditing::Snapshot(int shown_col, int row) {
  if (active_) return;  // the cell holds what is being typed
  cell_ = grid_.GetBaseCell(grid_.RealColumn(shown_col), row);
  start_text_ = edit_text_ = grid_.StoredText(cell_.x, cell_.y);
}

void GridEditing::Load() {
  edit_text_ = grid_.StoredText(cell_.x, cell_.y);
  if (!active_) return;
  offered_text_ = type_ == edRichEdit ? edit_text_ : grid_.GetEditText(grid_.ShownColumn(cell_.x), cell_.y);
  stored_value_ = offered_text_;
  active_->Load(offered_text_);
}

void GridEditing::Store(const std::string& value) {
  if (!active_ || value == stored_value_) return;
  stored_value_ = value;
  const ScopedValue writing(writing_, true);
  grid_.SetEditText(grid_.ShownColumn(cell_.x), cell_.y, value);
}

// With the text that the editor was given, the cell is what it was, markup included.
void GridEditing::Write(int col, int row, const std::string& value) {
  grid_.StoreEditorValue(col, row, active_ && value == offered_text_ ? edit_text_ : value);
}

void GridEditing::RestoreStartText() {
  if (cell_ == TGridCoord{}) return;
  const ScopedValue writing(writing_, true);
  grid_.SetCellText(cell_.x, cell_.y, start_text_);
  edit_text_ = start_text_;
}

// What the program writes into the cell meanwhile is not lost to the editor's older text.
void GridEditing::CellWritten(int col, int row) {
  if (!active_ || writing_ || validating_ || TGridCoord{col, row} != cell_) return;
  if (active_->Value() == grid_.StoredText(col, row)) return;
  Load();
  start_text_ = edit_text_;
}

bool GridEditing::Validate(std::string& value) {
  if (!active_ || validating_ || value == edit_text_) return true;
  const ScopedValue validating(validating_, true);
  bool valid = false;
  try {
    valid = Judge(value);
  } catch (...) {
    grid_.SetCellText(cell_.x, cell_.y, edit_text_);  // nobody has accepted it
    Load();
    throw;
  }
  grid_.SetCellText(cell_.x, cell_.y, value);
  Load();
  if (!valid) ReturnToCell();
  grid_.CellChanged(cell_.x, cell_.y);  // the totals are of what the cell holds in the end
  return valid;
}

// Leaves in `value` what the cell is to hold.
bool GridEditing::Judge(std::string& value) {
  const int col = cell_.x, row = cell_.y;
  const std::string typed = value;
  const TRef<TAdvStringGridCheck>& checker = grid_.CellChecker;
  bool valid = true;
  grid_.CellChanged(col, row);
  if (checker && checker->AutoCorrect) value = checker->Correct(col, row, value);
  if (grid_.OnCellValidate) grid_.OnCellValidate(&grid_, col, row, value, valid);
  if (checker && checker->AutoMarkError) value = checker->MarkError(col, row, value);
  grid_.CellsChanged({col, row, col, row});
  if (!valid && value == typed) value = edit_text_;
  return valid;
}

void GridEditing::ReturnToCell() {
  Focus();
  if (active_) active_->Refused();
}

std::string GridEditing::EditMaskOfCell() const { return grid_.GetEditMask(grid_.ShownColumn(cell_.x), cell_.y); }

std::string GridEditing::AskEllipsis(std::string text) {
  if (grid_.OnEllipsClick) grid_.OnEllipsClick(&grid_, grid_.RealCurrentCol(), grid_.GetRow(), text);
  return text;
}

}  // namespace quillbox
