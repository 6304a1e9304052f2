#pragma once

#include <algorithm>
#include <functional>
#include <map>
#include <memory>
#include <vector>

#include "controls/grid/grid_types.h"
#include "platform/ui/grids.h"

namespace quillbox {

class TAdvStringGrid;

// Which numbers of an axis are hidden, and the way between the two numberings.
class HiddenNumbers {
 public:
  int Count() const { return static_cast<int>(numbers_.size()); }
  bool Contains(int real) const { return std::binary_search(numbers_.begin(), numbers_.end(), real); }
  int Before(int real) const {  // how many are hidden before it
    return static_cast<int>(std::lower_bound(numbers_.begin(), numbers_.end(), real) - numbers_.begin());
  }
  int ToShown(int real) const { return real - Before(real); }
  int ToReal(int shown) const;
  void Add(int first, int last);
  void Remove(int first, int last);
  const std::vector<int>& Numbers() const { return numbers_; }
  void Replace(std::vector<int> numbers);  // in any order

 private:
  std::vector<int> numbers_;
};

// A hidden row, cut out of the grid with all its cells.
struct TGridItem {
  int Idx = 0;  // its real row
  int height = 0;
  std::unique_ptr<TStringGrid::RowData> Items;
};

// Hidden columns and rows, the row filter, and column sizes that follow the window.
// Hidden columns stay in the store, hidden rows leave it.
class GridView {
 public:
  explicit GridView(TAdvStringGrid& grid) : grid_(grid) {}

  RealCol Real(ShownCol col) const { return RealCol(hidden_cols_.ToReal(col.value)); }
  ShownCol Shown(RealCol col) const { return ShownCol(hidden_cols_.ToShown(col.value)); }
  const HiddenNumbers& HiddenCols() const { return hidden_cols_; }
  const HiddenNumbers& HiddenRows() const { return hidden_rows_; }
  void SetColumnFlag(RealCol col, bool visible);
  void HideColumns(RealCol first, RealCol last);
  void ShowColumns(RealCol first, RealCol last);
  // The store's columns have changed their places: `place` gives the new one of each, or
  // -1 for a removed column.
  void ColumnsRearranged(const std::function<int(int)>& place);

  void HideRows(int first, int last);
  void ShowRows(int first, int last);
  void ShowAllRows();
  void ForgetHiddenRows();  // when the grid is filled anew
  void RowsAdded() { RestoreFixedRows(); }
  void FixedRowsGivenUp(int fixed);  // rows were removed, and the grid keeps one that is not fixed
  std::vector<TGridItem>& RowsKept() { return rows_; }

  void ApplyFilter();
  bool FilterActive() const { return filter_active_; }
  void SetFilterActive(bool on);

  void StretchColumn(int col);
  void WidthsChanged();
  void HeightsChanged();
  void Resized();
  void SaveWidths() const;
  void LoadWidths();

  // A column or row that the user is sizing by its border; -1: none.
  struct Sizing {
    int column = -1, row = -1;
    int start_size = 0;
  };
  Sizing sizing;
  bool widths_changed = false;  // since the last press

 private:
  void RestoreFixedRows();
  void BringBack(int first, int last);
  void AddStandIn(int row);
  void RemoveStandIns();

  TAdvStringGrid& grid_;
  HiddenNumbers hidden_cols_, hidden_rows_;
  std::map<int, int> hidden_widths_;
  std::vector<TGridItem> rows_;  // ascending
  bool filter_active_ = false;
  // A grid keeps one row and column that are not fixed, so hiding all others takes from these.
  int fixed_rows_before_ = 0, fixed_cols_before_ = 0;
  bool has_stand_in_ = false;  // an empty row stands in for hidden ones
  bool may_stretch_ = true;
  int last_width_ = 0;
};

}  // namespace quillbox
