#include "controls/grid/adv_util.h"
#include "controls/grid/feedback/pointers.h"
#include "controls/grid/parts.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"

// The pointer over the grid: cursors, links, hints, what is being dragged.
namespace quillbox {

void GridMouse::Move(TShiftState shift, int x, int y) {
  pointer_ = {x, y};
  if (fixed_column_x_ >= 0) {
    fixed_column_x_ = x;
    grid_.InvalidateOverlay();
    return;
  }
  if (zone_anchor_ >= 0) {
    DragZone(pointer_);
    return;
  }
  if (grid_.grid_state_ == TGridState::Normal) FollowLink(pointer_);
  const TGridCoord cell = CellAt(pointer_);
  if (hint_cell_ != TGridCoord{} && hint_cell_ != cell) {
    Application().CancelHint();
    HideMarkupHint();
    hint_cell_ = {};
  }
  const TGridRect selected = grid_.GetSelection();
  grid_.TBaseGrid::MouseMove(shift, x, y);
  if (grid_.MouseActions.RangeSelectAndEdit && grid_.grid_state_ == TGridState::Selecting) {
    grid_.SetOptions(grid_.GetOptions() & ~goEditing);
  }
  ShowDragMarks();
  if (grid_.SelectionRectangle && grid_.GetSelection() != selected) {
    grid_.RepaintRect(selected);
    grid_.RepaintRect(grid_.GetSelection());
  }
}

void GridMouse::ShowDragMarks() {
  const bool column = grid_.grid_state_ == TGridState::ColMoving;
  if (!grid_.EnhRowColMove || pointer_ == press_ || (!column && grid_.grid_state_ != TGridState::RowMoving))
    return drag_marks_.Hide();
  const int from = grid_.move_from_, to = grid_.move_to_;
  const TGridCoord heading = column ? TGridCoord{grid_.RealColumn(from), 0} : TGridCoord{grid_.RealColumn(0), from};
  const TPoint corner = pointer_ - grab_offset_, size = grid_.GetMergedCellSize(heading.x, heading.y);
  drag_marks_.ShowHeading(grid_.PlainCellText(heading.x, heading.y),
                          TRect::Sized(corner.x, corner.y, size.x, size.y));
  if (to == from) return drag_marks_.HideArrows();
  const int before = to > from ? to + 1 : to;  // it will stand before this one
  if (column)
    drag_marks_.ShowArrows({grid_.ColLeft(before), 0}, {grid_.ColLeft(before), grid_.FixedRowsHeight()});
  else
    drag_marks_.ShowArrows({0, grid_.RowTop(before)}, {grid_.FixedColsWidth(), grid_.RowTop(before)});
}

void GridMouse::FollowLink(TPoint p) {
  const TGridCoord cell = CellAt(p);
  std::string anchor;
  if (cell != TGridCoord{}) anchor = HitText(cell, p).anchor;
  if (anchor == anchor_) return;
  const int col = grid_.RealColumn(cell.x);
  if (anchor.empty()) {
    if (grid_.OnAnchorExit) grid_.OnAnchorExit(&grid_, cell.y, col, anchor);
  } else if (grid_.OnAnchorEnter) {
    grid_.OnAnchorEnter(&grid_, cell.y, col, anchor);
  }
  anchor_ = anchor;
}

TCursor GridMouse::CursorAt(TPoint p) {
  if (fixed_column_x_ >= 0 || OnFixedColumnBorder(p)) return crHSplit;
  if (const GridWheel& wheel = PartsOf(grid_).wheel; wheel.Panning()) return PanCursor(wheel.PanDirection(p));
  const TGridState state = grid_.grid_state_;
  if (grid_.EnhRowColMove && (state == TGridState::ColMoving || state == TGridState::RowMoving)) return crDrag;
  switch (state == TGridState::Normal ? ZoneAt(p) : Zone::None) {
    case Zone::Column: return ColumnSelectCursor();
    case Zone::Row: return RowSelectCursor();
    case Zone::All:
    case Zone::Resizer: return SelectAllCursor();
    case Zone::None: break;
  }
  if (!anchor_.empty()) return crHandPoint;
  return grid_.TBaseGrid::CursorAt(p);
}

// ---- Hints ----

std::string GridMouse::HintText(TGridCoord cell, THintInfo& info) const {
  const int col = grid_.RealColumn(cell.x), row = cell.y;
  const TRect rect = grid_.GetMergedCellRect(col, row);
  info.pos = {rect.left, rect.bottom + 6};
  std::string text = info.text;
  if (grid_.AnchorHint) {
    const HtmlResult hit = HitText(cell, pointer_);
    if (hit.hit && hit.control_type.empty()) {
      text = hit.anchor;
      if (grid_.OnAnchorHint) grid_.OnAnchorHint(&grid_, row, col, text);
    }
  }
  std::string comment;
  if (grid_.GetCommentText(col, row, comment)) {
    text = comment;
    info.pos = {rect.right, rect.top};
  }
  if (!grid_.IsFixedCell(cell.x, row) && !grid_.IsPasswordCellAt(col, row)) {
    TPoint extent;
    if (grid_.HintShowLargeText) grid_.GetCellTextExtent(cell.x, row, false, extent);
    if (grid_.HintShowCells || extent.x > rect.Width()) {
      text = grid_.HTMLHint ? grid_.GetCellText(col, row) : grid_.PlainCellText(col, row);
      info.pos = {rect.left, rect.top};
    }
  }
  return text;
}

void GridMouse::Hint(THintInfo& info) {
  info.color = grid_.HintColor;
  const TGridCoord cell = CellAt(pointer_);
  if (cell == TGridCoord{}) return;
  hint_cell_ = cell;
  const int col = grid_.RealColumn(cell.x);
  info.text = HintText(cell, info);
  grid_.DoGridHint(col, cell.y, info.text);
  const bool plain_cell = info.text == grid_.PlainCellText(col, cell.y);
  info.html = !plain_cell && CellTextKind(info.text, true) == TextKind::Html;
  if (info.html) {
    info.can_show = false;
    markup_hint_ = info.text;
    markup_hint_place_ = info.pos;
    grid_.InvalidateOverlay();
  }
  info.pos = grid_.ClientToScreen(info.pos);
  info.cursor_rect = grid_.GetMergedCellRect(col, cell.y);
}

void GridMouse::HideMarkupHint() {
  if (markup_hint_.empty()) return;
  markup_hint_.clear();
  grid_.InvalidateOverlay();
}

// ---- Drawn above the cells ----

std::string GridMouse::SizingText() const {
  if (!grid_.HintShowSizing) return {};
  if (fixed_column_x_ >= 0) return "cw=<b>" + IntToStr(fixed_column_x_) + "</b>";
  const int index = grid_.sizing_index_;
  if (grid_.grid_state_ == TGridState::ColSizing) {
    return "cw=<b>" + IntToStr(grid_.sizing_pos_ - grid_.ColLeft(index)) + "</b>";
  }
  if (grid_.grid_state_ == TGridState::RowSizing) {
    return "rh=<b>" + IntToStr(grid_.sizing_pos_ - grid_.RowTop(index)) + "</b>";
  }
  return {};
}

void GridMouse::PaintOverlay(TCanvas& canvas) {
  if (!pressed_heading_.Empty()) {
    TRect rect = pressed_heading_;
    canvas.DrawEdge(rect, esLowered, esNone);
  }
  if (fixed_column_x_ >= 0) {
    canvas.Brush().SetColor(clBtnShadow);
    canvas.FillRect({fixed_column_x_, 0, fixed_column_x_ + 1, grid_.ClientHeight()});
  }
  const auto tag = [&](const std::string& text, TPoint at) {
    canvas.Font().Assign(grid_.Font());
    canvas.Brush().SetColor(grid_.HintColor);
    const HtmlRequest request = RequestWithPictures(grid_);
    HtmlRequest measure = request;
    measure.measure_only = true;
    const HtmlResult size = DrawHtml(canvas, text, {0, 0, 400, 100}, measure);
    const TSize outer{size.width + 9, size.height + 4};
    const TRect box =
        TRect::Sized(std::max(0, std::min(at.x, grid_.ClientWidth() - outer.cx)),
                     std::max(0, std::min(at.y, grid_.ClientHeight() - outer.cy)), outer.cx, outer.cy);
    canvas.Brush().SetColor(grid_.HintColor);
    canvas.FillRect(box);
    canvas.Brush().SetColor(clBtnShadow);
    canvas.FrameRect(box);
    canvas.Brush().SetColor(grid_.HintColor);
    DrawHtml(canvas, text, box.Inflated(-3, -2), request);
  };
  if (!markup_hint_.empty()) tag(markup_hint_, markup_hint_place_);
  const std::string size = SizingText();
  if (!size.empty()) tag(size, {pointer_.x + 12, pointer_.y + 12});
  const std::string& scrolled = PartsOf(grid_).scroll_hint;
  if (!scrolled.empty()) tag(scrolled, grid_.ScreenToClient(GetCursorPos()) + TPoint{10, 0});
}

// ---- Twice a second ----

void GridMouse::Timer() {
  if (!grid_.Hovering && !grid_.EnableBlink) return;
  if (grid_.Hovering && grid_.grid_state_ == TGridState::Normal && Screen().ControlAt(GetCursorPos()) == &grid_) {
    const TGridCoord cell = CellAt(grid_.ScreenToClient(GetCursorPos()));
    if (cell != TGridCoord{} && !IsHeading(cell) && cell != TGridCoord{grid_.GetCol(), grid_.GetRow()}) {
      grid_.FocusIfPossible();
      grid_.MoveColRow(cell.x, cell.y, true, true);
    }
  }
  if (!grid_.EnableBlink) return;
  blink_on_ = !blink_on_;
  const int last_row = std::min(grid_.GetRowCount() - 1, grid_.GetTopRow() + grid_.VisibleRowCount());
  const int last_col = std::min(grid_.GetColCount() - 1, grid_.GetLeftCol() + grid_.VisibleColCount());
  for (int row = 0; row <= last_row; ++row) {
    if (row == grid_.GetFixedRows()) row = grid_.GetTopRow();
    for (int col = 0; col <= last_col; ++col) {
      if (col == grid_.GetFixedCols()) col = grid_.GetLeftCol();
      const int real = grid_.RealColumn(col);
      if (AnsiUpperCase(grid_.GetCellText(real, row)).find("<BLI") != std::string::npos)
        grid_.RepaintCell(real, row);
    }
  }
}

}  // namespace quillbox
