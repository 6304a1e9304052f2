#include "controls/grid/adv_util.h"
#include "controls/grid/parts.h"
#include "platform/base/scope_guards.h"

// The release of the left button, double clicks, the right button.
namespace quillbox {

void GridMouse::ReleasePressed() {
  if (pressed_control_ == TGridCoord{}) return;
  const TGridCoord cell = std::exchange(pressed_control_, {});
  grid_.RepaintCell(grid_.RealColumn(cell.x), cell.y);
}

void GridMouse::DropDown(TCustomComboBox& combo) {
  if (pressing_)
    drop_on_release_ = &combo;
  else
    combo.SetDroppedDown(true);
}

void GridMouse::EndOwnClick(TPoint p) {
  if (std::exchange(click_due_, false) && grid_.ClientRect().Contains(p)) grid_.Click();
}

void GridMouse::LeftUp(TMouseMessage& m) {
  const TRef<TAdvStringGrid> alive(&grid_);
  ReleasePressed();
  pressing_ = false;
  PartsOf(grid_).editing.caret_request.reset();
  zone_anchor_ = -1;
  pressed_zone_ = Zone::None;
  if (!pressed_heading_.Empty()) {
    pressed_heading_ = {};
    grid_.InvalidateOverlay();
  }
  if (fixed_column_x_ >= 0) {
    grid_.SetMouseCapture(false);
    grid_.SetColWidth(0, std::max(1, std::exchange(fixed_column_x_, -1)));
    grid_.InvalidateOverlay();
    return;
  }
  if (pressed_button_ != TGridCoord{}) {
    const TGridCoord cell = std::exchange(pressed_button_, {});
    const int col = grid_.RealColumn(cell.x);
    if (TCellGraphic* button = grid_.GetCellGraphic(col, cell.y)) button->CellBoolean = false;
    grid_.RepaintCell(col, cell.y);
    grid_.SetMouseCapture(false);
    if (grid_.OnButtonClick) grid_.OnButtonClick(&grid_, col, cell.y);
    if (alive) EndOwnClick(m.Pos());
    return;
  }
  EndOwnClick(m.Pos());
  if (!alive) return;
  const TGridState state = grid_.grid_state_;
  const bool moved =
      (state == TGridState::ColMoving || state == TGridState::RowMoving) && grid_.move_from_ != grid_.move_to_;
  EndSizing(m);
  if (!alive) return;
  drag_marks_.Hide();  // only now: the release is a last move, too
  if (const auto combo = std::exchange(drop_on_release_, {}); combo && combo->GetVisible()) DropDown(*combo);
  const TGridCoord cell = CellAt(m.Pos());
  SelectPressedRows(cell);
  if (std::exchange(paste_on_release_, false)) {
    const ScopedValue permitted(  // unless a cell is refused, whether the grid is edited or not
        grid_.MouseActions.RangeSelectAndEdit, true);
    PartsOf(grid_).clipboard.Paste();
  }
  const bool one_cell = state == TGridState::Selecting && grid_.current_ == grid_.anchor_;
  if (one_cell && grid_.Navigation.AlwaysEdit) grid_.ShowEditor();
  if (cell != TGridCoord{}) SortByClick(m, cell, moved);
}

// The platform's grid ends what it has begun; a size changes here.
void GridMouse::EndSizing(TMouseMessage& m) {
  GridView& view = PartsOf(grid_).view;
  const TRef<TAdvStringGrid> alive(&grid_);
  const TGridState state = grid_.grid_state_;
  const int index = grid_.sizing_index_;
  if (state == TGridState::ColSizing) view.sizing = {index, -1, grid_.GetColWidth(index)};
  if (state == TGridState::RowSizing) view.sizing = {-1, index, grid_.GetRowHeight(index)};
  sizing_ends_ = state == TGridState::ColSizing || state == TGridState::RowSizing;
  grid_.TBaseGrid::WMLButtonUp(m);
  if (!alive) return;
  view.widths_changed = view.widths_changed || sizing_ends_;
  sizing_ends_ = false;
  view.sizing = {};
}

void GridMouse::SelectPressedRows(TGridCoord cell) {
  disjunct_drag_ = false;
  if (!std::exchange(pressed_data_, false)) return;
  GridSelection& selection = PartsOf(grid_).selection;
  selection.TakeOverRange(false);
  const int row = std::exchange(row_to_clear_, -1);
  if (row >= 0 && cell.y == row) selection.SetRow(row, false);
}

void GridMouse::SortByClick(TMouseMessage& m, TGridCoord cell, bool moved) {
  const int col = grid_.RealColumn(cell.x), row = cell.y;
  const TSortSettings& settings = grid_.SortSettings;
  if (moved || PartsOf(grid_).view.widths_changed) return;
  if (cell.x < grid_.GetFixedCols() && !settings.FixedCols) return;
  bool state = false;
  if (grid_.OnCheckBoxMouseUp && grid_.GetCheckBoxState(col, row, state)) {
    grid_.OnCheckBoxMouseUp(&grid_, col, row, state);
  }
  if (grid_.OnRadioMouseUp && grid_.IsRadioCell(col, row)) {
    grid_.OnRadioMouseUp(&grid_, col, row, grid_.ChosenRadioOption(col, row));
  }
  if (std::exchange(sized_by_double_click_, false)) return;
  if (!settings.Show || row != settings.GetRow() || row >= grid_.GetFixedRows() || CellAt(press_).y != row ||
      grid_.GetRowCount() <= 2) {
    return;
  }
  if (grid_.HasOption(goColSizing) && NearBorder(m.Pos(), cell)) return;
  if (grid_.HasFilterButton(col) && grid_.GetMergedCellRect(col, row).right - m.x < 16) return;
  bool sort = true;
  if (grid_.OnCanSort) grid_.OnCanSort(&grid_, col, sort);
  if (sort) ClickSort(col, m.shift.shift);
}

void GridMouse::ClickSort(int col, bool extend) {
  grid_.CloseCellEditor();
  const WaitCursor wait;
  TSortSettings& settings = grid_.SortSettings;
  TSortIndexList& list = PartsOf(grid_).sort_indexes;
  if (settings.AutoColumnMerge) {
    for (int c = 0; c < grid_.RealColCount(); ++c) grid_.SplitColumnCells(c);
  }
  if (settings.IndexShow) {
    const int place = list.FindSortIndex(col);
    if (place >= 0 && (extend || list.Count() == 1)) {
      list.ToggleSortIndex(col);
    } else {
      if (!extend) list.Clear();
      list.AddSortIndex(col, true);
    }
    settings.Column = col;
    grid_.SortRowsIndexed();
  } else {
    settings.Direction = settings.Column == col && settings.Direction == sdAscending ? sdDescending : sdAscending;
    settings.Column = col;
    if (grid_.HasNodeRows())
      grid_.SortRowsWithinNodes();
    else
      grid_.SortRows();
  }
  if (settings.AutoColumnMerge) {
    for (int c = grid_.GetFixedCols(); c < grid_.RealColCount(); ++c) {
      grid_.MergeEqualCellsInColumn(c, c == grid_.GetFixedCols());
    }
  }
  // What comes first now is what was asked for, not where the current row has gone.
  grid_.SetTopRow(grid_.GetFixedRows());
  if (grid_.OnClickSort) grid_.OnClickSort(&grid_, settings.Column);
}

// On a border in the headings: the column left of it takes the width of its texts.
void GridMouse::DoubleClick(TMouseMessage& m) {
  pressing_ = true;
  const TGridCoord cell = CellAt(m.Pos());
  if (cell.y == 0 && grid_.HasOption(goColSizing)) {
    const TRect rect = grid_.GetMergedCellRect(grid_.RealColumn(cell.x), 0);
    const bool at_left = m.x - rect.left < 4;
    sized_by_double_click_ = at_left;
    int col = -1;
    if (at_left && cell.x - 1 >= grid_.GetFixedCols())
      col = cell.x - 1;
    else if (rect.right - m.x < 4 && cell.x >= grid_.GetFixedCols())
      col = cell.x;
    if (col >= 0) {
      sized_by_double_click_ = true;
      grid_.AutoSizeColumn(col);
      if (grid_.OnEndColumnSize) grid_.OnEndColumnSize(&grid_, grid_.RealColumn(col));
      return;
    }
  }
  const TRef<TAdvStringGrid> alive(&grid_);
  grid_.TBaseGrid::WMLButtonDblClk(m);
  if (!alive || cell == TGridCoord{}) return;
  const int col = grid_.RealColumn(cell.x);
  if (grid_.OnDblClickCell) grid_.OnDblClickCell(&grid_, cell.y, col);
  if (alive && grid_.MouseActions.RangeSelectAndEdit && grid_.CanEditCell(col, cell.y)) {
    grid_.SetOptions(grid_.GetOptions() | goEditing);
    grid_.ShowEditor();
  }
}

void GridMouse::RightDown(TMouseMessage& m) {
  if (GridWheel& wheel = PartsOf(grid_).wheel; wheel.Panning()) wheel.StopPan();
  const TRef<TAdvStringGrid> alive(&grid_);
  grid_.TBaseGrid::WMRButtonDown(m);
  const TGridCoord cell = alive ? CellAt(m.Pos()) : TGridCoord{};
  if (cell == TGridCoord{}) return;
  const int col = grid_.RealColumn(cell.x);
  if (grid_.OnRightClickCell) grid_.OnRightClickCell(&grid_, cell.y, col);
  if (alive && grid_.URLShow && grid_.URLEdit && IsURL(grid_.GetCellText(col, cell.y))) {
    grid_.MoveColRow(cell.x, cell.y, true, true);
    grid_.ShowEditor();
  }
}

bool GridMouse::Up(TMouseButton button, TShiftState shift, int x, int y) {
  const TGridState state = grid_.grid_state_;
  if ((state == TGridState::ColSizing && x > grid_.GetWidth()) ||
      (state == TGridState::RowSizing && y > grid_.GetHeight())) {
    grid_.EndDrag();  // dragged out of the window: nothing changes
    return false;
  }
  const TGridCoord cell = CellAt({x, y});
  if (grid_.MouseActions.DisjunctCellSelect && button == mbLeft && cell != TGridCoord{} && !IsHeading(cell)) {
    GridSelection& selection = PartsOf(grid_).selection;
    if (!shift.ctrl) selection.ClearCells();
    selection.SetCell(ShownCol(cell.x), cell.y, !shift.ctrl || !selection.Cell(ShownCol(cell.x), cell.y));
    const TGridRect range = grid_.GetSelection();
    if (range.left != range.right || range.top != range.bottom) {
      for (int row = range.top; row <= range.bottom; ++row) {
        for (int col = range.left; col <= range.right; ++col) selection.SetCell(ShownCol(col), row, true);
      }
    }
  }
  return !(button == mbRight && state == TGridState::ColMoving);
}

// A column has moved: what knows it by its number follows.
void TAdvStringGrid::ColumnMoved(int from, int to) {
  const int real_from = RealColIndex(from), real_to = RealColIndex(to);
  parts_->structure.MoveColumnCells(RealCol(real_from), RealCol(real_to));
  const auto followed = [&](int col) {
    if (col == real_from) return real_to;
    if (real_from < col && col <= real_to) return col - 1;
    if (real_to <= col && col < real_from) return col + 1;
    return col;
  };
  parts_->view.ColumnsRearranged(followed);
  SortSettings.Column = followed(SortSettings.Column);
  TSortIndexList& list = parts_->sort_indexes;
  for (int i = 0; i < list.Count(); ++i) {
    list.Set(i, static_cast<int>((static_cast<unsigned>(list.Get(i)) & 0x80000000u) |
                                 static_cast<unsigned>(followed(list.Column(i)))));
  }
  TDrawGrid::ColumnMoved(real_from, real_to);
}

void TAdvStringGrid::RowMoved(int from, int to) {
  parts_->structure.MoveRowCells(from, to);
  TDrawGrid::RowMoved(from, to);
}

}  // namespace quillbox
