#include "controls/grid/adv_grid.h"

#include <algorithm>

#include "controls/grid/adv_util.h"
#include "controls/grid/parts.h"
#include "platform/ui/forms.h"
#include "platform/ui/in_cells.h"

// The grid's life, its counts and its headings. What it hands on to its parts is in
// adv_grid_calls.cpp, its events are in adv_grid_events.cpp, what it publishes in
// adv_grid_published.cpp.
namespace quillbox {

TAdvStringGrid::TAdvStringGrid(TComponent* owner) : TBaseGrid(owner), parts_(std::make_unique<GridParts>(*this)) {
  const auto repaint = [this](TObject*) { Invalidate(); };
  FixedFont.OnChange = repaint;
  ActiveCellFont.SetStyle(fsBold);
  ActiveCellFont.OnChange = repaint;
  for (TBitmap* picture : {&RowIndicator, &BackGround.Bitmap, &ControlLook.CheckedGlyph,
                           &ControlLook.UnCheckedGlyph, &ControlLook.RadioOnGlyph, &ControlLook.RadioOffGlyph})
    picture->OnChange = repaint;
  ColumnHeaders.OnChange = [this](TObject*) {
    ColumnHeadersChanged();
    ApplyColumnHeaders();
  };
  RowHeaders.OnChange = [this](TObject*) { ApplyRowHeaders(); };
  parts_->merged_columns.OnChange = [this](TObject*, int, int) { MergeListedColumns(); };
  TBaseGrid::SetDefaultRowHeight(21);
  if (auto* form = dynamic_cast<TForm*>(owner)) {
    form_size_ = {form->GetWidth(), form->GetHeight()};
    form->AddHook(this, {}, [this](TControlEvent& event) {
      if (event.kind == TControlEvent::Kind::Resize) FormResized();
    });
  }
}

TAdvStringGrid::~TAdvStringGrid() { Destroying(); }

void TAdvStringGrid::BeforeDestruction() {
  parts_->destroying = true;
  parts_->editing.Destroy();
  parts_->markup_controls.Destroy();
  if (ColumnSize.Save) SaveColumnSizes();
  TBaseGrid::BeforeDestruction();
}

void TAdvStringGrid::Loaded() {
  TBaseGrid::Loaded();
  ApplyColumnHeaders();
  ApplyRowHeaders();
  if (ColumnSize.Save) LoadColumnSizes();
}

void TAdvStringGrid::CreateWnd() {
  TBaseGrid::CreateWnd();
  if (ColumnSize.Save) LoadColumnSizes();
  UpdateFrame();
  SetTimer(GridMouse::kTimer, GridMouse::kTimerPeriod);
}

int TAdvStringGrid::GetVersionNr() const { return 0x02'03'00'08; }

std::string TAdvStringGrid::GetVersionString() const {
  const auto part = [this](int byte) { return std::to_string(GetVersionNr() >> 8 * byte & 0xFF); };
  return part(3) + "." + part(2) + "." + part(1) + "." + part(0) + " Sept, 2002";
}

void TAdvStringGrid::Invalidate() {
  TBaseGrid::Invalidate();
  RepaintFooterPanel();
  UpdateFrame();
}

void TAdvStringGrid::UpdateFrame() {
  const bool soft = (Look == glSoft || Look == glNuvex) && !Flat;
  if (HandleAllocated() && !PaintingLocked()) SetFrameColor(*this, soft ? clBtnShadow : clNone);
}

// ---- Counts ----

int TAdvStringGrid::GetFixedCols() const {
  const int count = TBaseGrid::GetFixedCols();
  return count == 0 && FixedColAlways ? 1 : count;
}

int TAdvStringGrid::GetFixedRows() const {
  const int count = TBaseGrid::GetFixedRows();
  return count == 0 && FixedRowAlways ? 1 : count;
}

void TAdvStringGrid::SetRowCount(int count) {
  if (FixedRowAlways && GetRowCount() == GetFixedRows() && parts_->selection.Hidden()) RestoreSelection();
  TBaseGrid::SetRowCount(count);
  parts_->view.RowsAdded();
  if (FixedRowAlways && GetRowCount() > 1) SetFixedRows(1);
}

void TAdvStringGrid::SetColCount(int count) {
  TBaseGrid::SetColCount(count);
  if (FixedColAlways && GetColCount() > 1) SetFixedCols(1);
  if (integral_height_) SetBounds(GetLeft(), GetTop(), GetWidth(), GetHeight());
}

void TAdvStringGrid::SetDefaultRowHeight(int height) {
  TBaseGrid::SetDefaultRowHeight(height);
  FooterChanged();
  if (integral_height_) SetBounds(GetLeft(), GetTop(), GetWidth(), GetHeight());
}

void TAdvStringGrid::SetFixedColWidth(int width) {
  for (int col = 0; col < GetFixedCols(); ++col) SetColWidth(col, width);
}

void TAdvStringGrid::SetFixedRowHeight(int height) {
  for (int row = 0; row < GetFixedRows(); ++row) SetRowHeight(row, height);
}

void TAdvStringGrid::SetIntegralHeight(bool on) {
  integral_height_ = on;
  SetBounds(GetLeft(), GetTop(), GetWidth(), GetHeight());
}

// With IntegralHeight no row is cut at the bottom.
void TAdvStringGrid::SetBounds(int left, int top, int width, int height) {
  const int row = GetDefaultRowHeight();
  if (integral_height_ && !PaintingLocked() && row > 0) {
    if (height == fitted_height_) height = asked_height_;  // or each fitting would take a row more
    asked_height_ = height;
    const bool cut = VisibleColCount() + GetFixedCols() < GetColCount();
    const int bar = cut ? 0 : SystemMetrics::scroll_bar_width;
    if ((height + 1 + bar) % row != 0)  // one that a stream brings is fitted already
      height += (cut ? 0 : row) - height % row - 1 - bar;
    fitted_height_ = height;
  }
  TBaseGrid::SetBounds(left, top, width, height);
}

// ---- Headings ----

void TColumnHeaders::Assign(const TPersistent& source) {
  const int headings = grid_.GetFixedRows() > 0 ? grid_.RealColCount() : 0;
  for (int col = 0; col < headings; ++col) grid_.SetCellText(col, 0, "");
  TStringList::Assign(source);
  if (&source == this) Changed();
}

void TAdvStringGrid::ApplyColumnHeaders() {
  if (GetFixedRows() == 0) return;
  const int count = std::max(ColumnHeaders.GetCount(), column_headers_written_);
  for (int col = 0; col < std::min(count, GetColCount()); ++col) {
    SetCellText(col, 0, col < ColumnHeaders.GetCount() ? EscapedNewlines(ColumnHeaders.Text(col)) : std::string());
  }
  column_headers_written_ = ColumnHeaders.GetCount();
}

void TAdvStringGrid::ApplyRowHeaders() {
  if (GetFixedCols() == 0) return;
  for (int row = 0; row < std::min(RowHeaders.GetCount(), GetRowCount()); ++row) {
    SetCellText(0, row, EscapedNewlines(RowHeaders.Text(row)));
  }
}

TIntList& TAdvStringGrid::MergedColumns() { return parts_->merged_columns; }

// The first listed column merges its equal cells, each later one only inside the groups so far.
void TAdvStringGrid::MergeListedColumns() {
  for (int col = 0; col < RealColCount(); ++col) SplitColumnCells(col);
  bool first = true;
  for (const int col : parts_->merged_columns.Items()) {
    MergeEqualCellsInColumn(col, first);
    first = false;
  }
}

void TAdvStringGrid::CMFontChanged() {
  TBaseGrid::CMFontChanged();
  const FontSpec now = Font().Spec();
  for (TFont* font : {&FixedFont, &ActiveCellFont}) {
    if (font->GetName() != last_font_.name || font->GetHeight() != last_font_.height) continue;
    font->SetName(now.name);
    font->SetHeight(now.height);
  }
  last_font_ = now;
}

// ---- Sizes that follow something ----

// What shrinks with the form does not hold it up.
TSize TAdvStringGrid::MinimumSize() { return SizeWithForm ? TSize{1, 1} : TBaseGrid::MinimumSize(); }

void TAdvStringGrid::FormResized() {
  auto* form = dynamic_cast<TForm*>(Owner());
  if (!form) return;
  const TSize now{form->GetWidth(), form->GetHeight()};
  if (SizeWithForm && form_size_ != TSize{}) {
    const int width = GetWidth() + now.cx - form_size_.cx, height = GetHeight() + now.cy - form_size_.cy;
    if (width <= 0 || height <= 0) return;  // the old size stays the one to compare with
    SetBounds(GetLeft(), GetTop(), width, height);
  }
  form_size_ = now;
  StretchColumn(ColumnSize.StretchColumn);
}

void TAdvStringGrid::Resize() {
  parts_->view.Resized();
  TBaseGrid::Resize();
}

void TAdvStringGrid::SizeChanged(int old_cols, int old_rows) {
  if (GetParent() && ColumnSize.GetStretch()) StretchColumn(ColumnSize.StretchColumn);
  TBaseGrid::SizeChanged(old_cols, old_rows);
}

void TAdvStringGrid::ClientWidthChanged() {
  if (GetParent() && ColumnSize.GetStretch()) StretchColumn(ColumnSize.StretchColumn);
  TBaseGrid::ClientWidthChanged();
}

void TAdvStringGrid::ColWidthsChanged() {
  TBaseGrid::ColWidthsChanged();
  parts_->view.WidthsChanged();
}

void TAdvStringGrid::RowHeightsChanged() {
  TBaseGrid::RowHeightsChanged();
  parts_->view.HeightsChanged();
}

}  // namespace quillbox
