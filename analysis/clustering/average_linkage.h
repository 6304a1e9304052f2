#pragma once

#include <optional>

#include "analysis/clustering/cluster_tree.h"
#include "analysis/numeric/symmetric_matrix.h"
#include "platform/base/progress.h"

namespace quillbox::clustering {

enum class SearchMode {
  MostSimilar,  // the matrix holds similarities
  Nearest,      // it holds distances
};

// Joins the best pair of clusters again and again; the value between two clusters is
// the mean of the values between their items. Of equal pairs the one with the last
// row, then the last column is taken. All values must be numbers.
//
// Works on its own copy of the matrix (move it in when it is not needed any more), in
// about n^2 steps. Reports percentages; gives nothing when it was stopped.
std::optional<ClusterTree> AverageLinkage(SymmetricMatrix matrix, TProgress& progress,
                                          SearchMode mode = SearchMode::MostSimilar);

}  // namespace quillbox::clustering
