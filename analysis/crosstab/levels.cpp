#include "analysis/crosstab/levels.h"

#include <algorithm>
#include <bit>

namespace quillbox {

bool Levels::CountSmallWholeNumbers(std::span<const CaseValue> values) {
  const size_t groups = sizes_.size();
  if (groups > 64 && groups > values.size()) return false;  // the table would be emptier than the list
  table_.assign(kSmall * groups, 0);
  for (const CaseValue& value : values) {
    const int y = static_cast<int>(value.y);
    if (y != value.y || y <= 0 || y >= kSmall) return false;
    ++table_[static_cast<size_t>(y) * groups + static_cast<size_t>(value.group)];
  }
  highest_ = 0;
  for (int y = 1; y < kSmall; ++y) {
    in_level_[y] = 0;
    for (size_t g = 0; g < groups; ++g) in_level_[y] += table_[static_cast<size_t>(y) * groups + g];
    if (in_level_[y] > 0) highest_ = y;
  }
  return true;
}

// By the bits of the value as a 32-bit number: relative frequencies that differ do so
// by more than its precision.
void Levels::Sort(std::span<const CaseValue> values) {
  sorted_.resize(values.size());
  for (size_t i = 0; i < values.size(); ++i) {
    const auto bits = std::bit_cast<std::uint32_t>(static_cast<float>(values[i].y));
    sorted_[i] = {bits & kZeroKey ? ~bits : bits | kZeroKey, values[i].group};
  }
  // A few passes over the digits of the keys: comparing would take several times as long.
  constexpr size_t kFewItems = 200;
  constexpr int kMostBits = 11;
  if (sorted_.size() < kFewItems) {
    std::sort(sorted_.begin(), sorted_.end(), [](const Item& a, const Item& b) { return a.key < b.key; });
    return;
  }
  std::uint32_t low = sorted_[0].key, high = low;
  for (const Item& item : sorted_) {
    low = std::min(low, item.key);
    high = std::max(high, item.key);
  }
  const int width = std::bit_width(high - low);
  if (width == 0) return;
  const int passes = (width + kMostBits - 1) / kMostBits, bits = (width + passes - 1) / passes;
  scratch_.resize(sorted_.size());
  for (int pass = 0; pass < passes; ++pass) {
    const auto digit = [=, shift = pass * bits, mask = (1u << bits) - 1](const Item& item) {
      return (item.key - low) >> shift & mask;
    };
    std::uint32_t start[(1 << kMostBits) + 1] = {};
    for (const Item& item : sorted_) ++start[digit(item) + 1];
    for (int i = 0; i < 1 << bits; ++i) start[i + 1] += start[i];
    for (const Item& item : sorted_) scratch_[start[digit(item)]++] = item;
    sorted_.swap(scratch_);
  }
}

}  // namespace quillbox
