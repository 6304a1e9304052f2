#pragma once

#include "controls/grid/adv_grid.h"

// The graphics of cells: where they stand beside the text, and how they are drawn.
namespace quillbox {

// The room that a cell's graphic takes from its text.
struct GraphicLayout {
  TCellGraphic* graphic = nullptr;  // null: the cell has none
  TCellVAlign valign = vaTop;
  TCellHAlign halign = haLeft;
  bool text_shown = true;
  int width = 0, height = 0;
};
GraphicLayout GetCellGraphicLayout(TAdvStringGrid& grid, RealCol col, int row);

// `rect`: the inside of the cell; `text_width`: of the text that was drawn, 0 without.
// The canvas has the colours and the font of the cell.
void DrawCellGraphic(TAdvStringGrid& grid, TCanvas& canvas, RealCol col, int row, const TRect& rect,
                     const GraphicLayout& layout, int text_width);
void DrawCheckGlyph(TCanvas& canvas, const TControlLook& look, const TRect& rect, bool checked, bool enabled);
void DrawRadioGroup(TAdvStringGrid& grid, TCanvas& canvas, RealCol col, int row, const TRect& rect,
                    const TCellGraphic& graphic, bool enabled);

// Without the pixels of the bottom left one's colour, unless the picture itself has
// see-through pixels.
void DrawTransparentGlyph(TCanvas& canvas, const TBitmap& bitmap, int x, int y);

}  // namespace quillbox
