#pragma once

#include <string>
#include <vector>

#include "controls/grid/cells/cell_stream.h"
#include "controls/grid/grid_types.h"
#include "platform/ui/grids.h"

namespace quillbox {

class TAdvStringGrid;

// Copy, cut and paste: text, rich text, and the grid's own cells.
class GridClipboard {
 public:
  explicit GridClipboard(TAdvStringGrid& grid);
  void Copy();
  void Cut();
  void Paste();  // with AllowSmartClipboard the selection is filled
  int PasteAt(ShownCol col, int row);
  int PasteText(ShownCol col, int row, const std::string& text);  // the fields read

 private:
  bool CopyRect(const TGridRect& rect);
  // How TAB, CR and LF inside a cell travel: as they are, or masked for another grid.
  enum class Breaks { Plain, Masked };
  std::string TextOf(const TGridRect& rect, Breaks breaks) const;
  std::vector<int> RowsOf(const TGridRect& rect) const;  // with DisjunctRowSelect the chosen ones
  bool HasProperties(const TGridRect& rect) const;
  bool CopySelection();  // false when there was nothing to copy
  int PasteFields(ShownCol col, int row, const std::string& text, Breaks breaks);
  void FillSelection(const TGridRect& selection);
  void SetIfEditable(int shown_col, int row, const std::string& text);
  void TellChanged(const TGridRect& shown);
  bool MayChange(int shown_col, int row) const;
  TAdvStringGrid& grid_;
  int id_;  // random, so that a paste knows its own cells
  TGridCoord copied_from_;
  bool was_copy_ = true;
  int values_ = 0;  // of the last pasted text: its fields without the one behind a last line end
};

}  // namespace quillbox
