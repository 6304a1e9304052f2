#include <cstdlib>

#include "controls/grid/adv_util.h"
#include "controls/grid/markup/html_markup.h"
#include "controls/grid/parts.h"
#include "platform/base/ansi.h"

// A press of the left button: cells that act by themselves, links, whole columns and
// rows, and what is left to the platform's grid.
namespace quillbox {

namespace {
constexpr int kBorder = 4;  // pixels around a border that belong to it
}

GridMouse::GridMouse(TAdvStringGrid& grid) : grid_(grid), drag_marks_(grid) {}

TGridCoord GridMouse::CellAt(TPoint p) const {
  const TGridCoord cell = grid_.MouseToCell(p.x, p.y);
  if (cell.x < 0 || cell.y < 0) return {};
  const TGridRect span = grid_.CellSpan(cell.x, cell.y);
  return {span.left, span.top};
}

bool GridMouse::IsHeading(TGridCoord cell) const {
  return cell.x < grid_.GetFixedCols() || cell.y < grid_.GetFixedRows();
}

bool GridMouse::NearBorder(TPoint p, TGridCoord cell) const {
  const TRect rect = grid_.GetMergedCellRect(grid_.RealColumn(cell.x), cell.y);
  return p.x - rect.left < kBorder || rect.right - p.x < kBorder;
}

bool GridMouse::OnFixedColumnBorder(TPoint p) const {
  return grid_.MouseActions.SizeFixedCol && grid_.GetFixedCols() > 0 && std::abs(grid_.GetColWidth(0) - p.x) < 3 &&
         CellAt(p) != TGridCoord{};
}

GridMouse::Zone GridMouse::ZoneAt(TPoint p) const {
  const TGridCoord cell = CellAt(p);
  if (cell == TGridCoord{} || !grid_.HasOption(goRangeSelect)) return Zone::None;
  if (grid_.Navigation.AllowSmartClipboard && grid_.SelectionResizer && grid_.SelectionRectangle) {
    const TGridRect selected = grid_.GetSelection();
    const TRect corner = grid_.CellRect(selected.right, selected.bottom);
    if (!corner.Empty() && TRect{corner.right - 4, corner.bottom - 4, corner.right, corner.bottom}.Contains(p)) {
      return Zone::Resizer;
    }
  }
  const bool in_cols = cell.x < grid_.GetFixedCols(), in_rows = cell.y < grid_.GetFixedRows();
  if (!in_cols && !in_rows) return Zone::None;
  if (in_cols && in_rows) return grid_.MouseActions.AllSelect ? Zone::All : Zone::None;
  TGridState state = TGridState::Normal;
  int index = 0, pos = 0, offset = 0;
  grid_.CalcSizingState(p.x, p.y, state, index, pos, offset);
  if (state != TGridState::Normal) return Zone::None;
  if (in_rows) return grid_.MouseActions.ColSelect ? Zone::Column : Zone::None;
  return grid_.MouseActions.RowSelect ? Zone::Row : Zone::None;
}

void GridMouse::LeftDown(TMouseMessage& m) {
  const TPoint p = m.Pos();
  GridParts& parts = PartsOf(grid_);
  if (parts.wheel.Panning()) {
    parts.wheel.StopPan();
    return;
  }
  pressing_ = true;
  click_due_ = false;
  pressed_zone_ = ZoneAt(p);
  if (pressed_zone_ == Zone::Resizer) {
    StartSelectionDrag();
    return;
  }
  parts.keys.ForgetSearch();
  parts.view.widths_changed = sized_by_double_click_ = false;
  HideMarkupHint();
  press_ = pointer_ = p;
  pressed_data_ = false;
  row_to_clear_ = -1;
  const TGridCoord cell = CellAt(p);
  if (cell == TGridCoord{}) {
    grid_.CloseCellEditor();
    grid_.TBaseGrid::WMLButtonDown(m);
    return;
  }
  grab_offset_ = p - grid_.CellRect(cell.x, cell.y).TopLeft();
  if (grid_.MouseActions.CaretPositioning) parts.editing.caret_request = p;
  if (OnFixedColumnBorder(p)) {
    fixed_column_x_ = p.x;
    grid_.SetMouseCapture(true);
    grid_.InvalidateOverlay();
    return;
  }
  const bool heading = IsHeading(cell), fixed = heading || grid_.IsFixedCell(cell.x, cell.y);
  if (fixed) {
    grid_.CloseCellEditor();
    if (grid_.FixedAsButtons && grid_.HasOption(goFixedVertLine) && grid_.HasOption(goFixedHorzLine)) {
      pressed_heading_ = grid_.GetMergedCellRect(grid_.RealColumn(cell.x), cell.y);
      grid_.InvalidateOverlay();
    }
  }
  click_due_ = true;
  if (PressOwnCell(cell, p)) return;
  if (grid_.MouseActions.DisjunctRowSelect && !fixed) {
    pressed_data_ = true;
    if (!m.shift.ctrl) {
      parts.selection.ClearRows();
      disjunct_drag_ = true;
    } else if (parts.selection.Row(cell.y)) {
      row_to_clear_ = cell.y;
    }
  }
  if (PressAnchor(cell, p) || SelectZone(cell) || (!fixed && PressCheck(cell))) return;
  PressText(m, cell, fixed && !heading);
}

// The square at the corner of the selection: the copied cells fill what it is dragged over.
void GridMouse::StartSelectionDrag() {
  PartsOf(grid_).clipboard.Copy();
  paste_on_release_ = true;
  const TGridRect selected = grid_.GetSelection();
  grid_.anchor_ = {selected.left, selected.top};
  grid_.current_ = {selected.right, selected.bottom};
  grid_.grid_state_ = TGridState::Selecting;
  grid_.SetMouseCapture(true);
}

bool GridMouse::PressOwnCell(TGridCoord cell, TPoint p) {
  const int col = grid_.RealColumn(cell.x), row = cell.y;
  const bool in_tree = cell.x == 0 && row >= grid_.GetFixedRows();
  if (in_tree && grid_.IsNodeRow(row)) {
    const bool collapsed = grid_.IsNodeCollapsed(row);
    const int real = grid_.RealRowIndex(row);
    if (collapsed)
      grid_.ExpandNode(real);
    else
      grid_.CollapseNode(real);
    const TEvent<int, int>& event = collapsed ? grid_.OnExpandNode : grid_.OnContractNode;
    if (event) event(&grid_, row, real);
    grid_.SetRow(row);
    return true;
  }
  if (!IsHeading(cell) && grid_.IsRadioCell(col, row) && grid_.CanEditCell(col, row)) {
    grid_.CloseCellEditor();
    RadioClick(cell, p);
    return true;
  }
  if (in_tree && grid_.HasNodeRows()) return true;
  if (!grid_.IsButtonCell(col, row)) return false;
  grid_.CloseCellEditor();
  grid_.SetSelection({cell.x, row, cell.x, row});
  if (grid_.GetButtonRect(cell.x, row).Contains(p)) {
    grid_.GetCellGraphic(col, row)->CellBoolean = true;
    pressed_button_ = cell;
    grid_.SetMouseCapture(true);
    grid_.RepaintCell(col, row);
  }
  if (grid_.OnClickCell) grid_.OnClickCell(&grid_, row, col);
  return true;
}

// The options stand side by side or below each other; each owns its stretch.
void GridMouse::RadioClick(TGridCoord cell, TPoint p) {
  const int col = grid_.RealColumn(cell.x), row = cell.y;
  const TStringList* options = grid_.GetRadioOptions(col, row);
  TCellGraphic& group = *grid_.GetCellGraphic(col, row);
  grid_.MoveColRow(cell.x, row, true, true);
  if (!options) return;
  const TRect rect = grid_.GetMergedCellRect(col, row);
  const int glyph = grid_.ControlLook.ControlStyle >= csWinXP ? 16 : static_cast<int>(grid_.ControlLook.RadioSize);
  TCanvas& canvas = grid_.Canvas();
  canvas.Font().Assign(grid_.Font());
  const int at = group.CellBoolean ? p.x - rect.left : p.y - rect.top;
  int end = 0;
  for (int i = 0; i < options->GetCount(); ++i) {
    const int start = end;
    end += group.CellBoolean ? canvas.TextWidth(options->Text(i)) + glyph + 2
                             : std::max(glyph, canvas.TextHeight("gh"));
    if (at <= start || at >= end) continue;
    if (group.CellIndex >= 0)
      group.CellIndex = i;
    else
      grid_.SetCellText(col, row, options->Text(i));
    grid_.RepaintCell(col, row);
    if (grid_.OnRadioClick) grid_.OnRadioClick(&grid_, col, row, i);
    return;
  }
}

// ---- Links and controls inside texts ----

HtmlResult GridMouse::HitText(TGridCoord cell, TPoint p) const {
  const int col = grid_.RealColumn(cell.x), row = cell.y;
  const std::string text = grid_.GetCellText(col, row);
  HtmlResult result;
  if (CellTextKind(text, grid_.EnableHTML) != TextKind::Html) {
    result.hit = grid_.URLShow && IsURL(text);
    if (result.hit) result.anchor = text;
    return result;
  }
  TCanvas& canvas = grid_.Canvas();
  canvas.Font().Assign(grid_.Font());
  TGridDrawState state = 0;
  TAlignment halign = taLeftJustify;
  TVAlignment valign = vtaTop;
  bool wrap = false;
  grid_.GetCellColors(cell.x, row, state, false, false, true, canvas.Brush(), canvas.Font(), halign, valign, wrap);
  TRect rect = grid_.GetMergedCellRect(col, row);
  rect.left +=
      grid_.TextOffset.x + 1 + (grid_.IsCheckBoxCell(col, row) ? static_cast<int>(grid_.ControlLook.CheckSize) : 0);
  rect.top += grid_.TextOffset.y + 1;
  rect.right -= 3;  // as it is painted, so that lines end at the same words
  HtmlRequest request = RequestWithPictures(grid_);
  request.hit = p;
  request.hit_test_only = true;
  request.word_wrap = !grid_.EnhTextSize;
  return DrawHtml(canvas, text, rect, request);
}

bool GridMouse::PressAnchor(TGridCoord cell, TPoint p) {
  const int col = grid_.RealColumn(cell.x), row = cell.y;
  const HtmlResult hit = HitText(cell, p);
  if (!hit.hit || hit.anchor.empty()) return false;
  if (!hit.control_type.empty()) {
    PressControl(cell, hit);
    return true;
  }
  bool follow = true;
  if (grid_.OnAnchorClick) grid_.OnAnchorClick(&grid_, row, col, hit.anchor, follow);
  if (!follow) return true;
  TPoint target;
  if (AnsiUpperCase(hit.anchor).find("CELL://") == std::string::npos) {
    OpenAddress(hit.anchor);  // web and mail addresses only
  } else if (ParseCellRef(hit.anchor.substr(7), target) &&
             TGridRect{0, 0, grid_.GetColCount() - 1, grid_.GetRowCount() - 1}.Contains(target.x, target.y)) {
    grid_.MoveColRow(target.x, target.y, true, true);
  }
  return true;
}

void GridMouse::PressControl(TGridCoord cell, const HtmlResult& hit) {
  const int col = grid_.RealColumn(cell.x), row = cell.y;
  grid_.ControlEditDone();
  if (hit.control_type == "BUTTON") {
    pressed_control_ = cell;
    grid_.RepaintCell(col, row);
  } else if (hit.control_type == "CHECK") {
    std::string text = grid_.StoredText(col, row);
    if (SetHtmlControlValue(text, hit.control_id, hit.control_value == "TRUE" ? "FALSE" : "TRUE")) {
      grid_.SetCellText(col, row, text);
    }
  }
  if (grid_.OnControlClick) {
    grid_.OnControlClick(&grid_, row, col, hit.control_id, hit.control_type, hit.control_value);
  }
  PartsOf(grid_).markup_controls.Open({col, row}, hit);
}

// ---- Whole columns and rows ----

bool GridMouse::SelectZone(TGridCoord cell) {
  TGridRect selection = grid_.DataCells();
  switch (pressed_zone_) {
    case Zone::All: break;
    case Zone::Row: selection.top = selection.bottom = zone_anchor_ = cell.y; break;
    case Zone::Column: selection.left = selection.right = zone_anchor_ = cell.x; break;
    default: return false;
  }
  grid_.FocusIfPossible();
  grid_.SetSelection(selection);
  grid_.SetMouseCapture(true);
  if (grid_.OnClickCell) grid_.OnClickCell(&grid_, cell.y, grid_.RealColumn(cell.x));
  return true;
}

void GridMouse::DragZone(TPoint p) {
  const TGridCoord cell = CellAt(p);
  if (zone_anchor_ < 0 || cell == TGridCoord{}) return;
  const TGridRect data = grid_.DataCells();
  const bool rows = pressed_zone_ == Zone::Row;
  const int to =
      rows ? std::max(std::min(cell.y, data.bottom), data.top) : std::max(std::min(cell.x, data.right), data.left);
  const int from = std::min(to, zone_anchor_), until = std::max(to, zone_anchor_);
  grid_.SetSelection(rows ? TGridRect{data.left, from, data.right, until}
                          : TGridRect{from, data.top, until, data.bottom});
}

// ---- Check boxes and texts ----

bool GridMouse::PressCheck(TGridCoord cell) {
  const int col = grid_.RealColumn(cell.x), row = cell.y;
  if (!grid_.IsCheckBoxCell(col, row)) return false;
  bool can_edit = grid_.HasOption(goEditing) || grid_.MouseActions.RangeSelectAndEdit;
  grid_.DoCanEditCell(col, row, can_edit);
  if (!can_edit) return false;
  grid_.CloseCellEditor();
  grid_.FocusIfPossible();
  grid_.ToggleCheckBox(col, row, true);
  bool state = false;
  grid_.GetCheckBoxState(col, row, state);
  if (grid_.OnCheckBoxClick) grid_.OnCheckBoxClick(&grid_, cell.x, row, state);
  grid_.MoveColRow(cell.x, row, true, true);
  click_due_ = false;
  grid_.Click();
  return true;
}

void GridMouse::OperateControlCell(TGridCoord cell) {
  if (PressCheck(cell) || !grid_.IsRadioCell(grid_.RealColumn(cell.x), cell.y)) return;
  RadioClick(cell, grid_.CellRect(cell.x, cell.y).TopLeft() + TPoint{2, 2});
}

void GridMouse::PressText(TMouseMessage& m, TGridCoord cell, bool user_fixed) {
  const int col = grid_.RealColumn(cell.x), row = cell.y;
  if (!user_fixed) {
    const TRef<TAdvStringGrid> alive(&grid_);
    click_due_ = false;
    grid_.TBaseGrid::WMLButtonDown(m);
    if (!alive) return;
    if (grid_.GetEditorMode()) grid_.EndDrag();  // the move was refused
    if (grid_.MouseActions.DirectEdit && !IsHeading(cell) && !NearBorder(m.Pos(), cell) &&
        !grid_.IsControlCell(col, row) && grid_.CanEditCell(col, row)) {
      if (grid_.MouseActions.RangeSelectAndEdit) grid_.SetOptions(grid_.GetOptions() | goEditing);
      grid_.EndDrag();
      grid_.ShowEditor();
    }
  }
  if (grid_.OnClickCell) grid_.OnClickCell(&grid_, row, col);
}

}  // namespace quillbox
