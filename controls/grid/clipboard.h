#pragma once

#include <string>

#include "controls/grid/grid_types.h"
#include "platform/base/streams.h"
#include "platform/ui/grids.h"

namespace quillbox {

class TAdvStringGrid;

// Cells with their properties as a stream of components. Reading checks everything
// before the grid is touched.
void WriteCellStream(TAdvStringGrid& grid, const TGridRect& rect, TStream& stream);
struct CellStreamHeader {
  int columns = 0, rows = 0;
  bool full_grid = false;
  int id = 0;  // of the writing grid
};
CellStreamHeader ReadCellStream(TAdvStringGrid& grid, TGridCoord target, TStream& stream);

// Copy, cut and paste: text, rich text, and the grid's own cells.
class GridClipboard {
 public:
  explicit GridClipboard(TAdvStringGrid& grid);
  void Copy();
  void Cut();
  void Paste();  // with AllowSmartClipboard the selection is filled
  int PasteAt(ShownCol col, int row);
  int PasteText(ShownCol col, int row, const std::string& text);  // the fields read
  int Id() const { return id_; }

 private:
  std::string SelectedText(const TGridRect& rect, bool disjunct) const;
  void CopyRect(const TGridRect& rect, bool disjunct);
  void FillSelection(const TGridRect& selection, int pasted);
  TAdvStringGrid& grid_;
  int id_;  // random, so that a paste knows its own cells
  TGridCoord copied_from_;
  bool was_copy_ = true;
};

}  // namespace quillbox
