#include "controls/grid/painting/painter.h"

#include <algorithm>

#include "controls/grid/adv_util.h"
#include "controls/grid/parts.h"
#include "platform/base/scope_guards.h"

// Colours and texts. Lines, borders and grounds: painter_frame.cpp.
namespace quillbox {

void ZoomFont(TAdvStringGrid& grid, TFont& font) {
  if (const int zoom = PartsOf(grid).wheel.ZoomLevel()) font.SetSize(std::max(1, font.GetSize() + zoom));
}

HtmlRequest RequestWithPictures(TAdvStringGrid& grid) {
  HtmlRequest request;
  request.images = grid.GridImages.Get();
  request.container = grid.PictureContainer.Get();
  request.cache = &PartsOf(grid).pictures;
  return request;
}

// ---- Colours ----

bool CellPainter::InSelectionColors(ShownCol col, int row, TGridDrawState state) const {
  if (!grid_.ShowSelection || !with_selection_ || (state & gdFixed)) return false;
  const GridParts& parts = PartsOf(grid_);
  if (grid_.MouseActions.DisjunctCellSelect && parts.selection.Cell(col, row)) return true;
  if (!grid_.MouseActions.DisjunctRowSelect) return grid_.IsCellSelected(col.value, row);
  // While rows are being dragged over, they look as they will after the release.
  const bool flagged = parts.selection.Row(row);
  if (!parts.mouse.DisjunctDrag()) return flagged;
  return (state & gdSelected) || (flagged && row != grid_.GetRow());
}

void CellPainter::Colors(int col, int row, TGridDrawState& state, bool print, bool select, bool remap,
                         TBrush& brush, TFont& font, TAlignment& halign, TVAlignment& valign) {
  const int shown = remap ? col : grid_.ShownColumn(col);
  const int real = remap ? grid_.RealColumn(col) : col;
  const bool heading = shown < grid_.GetFixedCols() || row < grid_.GetFixedRows();
  if (print)
    font.Assign(grid_.PrintSettings.Font);
  else
    font.Assign(heading ? grid_.FixedFont : grid_.Font());

  TColor ground = clNone;
  if (const TCellProperties* own = grid_.FindCellProperties(real, row)) {
    ground = own->GetBrushColor();
    if (own->FontColor != clNone) font.SetColor(own->FontColor);
    if (own->FontStyle != 0) font.SetStyle(own->FontStyle);
    if (own->FontSize != 0) font.SetSize(own->FontSize);
    if (!own->FontName.empty()) font.SetName(own->FontName);
  }
  if (ground == clNone) {
    ground = grid_.GetColor();
    const bool banded = grid_.Bands.Active && (!print || grid_.Bands.Print) && !heading &&
                        shown < grid_.GetColCount() - grid_.FixedRightCols + grid_.HiddenColCount() &&
                        row < grid_.GetRowCount() - grid_.FixedFooters;
    if (banded) {
      ground =
          grid_.Bands.IsPrimary(row - grid_.GetFixedRows()) ? grid_.Bands.PrimaryColor : grid_.Bands.SecondaryColor;
    }
  }
  if (!print && (heading || grid_.IsFixedCell(shown, row))) {
    ground = grid_.GetFixedColor();
    font.SetColor(grid_.FixedFont.GetColor());
    state |= gdFixed;
  }
  brush.SetColor(ground);

  if (print)
    grid_.DoGetCellPrintColor(real, row, state, brush, font);
  else
    grid_.DoGetCellColor(real, row, state, brush, font);

  if (select && !print && InSelectionColors(ShownCol(shown), row, state)) {
    state |= gdSelected;
    if (grid_.SelectionColor != clNone)
      brush.SetColor(grid_.SelectionColor);
    else if (!(state & gdFocused))
      brush.SetColor(clHighlight);
    if (grid_.SelectionTextColor != clNone) font.SetColor(grid_.SelectionTextColor);
  }
  const CellAlignment align = grid_.GetCellAlignment(real, row);
  halign = align.horizontal;
  valign = align.vertical;
}

// ---- One cell ----

void CellPainter::Draw(TCanvas& canvas, ShownCol shown, int row, const TRect& rect, TGridDrawState state) {
  const RealCol col(grid_.RealColumn(shown.value));
  Cell cell{.canvas = canvas,
            .shown = shown,
            .col = col,
            .row = row,
            .rect = rect,
            .state = state,
            .align = grid_.GetCellAlignment(col.value, row),
            .graphic = GetCellGraphicLayout(grid_, col, row),
            .selected = InSelectionColors(shown, row, state)};
  ZoomFont(grid_, canvas.Font());
  const TColor ground = canvas.Brush().GetColor(), text = canvas.Font().GetColor();

  DrawRowIndicator(cell);
  DrawContent(cell);
  canvas.Brush().SetColor(ground);
  canvas.Font().SetColor(text);
  DrawBorders(cell);
  if (cell.Fixed()) DrawFixedLook(cell);
  DrawTreeLines(cell);
  if (cell.graphic.graphic) {
    DrawCellGraphic(grid_, canvas, col, row, cell.rect, cell.graphic, cell.text_width);
  }

  if (grid_.OnDrawCell) {
    const int line = grid_.GetGridLineWidth();
    const TRect inside{cell.rect.left + 1, cell.rect.top + 1, cell.rect.right - line, cell.rect.bottom - line};
    grid_.OnDrawCell(&grid_, col.value, row, inside, state);
  }
  if (grid_.OnCustomCellDraw) grid_.OnCustomCellDraw(&grid_, canvas, col.value, row, state, cell.rect, false);
  DrawFocus(cell);
}

void CellPainter::DrawUnselected(TCanvas& canvas, ShownCol col, int row, const TRect& rect, TGridDrawState state) {
  const ScopedValue plain(with_selection_, false);
  grid_.DrawCellContent(canvas, col.value, row, rect, state);
}

void CellPainter::DrawRowIndicator(Cell& cell) {
  const TBitmap& mark = grid_.RowIndicator;
  if (mark.Empty() || cell.col != RealCol(0) || cell.row != grid_.GetRow() || grid_.GetFixedCols() == 0) return;
  DrawTransparentGlyph(cell.canvas, mark, cell.rect.left, cell.rect.top);
  cell.rect.left += mark.GetWidth();
}

namespace {
constexpr int kFilterButton = 16;
}  // namespace

void CellPainter::DrawContent(Cell& cell) {
  const int col = cell.col.value, row = cell.row;
  const bool filter_button = row == 0 && grid_.HasFilterButton(col);
  if (filter_button) {
    cell.canvas.Draw(cell.rect.right - kFilterButton, cell.rect.top + 2, NamedGlyph("filter", kFilterButton - 4));
  }
  DrawBackground(cell);
  DrawSelectionRectangle(cell);
  if (cell.graphic.graphic && !cell.graphic.text_shown) return;

  std::string text = grid_.ShownText(col, row);
  if (text.empty() && !SortIndicatorDue(cell)) return;
  bool password = false;
  grid_.DoIsPasswordCell(col, row, password);
  if (password) text.assign(text.size(), grid_.PasswordChar);

  const int right_margin = cell.align.horizontal == taRightJustify ? std::max(grid_.TextOffset.x, 2) : 2;
  TRect area{cell.rect.left + grid_.TextOffset.x, cell.rect.top + grid_.TextOffset.y,
             cell.rect.right - right_margin, cell.rect.bottom};
  if (cell.graphic.graphic) {
    if (cell.align.horizontal != taCenter) {
      if (cell.graphic.halign == haBeforeText) area.left += cell.graphic.width;
      if (cell.graphic.halign == haAfterText) area.right -= cell.graphic.width;
    }
    if (cell.graphic.valign == vaAboveText) area.top += cell.graphic.height;
    if (cell.graphic.valign == vaUnderText) area.bottom -= cell.graphic.height;
  }
  if (filter_button) area.right -= kFilterButton;
  const TextKind kind = CellTextKind(text, grid_.EnableHTML);
  if (kind == TextKind::Html)
    DrawMarkup(cell, text, area);
  else if (kind == TextKind::RichText)
    DrawRich(cell, text, area);
  else
    DrawPlain(cell, std::move(text), area);
}

void CellPainter::DrawMarkup(Cell& cell, const std::string& text, TRect area) {
  const bool sorted = SortIndicatorDue(cell);
  if (sorted) area.right -= 10;
  HtmlRequest request = RequestWithPictures(grid_);
  request.hit = area.TopLeft();
  request.blink_on = PartsOf(grid_).mouse.Blink();
  request.word_wrap = !grid_.EnhTextSize;
  request.mouse_down = PartsOf(grid_).mouse.ControlPressed();
  request.link_color = cell.selected ? grid_.SelectionTextColor : grid_.URLColor;
  const HtmlResult drawn = DrawHtml(cell.canvas, text, area, request);
  cell.text_width = drawn.width + 2;
  if (sorted) DrawSortMark(cell, area.right + 2, area);
}

void CellPainter::DrawRich(Cell& cell, const std::string& text, const TRect& area) {
  const TColor ink = cell.selected && !grid_.SelectionRTFKeep ? grid_.SelectionTextColor : clNone;
  RichCellText& rich = PartsOf(grid_).rich_text;
  rich.Draw(cell.canvas, text, area, cell.canvas.PixelsPerInchX(), ink);
  if (cell.graphic.graphic) cell.text_width = rich.Measure(text, area.Width()).cx + 2;
  if (SortIndicatorDue(cell)) DrawSortMark(cell, area.right - 8, area);
}

void CellPainter::DrawPlain(Cell& cell, std::string text, TRect area) {
  TCanvas& canvas = cell.canvas;
  const TSortSettings& sort = grid_.SortSettings;
  const bool sort_column = sort.Show && cell.col.value == sort.Column;
  const int sort_room = sort_column && cell.row == 0 ? 14 : 0;
  if (cell.align.horizontal == taLeftJustify)
    area.right -= sort_room;
  else
    area.left += sort_room;
  if (cell.align.horizontal == taCenter && sort_column && cell.row == sort.GetRow()) area.left += 10;

  const bool url = grid_.URLShow && IsURL(text);
  if (url) {
    if (!grid_.URLFull) StripURLPrefix(text);
    canvas.Font().SetStyle(canvas.Font().GetStyle() | fsUnderline);
    canvas.Font().SetColor(cell.selected ? grid_.SelectionTextColor : grid_.URLColor);
  }

  unsigned flags = dtEditControl | dtExpandTabs | dtNoPrefix;
  if (grid_.WordWrap) {
    flags |= dtWordBreak;
  } else if (LineCount(text, grid_.Multilinecells) == 1) {
    text = TakeFirstLine(text, false);
    flags |= dtSingleLine;
    if (grid_.EnhTextSize) flags |= dtEndEllipsis;
  }
  if (cell.align.horizontal == taRightJustify) flags |= dtRight;
  if (cell.align.horizontal == taCenter) flags |= dtCenter;
  if (cell.align.vertical == vtaCenter) flags |= dtVCenter;
  if (cell.align.vertical == vtaBottom) flags |= dtBottom;

  const bool sorted = SortIndicatorDue(cell);
  int width = 0;
  if (!text.empty() && (cell.graphic.graphic || sorted)) {
    TRect measured = area;
    canvas.DrawText(text, measured, flags | dtCalcRect);
    width = measured.Width();
    cell.text_width = width + 2;
  }
  canvas.DrawText(text, area, flags);
  if (cell.graphic.graphic && cell.graphic.graphic->CellErrLen > 0) {
    DrawErrorUnderline(canvas, text, cell.graphic.graphic->CellErrFrom, cell.graphic.graphic->CellErrLen, area, 0);
  }
  if (url) canvas.Font().SetStyle(canvas.Font().GetStyle() & ~unsigned{fsUnderline});
  if (!sorted) return;

  TRect room = cell.rect;
  if (cell.row == 0 && grid_.HasFilterButton(cell.col.value)) room.right -= kFilterButton;
  const int beside = std::max(0, std::min(room.Width() - 16, width)) + 10;
  switch (cell.align.horizontal) {
    case taLeftJustify: return DrawSortMark(cell, room.left + beside, room);
    case taRightJustify: return DrawSortMark(cell, room.right - beside, room);
    case taCenter: return DrawSortMark(cell, room.left + 8, room);
  }
}

// ---- Sort marks ----

bool CellPainter::SortIndicatorDue(const Cell& cell) const {
  const TSortSettings& sort = grid_.SortSettings;
  if (!sort.Show || cell.row != sort.GetRow() || grid_.GetRowCount() <= 2 || grid_.GetFixedRows() == 0)
    return false;
  if (cell.shown.value < grid_.GetFixedCols() && !sort.FixedCols) return false;
  const int place = PartsOf(grid_).sort_indexes.FindSortIndex(cell.col.value);
  return (cell.col.value == sort.Column || place >= 0) && (place < 1 || sort.IndexShow);
}

void CellPainter::DrawSortMark(const Cell& cell, int x, const TRect& area) {
  int y = area.top + 8;
  if (cell.align.vertical == vtaCenter) y = area.top + area.Height() / 2;
  if (cell.align.vertical == vtaBottom) y = area.bottom - 8;
  DrawSortIndicator(cell.canvas, cell.col, x, y);
}

void CellPainter::DrawSortIndicator(TCanvas& canvas, RealCol col, int x, int y) {
  const TSortSettings& sort = grid_.SortSettings;
  const TSortIndexList& indexes = PartsOf(grid_).sort_indexes;
  const int place = indexes.FindSortIndex(col.value);
  if (sort.IndexShow) {
    if (place < 0) return;
    const bool descending = indexes.Descending(place);
    canvas.Brush().SetColor(sort.IndexColor);
    canvas.Pen().SetColor(sort.IndexColor);
    const TPoint down[] = {{x - 7, y - 5}, {x + 7, y - 5}, {x, y + 8}};
    const TPoint up[] = {{x - 6, y + 8}, {x + 6, y + 8}, {x, y - 4}};
    canvas.Polygon(descending ? down : up);
    TFont font;
    font.Assign(canvas.Font());
    canvas.Font().SetSize(6);
    canvas.Font().SetColor(clBlack);
    canvas.Brush().SetStyle(bsClear);
    canvas.TextOut(x - 2, descending ? y - 4 : y - 2, std::to_string(place + 1));
    canvas.Font().Assign(font);
    return;
  }
  const bool descending = sort.Direction == sdDescending;
  if (!sort.UpGlyph.Empty() && !sort.DownGlyph.Empty()) {
    DrawTransparentGlyph(canvas, descending ? sort.DownGlyph : sort.UpGlyph, x - 4, y - 4);
    return;
  }
  const int base = descending ? y - 4 : y + 4, tip = descending ? y + 4 : y - 4;
  canvas.Pen().SetColor(clGray);
  const TPoint outline[] = {{x + 4, base}, {x, tip}, {x - 4, base}, {x + 4, base}};
  canvas.Polyline(outline);
  canvas.Pen().SetColor(clBlack);
}

}  // namespace quillbox
