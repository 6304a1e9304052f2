#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "controls/grid/grid_types.h"
#include "platform/ui/grids.h"

namespace quillbox {

class TAdvStringGrid;

// Inserts, removes, clears, swaps and merges rows and columns.
class GridStructure {
 public:
  explicit GridStructure(TAdvStringGrid& grid) : grid_(grid) {}
  void InsertRows(int row, int count);
  void RemoveRows(int row, int count);
  std::vector<std::unique_ptr<TStringGrid::RowData>> CutRows(int row, int count);
  void SwapRows(int a, int b);
  void InsertCols(RealCol col, int count);
  void RemoveCols(RealCol col, int count);
  void SwapColumns(RealCol a, RealCol b);
  void MoveRowCells(int from, int to);  // their sizes have moved already
  void MoveColumnCells(RealCol from, RealCol to);
  void ClearRect(RealCol col1, int row1, RealCol col2, int row2);
  void MergeEqualInColumn(int col, bool across_merges);
  void MergeEqualInRow(int row, bool across_merges);
  void SplitColumn(int col);

 private:
  void ForEachRow(const std::function<void(TStringGrid::RowData&)>& work);  // hidden ones too
  TAdvStringGrid& grid_;
};

}  // namespace quillbox
