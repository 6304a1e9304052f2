#include "engine/word_sequences.h"

#include <algorithm>
#include <bit>

namespace quillbox {

namespace {

constexpr std::uint32_t kNone = WordTable::kNone;

std::uint64_t Hash(std::uint64_t key) {
  key *= 0x9E3779B97F4A7C15u;
  return (key ^ key >> 32) * 0xD6E8FEB86659FD93u >> 20;
}

// Numbers pairs from 0 in order of first appearance.
class PairTable {
 public:
  explicit PairTable(TProgress& progress) : progress_(progress), slots_(1 << 16, {0, kNone}) {}

  std::uint32_t Add(std::uint64_t pair) {
    Slot& slot = slots_[Place(pair)];
    if (slot.number != kNone) return slot.number;
    slot = {pair, count_++};
    const std::uint32_t number = slot.number;
    if (count_ * 2 > slots_.size()) Grow();
    return number;
  }

 private:
  struct Slot {
    std::uint64_t pair;
    std::uint32_t number;
  };
  std::size_t Place(std::uint64_t pair) const {
    const std::size_t mask = slots_.size() - 1;
    std::size_t i = Hash(pair) & mask;
    while (slots_[i].number != kNone && slots_[i].pair != pair) i = (i + 1) & mask;
    return i;
  }
  void Grow() {
    std::vector<Slot> old(slots_.size() * 2, {0, kNone});
    old.swap(slots_);
    for (const Slot& slot : old) {
      AbortIfStopped(progress_);
      if (slot.number != kNone) slots_[Place(slot.pair)] = slot;
    }
  }
  TProgress& progress_;
  std::vector<Slot> slots_;
  std::uint32_t count_ = 0;
};

}  // namespace

int WordSequences::KeepFirstCases(std::size_t most_words) {
  while (words_.size() > most_words) {
    words_.resize(case_begins_.back());
    case_begins_.pop_back();
  }
  return static_cast<int>(case_begins_.size());
}

// A sequence of n words is the pair of the n-1 words at its place and those at the
// next place, and recurs only where both do. So each length needs one number a
// place, and fewer and fewer places are left.
std::vector<WordSequences::Sequence> WordSequences::Find(int min_length, int max_length, int min_frequency,
                                                         const std::vector<bool>& may_start,
                                                         TProgress& progress) const {
  AbortIfStopped(progress);
  std::vector<Sequence> found;
  if (words_.size() < 2 || max_length < min_length) return found;

  // The number of the sequence that begins at each place, kNone when it is rare.
  std::vector<std::uint32_t> at = words_;
  std::vector<int> word_counts(may_start.size(), 0);
  for (const WordId word : words_)
    if (word != kNone) ++word_counts[word];
  for (std::uint32_t& word : at)
    if (word != kNone && word_counts[word] < min_frequency) word = kNone;

  const auto pair_at = [&](std::size_t i) { return std::uint64_t{at[i]} << 32 | at[i + 1]; };
  const auto is_pair = [&](std::size_t i) { return at[i] != kNone && at[i + 1] != kNone; };
  const std::size_t last = words_.size() - 1;
  for (int length = 2; length <= max_length; ++length) {
    progress.Percent(50.0 * (length - 2) / (max_length - 1));
    // Most pairs are rare. A rough count, where pairs may share a cell, keeps nearly
    // all of them out of the exact one.
    std::size_t pairs = 0;
    for (std::size_t i = 0; i < last; ++i) pairs += is_pair(i);
    if (pairs == 0) break;
    std::vector<std::uint8_t> rough(std::bit_ceil(pairs * 2));
    const std::size_t mask = rough.size() - 1;
    const int rough_limit = std::min(min_frequency, 255);
    const auto fetch_ahead = [&](std::size_t i) {  // the cells lie all over the memory
      constexpr std::size_t kAhead = 16;
      if (i + kAhead < last) __builtin_prefetch(&rough[Hash(pair_at(i + kAhead)) & mask]);
    };
    for (std::size_t i = 0; i < last; ++i) {
      AbortIfStopped(progress);
      fetch_ahead(i);
      if (is_pair(i))
        if (std::uint8_t& cell = rough[Hash(pair_at(i)) & mask]; cell < rough_limit) ++cell;
    }

    struct Count {
      std::uint32_t begin;
      int frequency, cases;
      std::size_t last_case;
    };
    PairTable numbers(progress);
    std::vector<Count> counts;
    std::size_t current_case = 0;
    for (std::size_t i = 0; i < last; ++i) {
      AbortIfStopped(progress);
      fetch_ahead(i);
      while (current_case < case_begins_.size() && case_begins_[current_case] <= i) ++current_case;
      if (!is_pair(i) || rough[Hash(pair_at(i)) & mask] < rough_limit) {
        at[i] = kNone;
        continue;
      }
      const std::uint32_t number = numbers.Add(pair_at(i));
      if (number == counts.size()) counts.push_back({static_cast<std::uint32_t>(i), 0, 0, 0});
      Count& count = counts[number];
      ++count.frequency;
      if (count.last_case != current_case) ++count.cases, count.last_case = current_case;
      at[i] = number;
    }
    for (std::uint32_t& number : at)
      if (number != kNone && counts[number].frequency < min_frequency) number = kNone;
    for (const Count& count : counts)
      if (length >= min_length && count.frequency >= min_frequency && may_start[words_[count.begin]])
        found.push_back({count.begin, length, count.frequency, count.cases});
  }
  return found;
}

}  // namespace quillbox
