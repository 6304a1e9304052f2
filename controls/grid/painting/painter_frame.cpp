#include <algorithm>

#include "controls/grid/adv_util.h"
#include "controls/grid/parts.h"
#include "platform/base/numbers.h"

// What surrounds the text of a cell: grounds, borders, the look of headings, tree lines.
namespace quillbox {
namespace {

void Line(TCanvas& canvas, int x1, int y1, int x2, int y2) {
  canvas.MoveTo(x1, y1);
  canvas.LineTo(x2, y2);
}

void FillPart(TCanvas& canvas, const TRect& rect, TColor color) {
  canvas.Brush().SetColor(color);
  canvas.FillRect(rect);
}

// The shaded side of a heading: just dark enough to be seen.
TColor Shade(TColor color) {
  const TColor rgb = ColorToRGB(color);
  const auto part = [](int value) { return static_cast<unsigned>(value * 9 / 10); };
  return RGB(part(RedOf(rgb)), part(GreenOf(rgb)), part(BlueOf(rgb)));
}

void DrawGradient(TCanvas& canvas, const TRect& rect, TColor from, TColor to) {
  constexpr int kBands = 10;
  const auto part = [](int a, int b, int band) {
    return static_cast<unsigned>(a + Round(static_cast<double>(b - a) * band / kBands));
  };
  const double height = static_cast<double>(rect.Height()) / kBands;
  for (int band = 0; band < kBands; ++band) {
    const int top = rect.top + static_cast<int>(Round(height * band));
    const int bottom = std::min(rect.bottom, top + static_cast<int>(Round(height)) + 1);
    FillPart(canvas, {rect.left, top, rect.right, bottom},
             RGB(part(RedOf(from), RedOf(to), band), part(GreenOf(from), GreenOf(to), band),
                 part(BlueOf(from), BlueOf(to), band)));
  }
}

}  // namespace

// ---- Grounds ----

void CellPainter::DrawBackground(const Cell& cell) {
  if (cell.Fixed() && grid_.Look == glNuvex && !grid_.Flat) DrawGradient(cell.canvas, cell.rect, clSilver, clWhite);

  const TBackGround& picture = grid_.BackGround;
  const bool wanted = picture.Cells == bcAll || (picture.Cells == bcFixed) == cell.Fixed();
  if (picture.Bitmap.Empty() || !wanted || cell.selected) return;
  SavedCanvas saved(cell.canvas);
  cell.canvas.IntersectClipRect(cell.rect);
  if (picture.Display == bdFixed) return cell.canvas.Draw(picture.Left, picture.Top, picture.Bitmap);

  // The tiles run on from cell to cell, however far the grid is scrolled.
  const int width = picture.Bitmap.GetWidth(), height = picture.Bitmap.GetHeight();
  const int first_col = picture.Cells == bcNormal ? grid_.GetFixedCols() : 0;
  const int first_row = picture.Cells == bcNormal ? grid_.GetFixedRows() : 0;
  const auto before = [](AxisSizes& sizes, int first, int index) {
    return sizes.Start(index) - sizes.Start(first);
  };
  const TRect whole = grid_.GetMergedCellRect(cell.col.value, cell.row);
  const int left = whole.left - static_cast<int>(before(grid_.ColSizes(), first_col, cell.shown.value) % width);
  const int top = whole.top - static_cast<int>(before(grid_.RowSizes(), first_row, cell.row) % height);
  for (int y = top; y < cell.rect.bottom; y += height) {
    for (int x = left; x < cell.rect.right; x += width) cell.canvas.Draw(x, y, picture.Bitmap);
  }
}

// A frame of two pixels around all selected cells together.
void CellPainter::DrawSelectionRectangle(const Cell& cell) {
  const TGridRect selection = grid_.GetSelection();
  if (!grid_.SelectionRectangle || !with_selection_ || !selection.Contains(cell.shown.value, cell.row)) return;
  const int line = grid_.GetGridLineWidth(), col = cell.shown.value;
  const TRect& r = cell.rect;
  const int left = r.left - line, top = r.top - line;
  if (col == selection.left) FillPart(cell.canvas, {left, top, left + 2, r.bottom}, clBlack);
  if (col == selection.right) FillPart(cell.canvas, {r.right - 2, top, r.right, r.bottom}, clBlack);
  if (cell.row == selection.top) FillPart(cell.canvas, {left, top, r.right, top + 2}, clBlack);
  if (cell.row == selection.bottom) FillPart(cell.canvas, {left, r.bottom - 2, r.right, r.bottom}, clBlack);
  if (grid_.SelectionResizer && col == selection.right && cell.row == selection.bottom) {
    FillPart(cell.canvas, {r.right - 4, r.bottom - 4, r.right, r.bottom}, clBlack);
  }
}

// ---- Borders and headings ----

void CellPainter::DrawBorders(const Cell& cell) {
  TCanvas& canvas = cell.canvas;
  TPen kept;
  kept.Assign(canvas.Pen());
  TCellBorders sides = 0;
  grid_.DoGetCellBorder(cell.col.value, cell.row, canvas.Pen(), sides);
  if (sides != 0 || grid_.OnGetCellBorderProp) {
    TPen left, top, right, bottom;
    for (TPen* pen : {&left, &top, &right, &bottom}) pen->Assign(canvas.Pen());
    if (grid_.OnGetCellBorderProp) {
      grid_.OnGetCellBorderProp(&grid_, cell.row, cell.col.value, left, top, right, bottom);
    }
    const int half = (canvas.Pen().GetWidth() + 1) / 2;
    const TRect r = cell.rect.Inflated(1 - half, 1 - half);
    const auto side = [&](TCellBorder which, const TPen& pen, int x1, int y1, int x2, int y2) {
      if (!(sides & which)) return;
      canvas.Pen().Assign(pen);
      Line(canvas, x1, y1, x2, y2);
    };
    side(cbLeft, left, r.left, r.top, r.left, r.bottom);
    side(cbRight, right, r.right - 1, r.top, r.right - 1, r.bottom);
    side(cbTop, top, r.left, r.top, r.right, r.top);
    side(cbBottom, bottom, r.left, r.bottom - 1, r.right, r.bottom - 1);
  }
  canvas.Pen().Assign(kept);
}

void CellPainter::DrawFixedLook(const Cell& cell) {
  TCanvas& canvas = cell.canvas;
  TPen& pen = canvas.Pen();
  if (grid_.Flat) {
    const bool last = cell.col.value >= grid_.RealColCount() - grid_.FixedRightCols;
    if (!last || grid_.Look == glClassic) return;
    const TRect r = cell.rect.Inflated(1, 1);
    pen.SetColor(cl3DDkShadow);
    if (grid_.HasOption(goFixedHorzLine)) {
      Line(canvas, r.left, r.top, r.right, r.top);
      Line(canvas, r.left, r.bottom, r.right, r.bottom);
    }
    if (grid_.HasOption(goFixedVertLine)) {
      Line(canvas, r.left, r.top, r.left, r.bottom);
      Line(canvas, r.right, r.top, r.right, r.bottom);
    }
    return;
  }
  if (grid_.Look == glClassic) {
    TRect r = cell.rect;
    canvas.DrawEdge(r, esRaised, esNone, ebLeft | ebTop);
    canvas.DrawEdge(r, esNone, esRaised, ebRight | ebBottom);
    pen.SetColor(cl3DDkShadow);
    Line(canvas, r.right - 1, r.top, r.right - 1, r.bottom - 1);
    Line(canvas, r.right - 1, r.bottom - 1, r.left - 1, r.bottom - 1);
    return;
  }
  if (grid_.Look == glStandard) return;

  TRect r = cell.rect.Inflated(1, 1);
  --r.bottom;
  const TColor dark = Shade(grid_.GetFixedColor());
  if (grid_.Look == glNuvex || grid_.HasOption(goFixedHorzLine)) {
    pen.SetColor(dark);
    Line(canvas, r.left, r.bottom - 1, r.right - 1, r.bottom - 1);
    pen.SetColor(clWhite);
    Line(canvas, r.right - 1, r.top + 1, r.left + 1, r.top + 1);
    Line(canvas, r.left + 1, r.top + 1, r.left + 1, r.bottom - 1);
  }
  if (grid_.Look == glSoft && grid_.HasOption(goFixedVertLine)) {
    pen.SetColor(dark);
    Line(canvas, r.right - 2, r.top, r.right - 2, r.bottom - 1);
    pen.SetColor(clWhite);
    Line(canvas, r.right - 1, r.top, r.right - 1, r.bottom - 1);
  }
}

// ---- Outline and focus ----

void CellPainter::DrawTreeLines(const Cell& cell) {
  if (!grid_.HasNodeRows() || !grid_.CellNode.ShowTree || cell.col != RealCol(0) ||
      cell.row < grid_.GetFixedRows()) {
    return;
  }
  const TRect& r = cell.rect;
  const int middle = r.top + r.Height() / 2;
  cell.canvas.Pen().SetColor(clSilver);
  Line(cell.canvas, r.left - 8, middle, r.left, middle);
  const int kind = grid_.GetNodeLineKind(cell.row);
  if (kind == 1) Line(cell.canvas, r.left - 8, r.top, r.left - 8, middle);
  if (kind == 2) Line(cell.canvas, r.left - 8, r.top, r.left - 8, r.bottom + 4);
}

void CellPainter::DrawFocus(const Cell& cell) {
  if (grid_.HideFocusRect || grid_.HasOption(goRowSelect) || !grid_.Focused()) return;
  const TGridCoord base = grid_.GetBaseCell(cell.col.value, cell.row);
  if (grid_.ShownColumn(base.x) != grid_.GetCol() || base.y != grid_.GetRow()) return;
  const int grow = grid_.GetGridLineWidth() - 1;
  TRect r = cell.rect.Inflated(grow, grow);
  --r.right;
  --r.bottom;
  cell.canvas.DrawFocusRect(r);
}

}  // namespace quillbox
