#pragma once

#include "controls/grid/grid_types.h"

namespace quillbox {

class TAdvStringGrid;

// Inserts, removes, clears, swaps and merges rows and columns.
class GridStructure {
 public:
  explicit GridStructure(TAdvStringGrid& grid) : grid_(grid) {}
  void InsertRows(int row, int count);
  void RemoveRows(int row, int count);
  void InsertCols(ShownCol col, int count);
  void RemoveCols(ShownCol col, int count);
  void SwapColumns(RealCol a, RealCol b);
  void ClearRect(RealCol col1, int row1, RealCol col2, int row2);
  void MergeEqualInColumn(int col, bool across_merges);
  void MergeEqualInRow(int row, bool across_merges);
  void SplitColumn(int col);

 private:
  TAdvStringGrid& grid_;
};

}  // namespace quillbox
