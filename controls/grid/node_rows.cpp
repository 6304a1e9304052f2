#include <algorithm>

#include "controls/grid/adv_grid.h"

// Outline rows: a node in column 0 heads the rows below it and hides or shows them.
namespace quillbox {

bool TAdvStringGrid::IsNodeCollapsed(int row) const {
  return IsNodeRow(row) && GetCellGraphicObject(0, row)->CellBoolean;
}

int TAdvStringGrid::GetNodeSpan(int row) const {
  return IsNodeRow(row) ? GetCellGraphicObject(0, row)->CellIndex : -1;
}

namespace {
int NextNode(const TAdvStringGrid& grid, int row) {
  while (row < grid.GetRowCount() && !grid.IsNodeRow(row)) ++row;
  return row;
}
}  // namespace

void TAdvStringGrid::CollapseNode(int real_row) {
  CloseCellEditor();
  const int row = DisplayRowIndex(real_row);
  if (!IsNodeRow(row) || IsNodeCollapsed(row)) return;
  GetCellGraphicObject(0, row)->CellBoolean = true;
  HideNodeRows(row);
  RepaintCell(0, row);
}

// A span counts the rows that are hidden already, by a node in the group or otherwise.
void TAdvStringGrid::HideNodeRows(int row) {
  const int span = GetNodeSpan(row), node = RealRowIndex(row);
  const int end = span <= 0 ? RealRowIndex(NextNode(*this, row + 1)) : node + span;
  int first = node + 1;
  while (first < end && IsRowHidden(first)) ++first;
  if (first < end) HideRows(first, end - 1);
}

void TAdvStringGrid::ExpandNode(int real_row) {
  CloseCellEditor();
  const int row = DisplayRowIndex(real_row);
  if (!IsNodeRow(row) || !IsNodeCollapsed(row)) return;
  TCellGraphic& node = *GetCellGraphicObject(0, row);
  node.CellBoolean = false;
  const int end = node.CellIndex == 0 ? NextNode(*this, row + 1) : row + 1;
  int last = RealRowIndex(end) - 1;
  if (node.CellIndex > 0) last = std::min(last, RealRowIndex(row) + node.CellIndex - 1);
  ShowRows(RealRowIndex(row) + 1, last);
  for (int inner = row + 1; inner < GetRowCount() && RealRowIndex(inner) <= last; ++inner) {
    if (IsNodeCollapsed(inner)) HideNodeRows(inner);
  }
  RepaintCell(0, row);
}

// For the lines of the tree: 0 none, 1 the last row of its group, 2 more follow.
int TAdvStringGrid::GetNodeLineKind(int row) const {
  if (IsNodeRow(row)) return 0;
  if (row == GetRowCount() - FixedFooters - 1) return 1;
  int node = row;
  while (node >= GetFixedRows() && !IsNodeRow(node)) --node;
  if (node < GetFixedRows()) return 0;
  return row - node + 1 == GetNodeSpan(node) && !IsNodeCollapsed(node) ? 1 : 2;
}

int TAdvStringGrid::GetRowIndent(int row) {
  const TCellProperties* cell = HasNodeRows() ? FindCellProperties(0, row) : nullptr;
  return cell ? cell->NodeLevel * 16 : 0;
}

}  // namespace quillbox
