#include "analysis/heat_map/two_way.h"

#include <algorithm>
#include <cmath>
#include <numeric>

#include "analysis/clustering/average_linkage.h"
#include "platform/base/collation.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

using Cell = CrosstabMatrix::Cell;

CrosstabMatrix Transposed(const CrosstabMatrix& matrix) {
  std::vector<std::vector<Cell>> columns(matrix.ColCount());
  for (int row = 0; row < matrix.RowCount(); ++row)
    for (const Cell& cell : matrix.Row(row))
      columns[cell.column].push_back({static_cast<std::uint32_t>(row), cell.value});
  CrosstabMatrix transposed(matrix.ColCount(), matrix.RowCount());
  for (int row = 0; row < transposed.RowCount(); ++row) transposed.PutRow(row, std::move(columns[row]));
  return transposed;
}

std::optional<ClusteredItems> ComputeCluster(CrosstabMatrix profiles, const std::vector<std::string>& labels,
                                             TProgress& progress) {
  ProfileSimilarities similarities(std::move(profiles));
  std::optional<SymmetricMatrix> matrix = similarities.All(progress);
  if (!matrix) return std::nullopt;
  std::optional<clustering::ClusterTree> tree = clustering::AverageLinkage(std::move(*matrix), progress);
  if (!tree) return std::nullopt;
  return ClusteredItems{labels, std::move(similarities), std::move(*tree)};
}

void AppendMerges(const std::string& title, const ClusteredItems& items,
                  std::vector<ClusteringStatistics::Line>& lines) {
  using Kind = ClusteringStatistics::Kind;
  lines.insert(lines.end(),
               {{}, {Kind::Title, {title}}, {}, {Kind::Headings, {"Node", "Group 1", "Group 2", "Similarity"}}});
  int node = 0;
  for (const clustering::MergeStep& step : clustering::MergeSteps(items.tree, items.labels))
    lines.push_back({Kind::Merge, {IntToStr(++node), step.group1, step.group2, step.level}});
}

}  // namespace

ProfileSimilarities::ProfileSimilarities(CrosstabMatrix profiles)
    : profiles_(std::move(profiles)), squares_(Count()) {
  for (int item = 0; item < Count(); ++item)
    for (const Cell& cell : profiles_.Row(item)) squares_[item] += cell.value * cell.value;
}

float ProfileSimilarities::Cosine(double product, int a, int b) const {
  if (a == b) return 1;
  return product == 0 ? 0 : static_cast<float>(product / std::sqrt(squares_[a] * squares_[b]));
}

float ProfileSimilarities::Between(int a, int b) const {
  const std::vector<Cell>& others = profiles_.Row(b);
  auto other = others.begin();
  double product = 0;
  for (const Cell& cell : profiles_.Row(a)) {
    while (other != others.end() && other->column < cell.column) ++other;
    if (other != others.end() && other->column == cell.column) product += cell.value * other->value;
  }
  return Cosine(product, a, b);
}

// An item's products with all later ones at once, from the columns in which it stands.
std::optional<SymmetricMatrix> ProfileSimilarities::All(TProgress& progress) const {
  const CrosstabMatrix columns = Transposed(profiles_);
  std::vector<size_t> passed(columns.RowCount());  // of each column, the items that are done
  std::vector<double> products(Count());
  SymmetricMatrix matrix(Count());
  for (int item = 0; item < Count(); ++item) {
    for (const Cell& cell : profiles_.Row(item)) {
      if (progress.Stopped()) return std::nullopt;
      const std::span<const Cell> column = columns.Row(static_cast<int>(cell.column));
      const double value = cell.value;
      for (const Cell& later : column.subspan(++passed[cell.column])) products[later.column] += value * later.value;
    }
    float* const row = matrix.Row(item);
    for (int other = item; other < Count(); ++other)
      row[other] = Cosine(std::exchange(products[other], 0), item, other);
    progress.Percent(100.0 * (item + 1) / Count());
  }
  return matrix;
}

std::vector<int> ClusteredItems::ClusterNumbers(int cluster_count) const {
  std::vector<int> alphabetical(labels.size());
  std::iota(alphabetical.begin(), alphabetical.end(), 0);
  std::stable_sort(alphabetical.begin(), alphabetical.end(),
                   [this](int a, int b) { return AnsiCompareText(labels[a], labels[b]) < 0; });

  const std::vector<int> heads = clustering::ClusterHeads(tree, cluster_count);
  std::vector<int> of_head(labels.size());
  for (int place = Count(); place > 0; --place) of_head[heads[alphabetical[place - 1]]] = place;
  std::vector<int> numbers;
  for (const int head : heads) numbers.push_back(of_head[head]);
  return numbers;
}

std::optional<HeatMap> ClusterHeatMap(HeatTable table, TProgress& progress) {
  progress.Status("Preparing matrix");
  CrosstabMatrix by_column = Transposed(table.shares);
  progress.Status("Clustering rows");
  std::optional<ClusteredItems> rows = ComputeCluster(table.shares, table.row_labels, progress);
  if (!rows) return std::nullopt;
  progress.Status("Clustering columns");
  std::optional<ClusteredItems> columns = ComputeCluster(std::move(by_column), table.column_labels, progress);
  if (!columns) return std::nullopt;
  return HeatMap{std::move(table), std::move(*rows), std::move(*columns)};
}

ClusteringStatistics::ClusteringStatistics(const HeatMap& map) {
  AppendMerges("Clustering progress of rows", map.rows, lines);
  AppendMerges("Clustering progress of columns", map.columns, lines);
}

}  // namespace quillbox
