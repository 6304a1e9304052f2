#pragma once

#include <set>
#include <utility>
#include <vector>

#include "controls/grid/grid_types.h"
#include "platform/ui/grids.h"

namespace quillbox {

class TAdvStringGrid;

// One flag for each row, any set of cells, and the rectangle of the platform grid while
// there is nothing to select.
class GridSelection {
 public:
  explicit GridSelection(TAdvStringGrid& grid) : grid_(grid) {}

  bool Row(int row) const { return row < static_cast<int>(rows_.size()) && rows_[static_cast<size_t>(row)] != 0; }
  void SetRow(int row, bool selected);  // repaints it
  void SelectRows(int row, int count);
  void ClearRows();
  int RowCount() const;
  void TakeOverRange(bool clear_others);
  void RowsRemoved(int row, int count);
  void PermuteRows(int first, const std::vector<int>& order);  // as in TStringGrid
  void SwapRows(int a, int b);

  void Hide();
  void Restore();
  bool Hidden() const { return hidden_; }

  bool Cell(ShownCol col, int row) const { return cells_.count({col.value, row}) > 0; }
  void SetCell(ShownCol col, int row, bool selected);
  void ClearCells();

 private:
  TAdvStringGrid& grid_;
  std::vector<unsigned char> rows_;      // cheap to cut rows out of
  std::set<std::pair<int, int>> cells_;  // column, row
  TGridRect saved_;
  bool hidden_ = false;
};

}  // namespace quillbox
