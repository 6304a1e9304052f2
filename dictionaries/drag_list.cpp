#include "dictionaries/drag_list.h"

#include <algorithm>
#include <utility>

#include "platform/base/numbers.h"

namespace quillbox {

DragList::DragList(TComponent* owner) : TListBox(owner) { MultiSelect = true; }

void DragList::ShowItems(std::vector<Item> items) {
  const int top = GetTopIndex();
  int current = GetItemIndex();
  while (current > 0 && GetSelected(current - 1)) --current;  // no word is skipped when the chosen ones have gone
  shown_ = std::move(items);
  Items().BeginUpdate();
  Items().Clear();
  for (const Item& item : shown_) Items().Add(item.text);
  Items().EndUpdate();
  if (shown_.empty()) return;
  SetTopIndex(top);
  SetItemIndex(std::clamp(current, 0, Items().GetCount() - 1));
  SetSelected(GetItemIndex(), true);
}

std::vector<std::string> DragList::ChosenTexts() const {
  std::vector<std::string> texts;
  for (int row = 0; row < std::ssize(shown_); ++row)
    if (GetSelected(row)) texts.push_back(shown_[row].text);
  return texts;
}

void DragList::DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) {
  constexpr int kFigureWidth = 64, kMargin = 6;
  TRect figure{rect.right - kFigureWidth, rect.top, rect.right - kMargin, rect.bottom};
  TListBox::DrawItem(canvas, index, {rect.left, rect.top, figure.left, rect.bottom}, selected);
  canvas.DrawText(FloatToStr(shown_[index].frequency), figure, dtSingleLine | dtVCenter | dtRight);
}

void DragList::KeyDown(int& key, TShiftState shift) {
  if (key != 'A' || !shift.ctrl) return TListBox::KeyDown(key, shift);
  key = 0;
  for (int row = 0; row < std::ssize(shown_); ++row) SetSelected(row, true);
  Click();
}

// A press on one of several chosen rows leaves them all chosen until it turns out to be a click.
void DragList::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  const int row = ItemAtPos({x, y});
  const bool plain = button == mbLeft && shift.NoKeys() && !shift.double_click && row >= 0;
  pressed_at_ = plain ? std::optional(TPoint{x, y}) : std::nullopt;
  if (plain && GetSelected(row)) return TCustomControl::MouseDown(button, shift, x, y);
  TListBox::MouseDown(button, shift, x, y);
}

void DragList::MouseMove(TShiftState shift, int x, int y) {
  constexpr int kSlack = 4;
  if (!pressed_at_ || !shift.left) return TListBox::MouseMove(shift, x, y);
  if (std::abs(x - pressed_at_->x) + std::abs(y - pressed_at_->y) <= kSlack) return;
  pressed_at_.reset();
  BeginDrag(true);
}

void DragList::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  if (const std::optional<TPoint> at = std::exchange(pressed_at_, std::nullopt); at && SelCount() > 1)
    TListBox::MouseDown(mbLeft, {}, at->x, at->y);
  TListBox::MouseUp(button, shift, x, y);
}

}  // namespace quillbox
