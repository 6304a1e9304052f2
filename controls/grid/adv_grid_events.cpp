#include "controls/grid/adv_util.h"
#include "controls/grid/html_markup.h"
#include "controls/grid/parts.h"

// One operation for each event that asks the owner something.
namespace quillbox {

void TAdvStringGrid::DoGridHint(int col, int row, std::string& hint) {
  if (OnGridHint) OnGridHint(this, row, col, hint);
}

void TAdvStringGrid::DoGetCellColor(int col, int row, TGridDrawState state, TBrush& brush, TFont& font) {
  if (ActiveCellShow) {
    const int shown = ShownColumn(col);
    if ((shown == 0 && GetFixedCols() > 0 && row == GetRow()) ||
        (row == 0 && GetFixedRows() > 0 && shown == GetCol())) {
      font.Assign(ActiveCellFont);
      brush.SetColor(ActiveCellColor);
    }
  }
  if (const TCellProperties* own = FindCellProperties(col, row)) {
    if (own->GetBrushColor() != clNone) brush.SetColor(own->GetBrushColor());
    if (own->FontColor != clNone) font.SetColor(own->FontColor);
    if (own->FontStyle != 0) font.SetStyle(own->FontStyle);
    if (own->FontSize != 0) font.SetSize(own->FontSize);
    if (!own->FontName.empty()) font.SetName(own->FontName);
  }
  if (OnGetCellColor) OnGetCellColor(this, row, col, state, brush, font);
}

void TAdvStringGrid::DoGetCellPrintColor(int col, int row, TGridDrawState state, TBrush& brush, TFont& font) {
  if (OnGetCellPrintColor) OnGetCellPrintColor(this, row, col, state, brush, font);
}

void TAdvStringGrid::DoGetCellBorder(int col, int row, TPen& pen, TCellBorders& borders) {
  if (OnGetCellBorder) OnGetCellBorder(this, row, col, pen, borders);
}

void TAdvStringGrid::DoGetCellPrintBorder(int col, int row, TPen& pen, TCellBorders& borders) {
  if (OnGetCellPrintBorder) OnGetCellPrintBorder(this, row, col, pen, borders);
}

void TAdvStringGrid::DoGetAlignment(int col, int row, TAlignment& halign, TVAlignment& valign) {
  if (OnGetAlignment) OnGetAlignment(this, row, col, halign, valign);
}

void TAdvStringGrid::DoGetFormat(int col, TSortStyle& style, std::string& prefix, std::string& suffix) {
  if (OnGetFormat) OnGetFormat(this, col, style, prefix, suffix);
}

void TAdvStringGrid::DoGetEditorType(int col, int row, TEditorType& editor) {
  if (OnGetEditorType) OnGetEditorType(this, col, row, editor);
}

void TAdvStringGrid::DoIsFixedCell(int col, int row, bool& fixed) {
  const int shown = ShownColumn(col);
  fixed = fixed || shown < GetFixedCols() || row < GetFixedRows();
  if (!fixed && OnIsFixedCell) OnIsFixedCell(this, row, col, fixed);
}

void TAdvStringGrid::DoCanEditCell(int col, int row, bool& can_edit) {
  if (OnCanEditCell) OnCanEditCell(this, row, col, can_edit);
}

void TAdvStringGrid::DoIsPasswordCell(int col, int row, bool& password) {
  if (OnIsPasswordCell) OnIsPasswordCell(this, row, col, password);
}

void TAdvStringGrid::DoGetCheckTrue(int col, int row, std::string& text) {
  text = "Y";
  if (OnGetCheckTrue) OnGetCheckTrue(this, col, row, text);
}

void TAdvStringGrid::DoGetCheckFalse(int col, int row, std::string& text) {
  text = "N";
  if (OnGetCheckFalse) OnGetCheckFalse(this, col, row, text);
}

void TAdvStringGrid::ColumnSized(int col, int& width) {
  if (OnUpdateColumnSize) OnUpdateColumnSize(this, col, width);
}

void TAdvStringGrid::ColumnAutoSized(int col, int& width) {
  if (OnUpdateColumnSize) OnUpdateColumnSize(this, col, width);
}

// ---- What cells show ----

CellAlignment TAdvStringGrid::GetCellAlignment(int col, int row) {
  CellAlignment result{taLeftJustify, VAlignment};
  if (AutoNumAlign && NumberTypeOf(ShownText(col, row)) != NumberType::Other) result.horizontal = taRightJustify;
  if (const TCellProperties* own = FindCellProperties(col, row)) result.horizontal = own->Alignment;
  DoGetAlignment(col, row, result.horizontal, result.vertical);
  return result;
}

std::string TAdvStringGrid::ShownText(int col, int row) {
  std::string text = GetCellText(col, row);
  if (CellTextKind(text, false) == TextKind::Formula) CalcCellText(col, row, text);
  return text;
}

void TAdvStringGrid::GetCheckCellText(int col, int row, std::string& text) {
  text = GetCellText(col, row);
  if (!text.empty() || GetCellType(col, row) != ctCheckBox) return;
  if (GetCellGraphic(col, row)->CellBoolean)
    DoGetCheckTrue(col, row, text);
  else
    DoGetCheckFalse(col, row, text);
}

std::string TAdvStringGrid::PlainCellText(int col, int row) const {
  const std::string text = GetCellText(col, row);
  return CellTextKind(text, EnableHTML) == TextKind::Html ? StripHtml(text) : text;
}

// ---- The current cell ----

bool TAdvStringGrid::IsFixedCell(int col, int row) {
  const TGridCoord base = GetBaseCell(RealColumn(col), row);
  if (base.y >= GetRowCount() - FixedFooters || ShownColumn(base.x) >= GetColCount() - FixedRightCols) return true;
  bool fixed = false;
  DoIsFixedCell(base.x, base.y, fixed);
  return fixed;
}

bool TAdvStringGrid::SelectCell(int col, int row) {
  bool allow = true;
  const int old_col = GetCol(), old_row = GetRow();
  if (row != old_row && OnRowChanging) OnRowChanging(this, old_row, row, allow);
  if (col != old_col && OnColChanging) OnColChanging(this, old_col, col, allow);
  if ((row != old_row || col != old_col) && OnCellChanging) OnCellChanging(this, old_row, old_col, row, col, allow);
  if (!allow || IsFixedCell(col, row)) return false;
  if (HasNodeRows() && col == 0 && !HasOption(goRowSelect)) return false;
  if (!TBaseGrid::SelectCell(col, row)) return false;
  if (ActiveCellShow || !RowIndicator.Empty()) {
    for (const int r : {old_row, row}) RepaintCell(RealColumn(0), r);
    for (const int c : {old_col, col}) RepaintCell(RealColumn(c), 0);
  }
  parts_->edit_text = GetCellText(RealColumn(col), row);
  return true;
}

void TAdvStringGrid::GotoCell(int col, int row) {
  if (col >= GetColCount() || row >= GetRowCount()) return;
  const int cols = VisibleColCount(), rows = VisibleRowCount();
  int left = GetLeftCol(), top = GetTopRow();
  const bool col_in_view = col < GetFixedCols() || (col >= left && col < left + cols);
  const bool row_in_view = row < GetFixedRows() || (row >= top && row < top + rows);
  if (!col_in_view) left = col - cols / 2;  // into the middle
  if (!row_in_view) top = row - rows / 2;
  if (!col_in_view || !row_in_view) {
    MoveColRow(col_in_view ? GetCol() : col, row_in_view ? GetRow() : row, true, false);
  }
  ScrollView(left, top);
}

void TAdvStringGrid::GetCurrentCellText(std::string& text) const { text = GetCellText(RealCurrentCol(), GetRow()); }
void TAdvStringGrid::SetCurrentCellText(const std::string& text) { SetCellText(RealCurrentCol(), GetRow(), text); }

void TAdvStringGrid::SetDisplayCellText(int col, int row, const std::string& text) {
  SetCellText(RealColumn(col), row, text);
}

// ---- Editing: plain text in the platform's editor ----

bool TAdvStringGrid::CanEditCell(int col, int row) {
  if (!HasOption(goEditing) && !MouseActions.RangeSelectAndEdit) return false;
  bool can_edit = true, fixed = false;
  DoCanEditCell(col, row, can_edit);
  DoIsFixedCell(col, row, fixed);
  return can_edit && !fixed;
}

bool TAdvStringGrid::CanEditShow() const {
  auto* self = const_cast<TAdvStringGrid*>(this);
  const TGridCoord base = GetBaseCell(RealCurrentCol(), GetRow());
  return TBaseGrid::CanEditShow() && !IsControlCell(base.x, base.y) && self->CanEditCell(base.x, base.y);
}

std::string TAdvStringGrid::GetEditText(int col, int row) {
  const int real = RealColumn(col);
  std::string text = EditWithTags ? GetCellText(real, row) : PlainCellText(real, row);
  if (OnGetEditText) OnGetEditText(this, real, row, text);
  parts_->edit_text = StoredText(real, row);
  return parts_->offered_text = text;
}

void TAdvStringGrid::SetEditText(int col, int row, const std::string& text) {
  // Back at the start, as after Escape: the cell is what it was, markup included.
  if (text == parts_->offered_text)
    RestoreEditText();
  else
    StoreEditorValue(RealColumn(col), row, text);
  if (OnSetEditText) OnSetEditText(this, RealColumn(col), row, text);
}

void TAdvStringGrid::StoreEditorValue(int col, int row, const std::string& text) { SetCellText(col, row, text); }
void TAdvStringGrid::RestoreEditText() { SetCurrentCellText(parts_->edit_text); }
void TAdvStringGrid::CloseCellEditor() { HideEditor(); }
void TAdvStringGrid::EditingStarted(int col, int row) {
  if (!GetEditorMode()) parts_->edit_text = GetCellText(RealColumn(col), row);
}
bool TAdvStringGrid::ValidateCell(std::string& text) { return true; }

void TAdvStringGrid::CellChanged(int col, int row) { UpdateFooter(col); }
void TAdvStringGrid::AllCellsChanged() { UpdateFooter(-1); }
void TAdvStringGrid::CellsChanged(const TGridRect& rect) {
  if (OnCellsChanged) OnCellsChanged(this, rect);
  UpdateFooter(-1);
}

}  // namespace quillbox
