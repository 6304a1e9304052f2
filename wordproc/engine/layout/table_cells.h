#pragma once

#include "wordproc/document/edit/tables.h"

// Finding cells. Outside tables and beyond their ends the answer is null, or -1.
namespace quillbox::wp {

TWPParRecord* FirstCellOfPriorRow(TWPParRecord& cell);
TWPParRecord* FirstCellOfNextRow(TWPParRecord& cell);
TWPParRecord* GetCellInRow(TWPParRecord& cell, int index);
int GetCellIndex(const TWPParRecord& cell);
TWPParRecord* GetTableRow(TWPParRecord& cell, int row);  // its first cell
// The one of the neighbouring row under which `cell` begins.
TWPParRecord* CellAboveBelow(TWPParRecord& cell, bool up);

}  // namespace quillbox::wp
