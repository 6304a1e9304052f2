#pragma once

#include "wordproc/engine/layout/table_cells.h"

// What the user does with tables and borders. Each change is one undo step and is shown.
namespace quillbox::wp {

class TWPRTFTextPaint;

enum class BorderChange { Keep, Set, Clear };
struct BorderChanges {
  BorderChange left = BorderChange::Keep;
  BorderChange top = BorderChange::Keep;
  BorderChange right = BorderChange::Keep;
  BorderChange bottom = BorderChange::Keep;
  BorderChange inner = BorderChange::Keep;
};
// Of the selected cells, else of the selected paragraphs or the cursor's.
void SetBorders(TWPRTFTextPaint& engine, const BorderChanges& changes);

bool MoveToCellAboveBelow(TWPRTFTextPaint& engine, bool up);  // the cursor; it is not scrolled to
// An empty row like that of `cell`; a cursor in `cell` goes to its start.
void InsertRowBelow(TWPRTFTextPaint& engine, TWPParRecord& cell);
// Moves the right boundary of `cell`. Layout units; returns by how much the cell grew.
int SetColumnWidth(TWPRTFTextPaint& engine, TWPParRecord& cell, int width, bool all_rows);

void ClearCellContents(TWPRTFTextPaint& engine);  // of the selected cells, which are then not selected
// Drops a selection of cells and has the editing layer delete the selection, with the engine's
// ClearingCells set. False when no cells were selected.
bool ClearSelectedCells(TWPRTFTextPaint& engine);

}  // namespace quillbox::wp
