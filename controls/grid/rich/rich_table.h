#pragma once

#include <string>
#include <vector>

#include "controls/grid/grid_types.h"
#include "platform/ui/grids.h"

namespace quillbox {

class TAdvStringGrid;

// These columns of these rows as a table for word processors (RTF), under the headings of the grid and behind the
// names of its rows. Empty where it would be no table, or larger than word processors take.
std::string RichTable(TAdvStringGrid& grid, const TGridRect& shown, std::vector<int> rows);

}  // namespace quillbox
