#pragma once

#include <cstdint>
#include <span>
#include <vector>

namespace quillbox {

// A case in which a keyword stands: the group it belongs to and the keyword's value.
struct CaseValue {
  int group;
  double y;
};

// Takes the cases of a keyword apart into levels, the sets of cases with the same y,
// in ascending order. Cases that are not listed have the value 0.
class Levels {
 public:
  explicit Levels(std::span<const std::int64_t> group_sizes) : sizes_(group_sizes), counts_(group_sizes.size()) {}

  struct Item {
    std::uint32_t key;  // orders the values
    int group;
  };

  // Calls, for each level, either visit.Counts(counts, n) with the number of its n
  // cases in each group, or visit.Cases(items) with its cases one by one.
  template <class Visitor>
  void Visit(std::span<const CaseValue> values, Visitor& visit) {
    if (CountSmallWholeNumbers(values)) {
      VisitZeros(values, visit);
      for (int y = 1; y <= highest_; ++y) {
        const std::int64_t* const counts = table_.data() + static_cast<size_t>(y) * sizes_.size();
        if (in_level_[y] > 0) visit.Counts(counts, in_level_[y]);
      }
      return;
    }
    Sort(values);
    bool zeros = false;
    for (size_t i = 0, end = 0; i < sorted_.size(); i = end) {
      const std::uint32_t key = sorted_[i].key;
      if (!zeros && key > kZeroKey) {
        zeros = true;
        VisitZeros(values, visit);
      }
      for (end = i + 1; end < sorted_.size() && sorted_[end].key == key;) ++end;
      visit.Cases(std::span<const Item>(sorted_.data() + i, end - i));
    }
    if (!zeros) VisitZeros(values, visit);
  }

 private:
  static constexpr int kSmall = 16;
  static constexpr std::uint32_t kZeroKey = 0x80000000u;

  template <class Visitor>
  void VisitZeros(std::span<const CaseValue> values, Visitor& visit) {
    std::int64_t n = 0;
    for (size_t g = 0; g < counts_.size(); ++g) n += counts_[g] = sizes_[g];
    for (const CaseValue& value : values) --counts_[static_cast<size_t>(value.group)];
    n -= static_cast<std::int64_t>(values.size());
    if (n > 0) visit.Counts(counts_.data(), n);
  }
  bool CountSmallWholeNumbers(std::span<const CaseValue> values);
  void Sort(std::span<const CaseValue> values);

  std::span<const std::int64_t> sizes_;
  std::vector<std::int64_t> counts_;
  std::vector<std::int64_t> table_;
  std::int64_t in_level_[kSmall] = {};
  int highest_ = 0;
  std::vector<Item> sorted_, scratch_;
};

}  // namespace quillbox
