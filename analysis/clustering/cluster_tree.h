#pragma once

#include <string>
#include <vector>

#include "platform/base/colors.h"

namespace quillbox::clustering {

// Two clusters become one. A cluster is named by its smallest item, so left < right
// and the new cluster is called `left`. Items are numbered from 0.
struct Merge {
  int left = 0;
  int right = 0;
  float level = 0;  // the similarity of the two
  friend bool operator==(const Merge&, const Merge&) = default;
};

struct ClusterTree {
  std::vector<Merge> merges;    // in the order in which they were made; one less than items
  std::vector<int> leaf_order;  // the items from the top of the dendrogram down
  int ItemCount() const { return static_cast<int>(leaf_order.size()); }
};

// The order in which every cluster is one block that begins with the item that names it.
std::vector<int> OrderLeaves(int item_count, const std::vector<Merge>& merges);

// The number of clusters to show until the user chooses one: at least 1.
int DefaultClusterCount(const ClusterTree& tree);
// Cuts the tree into so many clusters. For each item the item that names its cluster ...
std::vector<int> ClusterHeads(const ClusterTree& tree, int cluster_count);
// ... or the number of its cluster, 1 at the top of the dendrogram.
std::vector<int> ClusterNumbers(const ClusterTree& tree, int cluster_count);
// The colour of a cluster number, the same in trees and maps. Twenty, then they repeat.
TColor ClusterColor(double value);

// A row of the table "Clustering progress". A group is " Node 3", the merge that made
// it, or a blank and the label of a single item.
struct MergeStep {
  std::string group1, group2, level;
};
std::vector<MergeStep> MergeSteps(const ClusterTree& tree, const std::vector<std::string>& labels);
// A line for each merge: label, TAB, label, TAB, level.
std::vector<std::string> MergeLines(const ClusterTree& tree, const std::vector<std::string>& labels);

}  // namespace quillbox::clustering
