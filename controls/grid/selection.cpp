#include "controls/grid/selection.h"

#include <algorithm>

#include "controls/grid/adv_grid.h"

namespace quillbox {

void GridSelection::SetRow(int row, bool selected) {
  if (Row(row) == selected) return;
  if (row >= static_cast<int>(rows_.size())) rows_.resize(static_cast<size_t>(row) + 1);
  rows_[static_cast<size_t>(row)] = selected;
  grid_.InvalidateRow(row);
}

void GridSelection::SelectRows(int row, int count) {
  if (!grid_.MouseActions.DisjunctRowSelect) {
    const TGridRect data = grid_.DataCells();
    grid_.SetSelection({data.left, row, data.right, std::min(row + count - 1, data.bottom)});
    return;
  }
  for (int i = std::max(row, 0); i < std::min(row + count, grid_.GetRowCount()); ++i) SetRow(i, true);
}

void GridSelection::ClearRows() {
  for (int row = 0; row < static_cast<int>(rows_.size()); ++row) {
    if (rows_[static_cast<size_t>(row)]) grid_.InvalidateRow(row);
  }
  rows_.clear();
}

int GridSelection::RowCount() const { return static_cast<int>(std::count(rows_.begin(), rows_.end(), 1)); }

void GridSelection::TakeOverRange(bool clear_others) {
  const TGridRect range = grid_.GetSelection();
  if (clear_others) {
    for (int row = grid_.GetFixedRows(); row < static_cast<int>(rows_.size()); ++row) {
      if (row < range.top || row > range.bottom) SetRow(row, false);
    }
  }
  const int last = std::min(range.bottom, grid_.GetRowCount() - 1);
  for (int row = std::max(range.top, grid_.GetFixedRows()); row <= last; ++row) SetRow(row, true);
}

void GridSelection::RowsRemoved(int row, int count) {
  const int size = static_cast<int>(rows_.size());
  if (row < size) rows_.erase(rows_.begin() + row, rows_.begin() + std::min(size, row + count));
}

void GridSelection::PermuteRows(int first, const std::vector<int>& order) {
  const size_t from = static_cast<size_t>(first);
  if (rows_.size() < from + order.size()) rows_.resize(from + order.size());
  const std::vector<unsigned char> old(rows_.begin() + first,
                                       rows_.begin() + first + static_cast<int>(order.size()));
  for (size_t i = 0; i < order.size(); ++i) rows_[from + i] = old[static_cast<size_t>(order[i])];
}

void GridSelection::SwapRows(int a, int b) {
  const bool was = Row(a);
  SetRow(a, Row(b));
  SetRow(b, was);
}

void GridSelection::Hide() {
  if (!hidden_) saved_ = grid_.GetSelection();
  hidden_ = true;
  grid_.SetSelection({grid_.GetColCount(), grid_.GetRowCount(), grid_.GetColCount(), grid_.GetRowCount()});
}

void GridSelection::Restore() {
  hidden_ = false;
  grid_.SetSelection(saved_);
}

void GridSelection::SetCell(ShownCol col, int row, bool selected) {
  if (selected)
    cells_.insert({col.value, row});
  else
    cells_.erase({col.value, row});
  grid_.InvalidateCell(col.value, row);
}

void GridSelection::ClearCells() {
  for (const auto& [col, row] : cells_) grid_.InvalidateCell(col, row);
  cells_.clear();
}

}  // namespace quillbox
