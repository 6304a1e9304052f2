#include "controls/grid/adv_util.h"
#include "controls/grid/markup/html_markup.h"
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
  if (CellTextKind(text, false) == TextKind::RichText) text = parts_->rich_text.Plain(text);
  if (!text.empty() || GetCellType(col, row) != ctCheckBox) return;
  if (GetCellGraphic(col, row)->CellBoolean)
    DoGetCheckTrue(col, row, text);
  else
    DoGetCheckFalse(col, row, text);
}

std::string TAdvStringGrid::PlainCellText(int col, int row) const {
  const std::string text = GetCellText(col, row);
  switch (CellTextKind(text, EnableHTML)) {
    case TextKind::Html: return StripHtml(text);
    case TextKind::RichText: return parts_->rich_text.Plain(text);
    default: return text;
  }
}

// ---- The current cell ----

bool TAdvStringGrid::IsFixedCell(int col, int row) {
  const TGridCoord base = GetBaseCell(RealColumn(col), row);
  if (base.y >= GetRowCount() - FixedFooters || ShownColumn(base.x) >= GetColCount() - FixedRightCols) return true;
  bool fixed = false;
  DoIsFixedCell(base.x, base.y, fixed);
  return fixed;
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

}  // namespace quillbox
