#pragma once

#include <string>
#include <vector>

#include "analysis/clustering/cluster_run.h"

namespace quillbox::clustering {

enum class MatrixType { Cooccurrence, Similarity, Both };

// The report of a clustering as a table: its settings, the lower triangles of the matrices,
// and the merges. A cell's text is made when it is asked for; there may be 75 million.
class StatisticsTable {
 public:
  // Borrows the clustering. Cases have only the similarities, whatever `type` says.
  StatisticsTable(const Clustering& clustering, MatrixType type);

  int RowCount() const { return progress_title_row_ + kRowsBeforeMerges + static_cast<int>(steps_.size()) + 1; }
  int ColCount() const;
  std::string Cell(int col, int row) const;  // from 0
  bool IsHeading(int col, int row) const;
  std::vector<int> TitleRows() const;  // whose one text may run across the columns
  int ColumnTitlesOf(int row) const;   // the row that names the columns for this one; itself above the first matrix

 private:
  static constexpr int kNoBlock = -1;
  static constexpr int kRowsBeforeMerges = 3;  // the title, a gap and the column titles
  std::string SettingsCell(int row) const;
  // `row` counts from the block's title.
  std::string MatrixCell(bool counts, int col, int row) const;
  std::string ProgressCell(int col, int row) const;
  std::string CoefficientText() const;

  const Similarities& items_;
  const std::vector<MergeStep> steps_;
  int counts_title_row_ = kNoBlock;
  int similarities_title_row_ = kNoBlock;
  int progress_title_row_ = 0;
};

}  // namespace quillbox::clustering
