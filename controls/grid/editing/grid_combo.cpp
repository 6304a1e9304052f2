#include <algorithm>

#include "controls/grid/editing/controls.h"
#include "controls/grid/editing/typing.h"
#include "controls/grid/parts.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/in_cells.h"

namespace quillbox {

TGridCombo::TGridCombo(TAdvStringGrid* grid) : CellControl(grid) { SetButtonWidth(16); }

void TGridCombo::Prepare(TEditorType type, const std::string&) {
  SetStyle(type == edComboList ? csDropDownList : csDropDown);
  const bool soft = grid_.Look == glSoft || grid_.Look == glNuvex;
  SetFlat(soft);
  SetEtched(soft);
}

void TGridCombo::Load(const std::string& text) {
  lookup_allowed_ = false;
  SetText(text);
  if (GetStyle() == csDropDownList && GetItemIndex() < 0) SetItemIndex(std::max(DefaultIndex, 0));
}

void TGridCombo::Opened() {
  if (grid_.Navigation.AutoComboDropSize) SetDropWidth(FittingDropWidth());
  Select(0, static_cast<int>(GetText().size()));
  if (const std::optional<TPoint>& point = Editing().caret_request; point && BoundsRect().Contains(*point))
    Select(PlaceInEditPart(*this, *point - BoundsRect().TopLeft()), 0);
  if (grid_.MouseActions.DirectComboDrop) PartsOf(grid_).mouse.DropDown(*this);
}

void TGridCombo::Closing() {
  if (GetDroppedDown()) SetDroppedDown(false);
  const std::string text = GetText();
  if (grid_.LookupHistory && !text.empty() && Items().IndexOf(text) < 0) Items().Add(text);
}

int TGridCombo::FittingDropWidth() {
  constexpr int kBesideScrollBar = 25, kMargin = 8;
  const int extra = Items().GetCount() > GetDropDownCount() ? kBesideScrollBar : kMargin;
  int width = GetWidth();
  for (int i = 0; i < Items().GetCount(); ++i)
    width = std::max(width, Font().Metrics().Width(Items().Text(i)) + extra);
  return width;
}

// ---- Keys: a list keeps Up and Down for itself, an edit Left and Right ----

bool TGridCombo::TakeKey(int key, TShiftState shift) {
  lookup_allowed_ = false;
  if (key == vkDown && shift.alt) {
    SetDroppedDown(true);
    return true;
  }
  const bool listing = GetStyle() == csDropDownList || GetDroppedDown();
  const bool sideways = key == vkLeft || key == vkRight;
  const bool upright = key == vkUp || key == vkDown || key == vkPageUp || key == vkPageDown || key == vkEnd;
  if (key != vkTab && key != vkReturn && key != vkEscape && !(listing ? sideways : upright)) return false;
  if (key == vkReturn && OnReturnKey) OnReturnKey(this);
  LeaveBy(key, shift);
  return true;
}

bool TGridCombo::PassesListKey(int key, bool writes) {
  const bool leaves = key == vkTab || key == vkReturn || key == vkEscape || key == vkLeft || key == vkRight;
  return writes ? GetStyle() != csDropDownList : leaves;
}

void TGridCombo::WMChar(TKeyMessage& m) {
  const ScopedValue typing(typing_, true);
  lookup_allowed_ = m.key >= ' ';
  TASGComboBox::WMChar(m);
}

void TGridCombo::WMKeyUp(TKeyMessage& m) {
  if (m.key != vkReturn) TASGComboBox::WMKeyUp(m);
  const std::string typed = GetText();
  const int length = static_cast<int>(typed.size());
  if (!lookup_allowed_ || !grid_.Lookup || GetStyle() == csDropDownList || GetSelStart() != length) return;
  const auto completion = CompleteFrom(Items(), typed, grid_.LookupCaseSensitive);
  if (!completion) return;
  SetText(completion->text);  // this chooses its item, too
  Select(length, static_cast<int>(completion->text.size()) - length);
}

// ---- What the grid's owner hears ----

void TGridCombo::WMMouseWheel(TWheelMessage& m) {
  m.handled = true;
  if (Items().Empty()) return;
  SetItemIndex(std::clamp(GetItemIndex() + (m.delta < 0 ? 1 : -1), 0, Items().GetCount() - 1));
  TellChoice(this);
}

void TGridCombo::Click() {
  TASGComboBox::Click();
  TellChoice(&grid_);
}

void TGridCombo::TellChoice(TObject* sender) {
  const int index = GetItemIndex(), col = grid_.GetCol(), row = grid_.GetRow();
  if (index < 0) return;
  const std::string text = Items().Text(index);
  TObject* object = Items().GetObject(index);
  if (grid_.OnComboChange) grid_.OnComboChange(sender, col, row, index, text);
  if (grid_.OnComboObjectChange) grid_.OnComboObjectChange(sender, col, row, index, text, object);
}

void TGridCombo::Change() {
  TASGComboBox::Change();
  const bool edited = GetStyle() != csDropDownList && (typing_ || GetItemIndex() < 0);
  if (edited && grid_.OnComboChange) grid_.OnComboChange(&grid_, grid_.GetCol(), grid_.GetRow(), -1, GetText());
}

}  // namespace quillbox
