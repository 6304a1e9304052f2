#include "controls/grid/base_grid.h"

// The frame around the content of a cell: colours, lines, merged ranges as one cell.
namespace quillbox {

namespace {
// Lines that part cells without standing out. The default colour of the lines stands for
// the soft one.
constexpr TColor kSoftLine = RGB(0xE0, 0xE3, 0xE8), kFixedLine = RGB(0xC6, 0xCB, 0xD3);
}  // namespace

void TBaseGrid::Paint() {
  TStringGrid::Paint();
  ++paint_pass_;
}

void TBaseGrid::DrawCell(int col, int row, const TRect& rect, TGridDrawState state) {
  TCanvas& canvas = Canvas();
  if (last_row_is_footer_ && row == GetRowCount() - 1) {
    canvas.Brush().SetColor(GetColor());
    canvas.FillRect(rect);
    return;
  }
  const TGridCoord base = GetBaseCell(RealColumn(col), row);
  TCellProperties* properties = FindCellProperties(base.x, base.y);
  if (properties && properties->Merged()) {  // the whole range at once, whichever cell comes first
    if (properties->PaintStamp == paint_pass_) return;
    properties->PaintStamp = paint_pass_;
    col = ShownColumn(base.x);
    row = base.y;
  }
  const bool in_fixed_cols = col < GetFixedCols(), in_fixed_rows = row < GetFixedRows();
  if (IsFixedCell(col, row)) state = (state & ~gdSelected) | gdFixed;
  TRect inside = GetMergedCellRect(base.x, base.y);

  SavedCanvas saved(canvas);
  const TPoint scrolled{in_fixed_cols ? 0 : FixedColsWidth(), in_fixed_rows ? 0 : FixedRowsHeight()};
  if (inside.left < scrolled.x || inside.top < scrolled.y) {
    canvas.IntersectClipRect({scrolled.x, scrolled.y, ClientWidth(), ClientHeight()});
  }

  canvas.Font().Assign(Font());
  TAlignment halign = taLeftJustify;
  TVAlignment valign = vtaTop;
  bool word_wrap = false;
  canvas.Brush().SetColor(GetColor());
  GetCellColors(col, row, state, false, true, true, canvas.Brush(), canvas.Font(), halign, valign, word_wrap);
  canvas.FillRect(inside);

  if (base.x == 0 && !in_fixed_rows) inside.left += GetRowIndent(row);
  const bool fixed = (state & gdFixed) != 0;
  DrawLines(canvas, base.x, inside, fixed);
  const int border = fixed ? 1 : line_width_;
  DrawCellContent(canvas, col, row, inside.Inflated(-border, -border), state);
}

void TBaseGrid::DrawLines(TCanvas& canvas, int col, const TRect& rect, bool fixed) {
  const int width = fixed ? 1 : line_width_;
  if (width == 0) return;
  canvas.Pen().SetStyle(psSolid);
  canvas.Pen().SetWidth(width);
  canvas.Pen().SetColor(fixed ? kFixedLine : line_color_ == clSilver ? kSoftLine : line_color_);
  const int offset = (width + 1) / 2;
  const int right = rect.right - offset, bottom = rect.bottom - offset;
  if (HasOption(fixed ? goFixedHorzLine : goHorzLine) && !(col == 0 && HasNodeRows())) {
    canvas.MoveTo(rect.left - offset + 1, bottom);
    canvas.LineTo(right, bottom);
  }
  if (HasOption(fixed ? goFixedVertLine : goVertLine)) {
    canvas.MoveTo(right, bottom);
    canvas.LineTo(right, rect.top - offset);
  }
  canvas.Pen().SetWidth(1);
}

void TBaseGrid::DrawCellContent(TCanvas& canvas, int col, int row, const TRect& rect, TGridDrawState state) {
  TRect place = rect;
  canvas.DrawText(GetCellText(RealColumn(col), row), place, dtSingleLine | dtCenter | dtVCenter | dtNoPrefix);
}

}  // namespace quillbox
