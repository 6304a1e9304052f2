#include "analysis/clustering/occurrences.h"

#include <algorithm>

namespace quillbox::clustering {

namespace {

using Occurrence = Occurrences::Occurrence;

std::uint64_t Key(const Occurrence& occurrence) {
  return std::uint64_t{occurrence.place} << 32 | static_cast<std::uint32_t>(occurrence.item);
}

void SortAndJoin(std::vector<Occurrence>& stretch) {
  std::sort(stretch.begin(), stretch.end(), [](const auto& a, const auto& b) { return Key(a) < Key(b); });
  std::size_t kept = 0;
  for (const Occurrence& occurrence : stretch) {
    if (kept > 0 && Key(stretch[kept - 1]) == Key(occurrence))
      stretch[kept - 1].weight += occurrence.weight;
    else
      stretch[kept++] = occurrence;
  }
  stretch.resize(kept);
}

}  // namespace

Occurrences::Occurrences(int item_count, int window, std::size_t most_occurrences)
    : window_(window), reaches_(item_count) {
  items_.reserve(most_occurrences);
  weights_.reserve(most_occurrences);
}

void Occurrences::AddStretch(std::vector<Occurrence>& stretch) {
  SortAndJoin(stretch);
  const auto start = static_cast<std::uint32_t>(items_.size());
  std::uint32_t begin = 0, end = 0;
  for (std::uint32_t own = 0; own < stretch.size(); ++own) {
    const Occurrence& occurrence = stretch[own];
    while (end < stretch.size() && stretch[end].place - occurrence.place <= window_) ++end;
    while (occurrence.place - stretch[begin].place > window_) ++begin;
    // At one place the earlier ones are smaller items, whose rows have the meeting already.
    reaches_[occurrence.item].push_back({start + own, start + (window_ == 0 ? own : begin), start + end});
    items_.push_back(occurrence.item);
    weights_.push_back(occurrence.weight);
  }
}

void Occurrences::CountMeetings(int item, std::span<std::uint32_t> row) const {
  for (const Reach reach : reaches_[item])
    for (std::uint32_t k = reach.begin; k < reach.end; ++k) ++row[items_[k]];
}

void Occurrences::SumProducts(int item, std::span<double> row) const {
  for (const Reach reach : reaches_[item]) {
    const double weight = weights_[reach.own];
    for (std::uint32_t k = reach.begin; k < reach.end; ++k) row[items_[k]] += weight * weights_[k];
  }
}

double Occurrences::SumOfSquares(int item) const {
  double sum = 0;
  for (const Reach reach : reaches_[item]) sum += weights_[reach.own] * weights_[reach.own];
  return sum;
}

}  // namespace quillbox::clustering
