#pragma once

#include <algorithm>
#include <list>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "platform/base/ansi.h"

namespace quillbox::wp {

struct ListItem {
  int Number = 0;                    // from 1; it never changes
  const ListItem* Source = nullptr;  // what it was copied from; only for comparing
  int RefCount = 0;
  int UndoRefCount = 0;  // the part of RefCount that undo steps hold
  bool Marked = false;
  int Owner = 0;
};

// An item that is called by something else than its key also has SetItemText.
template <class Item>
concept HasItemText = requires(const Item& item) {
  item.ItemText();
};

// Items that characters and cells name by number. They stay at their addresses, and both
// numbers and names are found by hashing.
//
// `Item` is a ListItem with `std::string& Key()`, the name by which it is found. A key
// may be written until the next item is added; later use SetItemName.
template <class Item>
class TWPCustomList {
 public:
  TWPCustomList() = default;
  TWPCustomList(const TWPCustomList&) = delete;
  TWPCustomList& operator=(const TWPCustomList&) = delete;
  virtual ~TWPCustomList() = default;

  int Count() const { return static_cast<int>(items_.size()); }
  int MaxNumber() const { return max_number_; }
  auto begin() { return items_.begin(); }
  auto end() { return items_.end(); }
  auto begin() const { return items_.begin(); }
  auto end() const { return items_.end(); }

  // ---- Adding. The new item becomes the current one and has one use. ----
  int Add() { return ReuseCurrent && current_ ? current_->Number : InsertItem({}); }
  int InsertItem(Item item);  // under its own number when it has one
  int AddCopyOf(const Item* source);

  // ---- Finding ----
  Item* ItemByNumber(int number) const {
    const auto found = by_number_.find(number);
    return found == by_number_.end() ? nullptr : &*found->second;
  }
  int FindName(std::string_view name);  // ignores case; the item becomes current; 0 when none
  int FindCopyOf(const Item* source) const;
  std::string GetItemName(int number) const;
  void SetItemName(int number, std::string_view name);

  // ---- The current item. Each step returns it; null is the end. ----
  Item* Current() const { return current_; }
  int CurrentNumber() const { return current_ ? current_->Number : 0; }
  Item* SetCurrent(int number) { return current_ = ItemByNumber(number); }
  Item* First() { return current_ = items_.empty() ? nullptr : &items_.front(); }
  Item* Last() { return current_ = items_.empty() ? nullptr : &items_.back(); }
  Item* Next();
  Item* Prior();

  // ---- Uses and marks ----
  int AddUse(int number);
  virtual int Release(int number);  // both return the new count
  void SetMarked(int number, bool on);
  void ClearMarks();

  // ---- Removing and copying ----
  void DeleteItem(int number);
  void ClearItems();
  void Assign(const TWPCustomList& source);  // numbers and marks are kept, uses are not
  // Each of `items` returns under its number; items with other numbers stay.
  void Restore(const std::vector<Item>& items);

  bool ReuseCurrent = false;      // Add answers with the current item
  bool FreeUnreferenced = false;  // an item whose uses fall below 0 is deleted
  int OwnerFilter = 0;            // not 0: clearing concerns only the items of this owner

 protected:
  virtual void ItemLeaving(Item& item) {}
  bool PassesFilter(const Item& item) const { return OwnerFilter == 0 || item.Owner == OwnerFilter; }
  // visit(item) for the items of that name, in the list's order, until it returns true.
  template <class Visit>
  Item* FindNamed(std::string_view name, Visit visit);

 private:
  using Place = typename std::list<Item>::iterator;
  void DropNameIndex() {
    if (named_count_ > 0) by_name_.clear();
    named_count_ = 0;
  }

  std::list<Item> items_;
  std::unordered_map<int, Place> by_number_;
  // Covers the first `named_count_` items, never the last one, whose name may still come.
  std::unordered_map<std::string, std::vector<Item*>> by_name_;
  int named_count_ = 0;
  Item* current_ = nullptr;
  int max_number_ = 0;
};

template <class Item>
int TWPCustomList<Item>::InsertItem(Item item) {
  if (item.Number <= 0 || by_number_.contains(item.Number)) item.Number = max_number_ + 1;
  const bool at_end = item.Number > max_number_;
  if (at_end)
    max_number_ = item.Number;
  else
    DropNameIndex();
  ++item.RefCount;
  const Place place = items_.insert(at_end ? items_.end() : items_.begin(), std::move(item));
  by_number_.emplace(place->Number, place);
  current_ = &*place;
  return place->Number;
}

template <class Item>
int TWPCustomList<Item>::AddCopyOf(const Item* source) {
  if (!source) return 0;
  Item copy = *source;
  copy.Number = copy.RefCount = copy.UndoRefCount = 0;
  copy.Source = source;
  return InsertItem(std::move(copy));
}

template <class Item>
template <class Visit>
Item* TWPCustomList<Item>::FindNamed(std::string_view name, Visit visit) {
  if (items_.empty()) return nullptr;
  const int missing = Count() - 1 - named_count_;
  const Place last = std::prev(items_.end());
  for (Place place = std::prev(last, missing); place != last; ++place)
    by_name_[AnsiLowerCase(place->Key())].push_back(&*place);
  named_count_ += missing;

  const std::string key = AnsiLowerCase(name);
  if (const auto found = by_name_.find(key); found != by_name_.end())
    for (Item* item : found->second)
      if (visit(*item)) return item;
  return AnsiLowerCase(last->Key()) == key && visit(*last) ? &*last : nullptr;
}

template <class Item>
int TWPCustomList<Item>::FindName(std::string_view name) {
  if constexpr (HasItemText<Item>) {
    const std::string text = AnsiLowerCase(name);
    const auto has_it = [&text](const Item& item) { return AnsiLowerCase(item.ItemText()) == text; };
    const Place found = std::find_if(items_.begin(), items_.end(), has_it);
    return found == items_.end() ? 0 : (current_ = &*found)->Number;
  } else {
    Item* item = FindNamed(name, [](const Item&) { return true; });
    return item ? (current_ = item)->Number : 0;
  }
}

template <class Item>
int TWPCustomList<Item>::FindCopyOf(const Item* source) const {
  for (const Item& item : items_)
    if (source && item.Source == source) return item.Number;
  return 0;
}

template <class Item>
std::string TWPCustomList<Item>::GetItemName(int number) const {
  Item* item = ItemByNumber(number);
  if (!item) return {};
  if constexpr (HasItemText<Item>)
    return item->ItemText();
  else
    return item->Key();
}

template <class Item>
void TWPCustomList<Item>::SetItemName(int number, std::string_view name) {
  Item* item = ItemByNumber(number);
  if (!item) return;
  if constexpr (HasItemText<Item>) {
    item->SetItemText(name);
  } else {
    item->Key() = name;
    if (item != &items_.back()) DropNameIndex();
  }
}

template <class Item>
Item* TWPCustomList<Item>::Next() {
  if (!current_) return First();
  const Place next = std::next(by_number_.at(current_->Number));
  return current_ = next == items_.end() ? nullptr : &*next;
}

template <class Item>
Item* TWPCustomList<Item>::Prior() {
  if (!current_) return Last();
  const Place place = by_number_.at(current_->Number);
  return current_ = place == items_.begin() ? nullptr : &*std::prev(place);
}

template <class Item>
int TWPCustomList<Item>::AddUse(int number) {
  Item* item = ItemByNumber(number);
  return item ? ++item->RefCount : 0;
}

template <class Item>
int TWPCustomList<Item>::Release(int number) {
  Item* item = ItemByNumber(number);
  if (!item) return 0;
  const int count = --item->RefCount;
  if (count < 0 && FreeUnreferenced) DeleteItem(number);
  return count;
}

template <class Item>
void TWPCustomList<Item>::SetMarked(int number, bool on) {
  if (Item* item = ItemByNumber(number)) item->Marked = on;
}

template <class Item>
void TWPCustomList<Item>::ClearMarks() {
  for (Item& item : items_)
    if (PassesFilter(item)) item.Marked = false;
}

template <class Item>
void TWPCustomList<Item>::DeleteItem(int number) {
  const auto found = by_number_.find(number);
  if (found == by_number_.end()) return;
  const Place place = found->second;
  ItemLeaving(*place);
  if (current_ == &*place && !Next() && place != items_.begin()) current_ = &*std::prev(place);
  DropNameIndex();
  by_number_.erase(number);
  items_.erase(place);
}

template <class Item>
void TWPCustomList<Item>::ClearItems() {
  max_number_ = 0;
  for (Place place = items_.begin(); place != items_.end();) {
    const Item& item = *place++;
    if (PassesFilter(item))
      DeleteItem(item.Number);
    else
      max_number_ = std::max(max_number_, item.Number);
  }
}

template <class Item>
void TWPCustomList<Item>::Assign(const TWPCustomList& source) {
  if (&source == this) return;
  OwnerFilter = 0;
  ClearItems();
  for (const Item& item : source.items_) {
    const Place place = items_.insert(items_.end(), item);
    place->RefCount = place->UndoRefCount = 0;
    by_number_.emplace(item.Number, place);
  }
  max_number_ = source.max_number_;
}

template <class Item>
void TWPCustomList<Item>::Restore(const std::vector<Item>& items) {
  DropNameIndex();
  for (const Item& item : items) {
    if (!by_number_.contains(item.Number)) InsertItem(item);
    *ItemByNumber(item.Number) = item;
  }
}

}  // namespace quillbox::wp
