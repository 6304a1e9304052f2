#include "wordproc/engine/layout/table_cells.h"

namespace quillbox::wp {
namespace {

TWPParRecord* IfCell(TWPParRecord* par) { return par && par->IsCell() ? par : nullptr; }

}  // namespace

TWPParRecord* FirstCellOfPriorRow(TWPParRecord& cell) {
  TWPParRecord* above = cell.IsCell() ? IfCell(FirstCellOfRow(cell).Prev()) : nullptr;
  return above ? &FirstCellOfRow(*above) : nullptr;
}

TWPParRecord* FirstCellOfNextRow(TWPParRecord& cell) {
  return cell.IsCell() ? IfCell(LastCellOfRow(cell).Next()) : nullptr;
}

TWPParRecord* GetCellInRow(TWPParRecord& cell, int index) {
  TWPParRecord* found = index >= 0 ? IfCell(&FirstCellOfRow(cell)) : nullptr;
  for (; found && index > 0; --index) found = found->Has(parCellHasNext) ? IfCell(found->Next()) : nullptr;
  return found;
}

int GetCellIndex(const TWPParRecord& cell) {
  if (!cell.IsCell()) return -1;
  int index = 0;
  for (const TWPParRecord* par = &cell; par->Has(parCellHasPrev) && par->Prev(); par = par->Prev()) ++index;
  return index;
}

TWPParRecord* GetTableRow(TWPParRecord& cell, int row) {
  if (!cell.IsCell() || row < 0) return nullptr;
  TWPParRecord* found = &FirstCellOfRow(cell);
  while (TWPParRecord* above = FirstCellOfPriorRow(*found)) found = above;
  for (; found && row > 0; --row) found = FirstCellOfNextRow(*found);
  return found;
}

TWPParRecord* CellAboveBelow(TWPParRecord& cell, bool up) {
  const int left = cell.Cell() ? cell.Cell()->Left : 0;
  TWPParRecord* other = up ? FirstCellOfPriorRow(cell) : FirstCellOfNextRow(cell);
  for (; other; other = other->Has(parCellHasNext) ? other->Next() : nullptr)
    if (other->Cell() && other->Cell()->Left <= left && left < other->Cell()->Left + other->Cell()->Width) break;
  return other;
}

}  // namespace quillbox::wp
