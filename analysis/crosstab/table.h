#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "analysis/crosstab/groups.h"
#include "platform/base/progress.h"

namespace quillbox {

// The cells that are not 0, row by row. Rows and columns are numbered from 0.
class CrosstabMatrix {
 public:
  struct RowCells {
    std::span<const std::uint32_t> columns;  // ascending
    std::span<const double> values;
  };
  int RowCount() const { return static_cast<int>(row_end_.size()); }
  int ColCount() const { return col_count_; }
  double Get(int row, int col) const;
  RowCells Row(int row) const;

 private:
  friend class CrosstabBuilder;
  int col_count_ = 0;
  std::vector<std::size_t> row_end_;
  std::vector<std::uint32_t> columns_;
  std::vector<double> values_;
};

// Keywords against the values of the grouping variable. It stands on its own: the
// store may change afterwards.
struct CrosstabTable {
  Tabulate tabulate = Tabulate::KeywordFrequency;
  CrosstabMatrix cells;              // a row for each keyword, in the order of their list
  std::vector<GroupValue> groups;    // the columns
  std::vector<std::string> headings; // of the columns
  double case_count = 0;
  std::vector<double> row_bases;     // the cells of a row, each rounded
  std::vector<double> column_totals;
  double total = 0;

  // Empty when the cell rounds to 0. Percentages have `decimals` decimals.
  std::string CellText(int row, int col, Display display, int decimals) const;
};

// A stopped build keeps the rows that it finished; the others are empty. Keywords
// against each other or against single cases may need more memory than is sensible;
// then it raises an exception that says so.
CrosstabTable BuildCrosstab(const RecordStore& store, const TS_StringList& keywords, const CrosstabOptions& options,
                            TProgress& progress);

}  // namespace quillbox
