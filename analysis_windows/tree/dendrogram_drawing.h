#pragma once

#include <string>
#include <vector>

#include "analysis/clustering/cluster_tree.h"
#include "platform/ui/graphics.h"

namespace quillbox::clustering {

// A tree and how it is to be shown.
struct Dendrogram {
  static constexpr int kLeastFontSize = 4, kMostFontSize = 30;

  ClusterTree tree;
  std::vector<std::string> labels;   // of each item
  std::vector<int> cluster_numbers;  // of each item; they choose the colours of the labels
  int cluster_count = 1;             // the last cluster_count - 1 merges are drawn as cut
  int font_size = 9;
  bool show_levels = false;  // merges stand at their similarity, else at equal steps
  std::string title;
};

// The lines of one merge: from (x1, y1) to (x, y1), on to (x, y2), back to (x2, y2).
struct Bracket {
  int y1, y2, x, x1, x2;
};

// Where everything stands in a picture of some width: the labels on the left, the
// brackets growing to the right, scale and title below. Row p (from 1) is at p * row_height.
struct DendrogramLayout {
  DendrogramLayout() = default;
  DendrogramLayout(const Dendrogram& dendrogram, int width);  // wider when the labels leave no room

  TSize size;
  int row_height = 1;
  int label_width = 0;  // where the tree begins
  int tree_width = 0;
  std::vector<Bracket> brackets;  // of each merge
};

// Draws what lies in `part` of the picture, without the ground.
void DrawDendrogramTree(TCanvas& canvas, const Dendrogram& dendrogram, const DendrogramLayout& layout,
                        const TRect& part);

// The brackets alone, beside a table: clipped to `area`, the root at its left or top edge,
// the leaves at the opposite one. `first_leaf` is the y (Left) or x (Top) of the first
// leaf, which may lie outside; `leaf_step` the distance to the next.
enum class TreeSide { Left, Top };
void DrawSideTree(TCanvas& canvas, const Dendrogram& dendrogram, TreeSide side, const TRect& area, int first_leaf,
                  int leaf_step);

}  // namespace quillbox::clustering
