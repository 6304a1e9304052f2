#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

TListBox::TListBox(TComponent* owner) : TCustomControl(owner) {
  control_style_ |= csGrows;
  items_.OnChange = [this](TObject*) { ItemsChanged(); };
  SetColor(clWindow);
  SetBorderStyle(bsSingle);
  SetTabStop(true);
}

// ---- Places ----
int TListBox::ItemHeight() const { return Font().Metrics().height + 5; }
int TListBox::VisibleItems() const { return std::max(1, ClientHeight() / ItemHeight()); }

TRect TListBox::ItemRect(int index) const {
  return TRect::Sized(0, (index - top_index_) * ItemHeight(), ClientWidth(), ItemHeight());
}

int TListBox::ItemAtPos(TPoint p) const {
  if (p.y < 0 || p.x < 0 || p.x >= ClientWidth()) return -1;
  const int index = top_index_ + p.y / ItemHeight();
  return index < items_.GetCount() ? index : -1;
}

TSize TListBox::PreferredSize() {
  int width = 80;
  const int measured = std::min(items_.GetCount(), 200);
  for (int i = 0; i < measured; ++i) width = std::max(width, Font().Metrics().Width(items_.Text(i)));
  const int lines = std::clamp(items_.GetCount(), 4, 10);
  return {std::min(width, 320) + ItemIndent() + 10 + SystemMetrics::scroll_bar_width, lines * ItemHeight() + 2};
}

void TListBox::UpdateScrollBar() {
  top_index_ = std::clamp(top_index_, 0, std::max(0, items_.GetCount() - VisibleItems()));
  SetScrollBar(true, {0, items_.GetCount(), VisibleItems(), 1, top_index_});
}

void TListBox::ItemsChanged() {
  UpdateScrollBar();
  Invalidate();
  if (!Showing()) SizeChangedByContent();
}

void TListBox::SetTopIndex(int index) {
  const int old = top_index_;
  top_index_ = index;
  UpdateScrollBar();
  if (top_index_ != old) Invalidate();
}

void TListBox::WMSize() {
  TCustomControl::WMSize();
  UpdateScrollBar();
  if (hidden_) ShowCurrent();
}

void TListBox::CMFontChanged() {
  TCustomControl::CMFontChanged();
  UpdateScrollBar();
}

void TListBox::WMVScroll(TScrollMessage& m) {
  if (m.code != TScrollCode::EndScroll) SetTopIndex(m.position);
}

void TListBox::WMMouseWheel(TWheelMessage& m) {
  TCustomControl::WMMouseWheel(m);
  if (m.handled || items_.GetCount() <= VisibleItems()) return;
  SetTopIndex(top_index_ - m.delta * SystemMetrics::wheel_lines / 120);
  m.handled = true;
}

// ---- Selection ----
void TListBox::SetItemIndex(int index) {
  if (index >= items_.GetCount()) index = -1;
  items_.current = anchor_ = index;
  ShowCurrent();
  Invalidate();
}

void TListBox::ShowCurrent() {
  const int index = items_.current;
  hidden_ = ClientHeight() < ItemHeight();  // not laid out yet
  if (index < 0 || hidden_) return;
  if (index < top_index_)
    SetTopIndex(index);
  else if (index >= top_index_ + VisibleItems())
    SetTopIndex(index - VisibleItems() + 1);
}

bool TListBox::GetSelected(int index) const {
  return MultiSelect ? items_.Has(index, TListBoxItems::Selected) : index >= 0 && index == items_.current;
}

void TListBox::SetSelected(int index, bool on) {
  if (MultiSelect)
    items_.Set(index, TListBoxItems::Selected, on);
  else if (on)
    SetItemIndex(index);
  else if (index == items_.current)
    SetItemIndex(-1);
  Invalidate();
}

int TListBox::SelCount() const {
  if (!MultiSelect) return items_.current >= 0 ? 1 : 0;
  int count = 0;
  for (int i = 0; i < items_.GetCount(); ++i) count += items_.Has(i, TListBoxItems::Selected);
  return count;
}

void TListBox::MoveTo(int index, TShiftState shift) {
  if (items_.Empty()) return;
  index = std::clamp(index, 0, items_.GetCount() - 1);
  const int anchor = shift.shift && anchor_ >= 0 ? anchor_ : index;
  SetItemIndex(index);
  anchor_ = anchor;
  if (!MultiSelect || (shift.ctrl && !shift.shift)) return;
  items_.ClearMarks(TListBoxItems::Selected);
  for (int i = std::min(anchor, index); i <= std::max(anchor, index); ++i)
    items_.Set(i, TListBoxItems::Selected, true);
}

void TListBox::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  const int index = ItemAtPos({x, y});
  const auto life = Life();
  // The first press of a double click has chosen the item. By now there may be others in its place.
  if (shift.double_click) SetMouseCapture(false);
  if (button == mbLeft && index >= 0) {
    if (!shift.double_click) MoveTo(index, shift);
    if (MultiSelect && shift.ctrl && !shift.shift) SetSelected(index, !GetSelected(index));
    ItemClicked(index, {x, y});
  }
  if (!life.expired()) TCustomControl::MouseDown(button, shift, x, y);
}

void TListBox::MouseMove(TShiftState shift, int x, int y) {
  if (shift.left && GetMouseCapture() && !Dragging() && !items_.Empty()) {
    // Beyond an edge the list goes on by one line for each move.
    const int index = y < 0 ? top_index_ - 1 : std::min(top_index_ + y / ItemHeight(), top_index_ + VisibleItems());
    if (std::clamp(index, 0, items_.GetCount() - 1) != items_.current && !shift.ctrl) {
      shift.shift = shift.shift || MultiSelect;
      MoveTo(index, shift);
    }
  }
  TCustomControl::MouseMove(shift, x, y);
}

void TListBox::KeyDown(int& key, TShiftState shift) {
  const auto life = Life();
  TCustomControl::KeyDown(key, shift);
  if (life.expired() || shift.alt) return;
  const int here = std::max(0, items_.current);
  int to = here;
  switch (key) {
    case vkUp: to = here - 1; break;
    case vkDown: to = items_.current < 0 ? 0 : here + 1; break;
    case vkPageUp: to = here - VisibleItems(); break;
    case vkPageDown: to = here + VisibleItems(); break;
    case vkHome: to = 0; break;
    case vkEnd: to = items_.GetCount() - 1; break;
    default: return;
  }
  key = 0;
  const int old = items_.current;
  MoveTo(to, shift);
  if (items_.current != old) Click();
}

// A blank inside typed words belongs to them; by itself it selects or ticks.
void TListBox::KeyPress(char& key) {
  const auto life = Life();
  TCustomControl::KeyPress(key);
  if (life.expired() || static_cast<unsigned char>(key) < 32) return;
  if (key == ' ' && !Searching()) {
    if (!MultiSelect || items_.current < 0) return;
    SetSelected(items_.current, !GetSelected(items_.current));
    return Click();
  }
  const int index =
      typed_.Find(key, items_.GetCount(), items_.current, [this](int item) { return items_.Text(item); });
  if (index < 0 || index == items_.current) return;
  MoveTo(index, {});
  Click();
}

// ---- Painting ----
void TListBox::Paint() {
  TCanvas& canvas = Canvas();
  const int last = std::min(items_.GetCount(), top_index_ + ClientHeight() / ItemHeight() + 1);
  const TColor ground = ColorToRGB(GetColor());
  const TColor resting = BlendColors(ColorToRGB(clHighlight), ground, 48);  // selected, without the focus
  for (int i = top_index_; i < last; ++i) {
    const TRect rect = ItemRect(i);
    const bool selected = GetSelected(i);
    const bool active = selected && Focused();
    canvas.Brush().SetColor(active ? clHighlight : selected ? resting : ground);
    canvas.Font().Assign(Font());
    canvas.Font().SetColor(!IsEnabledWithParents() ? clGrayText : active ? clHighlightText : Font().GetColor());
    if (OnDrawItem) {
      OnDrawItem(this, canvas, i, rect, selected);
    } else {
      if (selected) canvas.FillRect(rect);
      DrawItem(canvas, i, rect, selected);
    }
    if (MultiSelect && Focused() && i == items_.current) canvas.DrawFocusRect(rect);
  }
}

void TListBox::DrawItem(TCanvas& canvas, int index, const TRect& rect, bool) {
  TRect text = rect;
  text.left += 4 + ItemIndent();
  text.right -= 2;
  canvas.DrawText(items_.Text(index), text, dtSingleLine | dtVCenter | dtNoPrefix | dtEndEllipsis);
}

// ---- With a tick for each item ----
TCheckListBox::TCheckListBox(TComponent* owner) : TListBox(owner) {}

int TCheckListBox::ItemIndent() const { return 19; }
bool TCheckListBox::GetChecked(int index) const { return items_.Has(index, TListBoxItems::Checked); }

void TCheckListBox::SetChecked(int index, bool on) {
  items_.Set(index, TListBoxItems::Checked, on);
  Invalidate();
}

void TCheckListBox::Toggle(int index) {
  SetChecked(index, !GetChecked(index));
  if (OnClickCheck) OnClickCheck(this);
}

void TCheckListBox::ItemClicked(int index, TPoint p) {
  if (p.x < ItemIndent() + 2) Toggle(index);
}

void TCheckListBox::KeyPress(char& key) {
  if (key != ' ' || items_.current < 0 || Searching()) return TListBox::KeyPress(key);
  TCustomControl::KeyPress(key);
  if (key == ' ') Toggle(items_.current);
}

void TCheckListBox::DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) {
  constexpr int kBox = 14;
  const TRect box = TRect::Sized(rect.left + 4, rect.top + (rect.Height() - kBox) / 2, kBox, kBox);
  unsigned state = 0;
  if (GetChecked(index)) state |= fcChecked;
  if (!IsEnabledWithParents()) state |= fcInactive;
  canvas.DrawFrameControl(box, TFrameControl::CheckBox, state);
  TListBox::DrawItem(canvas, index, rect, selected);
}

}  // namespace quillbox
