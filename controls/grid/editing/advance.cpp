#include "controls/grid/parts.h"
#include "platform/base/scope_guards.h"

// Enter moves on to the next cell that can be edited. Columns are shown ones.
namespace quillbox {
namespace {

bool AppendRow(TAdvStringGrid& grid) {
  bool allow = true;
  if (grid.OnCanAddRow) grid.OnCanAddRow(&grid, allow);
  if (!allow) return false;
  grid.InsertRows(grid.GetRowCount() - grid.FixedFooters, 1);
  grid.UpdateFooter(-1);
  if (grid.OnAutoAddRow) grid.OnAutoAddRow(&grid, grid.DataCells().bottom);
  return true;
}

void AppendColumn(TAdvStringGrid& grid) {
  if (grid.FixedRightCols == 0)
    grid.SetColCount(grid.GetColCount() + 1);
  else
    grid.InsertCols(grid.RealColumn(grid.GetColCount() - grid.FixedRightCols), 1);
  if (grid.OnAutoInsertCol) grid.OnAutoInsertCol(&grid, grid.DataCells().right);
}

}  // namespace

TGridCoord GridEditing::StepForward(TGridCoord from, TAdvanceDirection direction, bool& may_grow) {
  const TGridRect data = grid_.DataCells(), span = grid_.CellSpan(from.x, from.y);
  if (direction == adLeftRight) {
    if (span.right < data.right) return {span.right + 1, from.y};
    if (from.y < data.bottom || (std::exchange(may_grow, false) && AppendRow(grid_)))
      return {data.left, from.y + 1};
  } else {
    if (span.bottom < data.bottom) return {from.x, span.bottom + 1};
    if (span.right < data.right) return {span.right + 1, data.top};
    if (std::exchange(may_grow, false)) {
      AppendColumn(grid_);
      return {span.right + 1, data.top};
    }
  }
  return {data.left, data.top};
}

TGridCoord GridEditing::StepBack(TGridCoord from, TAdvanceDirection direction) const {
  const TGridRect data = grid_.DataCells(), span = grid_.CellSpan(from.x, from.y);
  if (direction == adLeftRight) {
    if (span.left > data.left) return {span.left - 1, from.y};
    if (from.y > data.top) return {data.right, from.y - 1};
  } else {
    if (span.top > data.top) return {from.x, span.top - 1};
    if (from.x > data.left) return {from.x - 1, data.bottom};
  }
  return {data.right, data.bottom};
}

void GridEditing::Advance(TGridCoord from, bool forward, bool open_control, TAdvanceDirection direction) {
  if (grid_.MouseActions.RangeSelectAndEdit) grid_.SetOptions(grid_.GetOptions() | goEditing);
  const TGridRect data = grid_.DataCells();
  if (!grid_.HasOption(goEditing) || !data.Contains(from.x, from.y) || !Finish()) return;
  bool may_grow = grid_.Navigation.AdvanceInsert;
  // Once round the grid, with the one row or column that it may gain.
  const std::int64_t most = std::int64_t{data.right - data.left + 2} * (data.bottom - data.top + 2);
  TGridCoord to = from;
  for (std::int64_t step = 0; step < most; ++step) {
    to = forward ? StepForward(to, direction, may_grow) : StepBack(to, direction);
    const TGridRect span = grid_.CellSpan(to.x, to.y);
    // A merged range is met once: in its first row, or in its first column.
    const bool met_before = direction == adLeftRight ? to.y != span.top : to.x != span.left;
    const TGridCoord base = grid_.GetBaseCell(grid_.RealColumn(to.x), to.y);
    if (!met_before && grid_.CanEditCell(base.x, base.y)) return Arrive(from, {span.left, span.top}, open_control);
  }
}

void GridEditing::Arrive(TGridCoord from, TGridCoord to, bool open_control) {
  bool allow = true;
  if (grid_.OnCellChanging) grid_.OnCellChanging(&grid_, from.y, from.x, to.y, to.x, allow);
  if (!allow) return;
  {
    const ScopedValue advancing(advancing_, true);
    grid_.MoveColRow(to.x, to.y, true, true);
  }
  if (to != TGridCoord{grid_.GetCol(), grid_.GetRow()}) return;
  if (!grid_.IsControlCell(grid_.RealColumn(to.x), to.y)) {
    if (open_control) Open(true);
  } else if (!grid_.IsControlCell(grid_.RealColumn(from.x), from.y)) {
    PartsOf(grid_).mouse.OperateControlCell(to);
  }
}

}  // namespace quillbox
