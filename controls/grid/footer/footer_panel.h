#pragma once

#include <string>

#include "platform/ui/grids.h"

namespace quillbox {

class TAdvStringGrid;

// The bar along the bottom of the grid, as its FloatingFooter says.
class TFooterPanel : public TCustomControl {
 public:
  explicit TFooterPanel(TAdvStringGrid* grid);
  // "<#2>" stands for the text of column 2 in the current row.
  std::string ExpandTemplate(const std::string& pattern) const;
  void Paint() override;

 private:
  void PaintLastRow();
  void PaintSeparators(const TRect& box);
  void PaintCell(int shown_col, int row, const TRect& box, TGridDrawState state);
  void PaintPreview(const TRect& box);
  TAdvStringGrid& grid_;
};

}  // namespace quillbox
