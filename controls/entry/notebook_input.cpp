#include <utility>

#include "controls/entry/notebook.h"

namespace quillbox {

// ---- Mouse ----

void TOvcNotebook::WMLButtonDown(TMouseMessage& m) {
  const auto life = Life();
  const int tab = TabAt(m.Pos());
  if (tab >= 0 && !TabPressed(tab)) return;
  if (!life.expired()) TOvcCustomControlEx::WMLButtonDown(m);
}

// A control elsewhere that keeps the focus keeps the page as well.
bool TOvcNotebook::TabPressed(int index) {
  const TRef<TOvcNotebook> alive(this);
  if (GetPage(index)->GetEnabled() && !FocusIfPossible()) return false;
  if (index != page_index_ && IsPageSelectable(index)) {
    SetPageIndex(index);
    if (!alive || page_index_ != index) return false;
    EnterPage();
  }
  if (alive && OnTabClick) OnTabClick(this, index);
  return true;
}

void TOvcNotebook::EnterPage() {
  TWinControl* first = FindNextControl(nullptr, true);
  if (!first || !first->FocusIfPossible()) FocusIfPossible();
}

void TOvcNotebook::WMMouseMove(TMouseMessage& m) {
  const auto life = Life();
  const int tab = TabAt(m.Pos());
  SetHotTab(tab);
  if (tab >= 0 && OnMouseOverTab) OnMouseOverTab(this, tab);
  if (!life.expired()) TOvcCustomControlEx::WMMouseMove(m);
}

void TOvcNotebook::CMMouseLeave() {
  SetHotTab(-1);
  TOvcCustomControlEx::CMMouseLeave();
}

void TOvcNotebook::SetHotTab(int index) {
  if (index == hot_tab_) return;
  InvalidateTab(std::exchange(hot_tab_, index));
  InvalidateTab(index);
}

void TOvcNotebook::InvalidateTab(int index) {
  if (const TOvcTabPage* page = GetPage(index)) InvalidateRect(page->TabBounds.Inflated(5, 5));
}

// ---- Keys ----

void TOvcNotebook::KeyDown(int& key, TShiftState shift) {
  const TRef<TOvcNotebook> alive(this);
  if (TOvcController* controller = GetController()) {
    TKeyMessage m;
    m.key = key;
    m.shift = shift;
    const int command = controller->EntryCommands().TranslateKey(m);
    if (const int page = PageForCommand(command); page >= 0) {
      SetPageIndex(page);
      if (alive) FocusIfPossible();
    } else if (const int tab = TabInNextRow(command); tab >= 0) {
      TabPressed(tab);
    } else if (command >= ccUserFirst && OnUserCommand) {
      OnUserCommand(this, command);
    }
  }
  if (alive) TOvcCustomControlEx::KeyDown(key, shift);
}

int TOvcNotebook::PageForCommand(int command) const {
  const int previous = orientation_ == toLeft ? ccDown : Upright() ? ccUp : ccLeft;
  const int next = orientation_ == toLeft ? ccUp : Upright() ? ccDown : ccRight;
  if (command == previous) return PreviousSelectablePage(page_index_);
  if (command == next) return NextSelectablePage(page_index_);
  if (command == ccHome) return NextSelectablePage(PageCount() - 1);
  if (command == ccEnd) return PreviousSelectablePage(0);
  return -1;
}

// The tab beyond the middle of the shown one, away from the pages.
int TOvcNotebook::TabInNextRow(int command) const {
  static constexpr int kOutward[] = {ccUp, ccRight, ccDown, ccLeft};  // by orientation
  const TOvcTabPage* shown = GetPage(page_index_);
  if (!shown || used_rows_ < 2 || command != kOutward[orientation_]) return -1;
  const TRect& tab = shown->TabBounds;
  const int x = tab.left + tab.Width() / 2, y = tab.top + tab.Height() / 2, row = tab_height_;
  switch (orientation_) {
    case toTop: return TabAt({x, y - row});
    case toRight: return TabAt({x + row, y});
    case toBottom: return TabAt({x, y + row});
    case toLeft: return TabAt({x - row, y});
  }
  return -1;
}

bool TOvcNotebook::CMDialogChar(char character) {
  const TRef<TOvcNotebook> alive(this);
  for (int step = 1; step <= PageCount() && GetEnabled(); ++step) {
    const int index = (page_index_ + step) % PageCount();
    if (!IsAccelerator(character, GetPage(index)->GetCaption())) continue;
    if (!IsPageSelectable(index) || !CanFocus()) break;
    if (index == page_index_) {
      FocusIfPossible();
      return true;
    }
    SetPageIndex(index);
    if (!alive || page_index_ != index) return true;
    EnterPage();
    if (alive && OnTabClick) OnTabClick(this, index);
    return true;
  }
  return TOvcCustomControlEx::CMDialogChar(character);
}

bool TOvcNotebook::CMDialogKey(int key, TShiftState shift) {
  const TRef<TOvcNotebook> alive(this);
  if (TOvcCustomControlEx::CMDialogKey(key, shift) || !alive) return true;  // pages inside come first
  if (key != vkTab || !shift.ctrl || tab_height_ == 0) return false;
  const int index = shift.shift ? PreviousSelectablePage(page_index_) : NextSelectablePage(page_index_);
  if (index < 0) return false;
  SetPageIndex(index);
  if (alive && page_index_ == index) EnterPage();
  return true;
}

// ---- Focus ----

void TOvcNotebook::WMSetFocus(TWinControl* previous) {
  InvalidateTab(page_index_);
  TOvcCustomControlEx::WMSetFocus(previous);
}

void TOvcNotebook::WMKillFocus(TWinControl* next) {
  SetMouseCapture(false);
  InvalidateTab(page_index_);
  TOvcCustomControlEx::WMKillFocus(next);
}

}  // namespace quillbox
