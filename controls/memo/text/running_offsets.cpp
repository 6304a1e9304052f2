#include "controls/memo/text/running_offsets.h"

namespace quillbox::memo {

int RunningOffsets::ItemAt(int offset) const {
  int low = 0, high = Count() - 1;
  while (low < high) {
    const int middle = low + (high - low + 1) / 2;
    if (Start(middle) <= offset)
      low = middle;
    else
      high = middle - 1;
  }
  return low;
}

void RunningOffsets::PayTo(int item) {
  if (owed_ == 0) paid_to_ = item;
  while (paid_to_ < item) starts_[++paid_to_] += owed_;
  while (paid_to_ > item) starts_[paid_to_--] -= owed_;
}

void RunningOffsets::Replace(int first, int count, std::span<const int> sizes) {
  PayTo(first + count);
  const int old_end = starts_[first + count];
  const int more = static_cast<int>(sizes.size()) - count;
  const auto place = starts_.begin() + first + 1;
  if (more > 0)
    starts_.insert(place, more, 0);
  else
    starts_.erase(place, place - more);

  paid_to_ = first;
  for (const int size : sizes) {
    starts_[paid_to_ + 1] = starts_[paid_to_] + size;
    ++paid_to_;
  }
  owed_ += starts_[paid_to_] - old_end;
}

}  // namespace quillbox::memo
