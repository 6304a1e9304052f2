#include "controls/entry/sparse_array.h"

#include "controls/entry/entry_errors.h"

namespace quillbox {
namespace {
void CheckIndex(int index) {
  if (index < 0 || index >= TOvcSparseArray::kMaxSize) throw ESAEOutOfBounds();
}
}  // namespace

void* TOvcSparseArray::GetItem(int index) const {
  CheckIndex(index);
  return index < Count() ? items_[index] : nullptr;
}

void TOvcSparseArray::PutItem(int index, void* item) {
  CheckIndex(index);
  if (index >= Count()) {
    if (!item) return;
    items_.resize(index + 1);
  }
  items_[index] = item;
  while (!items_.empty() && !items_.back()) items_.pop_back();
}

int TOvcSparseArray::Add(void* item) {
  if (Count() == kMaxSize) throw ESAEAtMaxSize();
  const int index = Count();
  PutItem(index, item);
  return index;
}

void TOvcSparseArray::Exchange(int a, int b) {
  if (a == b) return;
  void* const item_a = GetItem(a);
  void* const item_b = GetItem(b);
  PutItem(b, item_a);
  PutItem(a, item_b);
}

int TOvcSparseArray::Iterate(const std::function<bool(int, void*)>& action, bool backwards) const {
  for (int i = 0; i < Count(); ++i) {
    const int index = backwards ? Count() - 1 - i : i;
    if (items_[index] && !action(index, items_[index])) return index;
  }
  return -1;
}

}  // namespace quillbox
