#include <unordered_set>

#include "controls/grid/base_grid.h"

// How merged ranges are made, and how they shrink or split when their cells move.
namespace quillbox {

std::shared_ptr<MergedRange> TBaseGrid::NewMergedRange(const std::string& text) const {
  return std::make_shared<MergedRange>(MergedRange{text, ranges_alive_});
}

void TBaseGrid::FormRange(const TGridRect& cells, const std::shared_ptr<MergedRange>& range) {
  for (int row = cells.top; row <= cells.bottom; ++row) {
    for (int col = cells.left; col <= cells.right; ++col) {
      TCellProperties& cell = GetCellProperties(col, row);
      cell.IsBaseCell = col == cells.left && row == cells.top;
      cell.CellSpanX = (cell.IsBaseCell ? cells.right : col) - cells.left;
      cell.CellSpanY = (cell.IsBaseCell ? cells.bottom : row) - cells.top;
      cell.Range = range;
    }
  }
  FindRowData(cells.top)->cells[static_cast<size_t>(cells.left)].text = range->text;
}

void TBaseGrid::MergeCells(int col, int row, int ncols, int nrows) {
  if (ncols <= 0 || nrows <= 0) return;
  const TGridRect cells{col, row, col + ncols - 1, row + nrows - 1};
  const std::shared_ptr<MergedRange> range = NewMergedRange(StoredText(col, row));
  const LooseRanges loose(*this, CutsMergedRange(cells));
  FormRange(cells, range);
  RepaintCell(col, row);
}

void TBaseGrid::SplitCells(int col, int row) {
  const TGridCoord base = GetBaseCell(col, row);
  const TPoint extent = GetMergeExtent(col, row);
  RepaintCell(col, row);
  for (int x = base.x; x <= base.x + extent.x; ++x) {
    for (int y = base.y; y <= base.y + extent.y; ++y) {
      TCellProperties* cell = FindCellProperties(x, y);
      if (!cell) continue;
      cell->Unmerge();
      cell->Range.reset();
    }
  }
}

bool TBaseGrid::CutsMergedRange(const TGridRect& cells) const {
  if (ranges_alive_.use_count() == 1) return false;
  for (int row = cells.top; row <= cells.bottom; ++row) {
    for (int col = cells.left; col <= cells.right; ++col) {
      const TGridCoord base = GetBaseCell(col, row);
      const TPoint extent = GetMergeExtent(col, row);
      if (!cells.Contains(base.x, base.y) || !cells.Contains(base.x + extent.x, base.y + extent.y)) return true;
    }
  }
  return false;
}

// ---- While cells move ----

TBaseGrid::LooseRanges::LooseRanges(TBaseGrid& grid, bool needed)
    : grid_(needed && !grid.ranges_loose_ ? &grid : nullptr) {
  if (!grid_) return;
  grid_->BeforeCellsMove();
  grid_->LoosenRanges();
}

TBaseGrid::LooseRanges::~LooseRanges() {
  if (grid_) grid_->JoinRanges();
}

template <class Visit>
void TBaseGrid::ForEachCellOfARange(Visit visit) {
  if (ranges_alive_.use_count() == 1) return;
  for (int row = 0; row < RowDataCount(); ++row) {
    const RowData* data = FindRowData(row);
    for (size_t col = 0; data && col < data->cells.size(); ++col) {
      auto* cell = static_cast<TCellProperties*>(data->cells[col].object);
      if (cell && cell->Range) visit(static_cast<int>(col), row, *cell);
    }
  }
}

void TBaseGrid::LoosenRanges() {
  ranges_loose_ = true;
  ForEachCellOfARange([this](int col, int row, TCellProperties& cell) {
    if (cell.IsBaseCell) cell.Range->text = GetCells(col, row);
    cell.Unmerge();
  });
}

// As far to the right as the loose cells of one range go, then as far down as all of them do.
TGridRect TBaseGrid::LooseRectFrom(int col, int row) const {
  const MergedRange* range = FindCellProperties(col, row)->Range.get();
  const auto belongs = [&](int x, int y) {
    const TCellProperties* cell = FindCellProperties(x, y);
    return cell && cell->Range.get() == range && !cell->Merged();
  };
  TGridRect cells{col, row, col, row};
  while (belongs(cells.right + 1, row)) ++cells.right;
  for (;; ++cells.bottom) {
    for (int x = cells.left; x <= cells.right; ++x) {
      if (!belongs(x, cells.bottom + 1)) return cells;
    }
  }
}

void TBaseGrid::JoinRanges() {
  ranges_loose_ = false;
  std::unordered_set<const MergedRange*> joined;
  ForEachCellOfARange([&](int col, int row, TCellProperties& cell) {
    if (cell.Merged()) return;
    // The first piece stays the range, and cells of hidden rows come back to it.
    const bool first = joined.insert(cell.Range.get()).second;
    const std::shared_ptr<MergedRange> range = first ? cell.Range : NewMergedRange(cell.Range->text);
    FormRange(LooseRectFrom(col, row), range);
  });
  if (!joined.empty() && !PaintingLocked()) Invalidate();
}

}  // namespace quillbox
