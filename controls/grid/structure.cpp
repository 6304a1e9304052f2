#include "controls/grid/structure.h"

#include <algorithm>

#include "controls/grid/parts.h"
#include "controls/grid/update_lock.h"

namespace quillbox {
namespace {

using Row = TStringGrid::RowData;

// A row holds only the cells that were written; make room up to `count`.
void Widen(Row& row, int count) {
  if (static_cast<int>(row.cells.size()) < count) row.cells.resize(static_cast<size_t>(count));
}

// Columns move together with their cells' properties.
void Erase(Row& row, int col, int count) {
  const int size = static_cast<int>(row.cells.size());
  if (col >= size) return;
  const auto first = row.cells.begin() + col, last = row.cells.begin() + std::min(size, col + count);
  std::for_each(first, last, [](TStringGrid::Cell& cell) { delete cell.object; });
  row.cells.erase(first, last);
}

}  // namespace

void GridStructure::ForEachRow(const std::function<void(Row&)>& work) {
  const TBaseGrid::LooseRanges loose(grid_);
  for (int row = 0; row < grid_.RowDataCount(); ++row) {
    if (Row* data = grid_.FindRowData(row)) work(*data);
  }
  for (TGridItem& hidden : PartsOf(grid_).view.RowsKept()) {
    if (hidden.Items) work(*hidden.Items);
  }
}

// ---- Rows ----

void GridStructure::InsertRows(int row, int count) {
  if (count <= 0) return;
  const TBaseGrid::LooseRanges loose(grid_);
  grid_.InsertRowData(row, std::vector<std::unique_ptr<Row>>(static_cast<size_t>(count)));
  grid_.InsertRowSizes(row, count);
  PartsOf(grid_).view.RowsAdded();
}

void GridStructure::RemoveRows(int row, int count) {
  const int fixed = grid_.TCustomGrid::GetFixedRows();
  CutRows(row, count);
  if (grid_.TCustomGrid::GetFixedRows() < fixed) PartsOf(grid_).view.FixedRowsGivenUp(fixed);
}

std::vector<std::unique_ptr<Row>> GridStructure::CutRows(int row, int count) {
  count = std::min(count, grid_.GetRowCount() - row);
  if (count <= 0) return {};
  std::vector<std::unique_ptr<Row>> cut;
  const int fixed = grid_.GetFixedRows();  // a grid of one row gives them up
  {
    const UpdateLock lock(grid_);
    const TBaseGrid::LooseRanges loose(grid_);
    cut = grid_.TakeRowData(row, count);
    grid_.RemoveRowSizes(row, count);
    if (grid_.MouseActions.DisjunctRowSelect) PartsOf(grid_).selection.RowsRemoved(row, count);
    const int last = grid_.GetRowCount() - grid_.FixedFooters - 1;  // of the data
    if (last < fixed)
      grid_.HideSelection();
    else if (grid_.GetRow() > last)
      grid_.SetRow(last);
  }
  grid_.CellsChanged({0, row, grid_.RealColCount() - 1, row + count});
  return cut;
}

namespace {
void SwapCellsOfColumn(TAdvStringGrid& grid, int col, int a, int b) {
  if (col < 0 || col >= grid.RealColCount()) return;
  const std::string text = grid.GetCells(col, a);
  TObject* object = grid.GetObjects(col, a);
  grid.SetObjects(col, a, grid.GetObjects(col, b));
  grid.SetObjects(col, b, object);
  grid.SetCells(col, a, std::string(grid.GetCells(col, b)));
  grid.SetCells(col, b, text);
}
}  // namespace

void GridStructure::SwapRows(int a, int b) {
  const TBaseGrid::LooseRanges loose(grid_);
  if (grid_.SortSettings.SingleColumn) return SwapCellsOfColumn(grid_, grid_.SortSettings.Column, a, b);
  grid_.RowSizes().Swap(a, b);
  grid_.SwapRowData(a, b);
  if (grid_.MouseActions.DisjunctRowSelect && grid_.Navigation.MoveRowOnSort) {
    PartsOf(grid_).selection.SwapRows(a, b);
  }
  grid_.Invalidate();
}

void GridStructure::MoveRowCells(int from, int to) {
  const TBaseGrid::LooseRanges loose(grid_);
  grid_.InsertRowData(to, grid_.TakeRowData(from, 1));
}

// ---- Columns ----

void GridStructure::InsertCols(RealCol col, int count) {
  if (count <= 0) return;
  const UpdateLock lock(grid_);
  const ShownCol place = PartsOf(grid_).view.Shown(col);
  ForEachRow([&](Row& row) {
    if (col.value < static_cast<int>(row.cells.size())) {
      row.cells.insert(row.cells.begin() + col.value, static_cast<size_t>(count), TStringGrid::Cell());
    }
  });
  PartsOf(grid_).view.ColumnsRearranged([&](int c) { return c < col.value ? c : c + count; });
  grid_.InsertColSizes(place.value, count);
}

void GridStructure::RemoveCols(RealCol col, int count) {
  count = std::min(count, grid_.RealColCount() - col.value);
  if (count <= 0) return;
  const UpdateLock lock(grid_);
  GridView& view = PartsOf(grid_).view;
  const int place = view.Shown(col).value, shown = view.Shown(col + count).value - place;
  ForEachRow([&](Row& row) { Erase(row, col.value, count); });
  view.ColumnsRearranged([&](int c) { return c < col.value ? c : c < col.value + count ? -1 : c - count; });
  if (shown > 0) grid_.RemoveColSizes(place, shown);
  grid_.CellsChanged({col.value, 0, col.value + count, grid_.GetRowCount() - 1});
}

void GridStructure::SwapColumns(RealCol a, RealCol b) {
  if (a == b) return;
  const int needed = std::max(a, b).value + 1;
  ForEachRow([&](Row& row) {
    Widen(row, needed);
    std::swap(row.cells[static_cast<size_t>(a.value)], row.cells[static_cast<size_t>(b.value)]);
  });
  if (grid_.IsColumnVisible(a.value) && grid_.IsColumnVisible(b.value)) {
    const int shown_a = grid_.ShownColumn(a.value), shown_b = grid_.ShownColumn(b.value);
    const int width = grid_.GetColWidth(shown_a);
    grid_.SetColWidth(shown_a, grid_.GetColWidth(shown_b));
    grid_.SetColWidth(shown_b, width);
  }
  int& sorted = grid_.SortSettings.Column;
  if (sorted == a.value)
    sorted = b.value;
  else if (sorted == b.value)
    sorted = a.value;
  grid_.Invalidate();
}

void GridStructure::MoveColumnCells(RealCol from, RealCol to) {
  ForEachRow([&](Row& row) {
    Widen(row, std::max(from, to).value + 1);
    const auto moved = row.cells.begin() + from.value, target = row.cells.begin() + to.value;
    if (from < to)
      std::rotate(moved, moved + 1, target + 1);
    else
      std::rotate(target, moved, moved + 1);
  });
}

// ---- Contents ----

void GridStructure::ClearRect(RealCol col1, int row1, RealCol col2, int row2) {
  {
    const UpdateLock lock(grid_);
    const TBaseGrid::LooseRanges loose(grid_, grid_.CutsMergedRange({col1.value, row1, col2.value, row2}));
    for (int row = row1; row <= row2; ++row) {
      Row* data = grid_.FindRowData(row);
      if (!data) continue;
      const int last = std::min(col2.value, static_cast<int>(data->cells.size()) - 1);
      for (int col = col1.value; col <= last; ++col) {
        TStringGrid::Cell& cell = data->cells[static_cast<size_t>(col)];
        delete std::exchange(cell.object, nullptr);
        cell.text.clear();
      }
    }
  }
  if (PartsOf(grid_).destroying) return;
  const TGridRect cleared{col1.value, row1, col2.value, row2};
  GridEditing& editing = PartsOf(grid_).editing;
  if (const TGridCoord edited = editing.Cell(); cleared.Contains(edited.x, edited.y))
    editing.CellWritten(edited.x, edited.y);
  grid_.CellsChanged(cleared);
}

// ---- Merging equal neighbours ----

void GridStructure::MergeEqualInColumn(int col, bool across_merges) {
  const int end = grid_.GetRowCount() - grid_.FixedFooters;
  int start = grid_.GetFixedRows();
  for (int row = start + 1; row <= end; ++row) {
    if (row < end && grid_.GetCellText(col, row) == grid_.GetCellText(col, row - 1) &&
        (across_merges || grid_.RowsMergedAlike(row, row - 1))) {
      continue;
    }
    if (row < end || row - start > 1) grid_.MergeCells(col, start, 1, row - start);
    start = row;
  }
}

void GridStructure::MergeEqualInRow(int row, bool across_merges) {
  const int end = grid_.RealColumn(grid_.GetColCount() - grid_.FixedRightCols);
  int start = grid_.RealColumn(grid_.GetFixedCols());
  for (int col = start + 1; col <= end; ++col) {
    if (col < end && grid_.GetCellText(col, row) == grid_.GetCellText(col - 1, row) &&
        (across_merges || grid_.ColsMergedAlike(col, col - 1))) {
      continue;
    }
    if (col < end || col - start > 1) grid_.MergeCells(start, row, col - start, 1);
    start = col;
  }
}

void GridStructure::SplitColumn(int col) {
  for (int row = grid_.GetFixedRows(); row < grid_.GetRowCount() - grid_.FixedFooters - 1;) {
    const int extent = grid_.GetMergeExtent(col, row).y;
    if (grid_.IsMergedCell(col, row)) grid_.SplitCells(col, row);
    row += extent + 1;
  }
}

}  // namespace quillbox
