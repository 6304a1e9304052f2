#pragma once

#include <string>

#include "controls/grid/cell_glyphs.h"
#include "controls/grid/grid_types.h"

namespace quillbox {

class TAdvStringGrid;

// The inside of a cell: colours, text of every kind, sort marks, borders, looks.
class CellPainter {
 public:
  explicit CellPainter(TAdvStringGrid& grid) : grid_(grid) {}

  // The colour step, also of printing and measuring.
  void Colors(int col, int row, TGridDrawState& state, bool print, bool select, bool remap, TBrush& brush,
              TFont& font, TAlignment& halign, TVAlignment& valign);
  void Draw(TCanvas& canvas, ShownCol col, int row, const TRect& rect, TGridDrawState state);
  TSize TextExtent(ShownCol col, int row, bool wrap_to_cell);
  void DrawSortIndicator(TCanvas& canvas, RealCol col, int x, int y);

 private:
  struct Cell;  // what the steps of one cell pass on
  void DrawContent(Cell& cell);
  void DrawPlain(Cell& cell);
  void DrawMarkup(Cell& cell);
  void DrawBackground(Cell& cell);
  void DrawSelectionRectangle(Cell& cell);
  void DrawBorders(Cell& cell);
  void DrawFixedLook(Cell& cell);
  void DrawTreeLines(Cell& cell);
  TAdvStringGrid& grid_;
};

}  // namespace quillbox
