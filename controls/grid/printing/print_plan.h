#pragma once

#include <vector>

#include "controls/grid/grid_types.h"
#include "platform/base/geometry.h"
#include "platform/ui/grids.h"

namespace quillbox {

class TAdvStringGrid;
class PrintedCells;

// What stands where on paper. All lengths are tenths of a millimetre.
struct PrintPlan {
  // Columns that fit beside each other. The fixed columns may be repeated at the left.
  struct Strip {
    int first = 0, last = 0;
    int fixed_columns = 0;       // that are repeated
    std::vector<int> positions;  // of first..last, and the right end
    std::vector<int> fixed_positions;
    int Left() const { return fixed_columns > 0 ? fixed_positions.front() : positions.front(); }
    int Right() const { return positions.back(); }
  };
  struct Page {
    int strip = 0;
    int first_row = 0, last_row = 0;
    int number_in_strip = 0;                   // from 0
    int first_heading = 0, last_heading = -1;  // rows that are repeated above
  };

  TSize page;  // the printable area
  int header_height = 0, footer_height = 0;
  int eighth = 0;  // of a line of the body, the air around texts
  int column_gap = 0;
  std::vector<int> widths;   // of the rectangle's columns and the fixed ones, by shown column
  std::vector<int> heights;  // by row, with the air around texts
  double scale = 1;          // of the columns, to fit the page
  std::vector<Strip> strips;
  std::vector<Page> pages;
};

// Measures the cells of `rect` and parts them into pages.
PrintPlan MakePrintPlan(TAdvStringGrid& grid, const TGridRect& rect, TSize page, PrintedCells& cells);

}  // namespace quillbox
