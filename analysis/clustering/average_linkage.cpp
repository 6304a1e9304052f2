#include "analysis/clustering/average_linkage.h"

#include <algorithm>
#include <limits>
#include <numeric>
#include <utility>

namespace quillbox::clustering {

namespace {

constexpr float kNoPair = -std::numeric_limits<float>::infinity();

// The row with the greatest value, the last of equal ones, while the values change.
class Tournament {
 public:
  explicit Tournament(int rows) : rows_(rows), values_(rows, kNoPair), winners_(2 * rows) {
    std::iota(winners_.begin() + rows, winners_.end(), 0);
    for (int node = rows - 1; node >= 1; --node) Play(node);
  }
  int Winner() const { return winners_[1]; }
  float Value(int row) const { return values_[row]; }
  void Set(int row, float value) {
    values_[row] = value;
    for (int node = (rows_ + row) / 2; node >= 1; node /= 2) Play(node);
  }

 private:
  void Play(int node) {
    const int a = winners_[2 * node], b = winners_[2 * node + 1];
    winners_[node] = std::pair(values_[a], a) > std::pair(values_[b], b) ? a : b;
  }
  int rows_;
  std::vector<float> values_;
  std::vector<int> winners_;
};

// Every row remembers its best partner among the later rows. When that partner is merged
// away the row's value stays as an upper bound, and the row is searched again only if
// that bound comes to the top. So the many rows that tie at 0 cost nothing.
class Agglomeration {
 public:
  explicit Agglomeration(SymmetricMatrix matrix)
      : matrix_(std::move(matrix)),
        active_(matrix_.Size()),
        sizes_(matrix_.Size(), 1),
        partners_(matrix_.Size(), kUnknown),
        best_(matrix_.Size()) {
    std::iota(active_.begin(), active_.end(), 0);
  }

  void SearchRow(int row) {
    const float* values = matrix_.Row(row);
    const auto first = std::upper_bound(active_.begin(), active_.end(), row);
    float best = kNoPair;
    int partner = kUnknown;
    for (auto column = active_.end(); column != first;) {
      if (values[*--column] <= best) continue;
      best = values[*column];
      partner = *column;
    }
    partners_[row] = partner;
    best_.Set(row, best);
  }

  Merge FindMostSimilarPair() {
    while (partners_[best_.Winner()] == kUnknown) SearchRow(best_.Winner());
    const int row = best_.Winner();
    return {row, partners_[row], best_.Value(row)};
  }

  void MergeClusterPair(int a, int b) {
    const double size_a = sizes_[a], size_b = sizes_[b];
    const auto mean = [=](double with_a, double with_b) {
      return static_cast<float>((with_a * size_a + with_b * size_b) / (size_a + size_b));
    };
    active_.erase(std::lower_bound(active_.begin(), active_.end(), b));
    const auto place_a = std::lower_bound(active_.begin(), active_.end(), a);
    const auto after_b = std::lower_bound(place_a, active_.end(), b);
    float* const row_a = matrix_.Row(a);
    const float* const row_b = matrix_.Row(b);

    // The columns are read in loops without decisions, so that the waits for memory overlap.
    for (auto i = active_.begin(); i != place_a; ++i) {
      float* const row = matrix_.Row(*i);
      row[a] = mean(row[a], row[b]);
    }
    for (auto i = active_.begin(); i != place_a; ++i) NoteMerged(*i, a, b);
    for (auto i = place_a + 1; i != after_b; ++i) {
      row_a[*i] = mean(row_a[*i], matrix_.Row(*i)[b]);
      if (partners_[*i] == b) partners_[*i] = kUnknown;
    }
    for (auto i = after_b; i != active_.end(); ++i) row_a[*i] = mean(row_a[*i], row_b[*i]);

    sizes_[a] += sizes_[b];
    best_.Set(b, kNoPair);
    SearchRow(a);
  }

 private:
  static constexpr int kUnknown = -1;

  // Column a of a row above it has changed, and column b is gone.
  void NoteMerged(int row, int a, int b) {
    const float value = matrix_.Row(row)[a];
    int& partner = partners_[row];
    if (value > best_.Value(row)) {  // by rounding alone
      partner = a;
      best_.Set(row, value);
    } else if (partner == b || (partner == a && value < best_.Value(row))) {
      partner = kUnknown;
    } else if (partner != kUnknown && partner < a && value == best_.Value(row)) {
      partner = a;
    }
  }

  SymmetricMatrix matrix_;
  std::vector<int> active_;  // the clusters that are left, ascending
  std::vector<int> sizes_;
  std::vector<int> partners_;
  Tournament best_;
};

void Negate(SymmetricMatrix& matrix) {
  for (int i = 0; i < matrix.Size(); ++i)
    for (int j = i; j < matrix.Size(); ++j) matrix.Row(i)[j] = -matrix.Row(i)[j];
}

}  // namespace

std::optional<ClusterTree> AverageLinkage(SymmetricMatrix matrix, TProgress& progress, SearchMode mode) {
  const int count = matrix.Size();
  if (mode == SearchMode::Nearest) Negate(matrix);
  Agglomeration clusters(std::move(matrix));
  for (int row = 0; row < count; ++row) {
    if (progress.Stopped()) return std::nullopt;
    clusters.SearchRow(row);
  }

  ClusterTree tree;
  for (int step = 1; step < count; ++step) {
    if (progress.Stopped()) return std::nullopt;
    if (step % 2 == 1) progress.Percent(100.0 * step / (count - 1));
    Merge merge = clusters.FindMostSimilarPair();
    clusters.MergeClusterPair(merge.left, merge.right);
    if (mode == SearchMode::Nearest) merge.level = -merge.level;
    tree.merges.push_back(merge);
  }
  tree.leaf_order = OrderLeaves(count, tree.merges);
  return tree;
}

}  // namespace quillbox::clustering
