#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "analysis/clustering/cluster_tree.h"
#include "analysis/heat_map/heat_table.h"
#include "analysis/numeric/symmetric_matrix.h"

namespace quillbox {

// The cosines between the rows of a sparse table. A row of zeros is like no other: 0.
class ProfileSimilarities {
 public:
  explicit ProfileSimilarities(CrosstabMatrix profiles);
  int Count() const { return profiles_.RowCount(); }
  float Between(int a, int b) const;
  std::optional<SymmetricMatrix> All(TProgress& progress) const;  // nothing when it is stopped

 private:
  float Cosine(double product, int a, int b) const;

  CrosstabMatrix profiles_;
  std::vector<double> squares_;
};

// The rows of a heat map, or its columns.
struct ClusteredItems {
  int Count() const { return static_cast<int>(labels.size()); }
  // For each item the number of its cluster: the first place, from 1, that one of the cluster's
  // items has in alphabetical order. It chooses the colour.
  std::vector<int> ClusterNumbers(int cluster_count) const;

  std::vector<std::string> labels;
  ProfileSimilarities similarities;
  clustering::ClusterTree tree;
};

struct HeatMap {
  HeatTable table;
  ClusteredItems rows, columns;
};

// Nothing when it is stopped.
std::optional<HeatMap> ClusterHeatMap(HeatTable table, TProgress& progress);

// The merges of the rows, then those of the columns, under their headings.
struct ClusteringStatistics {
  enum class Kind { Blank, Title, Headings, Merge };
  struct Line {
    Kind kind = Kind::Blank;
    std::array<std::string, 4> cells;
  };
  explicit ClusteringStatistics(const HeatMap& map);

  std::vector<Line> lines;
};

}  // namespace quillbox
