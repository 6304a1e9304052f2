#include "platform/ui/grids.h"

#include <algorithm>

#include "platform/base/properties.h"

// Counts, options, the current cell and the selection. Painting, scrolling, input and
// the editor are in the grid_*.cpp files beside this one.
namespace quillbox {

const ClassInfo& TCustomGrid::Info() {
  static const ClassInfo info =
      ClassTable<TCustomGrid>("TCustomGrid", TCustomControl::Info())
          .Enumeration("BorderStyle", {"bsNone", "bsSingle"}, &TCustomGrid::GetBorderStyle,
                       &TCustomGrid::SetBorderStyle, bsSingle)
          .Property("ColCount", &TCustomGrid::GetColCount, &TCustomGrid::SetColCount, std::int64_t{5})
          .Property("RowCount", &TCustomGrid::GetRowCount, &TCustomGrid::SetRowCount, std::int64_t{5})
          .Property("FixedCols", &TCustomGrid::GetFixedCols, &TCustomGrid::SetFixedCols, std::int64_t{1})
          .Property("FixedRows", &TCustomGrid::GetFixedRows, &TCustomGrid::SetFixedRows, std::int64_t{1})
          .Property("DefaultColWidth", &TCustomGrid::GetDefaultColWidth, &TCustomGrid::SetDefaultColWidth,
                    std::int64_t{64})
          .Property("DefaultRowHeight", &TCustomGrid::GetDefaultRowHeight, &TCustomGrid::SetDefaultRowHeight,
                    std::int64_t{24})
          .Property("GridLineWidth", &TCustomGrid::GetGridLineWidth, &TCustomGrid::SetGridLineWidth,
                    std::int64_t{1})
          .Property("FixedColor", &TCustomGrid::GetFixedColor, &TCustomGrid::SetFixedColor,
                    std::int64_t{clBtnFace});
  return info;
}
const ClassInfo& TCustomGrid::Class() const { return Info(); }

TCustomGrid::TCustomGrid(TComponent* owner) : TCustomControl(owner) {
  cols_.SetDefault(64);
  cols_.SetCount(5);
  rows_.SetCount(5);
  UpdateGaps();
  SetColor(clWindow);
  SetTabStop(true);
  SetBorderStyle(bsSingle);
}

TCustomGrid::~TCustomGrid() { Destroying(); }

// What has no name is a part that the grid makes for itself, such as its editor.
void TCustomGrid::GetChildren(const std::function<void(TComponent*)>& visit) {
  TCustomControl::GetChildren([&](TComponent* child) {
    if (!child->GetName().empty()) visit(child);
  });
}

// ---- Counts ----

void TCustomGrid::SetColCount(int count) {
  count = std::max(1, count);
  const int old = cols_.Count();
  if (count == old) return;
  cols_.SetCount(count);
  fixed_cols_ = std::min(fixed_cols_, count - 1);
  CountsChanged(old, rows_.Count());
}

void TCustomGrid::SetRowCount(int count) {
  count = std::max(1, count);
  const int old = rows_.Count();
  if (count == old) return;
  rows_.SetCount(count);
  fixed_rows_ = std::min(fixed_rows_, count - 1);
  CountsChanged(cols_.Count(), old);
}

void TCustomGrid::CountsChanged(int old_cols, int old_rows) {
  left_col_ = std::clamp(left_col_, fixed_cols_, cols_.Count() - 1);
  top_row_ = std::clamp(top_row_, fixed_rows_, rows_.Count() - 1);
  const TGridCoord inside{std::min(current_.x, cols_.Count() - 1), std::min(current_.y, rows_.Count() - 1)};
  if (inside != current_) {
    if (!HasOption(goAlwaysShowEditor)) HideEditor();
    SelectCell(inside.x, inside.y);  // the old place is gone, so a refusal cannot hold
    current_ = inside;
  }
  anchor_ = {std::min(anchor_.x, cols_.Count() - 1), std::min(anchor_.y, rows_.Count() - 1)};
  SizeChanged(old_cols, old_rows);
  UpdateScrollBars();
  if (locked_ == 0) Invalidate();
}

void TCustomGrid::SetFixed(bool columns, int count) {
  int& fixed = columns ? fixed_cols_ : fixed_rows_;
  const int all = columns ? cols_.Count() : rows_.Count();
  if (count < 0 || count >= all) {
    throw EInvalidOperation(columns ? "Fixed column count must be less than column count"
                                    : "Fixed row count must be less than row count");
  }
  if (count == fixed) return;
  fixed = count;
  if (columns)
    left_col_ = count;
  else
    top_row_ = count;
  const TGridCoord first = columns ? TGridCoord{count, current_.y} : TGridCoord{current_.x, count};
  SelectCell(first.x, first.y);
  current_ = anchor_ = first;
  UpdateScrollBars();
  TopLeftChanged();
  if (locked_ == 0) Invalidate();
}

void TCustomGrid::SetFixedCols(int count) { SetFixed(true, count); }
void TCustomGrid::SetFixedRows(int count) { SetFixed(false, count); }

// ---- Sizes and looks ----

void TCustomGrid::SizesChanged(bool columns) {
  if (columns)
    ColWidthsChanged();
  else
    RowHeightsChanged();
  UpdateScrollBars();
  PlaceEditor();
  if (locked_ == 0) Invalidate();
}

void TCustomGrid::SetColWidth(int col, int width) {
  if (cols_.Size(col) == std::max(0, width)) return;
  cols_.SetSize(col, width);
  SizesChanged(true);
}

void TCustomGrid::SetRowHeight(int row, int height) {
  if (rows_.Size(row) == std::max(0, height)) return;
  rows_.SetSize(row, height);
  SizesChanged(false);
}

void TCustomGrid::SetDefaultColWidth(int width) {
  cols_.SetDefault(width);
  SizesChanged(true);
}

void TCustomGrid::SetDefaultRowHeight(int height) {
  rows_.SetDefault(height);
  SizesChanged(false);
}

void TCustomGrid::SetGridLineWidth(int width) {
  line_width_ = std::max(0, width);
  UpdateGaps();
  UpdateScrollBars();
  Invalidate();
}

void TCustomGrid::UpdateGaps() {
  cols_.SetGap(HasOption(goVertLine) || HasOption(goFixedVertLine) ? line_width_ : 0);
  rows_.SetGap(HasOption(goHorzLine) || HasOption(goFixedHorzLine) ? line_width_ : 0);
}

void TCustomGrid::SetFixedColor(TColor color) {
  fixed_color_ = color;
  Invalidate();
}

void TCustomGrid::SetScrollBars(TScrollStyle style) {
  scroll_bars_ = style;
  UpdateScrollBars();
}

void TCustomGrid::SetOptions(TGridOptions options) {
  if (options == options_) return;
  options_ = options;
  UpdateGaps();
  if (!HasOption(goEditing) || HasOption(goRowSelect))
    HideEditor();
  else if (HasOption(goAlwaysShowEditor))
    ShowEditor();
  UpdateScrollBars();
  Invalidate();
}

void TCustomGrid::CMFontChanged() {
  TCustomControl::CMFontChanged();
  Invalidate();
}

void TCustomGrid::LockPainting() { ++locked_; }

void TCustomGrid::UnlockPainting() {
  if (locked_ > 0) --locked_;
  if (locked_ > 0) return;
  UpdateScrollBars();
  PlaceEditor();
  Invalidate();
}

// ---- The current cell and the selection ----

TGridRect TCustomGrid::WholeRows(TGridRect rect) const {
  if (HasOption(goRowSelect)) {
    rect.left = fixed_cols_;
    rect.right = cols_.Count() - 1;
  }
  return rect;
}

TGridRect TCustomGrid::GetSelection() const {
  if (outside_selection_) return *outside_selection_;
  return WholeRows({std::min(current_.x, anchor_.x), std::min(current_.y, anchor_.y),
                    std::max(current_.x, anchor_.x), std::max(current_.y, anchor_.y)});
}

void TCustomGrid::SetSelection(const TGridRect& selection) {
  const TGridRect old = GetSelection();
  const bool inside = selection.left >= 0 && selection.top >= 0 && selection.left <= selection.right &&
                      selection.top <= selection.bottom && selection.right < cols_.Count() &&
                      selection.bottom < rows_.Count();
  if (!inside) {
    outside_selection_ = selection;
  } else {
    const TGridCoord cell{selection.right, selection.bottom};
    if (cell != current_ && !SelectCell(cell.x, cell.y)) return;
    if (cell != current_ && !HasOption(goAlwaysShowEditor)) HideEditor();
    outside_selection_.reset();
    anchor_ = {selection.left, selection.top};
    current_ = cell;
  }
  SelectionMoved(old);
}

void TCustomGrid::MoveColRow(int col, int row, bool move_anchor, bool show) {
  if (col < 0 || row < 0 || col >= cols_.Count() || row >= rows_.Count()) {
    throw EInvalidOperation("Grid index out of range");
  }
  const TGridRect span = CellSpan(col, row);
  col = span.left;
  row = span.top;
  if (!SelectCell(col, row)) return;
  const TGridRect old = GetSelection();
  if (!HasOption(goAlwaysShowEditor)) HideEditor();
  const TGridCoord from = current_;
  current_ = {col, row};
  outside_selection_.reset();
  if (move_anchor || !HasOption(goRangeSelect)) anchor_ = current_;
  if (show) ClampInView(current_);
  SelectionMoved(old);
  InvalidateCell(from.x, from.y);
  InvalidateCell(col, row);
  if (HasOption(goAlwaysShowEditor)) UpdateEditor(false);
}

void TCustomGrid::FocusCell(int col, int row, bool move_anchor) {
  MoveColRow(col, row, move_anchor, true);
  UpdateEditor(false);
  Click();
}

// Marks what entered or left the selection; what lies in both stays as it is.
void TCustomGrid::SelectionMoved(const TGridRect& old) {
  const TGridRect now = GetSelection();
  if (old == now || locked_ > 0 || !HandleAllocated()) return;
  const int last_row = std::min(rows_.Count() - 1, top_row_ + VisibleRowCount() + 1);
  const int last_col = std::min(cols_.Count() - 1, left_col_ + VisibleColCount() + 1);
  for (int row = top_row_; row <= last_row; ++row) {
    for (int col = left_col_; col <= last_col; ++col) {
      if (old.Contains(col, row) != now.Contains(col, row)) InvalidateCell(col, row);
    }
  }
}

// ---- Columns and rows as wholes ----

void TCustomGrid::DeleteRow(int row) { RemoveRowSizes(row, 1); }
void TCustomGrid::DeleteColumn(int col) { RemoveColSizes(col, 1); }

void TCustomGrid::RemoveRowSizes(int row, int count) {
  const int old = rows_.Count();
  rows_.Remove(row, count);
  if (rows_.Count() == 0) rows_.SetCount(1);
  fixed_rows_ = std::min(fixed_rows_, rows_.Count() - 1);
  CountsChanged(cols_.Count(), old);
}

void TCustomGrid::RemoveColSizes(int col, int count) {
  const int old = cols_.Count();
  cols_.Remove(col, count);
  if (cols_.Count() == 0) cols_.SetCount(1);
  fixed_cols_ = std::min(fixed_cols_, cols_.Count() - 1);
  CountsChanged(old, rows_.Count());
}

void TCustomGrid::InsertRowSizes(int row, int count) {
  rows_.Insert(row, count);
  CountsChanged(cols_.Count(), rows_.Count() - count);
}

void TCustomGrid::InsertColSizes(int col, int count) {
  cols_.Insert(col, count);
  CountsChanged(cols_.Count() - count, rows_.Count());
}

namespace {
// Where an index ends up when another item moves.
int Followed(int index, int from, int to) {
  if (index == from) return to;
  if (from < index && index <= to) return index - 1;
  if (to <= index && index < from) return index + 1;
  return index;
}
}  // namespace

void TCustomGrid::MoveColumn(int from, int to) {
  if (from == to) return;
  cols_.Move(from, to);
  current_.x = Followed(current_.x, from, to);
  anchor_.x = Followed(anchor_.x, from, to);
  ColumnMoved(from, to);
  Invalidate();
}

void TCustomGrid::MoveRow(int from, int to) {
  if (from == to) return;
  rows_.Move(from, to);
  current_.y = Followed(current_.y, from, to);
  anchor_.y = Followed(anchor_.y, from, to);
  RowMoved(from, to);
  Invalidate();
}

}  // namespace quillbox
