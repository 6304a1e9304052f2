#include <algorithm>
#include <cstdlib>

#include "platform/ui/forms.h"
#include "platform/ui/grids.h"

// Keys and mouse.
namespace quillbox {

namespace {
constexpr int kBorderReach = 3;    // pixels on each side of a border that can be grabbed
constexpr int kSmallestSized = 4;  // so that the border can be found again
constexpr int kScrollTimer = 1;
constexpr int kScrollPeriod = 60;
}  // namespace

unsigned TCustomGrid::WantedKeys() const { return kWantArrows | (HasOption(goTabs) ? kWantTab : 0u); }

// ---- Keys ----

void TCustomGrid::KeyDown(int& key, TShiftState shift) {
  TCustomControl::KeyDown(key, shift);
  if (key == 0) return;
  if (key == vkTab) {
    if (HasOption(goTabs) && !shift.ctrl && !shift.alt) MoveByTab(shift.shift);
  } else if (key == vkF2) {
    if (HasOption(goEditing)) ShowEditor();
  } else {
    MoveByKey(key, shift);
  }
}

void TCustomGrid::MoveByKey(int key, TShiftState shift) {
  const TGridCoord first{fixed_cols_, fixed_rows_}, last{cols_.Count() - 1, rows_.Count() - 1};
  const bool whole_rows = HasOption(goRowSelect);
  const int page = std::max(1, VisibleRowCount());
  const TGridRect here = CellSpan(current_.x, current_.y);
  TGridCoord to = current_;
  int left = left_col_;
  switch (key) {
    case vkUp: --to.y; break;
    case vkDown: to.y = here.bottom + 1; break;
    case vkLeft: whole_rows ? --left : --to.x; break;
    case vkRight: whole_rows ? ++left : to.x = here.right + 1; break;
    case vkPageUp: to.y = shift.ctrl ? first.y : to.y - page; break;
    case vkPageDown: to.y = shift.ctrl ? last.y : to.y + page; break;
    case vkHome:
      whole_rows ? left = first.x : to.x = first.x;
      if (shift.ctrl) to.y = first.y;
      break;
    case vkEnd:
      whole_rows ? left = last.x : to.x = last.x;
      if (shift.ctrl) to.y = last.y;
      break;
    default: return;
  }
  if (left != left_col_) SetLeftCol(left);
  to = {std::clamp(to.x, std::min(first.x, current_.x), last.x),
        std::clamp(to.y, std::min(first.y, current_.y), last.y)};
  if (here.Contains(to.x, to.y)) return;
  const bool paging = key == vkPageUp || key == vkPageDown;
  // A page keeps the current cell at its place on the screen.
  if (paging && !shift.ctrl) SetTopRow(top_row_ + (key == vkPageUp ? -page : page));
  FocusCell(to.x, to.y, !shift.shift);
}

void TCustomGrid::MoveByTab(bool back) {
  const TGridCoord first{fixed_cols_, fixed_rows_}, last{cols_.Count() - 1, rows_.Count() - 1};
  TGridCoord to = current_;
  const bool whole_rows = HasOption(goRowSelect);
  if (back) {
    if (--to.x < first.x || whole_rows) {
      to.x = whole_rows ? current_.x : last.x;
      if (--to.y < first.y) to.y = last.y;
    }
  } else if ((to.x = CellSpan(to.x, to.y).right + 1) > last.x || whole_rows) {
    to.x = whole_rows ? current_.x : first.x;
    if (++to.y > last.y) to.y = first.y;
  }
  FocusCell(to.x, to.y, true);
}

void TCustomGrid::WMChar(TKeyMessage& m) {
  const char c = static_cast<char>(m.key);
  if (HasOption(goEditing) && (c == vkBack || static_cast<unsigned char>(c) >= ' ') && !m.shift.ctrl) {
    ShowEditorChar(c);
    m.handled = true;
    return;
  }
  TCustomControl::WMChar(m);
}

void TCustomGrid::KeyPress(char& key) {
  TCustomControl::KeyPress(key);
  if (key != vkReturn || !HasOption(goEditing) || HasOption(goAlwaysShowEditor)) return;
  if (editor_mode_)
    HideEditor();
  else
    ShowEditor();
  key = 0;
}

// ---- Borders ----

void TCustomGrid::CalcSizingState(int x, int y, TGridState& state, int& index, int& sizing_pos,
                                  int& sizing_offset) {
  state = TGridState::Normal;
  const auto border = [](const AxisSizes& sizes, int at, int start, int item, int& found, int& edge) {
    if (item < sizes.Count() && start + sizes.Size(item) - at <= kBorderReach) {
      found = item;
      edge = start + sizes.Size(item);
      return true;
    }
    if (item > 0 && at - start < kBorderReach) {
      found = item - 1;
      edge = start - sizes.GetGap();
      return true;
    }
    return false;
  };
  int edge = 0;
  if (HasOption(goColSizing) && y < rows_.Start(fixed_rows_)) {
    const int col = ColAt(x);
    const bool first_scrolled = col == left_col_ && left_col_ > fixed_cols_;  // what ends there is out of view
    if (border(cols_, x, ColLeft(col), col, index, edge) && !(first_scrolled && index < col)) {
      state = TGridState::ColSizing;
      sizing_pos = edge;
      sizing_offset = edge - x;
      return;
    }
  }
  if (HasOption(goRowSizing) && x < cols_.Start(fixed_cols_)) {
    const int row = RowAt(y);
    const bool first_scrolled = row == top_row_ && top_row_ > fixed_rows_;
    if (border(rows_, y, RowTop(row), row, index, edge) && !(first_scrolled && index < row)) {
      state = TGridState::RowSizing;
      sizing_pos = edge;
      sizing_offset = edge - y;
    }
  }
}

TCursor TCustomGrid::CursorAt(TPoint p) {
  TGridState state = grid_state_;
  if (state == TGridState::Normal) {
    int index = 0, pos = 0, offset = 0;
    CalcSizingState(p.x, p.y, state, index, pos, offset);
  }
  if (state == TGridState::ColSizing) return crHSplit;
  if (state == TGridState::RowSizing) return crVSplit;
  return TCustomControl::CursorAt(p);
}

// ---- Mouse ----

void TCustomGrid::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  const TRef<TCustomGrid> alive(this);
  FocusIfPossible();
  TCustomControl::MouseDown(button, shift, x, y);
  if (!alive || button != mbLeft || shift.double_click) return;
  drag_point_ = {x, y};
  CalcSizingState(x, y, grid_state_, sizing_index_, sizing_pos_, sizing_offset_);
  if (grid_state_ != TGridState::Normal) {
    InvalidateOverlay();
    return;
  }
  const TGridCoord cell = MouseToCell(x, y);
  if (cell.x < 0 || cell.y < 0) return;
  if (cell.x >= fixed_cols_ && cell.y >= fixed_rows_) {
    const bool second_click =
        CellSpan(cell.x, cell.y).Contains(current_.x, current_.y) && current_ == anchor_ && !outside_selection_;
    if (HasOption(goEditing) && second_click && !shift.shift) {
      ShowEditor();
      return;
    }
    grid_state_ = TGridState::Selecting;
    SetTimer(kScrollTimer, kScrollPeriod);
    dragged_to_ = cell;
    MoveColRow(cell.x, cell.y, !shift.shift, true);
  } else if (HasOption(goColMoving) && cell.y < fixed_rows_ && cell.x >= fixed_cols_) {
    move_from_ = move_to_ = cell.x;
    grid_state_ = TGridState::ColMoving;
  } else if (HasOption(goRowMoving) && cell.x < fixed_cols_ && cell.y >= fixed_rows_) {
    move_from_ = move_to_ = cell.y;
    grid_state_ = TGridState::RowMoving;
  }
  if (grid_state_ == TGridState::ColMoving || grid_state_ == TGridState::RowMoving) {
    SetTimer(kScrollTimer, kScrollPeriod);
  }
}

void TCustomGrid::MouseMove(TShiftState shift, int x, int y) {
  drag_point_ = {x, y};
  switch (grid_state_) {
    case TGridState::Selecting: DragSelection({x, y}); break;
    case TGridState::ColSizing:
      sizing_pos_ = x + sizing_offset_;
      InvalidateOverlay();
      break;
    case TGridState::RowSizing:
      sizing_pos_ = y + sizing_offset_;
      InvalidateOverlay();
      break;
    case TGridState::ColMoving:
    case TGridState::RowMoving: DragMove({x, y}); break;
    case TGridState::Normal: break;
  }
  TCustomControl::MouseMove(shift, x, y);
}

// The selection follows the pointer over the cells in view; the timer brings more.
void TCustomGrid::DragSelection(TPoint p) {
  const TRect client = ClientRect();
  const int col = std::clamp(ColAt(std::clamp(p.x, ColLeft(left_col_), std::max(0, client.right - 1))), left_col_,
                             cols_.Count() - 1);
  const int row = std::clamp(RowAt(std::clamp(p.y, RowTop(top_row_), std::max(0, client.bottom - 1))), top_row_,
                             rows_.Count() - 1);
  if (TGridCoord{col, row} == dragged_to_) return;  // a cell that has refused is not asked again
  dragged_to_ = {col, row};
  if (!CellSpan(col, row).Contains(current_.x, current_.y)) MoveColRow(col, row, false, false);
}

void TCustomGrid::DragMove(TPoint p) {
  const bool column = grid_state_ == TGridState::ColMoving;
  const int first = column ? left_col_ : top_row_;
  const int last = (column ? cols_.Count() : rows_.Count()) - 1;
  const int to =
      std::clamp(column ? ColAt(std::max(p.x, ColLeft(first))) : RowAt(std::max(p.y, RowTop(first))), first, last);
  if (to == move_to_) return;
  move_to_ = to;
  InvalidateOverlay();
}

// One step towards a pointer that was dragged outside of the scrollable cells.
void TCustomGrid::StepOutside() {
  const TRect client = ClientRect();
  const auto direction = [](int at, int from, int to) { return at < from ? -1 : at >= to ? 1 : 0; };
  const int across = grid_state_ == TGridState::RowMoving || HasOption(goRowSelect)
                         ? 0
                         : direction(drag_point_.x, ColLeft(left_col_), client.right);
  const int down =
      grid_state_ == TGridState::ColMoving ? 0 : direction(drag_point_.y, RowTop(top_row_), client.bottom);
  if (across == 0 && down == 0) return;
  ScrollView(left_col_ + across, top_row_ + down);
  if (grid_state_ == TGridState::Selecting)
    DragSelection(drag_point_);
  else
    DragMove(drag_point_);
}

void TCustomGrid::WMTimer(int id) {
  if (id == kScrollTimer && grid_state_ != TGridState::Normal) StepOutside();
}

void TCustomGrid::EndDrag() {
  grid_state_ = TGridState::Normal;
  dragged_to_ = {};
  KillTimer(kScrollTimer);
  InvalidateOverlay();
}

void TCustomGrid::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  const TGridState state = grid_state_;
  if (button == mbLeft && state != TGridState::Normal) {
    MouseMove(shift, x, y);
    EndDrag();
    if (state == TGridState::ColSizing) {
      SetColWidth(sizing_index_, std::max(kSmallestSized, sizing_pos_ - ColLeft(sizing_index_)));
    } else if (state == TGridState::RowSizing) {
      SetRowHeight(sizing_index_, std::max(kSmallestSized, sizing_pos_ - RowTop(sizing_index_)));
    } else if (state == TGridState::ColMoving) {
      MoveColumn(move_from_, move_to_);
    } else if (state == TGridState::RowMoving) {
      MoveRow(move_from_, move_to_);
    }
  }
  TCustomControl::MouseUp(button, shift, x, y);
}

void TCustomGrid::DblClick() { TCustomControl::DblClick(); }

}  // namespace quillbox
