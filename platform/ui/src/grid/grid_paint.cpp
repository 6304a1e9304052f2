#include <algorithm>

#include "platform/ui/grids.h"

// Only the cells inside the clip rectangle are visited.
namespace quillbox {

namespace {

constexpr TColor kLineColor = clSilver;
constexpr TColor kFixedLineColor = clBtnShadow;

void Fill(TCanvas& canvas, const TRect& rect, TColor color) {
  if (rect.Empty()) return;
  canvas.Brush().SetColor(color);
  canvas.FillRect(rect);
}

}  // namespace

bool TCustomGrid::HasFocusLook() const { return Focused() || (editor_ && editor_->Focused()); }

void TCustomGrid::Paint() {
  if (locked_ > 0) return;
  TCanvas& canvas = Canvas();
  const TRect client = ClientRect();
  const TRect clip = canvas.ClipRect().Intersected(client);
  if (clip.Empty()) return;
  const int fixed_right = static_cast<int>(std::min<std::int64_t>(client.right, cols_.Start(fixed_cols_)));
  const int fixed_bottom = static_cast<int>(std::min<std::int64_t>(client.bottom, rows_.Start(fixed_rows_)));
  PaintCells({fixed_right, fixed_bottom, client.right, client.bottom}, clip);
  PaintCells({0, fixed_bottom, fixed_right, client.bottom}, clip);
  PaintCells({fixed_right, 0, client.right, fixed_bottom}, clip);
  PaintCells({0, 0, fixed_right, fixed_bottom}, clip);

  const int right = ColLeft(cols_.Count()), bottom = RowTop(rows_.Count());
  Fill(canvas, TRect{right, clip.top, clip.right, clip.bottom}.Intersected(clip), GetColor());
  Fill(canvas, TRect{clip.left, bottom, std::min(right, clip.right), clip.bottom}.Intersected(clip), GetColor());
  if (DefaultDrawing) PaintFocus();
}

void TCustomGrid::PaintCells(const TRect& area, const TRect& clip) {
  const TRect part = area.Intersected(clip);
  if (part.Empty()) return;
  const int last_col = std::min(cols_.Count() - 1, ColAt(part.right - 1));
  const int last_row = std::min(rows_.Count() - 1, RowAt(part.bottom - 1));
  const int first_col = ColAt(part.left);
  for (int row = RowAt(part.top); row <= last_row; ++row) {
    if (rows_.Size(row) == 0) continue;
    for (int col = first_col; col <= last_col; ++col) {
      if (cols_.Size(col) > 0) PaintCell(col, row);
    }
  }
}

void TCustomGrid::PaintCell(int col, int row) {
  const TRect rect = TRect::Sized(ColLeft(col), RowTop(row), cols_.Size(col), rows_.Size(row));
  const bool fixed = col < fixed_cols_ || row < fixed_rows_;
  const bool current = TGridCoord{col, row} == current_;
  TGridDrawState state = 0;
  if (fixed) state |= gdFixed;
  if (current && HasFocusLook()) state |= gdFocused;
  if (!fixed && GetSelection().Contains(col, row) &&
      (!(state & gdFocused) || HasOption(goDrawFocusSelected) || HasOption(goRowSelect))) {
    state |= gdSelected;
  }
  PaintLines(col, row, rect, fixed);
  TCanvas& canvas = Canvas();
  if (DefaultDrawing) {
    canvas.Font().Assign(Font());
    if (state & gdSelected) canvas.Font().SetColor(clHighlightText);
    Fill(canvas, rect, fixed ? fixed_color_ : state & gdSelected ? clHighlight : GetColor());
  }
  DrawCell(col, row, rect, state);
}

// The line belongs to the cell before it.
void TCustomGrid::PaintLines(int col, int row, const TRect& rect, bool fixed) {
  const int across = cols_.GetGap(), down = rows_.GetGap();
  const TColor line = fixed ? kFixedLineColor : kLineColor;
  const TColor ground = fixed ? fixed_color_ : GetColor();
  if (across > 0) {
    Fill(Canvas(), {rect.right, rect.top, rect.right + across, rect.bottom + down},
         HasOption(fixed ? goFixedVertLine : goVertLine) ? line : ground);
  }
  if (down > 0) {
    Fill(Canvas(), {rect.left, rect.bottom, rect.right, rect.bottom + down},
         HasOption(fixed ? goFixedHorzLine : goHorzLine) ? line : ground);
  }
}

void TCustomGrid::PaintFocus() {
  if (!HasFocusLook() || (editor_ && editor_->GetVisible())) return;
  TRect rect = CellRect(current_.x, current_.y);
  if (HasOption(goRowSelect)) {
    const TRect client = ClientRect();
    const int top = RowTop(current_.y);
    if (current_.y >= fixed_rows_ && current_.y < top_row_) return;
    rect = {ColLeft(left_col_), top, std::min(client.right, ColLeft(cols_.Count()) - cols_.GetGap()),
            top + rows_.Size(current_.y)};
  }
  if (rect.Empty()) return;
  SavedCanvas saved(Canvas());
  Canvas().IntersectClipRect({current_.x < fixed_cols_ ? 0 : ColLeft(left_col_),
                              current_.y < fixed_rows_ ? 0 : RowTop(top_row_), ClientWidth(), ClientHeight()});
  Canvas().DrawFocusRect(rect);
}

// The border being dragged, or the place where a moved column or row will go.
void TCustomGrid::PaintOverlay(TCanvas& canvas) {
  const TRect client = ClientRect();
  canvas.Brush().SetColor(clBtnShadow);
  const auto mark = [&](bool column, int at, int width) {
    canvas.FillRect(column ? TRect{at - width / 2, 0, at - width / 2 + width, client.bottom}
                           : TRect{0, at - width / 2, client.right, at - width / 2 + width});
  };
  switch (grid_state_) {
    case TGridState::ColSizing: mark(true, sizing_pos_, 1); break;
    case TGridState::RowSizing: mark(false, sizing_pos_, 1); break;
    case TGridState::ColMoving:
      if (move_to_ != move_from_) mark(true, ColLeft(move_to_ > move_from_ ? move_to_ + 1 : move_to_), 3);
      break;
    case TGridState::RowMoving:
      if (move_to_ != move_from_) mark(false, RowTop(move_to_ > move_from_ ? move_to_ + 1 : move_to_), 3);
      break;
    case TGridState::Normal:
    case TGridState::Selecting: break;
  }
}

}  // namespace quillbox
