#include "controls/el/menus/menu_item.h"

#include <algorithm>

#include "controls/el/menus/menus.h"
#include "controls/el/tools/change.h"
#include "platform/base/ansi.h"

namespace quillbox::el {
namespace {

using Answer = TMenuOwnerDraw::CharAnswer;

bool HasAccelerator(const std::string& caption) {
  for (size_t at = caption.find('&'); at != std::string::npos; at = caption.find('&', at + 2))
    if (at + 1 < caption.size() && caption[at + 1] != '&') return true;
  return false;
}

// One enabled match is run; of several, the last one behind the highlighted item is gone to, else the first.
template <class Matches>
Answer Choose(const std::vector<TMenuItem*>& items, const TMenuItem* highlighted, bool disabled_closes,
              Matches matches) {
  Answer answer;
  bool behind = false;
  for (TMenuItem* item : items) {
    if (item->Visible && matches(item->Caption)) {
      if (!item->Enabled && disabled_closes) return {Answer::Action::Close};
      if (!item->Enabled && !answer.item) answer = {Answer::Action::Close};
      if (item->Enabled && answer.item) answer = {Answer::Action::Select, behind ? item : answer.item};
      if (item->Enabled && !answer.item) answer = {Answer::Action::Execute, item};
    }
    if (item == highlighted) behind = true;
  }
  return answer;
}

}  // namespace

TElMenuItem::TElMenuItem(TComponent* owner, const std::string& caption) : TMenuItem(owner, caption) {
  bitmap_.OnChange = sub_menu_images_.OnChange = [this](TObject*) { MenuChanged(true); };
}

TElMenuItem::~TElMenuItem() {
  if (TMenuItem* parent = TMenuItem::Parent()) parent->Remove(this);
}

void TElMenuItem::Fail(const std::string& message) const {
  throw EMenuError(GetName().empty() ? message : GetName() + ": " + message);
}

// ---- The tree ----

TElMenuItem* TElMenuItem::Add(const std::string& caption, TNotifyEvent on_click) {
  auto* item = new TElMenuItem(this, caption);
  item->OnClick = std::move(on_click);
  Add(item);
  return item;
}

void TElMenuItem::Insert(int index, TMenuItem* item) {
  if (item->Parent()) Fail("Menu Reinserted");
  if (index < 0 || index > Count()) Fail("Index Error");
  if (index > 0) item->GroupIndex = std::max(item->GroupIndex, TMenuItem::Items(index - 1)->GroupIndex);
  VerifyGroupIndex(index, item->GroupIndex);
  TMenuItem::Insert(index, item);
  MenuChanged(Count() == 1);
}

void TElMenuItem::Remove(TMenuItem* item) {
  if (IndexOf(item) < 0) Fail("Menu Not Found");
  TMenuItem::Remove(item);
  MenuChanged(Count() == 0);
}

TElMenuItem* TElMenuItem::Items(int index) const {
  if (index < 0 || index >= Count()) Fail("Index Error");
  return dynamic_cast<TElMenuItem*>(TMenuItem::Items(index));
}

int TElMenuItem::IndexOf(const TMenuItem* item) const {
  for (int i = 0; i < Count(); ++i)
    if (TMenuItem::Items(i) == item) return i;
  return -1;
}

void TElMenuItem::SetMenuIndex(int index) {
  TElMenuItem* parent = Parent();
  if (!parent) return;
  parent->Remove(this);
  parent->Insert(std::clamp(index, 0, parent->Count()), this);
}

void TElMenuItem::VerifyGroupIndex(int position, int group) {
  for (int i = 0; i < position; ++i)
    if (TMenuItem::Items(i)->GroupIndex > group) Fail("Group Index Too Low");
  for (int i = position; i < Count(); ++i) {
    int& later = TMenuItem::Items(i)->GroupIndex;
    later = std::max(later, group);
  }
}

TElMenu* TElMenuItem::ParentMenu() const {
  if (merged_with_) return merged_with_->ParentMenu();
  return Parent() ? Parent()->ParentMenu() : owner_menu_;
}

bool TElMenuItem::IsBarItem() const {
  const TElMenu* menu = ParentMenu();
  return menu && menu->IsBar() && Parent() && !Parent()->Parent();
}

TImageList* TElMenuItem::ImageList() const {
  for (const TElMenuItem* above = Parent(); above; above = above->Parent())
    if (TImageList* list = above->GetSubMenuImages()) return list;
  return ParentMenu() ? ParentMenu()->GetImages() : nullptr;
}

void TElMenuItem::MergeWith(TElMenuItem* other) {
  if (other == this || merged_ == other || (other && merged_with_ == other)) return;
  if (merged_) merged_->merged_with_ = nullptr;
  merged_ = other;
  if (other) other->merged_with_ = this;
  MenuChanged(true);
}

std::vector<TMenuItem*> TElMenuItem::ShownItems() const {
  std::vector<TMenuItem*> items = TMenuItem::ShownItems();
  if (!merged_) return items;
  const std::vector<TMenuItem*> guests = merged_->TMenuItem::ShownItems();
  for (const TMenuItem* guest : guests)
    std::erase_if(items, [guest](const TMenuItem* own) { return own->GroupIndex == guest->GroupIndex; });
  items.insert(items.end(), guests.begin(), guests.end());
  std::stable_sort(items.begin(), items.end(), [](auto* a, auto* b) { return a->GroupIndex < b->GroupIndex; });
  return items;
}

// ---- Properties ----

void TElMenuItem::MenuChanged(bool rebuild) {
  if (BeingDestroyed()) return;
  if (OnChange) OnChange(this, owner_menu_ ? nullptr : this, rebuild);
  if (TElMenuItem* above = merged_with_ ? merged_with_.Get() : Parent()) return above->MenuChanged(rebuild);
  if (owner_menu_) owner_menu_->UpdateItems();
}

void TElMenuItem::SetCaption(const std::string& caption) {
  if (Changes(Caption, caption)) MenuChanged(true);
}

void TElMenuItem::SetShortCut(const std::string& keys) {
  if (Changes(ShortCut, keys)) MenuChanged(true);
}

void TElMenuItem::SetEnabled(bool on) {
  if (Changes(Enabled, on)) MenuChanged(Count() > 0);
}

void TElMenuItem::SetVisible(bool on) {
  if (Changes(Visible, on)) MenuChanged(true);
}

void TElMenuItem::SetBreak(TMenuBreak kind) {
  if (Changes(break_, kind)) MenuChanged(true);
}

void TElMenuItem::SetImageIndex(int index) {
  if (Changes(image_index_, index)) MenuChanged(true);
}

void TElMenuItem::SetSubMenuImages(TImageList* list) {
  if (TImageList* old = GetSubMenuImages()) old->UnRegisterChanges(sub_menu_images_);
  if (list) list->RegisterChanges(sub_menu_images_);
  MenuChanged(true);
}

void TElMenuItem::TurnSiblingsOff() {
  const TMenuItem* parent = Parent();
  for (int i = 0; parent && Checked && RadioItem && i < parent->Count(); ++i) {
    TMenuItem* other = parent->Items(i);
    if (other != this && other->RadioItem && other->GroupIndex == GroupIndex) other->Checked = false;
  }
}

void TElMenuItem::SetChecked(bool on) {
  Checked = on;
  TurnSiblingsOff();
}

void TElMenuItem::SetRadioItem(bool on) {
  if (!Changes(RadioItem, on)) return;
  TurnSiblingsOff();
  MenuChanged(true);
}

void TElMenuItem::SetGroupIndex(int index) {
  if (Parent()) Parent()->VerifyGroupIndex(GetMenuIndex(), index);
  GroupIndex = index;
  TurnSiblingsOff();
}

void TElMenuItem::SetDefault(bool on) {
  for (int i = 0; on && Parent() && i < Parent()->Count(); ++i)
    if (TElMenuItem* other = Parent()->Items(i)) other->default_ = false;
  if (Changes(default_, on)) MenuChanged(true);
}

// ---- Keys in the open menu ----

Answer TElMenuItem::MenuChar(char character, const TMenuItem* highlighted) {
  const std::vector<TMenuItem*> items = ShownItems();
  const Answer answer = Choose(items, highlighted, false, [character](const std::string& caption) {
    return IsAccelerator(character, caption);
  });
  if (answer.action != Answer::Action::Ignore) return answer;
  return Choose(items, highlighted, true, [character](const std::string& caption) {
    return caption != "-" && !HasAccelerator(caption) && UpperChar(caption[0]) == UpperChar(character);
  });
}

void TElMenuItem::Help() {
  if (const TElMenu* menu = ParentMenu(); menu && menu->OnHelp)
    menu->OnHelp(this, HelpContext != 0 ? HelpContext : menu->HelpContext);
}

}  // namespace quillbox::el
