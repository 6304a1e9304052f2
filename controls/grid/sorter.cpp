#include "controls/grid/sorter.h"

#include <numeric>

#include "controls/grid/parts.h"
#include "controls/grid/sort_keys.h"
#include "controls/grid/update_lock.h"

namespace quillbox {

struct GridSorter::Key : SortKey {};
struct GridSorter::Column {
  int col = 0;
  SortFormat format;
  std::vector<Key> keys;  // by row
};

GridSorter::GridSorter(TAdvStringGrid& grid) : grid_(grid) {}
GridSorter::~GridSorter() = default;

// ---- Comparing ----

GridSorter::Column& GridSorter::Prepared(int col) {
  if (columns_.empty()) columns_.resize(static_cast<size_t>(grid_.RealColCount()));
  std::unique_ptr<Column>& column = columns_.at(static_cast<size_t>(col));
  if (!column) {
    column = std::make_unique<Column>();
    column->col = col;
    column->format.style = grid_.SortSettings.AutoFormat ? ssAutoDetect : ssText;
    grid_.DoGetFormat(col, column->format.style, column->format.prefix, column->format.suffix);
    column->keys.resize(static_cast<size_t>(grid_.GetRowCount()));
  }
  return *column;
}

GridSorter::Key& GridSorter::KeyOf(Column& column, int row) {
  Key& key = column.keys[static_cast<size_t>(row)];
  if (!key.ready) static_cast<SortKey&>(key) = MakeSortKey(grid_, column.col, row, column.format);
  return key;
}

int GridSorter::CompareKeys(Column& column, Key& a, Key& b, int row1, int row2) {
  int result = 0;
  if (column.format.style == ssUserCompare) {
    if (grid_.OnCustomCompare) grid_.OnCustomCompare(&grid_, a.text, b.text, result);
  } else if (column.format.style == ssUserRowCompare) {
    if (grid_.OnRawCompare) grid_.OnRawCompare(&grid_, column.col, row1, row2, result);
  } else {
    result = CompareSortKeys(a, b, column.format);
  }
  const TSortSettings& settings = grid_.SortSettings;
  if (settings.IgnoreBlanks && a.empty != b.empty) {  // blanks keep their side in both directions
    const bool first_goes_up = a.empty == (settings.BlankPos == blFirst);
    result = first_goes_up == (settings.Direction == sdAscending) ? -1 : 1;
  }
  return result < 0 ? -1 : result > 0 ? 1 : 0;
}

int GridSorter::CompareCells(RealCol col, int row1, int row2) {
  Column& column = Prepared(col.value);
  return CompareKeys(column, KeyOf(column, row1), KeyOf(column, row2), row1, row2);
}

int GridSorter::CompareCascade(int col, int row1, int row2) {
  const int last = grid_.SortSettings.Full ? grid_.RealColCount() - 1 : col;
  int result = 0;
  for (; result == 0 && col <= last; ++col) result = CompareCells(RealCol(col), row1, row2);
  return result;
}

int GridSorter::CompareIndexed(int row1, int row2) {
  const TSortIndexList& list = PartsOf(grid_).sort_indexes;
  const int levels = grid_.SortSettings.Full ? list.Count() : 1;
  for (int level = 0; level < levels; ++level) {
    const int result = CompareCells(RealCol(list.Column(level)), row1, row2);
    if (result != 0) return list.Descending(level) ? -result : result;
  }
  return 0;
}

int GridSorter::Compare(int row1, int row2) {
  return indexed_ ? CompareIndexed(row1, row2) : CompareCascade(grid_.SortSettings.Column, row1, row2);
}

// ---- Sorting. The partition decides how equal rows fall, so no other sort will do; it
// also ends with comparisons that contradict each other. ----

void GridSorter::QuickSort(int first, int last) {
  while (first < last) {
    const int pivot = order_[static_cast<size_t>((first + last) / 2)];
    int i = first, j = last;
    do {
      while (i < last && Compare(pivot, order_[static_cast<size_t>(i)]) == stop_at_) ++i;
      while (j > first && Compare(order_[static_cast<size_t>(j)], pivot) == stop_at_) --j;
      if (i > j) break;
      int &a = order_[static_cast<size_t>(i)], &b = order_[static_cast<size_t>(j)];
      if (i != j && (indexed_ || Compare(a, b) != 0)) std::swap(a, b);
      ++i;
      --j;
    } while (i <= j);
    // The shorter part first: the stack stays flat.
    if (j - first < last - i) {
      QuickSort(first, j);
      first = i;
    } else {
      QuickSort(i, last);
      last = j;
    }
  }
}

void GridSorter::SortRange(int first, int last) {
  if (first >= last) return;
  order_.resize(static_cast<size_t>(grid_.GetRowCount()));
  std::iota(order_.begin(), order_.end(), 0);
  stop_at_ = indexed_ || grid_.SortSettings.Direction == sdAscending ? 1 : -1;
  QuickSort(first, last);
  PutInOrder(first, last);
}

// A column outside the grid means: not sorted.
bool GridSorter::Ready() {
  return grid_.SortSettings.Column >= 0 && grid_.SortSettings.Column < grid_.RealColCount();
}

void GridSorter::Sort() {
  PartsOf(grid_).sort_indexes.Clear();
  if (!Ready()) return;
  const UpdateLock lock(grid_);
  SortRange(grid_.GetFixedRows(), grid_.GetRowCount() - grid_.FixedFooters - 1);
}

void GridSorter::SortIndexed() {
  const TSortIndexList& list = PartsOf(grid_).sort_indexes;
  if (list.Count() == 0) throw EAdvGridError("No indexes specified for indexed sort");
  for (int i = 0; i < list.Count(); ++i) {
    if (list.Column(i) >= grid_.RealColCount()) return;
  }
  const UpdateLock lock(grid_);
  indexed_ = true;
  SortRange(grid_.GetFixedRows(), grid_.GetRowCount() - grid_.FixedFooters - 1);
}

void GridSorter::SortWithinNodes() {
  if (!Ready()) return;
  const UpdateLock lock(grid_);
  const int count = grid_.GetRowCount();
  for (int node = 1; node < count && grid_.IsNodeRow(node);) {
    int next = node + 1;
    while (next < count && !grid_.IsNodeRow(next)) ++next;
    SortRange(node + 1, next - 1);
    columns_.clear();  // the rows have moved
    node = next;
  }
}

// ---- Moving the rows ----

namespace {

// The cells of one column, taken out of their rows and put back in any order.
class ColumnCells {
 public:
  ColumnCells(TAdvStringGrid& grid, int col, int first, int last) : grid_(grid), col_(col), first_(first) {
    for (int row = first; row <= last; ++row) {
      cells_.push_back({grid.GetCells(col, row), grid.GetObjects(col, row)});
      grid.SetObjects(col, row, nullptr);
    }
  }
  void PutBack(const std::vector<int>* order) {
    for (size_t i = 0; i < cells_.size(); ++i) {
      const TStringGrid::Cell& cell = cells_[order ? static_cast<size_t>((*order)[i]) : i];
      grid_.SetCells(col_, first_ + static_cast<int>(i), cell.text);
      grid_.SetObjects(col_, first_ + static_cast<int>(i), cell.object);
    }
  }

 private:
  TAdvStringGrid& grid_;
  int col_, first_;
  std::vector<TStringGrid::Cell> cells_;
};

}  // namespace

void GridSorter::PutInOrder(int first, int last) {
  std::vector<int> order(order_.begin() + first, order_.begin() + last + 1);
  for (int& row : order) row -= first;
  const TSortSettings& settings = grid_.SortSettings;
  if (settings.SingleColumn) {
    ColumnCells(grid_, settings.Column, first, last).PutBack(&order);
    return;
  }
  std::unique_ptr<ColumnCells> headings;
  if (settings.NormalCellsOnly && grid_.GetFixedCols() > 0 && !indexed_) {
    headings = std::make_unique<ColumnCells>(grid_, 0, first, last);
  }
  grid_.PermuteRowData(first, order);
  if (headings) headings->PutBack(nullptr);

  std::vector<int> heights;
  for (int row = first; row <= last; ++row) heights.push_back(grid_.GetRowHeight(row));
  for (size_t i = 0; i < order.size(); ++i) {
    const int height = heights[static_cast<size_t>(order[i])];
    if (height != heights[i]) grid_.RowSizes().SetSize(first + static_cast<int>(i), height);
  }
  if (!grid_.Navigation.MoveRowOnSort) return;
  if (grid_.MouseActions.DisjunctRowSelect) PartsOf(grid_).selection.PermuteRows(first, order);
  const int row = grid_.GetRow();
  if (row < first || row > last) return;
  const auto place = std::find(order_.begin() + first, order_.begin() + last + 1, row);
  grid_.current_.y = grid_.anchor_.y = static_cast<int>(place - order_.begin());
  grid_.ClampInView(grid_.current_);
}

}  // namespace quillbox
