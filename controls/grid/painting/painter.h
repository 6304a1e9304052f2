#pragma once

#include <string>

#include "controls/grid/grid_types.h"
#include "controls/grid/painting/cell_glyphs.h"

namespace quillbox {

class TAdvStringGrid;

void ZoomFont(TAdvStringGrid& grid, TFont& font);  // as far as the grid is zoomed

// The inside of a cell: colours, text of every kind, sort marks, borders, looks.
class CellPainter {
 public:
  explicit CellPainter(TAdvStringGrid& grid) : grid_(grid) {}

  // The colour step, also of printing and measuring.
  void Colors(int col, int row, TGridDrawState& state, bool print, bool select, bool remap, TBrush& brush,
              TFont& font, TAlignment& halign, TVAlignment& valign);
  // The canvas has the brush and the font of the colour step, and the ground is filled.
  void Draw(TCanvas& canvas, ShownCol col, int row, const TRect& rect, TGridDrawState state);
  void DrawUnselected(TCanvas& canvas, ShownCol col, int row, const TRect& rect, TGridDrawState state);
  TSize TextExtent(ShownCol col, int row, bool wrap_to_cell);
  void DrawSortIndicator(TCanvas& canvas, RealCol col, int x, int y);

 private:
  struct Cell;  // what the steps of one cell pass on
  bool InSelectionColors(ShownCol col, int row, TGridDrawState state) const;
  void DrawRowIndicator(Cell& cell);
  void DrawContent(Cell& cell);
  void DrawMarkup(Cell& cell, const std::string& text, TRect area);
  void DrawRich(Cell& cell, const std::string& text, const TRect& area);
  void DrawPlain(Cell& cell, std::string text, TRect area);
  bool SortIndicatorDue(const Cell& cell) const;
  void DrawSortMark(const Cell& cell, int x, const TRect& area);

  // painter_frame.cpp: what surrounds the text
  void DrawBackground(const Cell& cell);
  void DrawSelectionRectangle(const Cell& cell);
  void DrawBorders(const Cell& cell);
  void DrawFixedLook(const Cell& cell);
  void DrawTreeLines(const Cell& cell);
  void DrawFocus(const Cell& cell);
  TAdvStringGrid& grid_;
  bool with_selection_ = true;
};

// What the steps of one cell pass on.
struct CellPainter::Cell {
  TCanvas& canvas;
  ShownCol shown;
  RealCol col;
  int row;
  TRect rect;  // inside the lines
  TGridDrawState state;
  CellAlignment align;
  GraphicLayout graphic;
  bool selected;       // in the colours of the selection
  int text_width = 0;  // for graphics beside the text
  bool Fixed() const { return (state & gdFixed) != 0; }
};

}  // namespace quillbox
