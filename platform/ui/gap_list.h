#pragma once

#include <algorithm>
#include <memory>
#include <vector>

namespace quillbox {

// A sequence of owned records, any of them null, with a gap that stays where the last
// insertion or removal was. Walking through a long list and removing here and there
// therefore moves every pointer once, not once for each removal.
template <class T>
class GapList {
 public:
  using Pointer = std::unique_ptr<T>;

  int Count() const { return static_cast<int>(slots_.size()) - gap_size_; }
  T* operator[](int index) const { return slots_[Place(index)].get(); }
  Pointer& Slot(int index) { return slots_[Place(index)]; }

  void Grow(int count) {  // with nulls, at the end
    if (count > Count()) Insert(Count(), std::vector<Pointer>(static_cast<size_t>(count - Count())));
  }
  void Insert(int index, std::vector<Pointer> items) {
    const int count = static_cast<int>(items.size());
    if (gap_size_ < count) {
      MoveGap(Count());
      const int wanted = std::max(count, Count() / 2 + 16);
      slots_.resize(slots_.size() + static_cast<size_t>(wanted - gap_size_));
      gap_size_ = wanted;
    }
    MoveGap(index);
    std::move(items.begin(), items.end(), slots_.begin() + gap_);
    gap_ += count;
    gap_size_ -= count;
  }
  std::vector<Pointer> Take(int index, int count) {
    MoveGap(index);
    const auto first = slots_.begin() + gap_ + gap_size_;
    std::vector<Pointer> taken(std::make_move_iterator(first), std::make_move_iterator(first + count));
    gap_size_ += count;
    return taken;
  }

 private:
  size_t Place(int index) const { return static_cast<size_t>(index < gap_ ? index : index + gap_size_); }
  void MoveGap(int index) {
    const auto slots = slots_.begin();
    if (gap_size_ == 0) {
    } else if (index < gap_) {
      std::move_backward(slots + index, slots + gap_, slots + gap_ + gap_size_);
    } else {
      std::move(slots + gap_ + gap_size_, slots + index + gap_size_, slots + gap_);
    }
    gap_ = index;
  }

  std::vector<Pointer> slots_;
  int gap_ = 0;
  int gap_size_ = 0;
};

}  // namespace quillbox
