#include <algorithm>
#include <bit>

#include "platform/ui/grids.h"

namespace quillbox {

void AxisSizes::SetCount(int count) {
  if (static_cast<int>(own_.size()) > count) {
    own_.resize(static_cast<size_t>(count));
    if (fresh_) tree_.resize(own_.size() + 1);  // the sums of the front don't change
  }
  count_ = count;
}

void AxisSizes::SetDefault(int size) {
  default_ = std::max(0, size);
  own_.clear();
  tree_.clear();
  fresh_ = true;
}

int AxisSizes::Size(int index) const {
  return index < static_cast<int>(own_.size()) ? default_ + own_[static_cast<size_t>(index)] : default_;
}

void AxisSizes::SetSize(int index, int size) {
  const int difference = std::max(0, size) - default_;
  const auto i = static_cast<size_t>(index);
  if (i >= own_.size()) {
    if (difference == 0) return;
    Refresh();
    own_.resize(i + 1, 0);
    for (size_t node = tree_.size(); node <= own_.size(); ++node) {
      std::int64_t sum = 0;  // of the items that the new node covers: all zero but for older ones
      for (size_t child = node - 1; child > node - (node & -node); child -= child & -child) sum += tree_[child];
      tree_.push_back(sum);
    }
  }
  const int change = difference - own_[i];
  own_[i] = difference;
  if (!fresh_) return;
  for (size_t node = i + 1; node < tree_.size(); node += node & -node) tree_[node] += change;
}

void AxisSizes::ChangeAll(int step) {
  if (default_ + step <= 0) return;
  default_ += step;
  for (int& own : own_) {
    if (default_ + own <= 0) own -= step;
  }
  fresh_ = false;
}

void AxisSizes::Refresh() const {
  if (fresh_ && tree_.size() == own_.size() + 1) return;
  tree_.assign(own_.size() + 1, 0);
  for (size_t node = 1; node < tree_.size(); ++node) {
    tree_[node] += own_[node - 1];
    const size_t parent = node + (node & -node);
    if (parent < tree_.size()) tree_[parent] += tree_[node];
  }
  fresh_ = true;
}

std::int64_t AxisSizes::Differences(int count) const {
  Refresh();
  std::int64_t sum = 0;
  for (size_t node = std::min(static_cast<size_t>(count), own_.size()); node > 0; node -= node & -node) {
    sum += tree_[node];
  }
  return sum;
}

std::int64_t AxisSizes::Start(int index) const {
  return static_cast<std::int64_t>(index) * (default_ + gap_) + Differences(index);
}

int AxisSizes::IndexAt(std::int64_t position) const {
  if (position < 0) return 0;
  Refresh();
  const std::int64_t step = default_ + gap_;
  size_t found = 0;  // the greatest index that starts at or before the position
  std::int64_t rest = position;
  for (size_t stride = std::bit_floor(std::max<size_t>(1, own_.size())); stride > 0; stride /= 2) {
    const size_t next = found + stride;
    if (next > own_.size()) continue;
    const std::int64_t extent = static_cast<std::int64_t>(stride) * step + tree_[next];
    if (extent > rest) continue;
    rest -= extent;
    found = next;
  }
  if (found < own_.size()) return static_cast<int>(found);
  if (step == 0) return count_;
  return static_cast<int>(std::min<std::int64_t>(count_, static_cast<std::int64_t>(found) + rest / step));
}

void AxisSizes::Move(int from, int to) {
  const int size = Size(from);
  Remove(from, 1);
  Insert(to, 1);
  SetSize(to, size);
}

void AxisSizes::Insert(int index, int count) {
  if (index < static_cast<int>(own_.size())) {
    own_.insert(own_.begin() + index, static_cast<size_t>(count), 0);
    fresh_ = false;
  }
  count_ += count;
}

void AxisSizes::Remove(int index, int count) {
  const int own = static_cast<int>(own_.size());
  if (index + count >= own) {
    if (index < own) {
      own_.resize(static_cast<size_t>(index));
      if (fresh_) tree_.resize(own_.size() + 1);
    }
  } else {
    own_.erase(own_.begin() + index, own_.begin() + index + count);
    fresh_ = false;
  }
  count_ -= count;
}

void AxisSizes::Swap(int a, int b) {
  const int size = Size(a);
  SetSize(a, Size(b));
  SetSize(b, size);
}

}  // namespace quillbox
