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

// By the bits of the value as a 32-bit number: in cases of less than a million words,
// relative frequencies that differ do so by more than its precision. Long lists take a few passes over the digits
// of these keys; comparing would take several times as long.
void Levels::Sort(std::span<const CaseValue> values) {
  sorted_.resize(values.size());
  std::uint32_t low = ~0u, high = 0;
  for (size_t i = 0; i < values.size(); ++i) {
    const auto bits = std::bit_cast<std::uint32_t>(static_cast<float>(values[i].y));
    const std::uint32_t key = bits & kZeroKey ? ~bits : bits | kZeroKey;
    sorted_[i] = {key, values[i].group};
    low = std::min(low, key);
    high = std::max(high, key);
  }
  constexpr size_t kFewItems = 200;
  if (sorted_.size() < kFewItems) {
    std::sort(sorted_.begin(), sorted_.end(), [](const Item& a, const Item& b) { return a.key < b.key; });
    return;
  }
  constexpr int kDigits = 3, kMostBits = 11;
  const int bits = (std::bit_width(high - low) + kDigits - 1) / kDigits;
  const std::uint32_t mask = (1u << bits) - 1;
  std::uint32_t start[kDigits][(1 << kMostBits) + 1] = {};
  for (const Item& item : sorted_)
    for (int digit = 0; digit < kDigits; ++digit) ++start[digit][((item.key - low) >> digit * bits & mask) + 1];
  scratch_.resize(sorted_.size());
  for (int digit = 0; digit < kDigits; ++digit) {
    std::uint32_t* const next = start[digit];
    for (std::uint32_t i = 0; i < mask; ++i) next[i + 1] += next[i];
    for (const Item& item : sorted_) scratch_[next[(item.key - low) >> digit * bits & mask]++] = item;
    sorted_.swap(scratch_);
  }
}

}  // namespace quillbox
