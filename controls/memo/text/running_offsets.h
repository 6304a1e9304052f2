#pragma once

#include <span>
#include <vector>

namespace quillbox::memo {

// Where each of a row of items starts, given their sizes. When an item grows, the starts behind
// it are not renumbered at once: they owe a difference that is paid as the changes move on. So
// typing costs the same at the start of a long text as at its end.
class RunningOffsets {
 public:
  int Count() const { return static_cast<int>(starts_.size()) - 1; }
  int Start(int item) const { return starts_[item] + (item > paid_to_ ? owed_ : 0); }
  int Total() const { return Start(Count()); }
  int ItemAt(int offset) const;  // the first or the last one for an offset outside

  void Replace(int first, int count, std::span<const int> sizes);
  void SetSize(int item, int size) { Replace(item, 1, {&size, 1}); }

 private:
  void PayTo(int item);

  std::vector<int> starts_{0};
  int paid_to_ = 0;
  int owed_ = 0;
};

}  // namespace quillbox::memo
