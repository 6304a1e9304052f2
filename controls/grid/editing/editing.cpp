#include "controls/grid/editing/editing.h"

#include "controls/grid/editing/cell_editor.h"
#include "controls/grid/parts.h"
#include "platform/base/scope_guards.h"

namespace quillbox {

// ---- Opening ----

void GridEditing::Open(bool take_focus) {
  take_focus = take_focus || grid_.Focused();
  if (active_) {
    if (take_focus && !active_->Control().Focused()) StartTyping();
    return;
  }
  grid_.editor_mode_ = true;
  const ScopeExit settle([this] { grid_.editor_mode_ = IsOpen(); });
  if (!grid_.CanEditShow()) return;
  if (take_focus) grid_.ClampInView({grid_.GetCol(), grid_.GetRow()});
  grid_.EditingStarted(grid_.GetCol(), grid_.GetRow());
  start_text_ = edit_text_;
  const TCellProperties* own = grid_.FindCellProperties(cell_.x, cell_.y);
  type_ = own ? own->Editor : edNormal;
  grid_.DoGetEditorType(cell_.x, cell_.y, type_);
  CellEditor* editor = editors.For(type_);
  if (!editor || VisibleRect().Empty()) return;

  editor->Prepare(type_, edit_text_);
  TWinControl& control = editor->Control();
  control.SetEnabled(true);
  Dress(control);
  if (grid_.OnGetEditorProp) grid_.OnGetEditorProp(&grid_, cell_.x, cell_.y, control);
  editor->Place(VisibleRect());
  active_ = editor;
  Load();
  control.Show();
  control.BringToFront();
  grid_.RepaintCell(cell_.x, cell_.y);
  if (take_focus) StartTyping();
}

void GridEditing::StartTyping() {
  Focus();
  if (active_) active_->Opened();
  caret_request.reset();
}

void GridEditing::OpenWith(char typed) {
  Open(true);
  if (active_) active_->Control().SendChar(typed);
}

void GridEditing::Dress(TWinControl& control) const {
  TBrush brush;
  TFont font;
  TGridDrawState state = 0;
  CellAlignment align;
  bool wrap = false;
  grid_.GetCellColors(cell_.x, cell_.y, state, false, false, false, brush, font, align.horizontal, align.vertical,
                      wrap);
  ZoomFont(grid_, font);
  control.SetColor(brush.GetColor());
  control.Font().Assign(font);
}

// Of the cell, without what lies under the headings or outside.
TRect GridEditing::VisibleRect() const {
  const TRect room{grid_.FixedColsWidth(), grid_.FixedRowsHeight(), grid_.ClientWidth(), grid_.ClientHeight()};
  return grid_.GetMergedCellRect(cell_.x, cell_.y).Intersected(room);
}

void GridEditing::Place() {
  if (!active_) return;
  const TRect rect = VisibleRect();
  if (rect.Empty())
    Close();
  else
    active_->Place(rect);
}

void GridEditing::Focus() {
  if (!active_ || leaving_) return;
  const ScopedValue moving(moving_focus_, true);
  active_->Control().FocusIfPossible();
}

// ---- Ending ----

bool GridEditing::Commit() {
  if (!active_ || validating_) return true;
  if (const std::optional<std::string> value = active_->Value()) Store(*value);
  std::string text = grid_.StoredText(cell_.x, cell_.y);
  if (!grid_.ValidateCell(text)) return false;
  start_text_ = edit_text_;
  return true;
}

bool GridEditing::Finish() {
  if (!Commit()) return false;
  Hide();
  return true;
}

void GridEditing::Close() {
  try {
    Commit();
  } catch (...) {
    Hide();
    throw;
  }
  Hide();
}

void GridEditing::Cancel() {
  if (!active_) return;
  const bool changed = stored_value_ != offered_text_ || grid_.StoredText(cell_.x, cell_.y) != start_text_;
  grid_.RestoreEditText();
  if (changed && grid_.OnSetEditText) grid_.OnSetEditText(&grid_, cell_.x, cell_.y, offered_text_);
  if (changed) grid_.CellChanged(cell_.x, cell_.y);
  if (grid_.HasOption(goAlwaysShowEditor))
    Load();
  else
    Hide();
}

void GridEditing::Leave() {
  const ScopedValue leaving(leaving_, true);
  if (grid_.HasOption(goAlwaysShowEditor))
    Commit();
  else
    Close();
}

void GridEditing::Hide() {
  grid_.editor_mode_ = false;
  CellEditor* editor = std::exchange(active_, nullptr);
  if (!editor) return;
  editor->Closing();
  TWinControl& control = editor->Control();
  const TForm* form = grid_.ParentForm();
  if (!leaving_ && form && control.ContainsControl(form->GetActiveControl())) {
    const ScopedValue moving(moving_focus_, true);
    grid_.FocusIfPossible();
  }
  control.Hide();
  control.SetEnabled(false);
  grid_.RepaintCell(cell_.x, cell_.y);
  if (grid_.OnEditingDone) grid_.OnEditingDone(&grid_);
}

void GridEditing::HandOver(int key, TShiftState shift) {
  if (key == vkReturn) {
    grid_.AdvanceCell(grid_.GetCol(), grid_.GetRow(), true);
  } else {
    TKeyMessage message;
    message.key = key;
    message.shift = shift;
    grid_.WMKeyDown(message);
  }
  if (grid_.HasOption(goAlwaysShowEditor)) Open(false);
}

// A click brings the focus before it says which cell is meant, so this waits for its turn.
void GridEditing::FocusArrived() {
  if (moving_focus_ || (!active_ && !grid_.Navigation.AlwaysEdit)) return;
  Application().Post(&grid_, [this] {
    if (!grid_.Focused() || grid_.grid_state_ != TGridState::Normal) return;
    if (grid_.HasOption(goAlwaysShowEditor) || (grid_.Navigation.AlwaysEdit && !active_))
      Open(true);
    else
      Finish();
  });
}

void GridEditing::Destroy() {
  active_ = nullptr;
  editors.Free();
}

void GridEditing::PaintFrame(TCanvas& canvas) const {
  if (!ControlIsOpen()) return;
  canvas.Brush().SetColor(active_->Control().GetColor());  // some controls let the cell shine through
  canvas.FillRect(VisibleRect());
  const bool lines = grid_.GetGridLineWidth() > 0 && (grid_.HasOption(goVertLine) || grid_.HasOption(goHorzLine));
  canvas.Brush().SetColor(lines ? grid_.GetGridLineColor() : grid_.GetColor());
  canvas.FrameRect(VisibleRect());
}

}  // namespace quillbox
