#include "controls/grid/editing/cell_editor.h"

#include "controls/grid/parts.h"

namespace quillbox {

// The cell's own lines stay in sight.
void CellEditor::Place(const TRect& cell) {
  Control().SetBounds(cell.left, cell.top, cell.Width() - 1, cell.Height() - 1);
}

GridEditing& CellEditor::Editing() const { return PartsOf(grid_).editing; }

unsigned CellEditor::KeysOfAnEditor() const {
  return kWantArrows | kWantChars | kWantAllKeys | (grid_.HasOption(goTabs) ? unsigned{kWantTab} : 0u);
}

void CellEditor::LeaveBy(int key, TShiftState shift) {
  if (key == vkEscape) return Editing().Cancel();
  const bool moves = key == vkTab || key == vkReturn || (key >= vkLeft && key <= vkDown);
  if (Editing().Finish() && moves) Editing().HandOver(key, shift);
}

}  // namespace quillbox
