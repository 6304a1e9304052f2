#include "controls/grid/export/exports.h"
#include "controls/grid/parts.h"
#include "controls/grid/printing/grid_printer.h"
#include "controls/grid/sorting/sorter.h"
#include "controls/grid/update_lock.h"

// The grid's operations that belong to one of its parts.
namespace quillbox {

// ---- View ----
int TAdvStringGrid::RealColIndex(int col) const { return parts_->view.Real(ShownCol(col)).value; }
int TAdvStringGrid::DisplayColIndex(int col) const { return parts_->view.Shown(RealCol(col)).value; }
bool TAdvStringGrid::IsColumnVisible(int col) const { return !parts_->view.HiddenCols().Contains(col); }
void TAdvStringGrid::SetColumnVisibleFlag(int col, bool on) { parts_->view.SetColumnFlag(RealCol(col), on); }
int TAdvStringGrid::HiddenColCount() const { return parts_->view.HiddenCols().Count(); }
void TAdvStringGrid::HideColumns(int from, int to) { parts_->view.HideColumns(RealCol(from), RealCol(to)); }
void TAdvStringGrid::ShowColumns(int from, int to) { parts_->view.ShowColumns(RealCol(from), RealCol(to)); }
int TAdvStringGrid::RealRowIndex(int row) const { return parts_->view.HiddenRows().ToReal(row); }
int TAdvStringGrid::DisplayRowIndex(int row) const { return parts_->view.HiddenRows().ToShown(row); }
bool TAdvStringGrid::IsRowHidden(int row) const { return parts_->view.HiddenRows().Contains(row); }
void TAdvStringGrid::HideRows(int from, int to) { parts_->view.HideRows(from, to); }
void TAdvStringGrid::ShowRows(int from, int to) { parts_->view.ShowRows(from, to); }
void TAdvStringGrid::ShowAllRows() { parts_->view.ShowAllRows(); }
void TAdvStringGrid::ApplyFilter() { parts_->view.ApplyFilter(); }
bool TAdvStringGrid::GetFilterActive() const { return parts_->view.FilterActive(); }
void TAdvStringGrid::SetFilterActive(bool on) { parts_->view.SetFilterActive(on); }
void TAdvStringGrid::StretchColumn(int col) { parts_->view.StretchColumn(col); }
void TAdvStringGrid::SaveColumnSizes() { parts_->view.SaveWidths(); }
void TAdvStringGrid::LoadColumnSizes() { parts_->view.LoadWidths(); }

// ---- Selection ----
bool TAdvStringGrid::IsRowSelected(int row) const {
  if (row < 0 || row >= GetRowCount()) throw EAdvGridError("Invalid Row accessed");
  return parts_->selection.Row(row);
}
void TAdvStringGrid::SetRowSelected(int row, bool selected) {
  if (row < 0 || row >= GetRowCount()) throw EAdvGridError("Invalid Row accessed");
  parts_->selection.SetRow(row, selected);
}
void TAdvStringGrid::SelectRows(int row, int count) { parts_->selection.SelectRows(row, count); }
void TAdvStringGrid::ClearRowSelection() { parts_->selection.ClearRows(); }
int TAdvStringGrid::GetSelectedRowCount() const { return parts_->selection.RowCount(); }
void TAdvStringGrid::TakeOverRangeSelection(bool clear_others) { parts_->selection.TakeOverRange(clear_others); }
void TAdvStringGrid::HideSelection() { parts_->selection.Hide(); }
void TAdvStringGrid::RestoreSelection() { parts_->selection.Restore(); }
TGridRect TAdvStringGrid::DataCells() const {
  return {GetFixedCols(), GetFixedRows(), GetColCount() - FixedRightCols - 1, GetRowCount() - FixedFooters - 1};
}
bool TAdvStringGrid::IsCellSelected(int col, int row) const {
  if (!DataCells().Contains(col, row)) return false;
  return MouseActions.DisjunctRowSelect ? parts_->selection.Row(row) : GetSelection().Contains(col, row);
}

// ---- Fitting ----
void TAdvStringGrid::AutoSizeColumn(int col) { parts_->measure.FitColumn(ShownCol(col), AutoSizeGrowOnly); }
void TAdvStringGrid::AutoSizeRow(int row) { parts_->measure.FitRow(row, AutoSizeGrowOnly); }
int TAdvStringGrid::ColumnTextWidth(int col) { return parts_->measure.ColumnTextWidth(ShownCol(col)); }
void TAdvStringGrid::AutoSizeColumns(bool include_fixed, int extra) {
  const UpdateLock lock(*this);
  for (int col = include_fixed ? 0 : GetFixedCols(); col < GetColCount(); ++col) {
    AutoSizeColumn(col);
    if (extra != 0) SetColWidth(col, GetColWidth(col) + extra);
  }
}
void TAdvStringGrid::AutoSizeRows(bool include_fixed, int extra) {
  const UpdateLock lock(*this);
  for (int row = include_fixed ? 0 : GetFixedRows(); row < GetRowCount(); ++row) {
    if (WordWrap) {
      AutoSizeRow(row);
      SetRowHeight(row, GetRowHeight(row) + extra);
    } else {
      SetRowHeight(row, parts_->measure.HeightForLines(parts_->measure.RowLineCount(row), extra));
    }
  }
}
void TAdvStringGrid::SetAutoSize(bool on) {
  auto_size_ = on;
  if (on) AutoSizeColumns(false, 10);
}
void TAdvStringGrid::Zoom(int step) { parts_->wheel.Zoom(step); }
int TAdvStringGrid::ZoomLevel() const { return parts_->wheel.ZoomLevel(); }

// ---- Rows and columns ----
void TAdvStringGrid::RemoveRows(int row, int count) { parts_->structure.RemoveRows(row, count); }
void TAdvStringGrid::InsertRows(int row, int count) { parts_->structure.InsertRows(row, count); }
void TAdvStringGrid::AddRow() { InsertRows(GetRowCount() - (FloatingFooter.GetVisible() ? 1 : 0), 1); }
void TAdvStringGrid::RemoveCols(int col, int count) { parts_->structure.RemoveCols(RealCol(col), count); }
void TAdvStringGrid::InsertCols(int col, int count) { parts_->structure.InsertCols(RealCol(col), count); }
void TAdvStringGrid::ClearRect(int col1, int row1, int col2, int row2) {
  parts_->structure.ClearRect(RealCol(col1), row1, RealCol(col2), row2);
}
void TAdvStringGrid::ClearRows(int row, int count) {
  if (count > 0) ClearRect(0, row, RealColCount() - 1, row + count - 1);
}
void TAdvStringGrid::ClearCols(int col, int count) {
  if (count > 0) ClearRect(col, 0, col + count - 1, GetRowCount() - 1);
}
void TAdvStringGrid::ClearAll() {
  parts_->view.ForgetHiddenRows();
  ClearRect(0, 0, RealColCount() - 1, GetRowCount() - 1);
  parts_->keys.ForgetSearch();
}
void TAdvStringGrid::MergeEqualCellsInColumn(int col, bool across) {
  parts_->structure.MergeEqualInColumn(col, across);
}
void TAdvStringGrid::MergeEqualCellsInRow(int row, bool across) { parts_->structure.MergeEqualInRow(row, across); }
void TAdvStringGrid::SplitColumnCells(int col) { parts_->structure.SplitColumn(col); }
void TAdvStringGrid::SwapRows(int row1, int row2) { parts_->structure.SwapRows(row1, row2); }
void TAdvStringGrid::SwapColumns(int col1, int col2) {
  parts_->structure.SwapColumns(RealCol(col1), RealCol(col2));
}
void TAdvStringGrid::AutoInsertRow(int row) {
  InsertRows(row, 1);
  if (OnAutoInsertRow) OnAutoInsertRow(this, row);
}
void TAdvStringGrid::AutoDeleteRow(int row) {
  if (GetRowCount() - GetFixedRows() - FixedFooters == 1)
    ClearRows(row, 1);
  else
    RemoveRows(row, 1);
  if (OnAutoDeleteRow) OnAutoDeleteRow(this, row);
}

// ---- Sorting ----
void TAdvStringGrid::SortRows() { GridSorter(*this).Sort(); }
void TAdvStringGrid::SortRowsIndexed() { GridSorter(*this).SortIndexed(); }
void TAdvStringGrid::SortRowsWithinNodes() { GridSorter(*this).SortWithinNodes(); }
int TAdvStringGrid::CompareCells(int col, int row1, int row2) {
  return GridSorter(*this).CompareCells(RealCol(col), row1, row2);
}
TSortIndexList& TAdvStringGrid::SortIndexes() { return parts_->sort_indexes; }

// ---- Output ----
void TAdvStringGrid::SaveToFixedText(const std::string& file_name) { WriteFixedText(*this, file_name); }
void TAdvStringGrid::WriteCSVFile(const std::string& file_name, bool append) {
  WriteDelimited(*this, file_name, append);
}
void TAdvStringGrid::WriteHTMLFile(const std::string& file_name, bool append) {
  WriteHtmlTable(*this, file_name, append);
}
void TAdvStringGrid::WriteXLSFile(const std::string& file_name, const std::string& sheet_name) {
  WriteWorkbook(*this, file_name, sheet_name);
}
void TAdvStringGrid::CopySelectionToClipboard() { parts_->clipboard.Copy(); }
void TAdvStringGrid::CutSelectionToClipboard() { parts_->clipboard.Cut(); }
void TAdvStringGrid::PasteSelectionFromClipboard() { parts_->clipboard.Paste(); }
int TAdvStringGrid::PasteFromClipboardAt(int col, int row) { return parts_->clipboard.PasteAt(ShownCol(col), row); }
int TAdvStringGrid::PasteText(int col, int row, const std::string& text) {
  return parts_->clipboard.PasteText(ShownCol(col), row, text);
}
void TAdvStringGrid::Print() { PrintRect({0, 0, GetColCount() - 1, GetRowCount() - 1}); }
int TAdvStringGrid::PrintedPages() {
  return GridPrinter(*this, {0, 0, GetColCount() - 1, GetRowCount() - 1}).CountPages();
}
void TAdvStringGrid::PrintRect(const TGridRect& rect) { GridPrinter(*this, rect).Print(); }

// ---- Painting ----
void TAdvStringGrid::GetCellColors(int col, int row, TGridDrawState& state, bool print, bool select, bool remap,
                                   TBrush& brush, TFont& font, TAlignment& halign, TVAlignment& valign, bool&) {
  parts_->painter.Colors(col, row, state, print, select, remap, brush, font, halign, valign);
}
void TAdvStringGrid::DrawCellContent(TCanvas& canvas, int col, int row, const TRect& rect, TGridDrawState state) {
  parts_->painter.Draw(canvas, ShownCol(col), row, rect, state);
}
void TAdvStringGrid::GetCellTextExtent(int col, int row, bool wrap_to_cell, TPoint& size) {
  const TSize extent = parts_->painter.TextExtent(ShownCol(col), row, wrap_to_cell);
  size = {extent.cx, extent.cy};
}
void TAdvStringGrid::RepaintRect(const TGridRect& rect) {
  if (rect.left < 0 || rect.top < 0 || rect.right < 0 || rect.bottom < 0) return;
  if (PaintingLocked() || !HandleAllocated()) return;
  const TRect area = GetMergedCellRect(RealColumn(rect.left), rect.top)
                         .United(GetMergedCellRect(RealColumn(rect.right), rect.bottom));
  InvalidateRect(area.Intersected(ClientRect()));
}
void TAdvStringGrid::PaintOverlay(TCanvas& canvas) {
  TBaseGrid::PaintOverlay(canvas);
  parts_->editing.PaintFrame(canvas);
  parts_->mouse.PaintOverlay(canvas);
  parts_->wheel.PaintOverlay(canvas);
}

// ---- Input ----
void TAdvStringGrid::WMKeyDown(TKeyMessage& m) { parts_->keys.KeyDown(m); }
void TAdvStringGrid::WMChar(TKeyMessage& m) { parts_->keys.Char(m); }
void TAdvStringGrid::KeyPress(char& key) {
  parts_->keys.KeyPress(key);
  if (key != 0) TBaseGrid::KeyPress(key);
}
void TAdvStringGrid::KeyUp(int& key, TShiftState shift) {
  TBaseGrid::KeyUp(key, shift);
  parts_->keys.KeyUp(key);
}
void TAdvStringGrid::WMLButtonDown(TMouseMessage& m) { parts_->mouse.LeftDown(m); }
void TAdvStringGrid::WMLButtonUp(TMouseMessage& m) { parts_->mouse.LeftUp(m); }
void TAdvStringGrid::WMLButtonDblClk(TMouseMessage& m) { parts_->mouse.DoubleClick(m); }
void TAdvStringGrid::WMRButtonDown(TMouseMessage& m) { parts_->mouse.RightDown(m); }
void TAdvStringGrid::WMMButtonDown(TMouseMessage& m) {
  if (!parts_->wheel.StartPan({m.x, m.y})) TBaseGrid::WMMButtonDown(m);
}
void TAdvStringGrid::MouseMove(TShiftState shift, int x, int y) { parts_->mouse.Move(shift, x, y); }
void TAdvStringGrid::MouseUp(TMouseButton button, TShiftState shift, int x, int y) {
  if (parts_->mouse.Up(button, shift, x, y)) TBaseGrid::MouseUp(button, shift, x, y);
}
TCursor TAdvStringGrid::CursorAt(TPoint p) { return parts_->mouse.CursorAt(p); }
void TAdvStringGrid::CMHintShow(THintInfo& info) { parts_->mouse.Hint(info); }
void TAdvStringGrid::CMMouseLeave() {
  parts_->mouse.HideMarkupHint();
  TBaseGrid::CMMouseLeave();
}
void TAdvStringGrid::WMMouseWheel(TWheelMessage& m) { parts_->wheel.Wheel(m); }
void TAdvStringGrid::WMKillFocus(TWinControl* next) {
  TBaseGrid::WMKillFocus(next);
  parts_->mouse.ReleasePressed();
}
void TAdvStringGrid::Click() {
  if (!parts_->mouse.ClickAllowed()) return;
  TBaseGrid::Click();
  EditingStarted(GetCol(), GetRow());
}
void TAdvStringGrid::WMTimer(int id) {
  if (id == GridMouse::kTimer)
    parts_->mouse.Timer();
  else if (id == GridWheel::kPanTimer)
    parts_->wheel.PanStep(ScreenToClient(GetCursorPos()));
  else
    TBaseGrid::WMTimer(id);
}

}  // namespace quillbox
