#include "controls/grid/editing/controls.h"

#include <algorithm>

#include "controls/grid/editing/typing.h"
#include "controls/grid/parts.h"
#include "platform/ui/in_cells.h"

// Edits with a button, date picker, check box and button.
namespace quillbox {
namespace {

bool IsAmong(int key, std::initializer_list<int> keys) {
  return std::find(keys.begin(), keys.end(), key) != keys.end();
}

bool LeavesAnEdit(int key, TShiftState shift) {
  return !shift.ctrl && IsAmong(key, {vkTab, vkReturn, vkEscape, vkPageUp, vkPageDown, vkUp, vkDown});
}

// A text that is longer already is not cut.
int LimitFor(const TAdvStringGrid& grid, const std::string& text) {
  const int limit = grid.GetMaxEditLength();
  return limit > 0 ? std::max(limit, static_cast<int>(text.size())) : 0;
}

}  // namespace

// ---- Edit with a button ----

TGridEditBtn::TGridEditBtn(TAdvStringGrid* grid) : CellControl(grid) {
  SetBorderStyle(bsNone);
  SetButtonCaption("...");
}

void TGridEditBtn::Load(const std::string& text) {
  SetMaxLength(LimitFor(grid_, text));
  SetText(text);
}

void TGridEditBtn::ClickBtn(TObject* sender) {
  TAsgEditBtn::ClickBtn(sender);
  Load(Editing().AskEllipsis(GetText()));
  SelectAll();
}

void TGridEditBtn::WMChar(TKeyMessage& m) {
  if (AcceptsTyped(Editing().Type(), *this, static_cast<char>(m.key))) TAsgEditBtn::WMChar(m);
}

bool TGridEditBtn::TakeKey(int key, TShiftState shift) {
  if (!LeavesAnEdit(key, shift)) return false;
  LeaveBy(key, shift);
  return true;
}

// ---- Number and unit ----

TGridUnitEditBtn::TGridUnitEditBtn(TAdvStringGrid* grid) : CellControl(grid) {
  SetBorderStyle(bsNone);
  SetButtonCaption("...");
}

// The unit is all that follows the number: it may have digits of its own, as in "12 m2".
void TGridUnitEditBtn::Load(const std::string& text) {
  const size_t number = std::min(text.find_first_not_of("0123456789,-."), text.size());
  SetMaxLength(LimitFor(grid_, text));
  SetText(text.substr(0, number));
  SetUnitID(text.substr(number));
}

bool TGridUnitEditBtn::TakeKey(int key, TShiftState shift) {
  if (!LeavesAnEdit(key, shift)) return false;
  LeaveBy(key, shift);
  return true;
}

// ---- Date and time ----

TGridDatePicker::TGridDatePicker(TAdvStringGrid* grid, TDateTimeKind kind)
    : CellControl(grid, kind), time_(kind == dtkTime), mark_(new TCheckBox(this)) {
  mark_->SetTabStop(false);
  mark_->Hide();
  mark_->SetParent(this);
}

void TGridDatePicker::Prepare(TEditorType type, const std::string&) {
  mark_->SetChecked(true);
  FitIntoCell(*this, type == edDateEdit ? PickerButton::Calendar : PickerButton::UpDown);
}

void TGridDatePicker::Place(const TRect& cell) {
  constexpr int kMarkWidth = 18;
  CellEditor::Place(cell);
  const bool marked = ShowCheckbox && !time_;
  mark_->SetBounds(2, 0, kMarkWidth - 2, GetHeight());
  mark_->SetVisible(marked);
  mark_->BringToFront();
  LeaveRoomAtLeft(*this, marked ? kMarkWidth : 0);
}

void TGridDatePicker::Load(const std::string& text) {
  TDateTime value = 0;
  const bool known = time_ ? TryStrToTime(text, value) : TryStrToDate(text, value);
  SetDateTime(known ? value : Now());
}

std::optional<std::string> TGridDatePicker::Value() {
  if (time_) return TimeToStr(GetDateTime());
  return mark_->GetChecked() ? DateToStr(GetDateTime()) : std::string();
}

bool TGridDatePicker::TakeKey(int key, TShiftState shift) {
  if (key == vkSpace && mark_->GetVisible()) {
    mark_->SetChecked(!mark_->GetChecked());
    return true;
  }
  if (CalendarIsOpen(*this) || !IsAmong(key, {vkTab, vkReturn, vkEscape, vkPageUp, vkPageDown, vkEnd}))
    return false;
  LeaveBy(key, shift);
  return true;
}

// ---- Check box ----

TGridCheckBox::TGridCheckBox(TAdvStringGrid* grid) : CellControl(grid) { control_style_ |= csClickFocus; }

void TGridCheckBox::Load(const std::string& text) {
  SetCaption(text);
  SetChecked(false);
}

bool TGridCheckBox::TakeKey(int key, TShiftState shift) {
  if (IsAmong(key, {vkLeft, vkRight, vkPageUp, vkPageDown, vkEnd})) {
    Editing().Finish();
    return true;
  }
  if (!IsAmong(key, {vkTab, vkReturn, vkEscape, vkUp, vkDown})) return false;
  LeaveBy(key, shift);
  return true;
}

// ---- Button ----

TGridButton::TGridButton(TAdvStringGrid* grid) : CellControl(grid) { control_style_ |= csClickFocus; }

void TGridButton::Place(const TRect& cell) {
  const TRect around = cell.Inflated(1, 1);
  SetBounds(around.left, around.top, around.Width(), around.Height());
}

void TGridButton::Click() {
  SetCaption(Editing().AskEllipsis(GetCaption()));
  TButton::Click();
}

bool TGridButton::TakeKey(int key, TShiftState shift) {
  if (!IsAmong(key, {vkTab, vkReturn, vkEscape, vkLeft, vkRight, vkUp, vkDown})) return false;
  if (key == vkReturn)
    Click();
  else
    LeaveBy(key, shift);
  return true;
}

}  // namespace quillbox
