#pragma once

#include "controls/grid/grid_types.h"
#include "platform/base/geometry.h"

namespace quillbox {

class TAdvStringGrid;

// Sizes that fit the contents.
class GridMeasure {
 public:
  explicit GridMeasure(TAdvStringGrid& grid) : grid_(grid) {}
  void FitColumn(ShownCol col, bool grow_only);
  void FitRow(int row, bool grow_only);
  int HeightForLines(int lines, int extra) const;
  int RowLineCount(int row) const;
  int ColumnTextWidth(ShownCol col);

 private:
  TAdvStringGrid& grid_;
};

// Where a text turned by `angle` degrees starts, so that it stands in `rect` as aligned.
TPoint RotatedTextOrigin(const TRect& rect, int angle, TSize text, TAlignment halign, TVAlignment valign,
                         TPoint text_offset);

}  // namespace quillbox
