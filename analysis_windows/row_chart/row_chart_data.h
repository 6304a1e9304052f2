#pragma once

#include <string>
#include <vector>

#include "analysis/crosstab/options.h"
#include "controls/grid/adv_grid.h"
#include "study/origin.h"

namespace quillbox::row_chart {

// The choices that the crosstab was made with, as its page names them.
struct CrosstabCaptions {
  Tabulate tabulate = Tabulate::KeywordFrequency;
  std::string display, with;
  bool percentages = false;
};

struct RowChartData {
  struct Row {
    std::string keyword;
    std::vector<double> values;  // of each group
  };
  std::string Title() const;
  double Largest() const;   // at least 0
  double Smallest() const;  // at most 0

  std::string ValueFormat() const;  // writes a figure as the table does

  CrosstabCaptions captions;
  std::vector<std::string> groups;
  std::vector<Row> rows;
  int decimals = 0;
  study::Origin origin{};
};

// The selected rows, with the figures that the first `columns` columns after the keywords show.
// Raises when no row is selected, when there are more than a chart can show, and at a cell that is no number.
RowChartData ReadSelectedRows(const TAdvStringGrid& grid, int columns, CrosstabCaptions captions);

// The left axis, which has room above the largest value.
struct ValueScale {
  ValueScale(double smallest, double largest);
  double minimum, maximum, increment;
};

}  // namespace quillbox::row_chart
