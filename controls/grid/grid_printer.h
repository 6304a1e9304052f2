#pragma once

#include <vector>

#include "controls/grid/grid_types.h"
#include "platform/ui/grids.h"

namespace quillbox {

class TAdvStringGrid;

// Lays a rectangle of cells out on pages: once to count them, once to draw those that
// were chosen. Lengths are tenths of a millimetre, y grows upwards.
class GridPrinter {
 public:
  GridPrinter(TAdvStringGrid& grid, const TGridRect& rect) : grid_(grid), rect_(rect) {}
  void Print();  // on Printer()

 private:
  struct Pass;
  int BuildPages(TCanvas& canvas, bool drawing, int page_count);
  TAdvStringGrid& grid_;
  TGridRect rect_;
  int page_width_ = 0, page_height_ = 0;
  int from_page_ = 1, to_page_ = 1;
};

}  // namespace quillbox
