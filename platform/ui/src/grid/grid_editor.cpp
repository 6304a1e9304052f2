#include "platform/ui/grids.h"

// The text editor in a cell: it opens by F2, Enter, typing or a second click, writes
// every change to the cell at once and closes when the current cell or the focus moves.
namespace quillbox {

bool TCustomGrid::CanEditShow() const {
  return editor_mode_ && HasOption(goEditing) && !HasOption(goRowSelect) && HandleAllocated();
}

TInplaceEdit* TCustomGrid::CreateEditor() { return new TInplaceEdit(this); }

void TCustomGrid::SetEditorMode(bool on) {
  if (on)
    ShowEditor();
  else
    HideEditor();
}

void TCustomGrid::ShowEditor() {
  editor_mode_ = true;
  UpdateEditor(true);
}

void TCustomGrid::ShowEditorChar(char c) {
  ShowEditor();
  if (editor_ && editor_->GetVisible()) editor_->SendChar(c);
}

void TCustomGrid::HideEditor() {
  editor_mode_ = false;
  if (!editor_ || !editor_->GetVisible()) return;
  const bool had_focus = editor_->Focused();
  moving_focus_ = true;
  if (had_focus) FocusIfPossible();
  editor_->Hide();
  moving_focus_ = false;
  InvalidateCell(current_.x, current_.y);
}

// Opens the editor on the current cell, or closes it where it may not be.
void TCustomGrid::UpdateEditor(bool take_focus) {
  if (!CanEditShow()) {
    if (editor_ && editor_->GetVisible()) HideEditor();
    return;
  }
  if (!editor_) {
    editor_ = CreateEditor();
    editor_->SetParent(this);
  }
  editor_->UpdateContents();
  PlaceEditor();
  if (!take_focus && !Focused() && !editor_->Focused()) return;
  moving_focus_ = true;
  editor_->FocusIfPossible();
  moving_focus_ = false;
  editor_->SelectAll();
}

void TCustomGrid::PlaceEditor() {
  if (!editor_ || !editor_mode_) return;
  const TRect rect = CellRect(current_.x, current_.y);
  if (rect.Empty()) {
    if (editor_->GetVisible()) HideEditor();
  } else {
    editor_->Place(rect);
  }
}

void TCustomGrid::UpdateEditText() {
  if (editor_ && editor_->GetVisible()) SetEditText(current_.x, current_.y, editor_->GetText());
}

void TCustomGrid::DoEnter() {
  TCustomControl::DoEnter();
  InvalidateRow(current_.y);
}

void TCustomGrid::DoExit() {
  if (!moving_focus_ && !HasOption(goAlwaysShowEditor)) HideEditor();
  InvalidateRow(current_.y);
  TCustomControl::DoExit();
}

// ---- The editor itself ----

TInplaceEdit::TInplaceEdit(TCustomGrid* grid) : TEdit(grid), grid_(grid) {
  SetVisible(false);
  SetTabStop(false);
}

void TInplaceEdit::UpdateContents() {
  const TGridCoord cell = grid_->current_;
  filling_ = true;
  SetMaxLength(grid_->GetEditLimit());
  old_text_ = grid_->GetEditText(cell.x, cell.y);
  SetText(old_text_);
  filling_ = false;
}

void TInplaceEdit::Place(const TRect& rect) {
  SetBounds(rect.left, rect.top, rect.Width(), rect.Height());
  BoundsChanged();
  if (GetVisible()) return;
  Show();
  BringToFront();
}

void TInplaceEdit::Deselect() { Select(static_cast<int>(GetText().size()), 0); }

void TInplaceEdit::KeyDownToGrid(int key, TShiftState shift) {
  grid_->FocusIfPossible();
  grid_->KeyDown(key, shift);
}

void TInplaceEdit::KeyDown(int& key, TShiftState shift) {
  TEdit::KeyDown(key, shift);
  const int length = static_cast<int>(GetText().size());
  const bool caret_only = GetSelLength() == 0 && !shift.shift;
  switch (key) {
    case vkUp:
    case vkDown:
    case vkPageUp:
    case vkPageDown: break;
    case vkTab:
      if (!grid_->HasOption(goTabs)) return;
      break;
    case vkLeft:
      if (!caret_only || GetSelStart() > 0) return;
      break;
    case vkRight:
      if (!caret_only || GetSelStart() < length) return;
      break;
    case vkEscape:
      SetText(old_text_);
      grid_->HideEditor();
      key = 0;
      return;
    case vkF2:
      if (GetSelLength() == length)
        Deselect();
      else
        SelectAll();
      key = 0;
      return;
    default: return;
  }
  const int passed = key;
  key = 0;
  KeyDownToGrid(passed, shift);
}

void TInplaceEdit::KeyPress(char& key) {
  TEdit::KeyPress(key);
  if (key != vkReturn) return;
  key = 0;
  if (!grid_->HasOption(goAlwaysShowEditor)) grid_->HideEditor();
}

void TInplaceEdit::Change() {
  if (filling_) return;
  TEdit::Change();
  grid_->UpdateEditText();
}

void TInplaceEdit::DoExit() {
  TEdit::DoExit();
  if (!grid_->moving_focus_ && !grid_->HasOption(goAlwaysShowEditor)) grid_->HideEditor();
}

}  // namespace quillbox
