#include "controls/grid/base_grid.h"

#include <algorithm>

#include "platform/base/properties.h"
#include "platform/ui/grid_names.h"

// Texts and properties of cells, and where cells are. Painting: base_grid_paint.cpp;
// merging: merged_ranges.cpp.
namespace quillbox {

const ClassInfo& TBaseGrid::Info() {
  static const ClassInfo info =
      ClassTable<TBaseGrid>("TBaseGrid", TStringGrid::Info())
          .Set("Options", GridOptionNames(), &TBaseGrid::GetOptions, &TBaseGrid::SetOptions)
          .Enumeration("ScrollBars", ScrollBarsNames(), &TBaseGrid::GetScrollBars, &TBaseGrid::SetScrollBars,
                       ssBoth)
          .Field("DefaultDrawing", &TBaseGrid::DefaultDrawing, false)
          .Property("GridLineWidth", &TBaseGrid::GetGridLineWidth, &TBaseGrid::SetGridLineWidth, std::int64_t{1})
          .Property("GridLineColor", &TBaseGrid::GetGridLineColor, &TBaseGrid::SetGridLineColor,
                    std::int64_t{clSilver});
  return info;
}
const ClassInfo& TBaseGrid::Class() const { return Info(); }

TBaseGrid::TBaseGrid(TComponent* owner) : TStringGrid(owner) {
  owns_objects_ = true;
  TCustomGrid::DefaultDrawing = false;
  TCustomGrid::SetGridLineWidth(0);  // lines are drawn inside the cells
  SetOptions(GetOptions() | goDrawFocusSelected);
}

TBaseGrid::~TBaseGrid() { Destroying(); }

void TBaseGrid::SetGridLineWidth(int width) {
  line_width_ = std::max(0, width);
  Invalidate();
}

void TBaseGrid::SetGridLineColor(TColor color) {
  line_color_ = color;
  Invalidate();
}

// ---- Texts ----

const std::string& TBaseGrid::StoredText(int col, int row) const {
  const TGridCoord base = GetBaseCell(col, row);
  return GetCells(base.x, base.y);
}

std::string TBaseGrid::GetCellText(int col, int row) const {
  const TGridCoord base = GetBaseCell(col, row);
  std::string text = GetCells(base.x, base.y);
  if (base.y < GetRowCount()) GetDisplText(base.x, base.y, text);
  return text;
}

void TBaseGrid::SetCellText(int col, int row, const std::string& text) {
  const TGridCoord base = GetBaseCell(col, row);
  SetCells(base.x, base.y, text);
  if (last_row_is_footer_ && row == GetRowCount() - 1) LastRowChanged();
}

void TBaseGrid::GetDisplText(int col, int row, std::string& text) const {
  if (OnGetDisplText) OnGetDisplText(const_cast<TBaseGrid*>(this), col, row, text);
}

// ---- Properties: the object slot of a cell holds nothing else ----

TCellProperties* TBaseGrid::FindCellProperties(int col, int row) const {
  return static_cast<TCellProperties*>(GetObjects(col, row));
}

TCellProperties& TBaseGrid::GetCellProperties(int col, int row) {
  TCellProperties* found = FindCellProperties(col, row);
  if (!found) {
    found = new TCellProperties(this, col, row);
    SetObjects(col, row, found);
  }
  found->OwnerCol = col;  // the row may have moved since
  found->OwnerRow = row;
  return *found;
}

void TBaseGrid::ReplaceCellObject(int col, int row, std::unique_ptr<TCellProperties> properties) {
  const LooseRanges loose(*this, CutsMergedRange({col, row, col, row}));
  const std::unique_ptr<TCellProperties> old(FindCellProperties(col, row));
  SetObjects(col, row, properties.release());
}

void TBaseGrid::FreeCellProperties(int col1, int row1, int col2, int row2) {
  const LooseRanges loose(*this, CutsMergedRange({col1, row1, col2, row2}));
  for (int row = row1; row <= row2; ++row) {
    if (!FindRowData(row)) continue;
    for (int col = col1; col <= col2; ++col) {
      const std::unique_ptr<TCellProperties> old(FindCellProperties(col, row));
      if (old) SetObjects(col, row, nullptr);
    }
  }
}

void TBaseGrid::FreeAllCellProperties() { FreeCellProperties(0, 0, RealColCount() - 1, GetRowCount() - 1); }

TCellGraphic* TBaseGrid::GetCellGraphic(int col, int row) const {
  const TCellProperties* properties = FindCellProperties(col, row);
  return properties ? properties->Graphic() : nullptr;
}

void TBaseGrid::SetCellGraphic(int col, int row, std::unique_ptr<TCellGraphic> graphic) {
  if (!graphic && !HasCellProperties(col, row)) return;
  GetCellProperties(col, row).SetGraphic(std::move(graphic));
  RepaintCell(col, row);
}

// ---- Merged ranges ----

TGridCoord TBaseGrid::GetBaseCell(int col, int row) const {
  const TCellProperties* cell = FindCellProperties(col, row);
  if (!cell || cell->IsBaseCell || !cell->Merged()) return {col, row};
  return {col - cell->CellSpanX, row - cell->CellSpanY};
}

bool TBaseGrid::TestBaseCell(int col, int row, int& base_col, int& base_row) const {
  const TGridCoord base = GetBaseCell(col, row);
  base_col = base.x;
  base_row = base.y;
  return CellIsBase(col, row);
}

bool TBaseGrid::CellIsBase(int col, int row) const {
  const TCellProperties* cell = FindCellProperties(col, row);
  return !cell || cell->IsBaseCell;
}

TPoint TBaseGrid::GetMergeExtent(int col, int row) const {
  const TCellProperties* cell = FindCellProperties(col, row);
  if (!cell || !cell->Merged()) return {0, 0};
  const TGridCoord base = GetBaseCell(col, row);
  const TCellProperties* owner = FindCellProperties(base.x, base.y);
  return owner && owner->Merged() ? TPoint{owner->CellSpanX, owner->CellSpanY} : TPoint{0, 0};
}

bool TBaseGrid::IsMergedCell(int col, int row) const {
  const TCellProperties* cell = FindCellProperties(col, row);
  return cell && (cell->CellSpanX > 0 || cell->CellSpanY > 0);
}

bool TBaseGrid::IsMergedAcross(int col, int row) const { return GetMergeExtent(col, row).x > 0; }
bool TBaseGrid::IsMergedDown(int col, int row) const { return GetMergeExtent(col, row).y > 0; }

// Whether the groups that earlier merges formed hold both rows, or both columns.
bool TBaseGrid::RowsMergedAlike(int row_a, int row_b) const {
  bool found = false;
  for (int col = 0; col < RealColCount(); ++col) {
    if (!IsMergedDown(col, row_a) || !IsMergedDown(col, row_b)) continue;
    if (GetBaseCell(col, row_a).y != GetBaseCell(col, row_b).y) return false;
    found = true;
  }
  return found;
}

bool TBaseGrid::ColsMergedAlike(int col_a, int col_b) const {
  for (int row = 0; row < GetRowCount(); ++row) {
    const int a = GetMergeExtent(col_a, row).x, b = GetMergeExtent(col_b, row).x;
    if (a > 0 && b > 0 ? GetBaseCell(col_a, row).x != GetBaseCell(col_b, row).x : a != b) return false;
  }
  return true;
}

TGridRect TBaseGrid::CellSpan(int col, int row) const {
  const int real = RealColumn(col);
  const TPoint extent = GetMergeExtent(real, row);
  if (extent == TPoint{0, 0}) return {col, row, col, row};
  const TGridCoord base = GetBaseCell(real, row);
  const int left = ShownColumn(base.x);
  // The grid may have shrunk since.
  const int right = std::min(ShownColumn(base.x + extent.x + 1), GetColCount()) - 1;
  return {left, base.y, std::max(left, right), std::max(base.y, std::min(base.y + extent.y, GetRowCount() - 1))};
}

// ---- Places ----

TRect TBaseGrid::CalcCellRect(int col, int row) const {
  const int shown = ShownColumn(col);
  const bool visible = RealColumn(shown) == col;
  return TRect::Sized(ColLeft(shown), RowTop(row), visible ? GetColWidth(shown) : 0, GetRowHeight(row));
}

TRect TBaseGrid::GetMergedCellRect(int col, int row) const {
  const TPoint extent = GetMergeExtent(col, row);
  if (extent == TPoint{0, 0}) return CalcCellRect(col, row);
  const TGridCoord base = GetBaseCell(col, row);
  const int first = ShownColumn(base.x),
            last = std::min(ShownColumn(base.x + extent.x + 1), GetColCount()) - 1;  // no hidden ones
  const int left = ColLeft(first), last_row = std::max(base.y, std::min(base.y + extent.y, GetRowCount() - 1));
  return {left, RowTop(base.y), last < first ? left : ColLeft(last) + GetColWidth(last),
          RowTop(last_row) + GetRowHeight(last_row)};
}

TPoint TBaseGrid::GetMergedCellSize(int col, int row) const {
  const TRect rect = GetMergedCellRect(col, row);
  return {rect.Width(), rect.Height()};
}

void TBaseGrid::RepaintCell(int col, int row) {
  if (PaintingLocked() || !HandleAllocated()) return;
  const TRect rect = GetMergedCellRect(col, row).Intersected(ClientRect());
  if (!rect.Empty()) InvalidateRect(rect);
}

int TBaseGrid::FixedColsWidth() const {
  int width = 0;
  for (int col = 0; col < GetFixedCols(); ++col) width += GetColWidth(col);
  return width;
}

int TBaseGrid::FixedRowsHeight() const {
  int height = 0;
  for (int row = 0; row < GetFixedRows(); ++row) height += GetRowHeight(row);
  return height;
}

}  // namespace quillbox
