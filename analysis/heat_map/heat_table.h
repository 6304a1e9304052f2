#pragma once

#include <string>
#include <vector>

#include "analysis/crosstab/statistics.h"
#include "analysis/crosstab/table.h"

namespace quillbox {

inline constexpr int kMostHeatMapItems = 5000;  // rows, and columns

// A crosstab as the heat map sees it: each cell is the keyword's share of the words of its group,
// or of its cases. It stands on its own.
struct HeatTable {
  int RowCount() const { return shares.RowCount(); }
  int ColCount() const { return shares.ColCount(); }
  double Percent(int row, int col) const;  // rounded to two decimals
  double LargestPercent() const;           // not rounded, at least 0
  double SmallestPercent() const;          // the same, at most 0
  // The rows as the crosstab would stand in this order.
  std::vector<int> RowsInOrder(CrosstabOrder order) const;

  Tabulate tabulate = Tabulate::KeywordFrequency;
  std::vector<std::string> row_labels, column_labels;
  std::vector<WordCountRec> counts;  // of each row
  CrosstabMatrix shares;             // from 0 to 1
};

// Raises an exception that says what to do when the table is empty or too large.
HeatTable MakeHeatTable(const CrosstabTable& table, const TS_StringList& keywords);

}  // namespace quillbox
