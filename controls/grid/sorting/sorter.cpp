#include "controls/grid/sorting/sorter.h"

#include "controls/grid/parts.h"
#include "controls/grid/update_lock.h"

namespace quillbox {

// Keys lie in the order in which the sort first meets their rows; columns that only
// decide ties then hold few of them.
struct GridSorter::Column {
  int col = 0;
  SortFormat format;
  std::vector<SortKey> keys;
  std::vector<int> key_of_row;  // -1: not read yet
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
    column->keys.reserve(static_cast<size_t>(grid_.GetRowCount()));  // references stay valid
    column->key_of_row.resize(static_cast<size_t>(grid_.GetRowCount()), -1);
  }
  return *column;
}

SortKey& GridSorter::KeyOf(Column& column, int row) {
  int& place = column.key_of_row[static_cast<size_t>(row)];
  if (place < 0) {
    place = static_cast<int>(column.keys.size());
    column.keys.push_back(MakeSortKey(grid_, column.col, row, column.format));
  }
  return column.keys[static_cast<size_t>(place)];
}

int GridSorter::CompareKeys(Column& column, SortKey& a, SortKey& b, int row1, int row2) {
  int result = 0;
  if (column.format.style == ssUserCompare) {
    if (grid_.OnCustomCompare) grid_.OnCustomCompare(&grid_, a.text, b.text, result);
  } else if (column.format.style == ssUserRowCompare) {
    if (grid_.OnRawCompare) grid_.OnRawCompare(&grid_, column.col, row1, row2, result);
  } else {
    result = CompareSortKeys(a, b, column.format, sorting_);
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

int GridSorter::Compare(const Place& a, const Place& b) {
  if (a.lead.kind != SortLead::Kind::None && a.lead.kind == b.lead.kind && a.lead.value != b.lead.value) {
    return (a.lead.value < b.lead.value) != first_descending_ ? -1 : 1;
  }
  if (a.row == b.row) return 0;  // the pivot meets itself in every partition
  return indexed_ ? CompareIndexed(a.row, b.row) : CompareCascade(grid_.SortSettings.Column, a.row, b.row);
}

// ---- Sorting. The partition decides how equal rows fall, so no other sort will do; it
// also ends with comparisons that contradict each other. ----

void GridSorter::QuickSort(int first, int last) {
  Place* const places = places_.data();
  while (first < last) {
    const Place pivot = places[(first + last) / 2];
    int i = first, j = last;
    do {
      while (i < last && Compare(pivot, places[i]) == stop_at_) ++i;
      while (j > first && Compare(places[j], pivot) == stop_at_) --j;
      if (i > j) break;
      if (i != j && (indexed_ || Compare(places[i], places[j]) != 0)) std::swap(places[i], places[j]);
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

void GridSorter::ReadPlaces(int first, int last) {
  sorting_ = true;
  const TSortIndexList& list = PartsOf(grid_).sort_indexes;
  first_descending_ = indexed_ && list.Descending(0);
  const Column& column = Prepared(indexed_ ? list.Column(0) : grid_.SortSettings.Column);
  const bool blanks_apart = grid_.SortSettings.IgnoreBlanks;
  places_.clear();
  places_.reserve(static_cast<size_t>(last - first + 1));
  for (int row = first; row <= last; ++row) {
    SortKey key = MakeSortKey(grid_, column.col, row, column.format);
    places_.push_back({blanks_apart && key.empty ? SortLead() : LeadOf(key, column.format), row});
  }
}

void GridSorter::SortRange(int first, int last) {
  if (first >= last) return;
  ReadPlaces(first, last);
  stop_at_ = indexed_ || grid_.SortSettings.Direction == sdAscending ? 1 : -1;
  QuickSort(0, last - first);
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
  within_nodes_ = true;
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
  std::vector<int> order;
  order.reserve(places_.size());
  for (const Place& place : places_) order.push_back(place.row - first);
  const TSortSettings& settings = grid_.SortSettings;
  const TBaseGrid::LooseRanges loose(grid_);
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
  const bool rows_move = grid_.Navigation.MoveRowOnSort;
  if (rows_move && grid_.MouseActions.DisjunctRowSelect) PartsOf(grid_).selection.PermuteRows(first, order);
  if (!rows_move && !within_nodes_) return;
  const int row = grid_.GetRow();
  if (row < first || row > last) return;
  const auto place = std::find(order.begin(), order.end(), row - first);
  grid_.current_.y = grid_.anchor_.y = first + static_cast<int>(place - order.begin());
  grid_.ClampInView(grid_.current_);
}

}  // namespace quillbox
