#pragma once

#include <vector>

#include "platform/base/streams.h"
#include "platform/ui/grids.h"

namespace quillbox {

class TAdvStringGrid;

// Cells with their properties, graphics and pictures as a stream of components: one for
// the whole, then a few for each cell that holds something.
struct CellStreamHeader {
  int columns = 0, rows = 0;
  bool full_grid = false;
  int id = 0;  // of the writing grid
};
void WriteCellStream(TAdvStringGrid& grid, const TGridRect& rect, int id, TStream& stream);  // shown columns
// Some rows, one below the other.
void WriteRowsStream(TAdvStringGrid& grid, const std::vector<int>& rows, int id, TStream& stream);

// A stream is outside input: it is read and checked to its end before the grid changes.
// A whole grid takes the place of what was there; other cells are put at `target`, and
// those outside of the grid are left out. A damaged stream raises.
CellStreamHeader ReadCellStream(TAdvStringGrid& grid, TGridCoord target, TStream& stream);

}  // namespace quillbox
