#pragma once

#include "wordproc/document/text/paragraph.h"

// A table is a run of paragraphs with parIsCell; parCellHasNext and parCellHasPrev link
// the cells of a row. A cell is one paragraph. All changes here are undoable.
namespace quillbox::wp {

class TWPRTFText;

TWPParRecord& FirstCellOfRow(TWPParRecord& cell);  // itself when it is no cell
TWPParRecord& LastCellOfRow(TWPParRecord& cell);

// The block between two cells of one run of cells; false when they are not.
bool SelectCellRange(TWPRTFText& text, TWPParRecord* from, TWPParRecord* to);
void ClearCellSelection(TWPRTFText& text);
TWPParRecord* FirstSelectedCell(const TWPRTFText& text);  // null for none
bool IsWholeTableSelected(const TWPRTFText& text);
// Takes it out of the text, and returns an empty paragraph in its place.
TWPParRecord& RemoveSelectedTable(TWPRTFText& text);

// Halves a cell and returns the right half. A plain paragraph becomes a cell first.
TWPParRecord& SplitCell(TWPRTFText& text, TWPParRecord& par, bool move_text);
// With the next cell, or the last of a row with the one before; a lone cell becomes a
// plain paragraph. Returns what is left.
TWPParRecord& CombineCell(TWPRTFText& text, TWPParRecord& par);

// For the selected cells, or the cursor's; they have the text laid out.
void SplitCells(TWPRTFText& text);
void CombineCells(TWPRTFText& text);
void ClearAndCombineCells(TWPRTFText& text);  // deletes a column

}  // namespace quillbox::wp
