#pragma once

#include <functional>
#include <vector>

namespace quillbox {

// Borrowed pointers by index from 0; null where nothing was put. Count() is the
// highest index that holds something, plus one. Users fill it from the start, so it
// is a plain vector that ends with its last item.
class TOvcSparseArray {
 public:
  static constexpr int kMaxSize = 2'560'000;

  int Count() const { return static_cast<int>(items_.size()); }
  void* GetItem(int index) const;  // raises ESAEOutOfBounds
  void PutItem(int index, void* item);
  int Add(void* item);  // at Count(); raises ESAEAtMaxSize
  void Exchange(int a, int b);
  void Clear() { items_.clear(); }
  // Every item in turn, until the action answers false: then its index, else -1.
  int Iterate(const std::function<bool(int, void*)>& action, bool backwards = false) const;

 private:
  std::vector<void*> items_;
};

}  // namespace quillbox
