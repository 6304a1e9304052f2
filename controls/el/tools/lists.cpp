#include "controls/el/tools/lists.h"

#include <algorithm>

#include "platform/base/component.h"
#include "platform/base/numbers.h"

namespace quillbox::el {
namespace {

constexpr int kMostItems = 0x7FFFFFF;
constexpr int kLargestStep = 1280;

void CheckRange(int value, int low, int high) {
  if (value < low || value > high) throw EElListError(Format("List index [%d] out of bounds...", {value}));
}

template <class Item>
void Reallocate(std::vector<Item>& items, int capacity) {
  std::vector<Item> fresh;
  fresh.reserve(capacity);
  fresh.assign(items.begin(), items.end());
  items.swap(fresh);
}

void FreeItem(TObject* item) {
  try {
    if (auto* component = dynamic_cast<TComponent*>(item))
      component->Free();
    else
      delete item;
  } catch (const Exception&) {
    // The others must be freed all the same.
  }
}

}  // namespace

void TElList::Assign(const TPersistent& source) {
  const auto* other = dynamic_cast<const TElList*>(&source);
  if (!other) return TPersistent::Assign(source);
  if (other == this) return;
  Clear();
  SetCapacity(other->capacity_);
  items_.assign(other->items_.begin(), other->items_.end());
}

int TElList::Add(TObject* item) {
  Insert(GetCount(), item);
  return GetCount() - 1;
}

void TElList::Insert(int index, TObject* item) {
  CheckRange(index, 0, GetCount());
  if (GetCount() == capacity_) Grow();
  items_.insert(items_.begin() + index, item);
}

TObject* TElList::Get(int index) const {
  CheckRange(index, 0, GetCount() - 1);
  return items_[index];
}

void TElList::Put(int index, TObject* item) {
  if (TObject* old = TElList::Get(index); old && OnDelete) OnDelete(this, old);
  items_.at(index) = item;
}

int TElList::IndexOf(const TObject* item) const {
  const auto at = std::find(items_.begin(), items_.end(), item);
  return at == items_.end() ? -1 : static_cast<int>(at - items_.begin());
}

int TElList::Remove(TObject* item) {
  const int index = IndexOf(item);
  if (index >= 0) Drop(index, index + 1, false);
  return index;
}

void TElList::Delete(int index) { TElList::DeleteRange(index, index); }

void TElList::DeleteRange(int first, int last) {
  CheckRange(first, 0, GetCount() - 1);
  CheckRange(last, first, GetCount() - 1);
  Drop(first, last + 1, AutoClearObjects);
}

void TElList::Clear() {
  Drop(0, GetCount(), AutoClearObjects);
  SetCapacity(GetCount());
}

// They are out of the list before anybody hears of it, so a handler may change the list.
void TElList::Drop(int from, int to, bool free_them) {
  const std::vector<TObject*> leaving(items_.begin() + from, items_.begin() + to);
  items_.erase(items_.begin() + from, items_.begin() + to);
  for (TObject* item : leaving) TriggerDeleteEvent(item);
  if (free_them) std::for_each(leaving.begin(), leaving.end(), FreeItem);
  if (GetCount() < capacity_ / 2) SetCapacity(capacity_ / 2);
}

void TElList::SetCount(int count) {
  CheckRange(count, 0, kMostItems);
  if (count > capacity_) SetCapacity(count);
  items_.resize(count);
}

void TElList::SetCapacity(int capacity) {
  CheckRange(capacity, GetCount(), kMostItems);
  Reallocate(items_, capacity);
  capacity_ = capacity;
}

void TElList::Grow() { SetCapacity(capacity_ + std::min(GetCount() * 2 + 1, kLargestStep)); }

void TElList::TriggerDeleteEvent(TObject* item) {
  if (OnDelete) OnDelete(this, item);
}

void TElStack::Push(void* item) {
  if (GetCount() == capacity_) SetCapacity(capacity_ + (capacity_ > 64 ? capacity_ / 4 : capacity_ > 8 ? 16 : 4));
  items_.push_back(item);
}

void* TElStack::Pop() {
  if (items_.empty()) throw EElStackError("ElStack is empty.");
  void* item = items_.back();
  items_.pop_back();
  if (GetCount() < capacity_ / 2) SetCapacity(capacity_ / 2);
  return item;
}

void TElStack::SetCapacity(int capacity) {
  if (capacity < GetCount() || capacity > kMostItems) throw EElStackError("Invalid ElStack capacity.");
  Reallocate(items_, capacity);
  capacity_ = capacity;
}

}  // namespace quillbox::el
