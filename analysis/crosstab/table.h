#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "analysis/crosstab/groups.h"
#include "platform/base/progress.h"

namespace quillbox {

// The cells that are not 0, row by row. Rows and columns are numbered from 0.
class CrosstabMatrix {
 public:
  struct Cell {
    std::uint32_t column;
    double value;
  };
  CrosstabMatrix() = default;
  CrosstabMatrix(int rows, int cols) : rows_(static_cast<std::size_t>(rows)), col_count_(cols) {}

  int RowCount() const { return static_cast<int>(rows_.size()); }
  int ColCount() const { return col_count_; }
  double Get(int row, int col) const;
  const std::vector<Cell>& Row(int row) const { return rows_[static_cast<std::size_t>(row)]; }  // columns ascending
  void PutRow(int row, std::vector<Cell> cells) { rows_[static_cast<std::size_t>(row)] = std::move(cells); }

 private:
  std::vector<std::vector<Cell>> rows_;
  int col_count_ = 0;
};

// Keywords against the values of the grouping variable. It stands on its own: the
// store may change afterwards.
struct CrosstabTable {
  Tabulate tabulate = Tabulate::KeywordFrequency;
  CrosstabMatrix cells;                           // a row for each keyword, in the order of their list
  std::vector<GroupValue> groups;                 // the columns
  std::vector<std::string> headings;              // of the columns
  std::vector<std::string> groups_without_words;  // have no column: all their cells would be 0
  double case_count = 0;
  // What percentages refer to: cells below 0 add to it like others, or they would turn its sign.
  std::vector<double> row_bases;
  std::vector<double> column_bases;
  double total_base = 0;

  double Figure(int row, int col, Display display) const;  // a count or a percentage
  // Empty when the cell is 0. Percentages have `decimals` decimals.
  std::string CellText(int row, int col, Display display, int decimals) const;

 private:
  double Base(int row, int col, Display display) const;  // of a percentage; 0: it is a count
};

std::string WholeOf(Display display);  // "100 % = all cases"; empty for counts

// A stopped build keeps the rows that it finished; the others are empty. Keywords
// against each other or against single cases may need more memory than is sensible;
// then it raises an exception that says so.
CrosstabTable BuildCrosstab(const RecordStore& store, const TS_StringList& keywords, const CrosstabOptions& options,
                            TProgress& progress);

}  // namespace quillbox
