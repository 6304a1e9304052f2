#include "wordproc/document/edit/tables.h"

#include "wordproc/document/defs/characters.h"
#include "wordproc/document/document.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/removal.h"
#include "wordproc/document/objects/entries.h"

namespace quillbox::wp {
namespace {

constexpr int kColumnSpanBits = 0x0F;

int LeftOf(const TWPParRecord& cell) { return cell.Cell() ? cell.Cell()->Left : 0; }
int RightOf(const TWPParRecord& cell) { return cell.Cell() ? cell.Cell()->Left + cell.Cell()->Width : 0; }

bool ReachesThroughCells(const TWPParRecord* from, const TWPParRecord* to) {
  while (from && from != to && from->IsCell()) from = from->Next();
  return from == to;
}

void MakeLoneCell(TWPRTFText& text, TWPParRecord& par) {
  int table = 0;
  for (const TWPParRecord* neighbour : {par.Next(), par.Prev()})
    if (neighbour && neighbour->IsCell() && neighbour->Cell()) table = neighbour->Cell()->TableNo;
  par.ParFlags.Add(parIsCell);
  par.BrdLines = {Border::On, Border::Box};
  TWPCell& cell = par.GetParExtraData() = {};
  cell.Width = kRowWidth;
  cell.TableNo = table != 0 ? table : text.Tables.AddTable();
}

void AbsorbNextCell(TWPRTFText& text, TWPParRecord& par) {
  TWPParRecord& next = *par.Next();
  text.History.SaveUndo(&par, SnapshotKind::Paragraph);
  if (!par.Empty() && !next.Empty()) par.Append(kLineBreak, WithoutReference(par.AttrAt(par.Length())));
  par.Insert(par.Length(), next.Content());
  AddLineRefs(text, next.Content());  // EraseParagraph gives back those of `next`
  par.BrdLines.Take({Border::Right}, next.BrdLines);
  par.ParFlags.Take({parCellHasNext}, next.ParFlags);
  TWPCell& cell = par.GetParExtraData();
  cell.Width = static_cast<std::uint8_t>(std::min(cell.Width + RightOf(next) - LeftOf(next), kRowWidth));
  if ((cell.CellFlags & kColumnSpanBits) != kColumnSpanBits) ++cell.CellFlags;
  par.MarkChanged();
  for (TextPos* place : {&text.Cursor, &text.SelStart, &text.SelEnd})
    if (place->par == &next) *place = {&par, 0};
  EraseParagraph(text, next);
}

void LeaveTable(TWPRTFText& text, TWPParRecord& par) {
  text.History.SaveUndo(&par, SnapshotKind::Properties);
  if (par.Has(parCellSelected) && text.CellSelCount > 0) --text.CellSelCount;
  par.BrdLines.Remove(Border::On);
  par.ParFlags -= kCellFlags | ParFlagSet{parCellSelected};
  par.SetCell(nullptr);
  par.MarkChanged();
}

void ReformatPages(TWPRTFText& text) {
  text.Host().FormatAndShow(true);
  text.Host().RecalcPageLayout();
}

}  // namespace

TWPParRecord& FirstCellOfRow(TWPParRecord& cell) {
  TWPParRecord* first = &cell;
  while (first->IsCell() && first->Has(parCellHasPrev) && first->Prev()) first = first->Prev();
  return *first;
}

TWPParRecord& LastCellOfRow(TWPParRecord& cell) {
  TWPParRecord* last = &cell;
  while (last->IsCell() && last->Has(parCellHasNext) && last->Next()) last = last->Next();
  return *last;
}

void ClearCellSelection(TWPRTFText& text) {
  for (TWPParRecord& par : text.Edited()) par.ParFlags.Remove(parCellSelected);
  text.CellSelCount = 0;
}

TWPParRecord* FirstSelectedCell(const TWPRTFText& text) {
  for (TWPParRecord* par = text.CellSelCount > 0 ? text.FirstPar() : nullptr; par; par = par->Next())
    if (par->Has(parCellSelected)) return par;
  return nullptr;
}

bool IsWholeTableSelected(const TWPRTFText& text) {
  const TWPParRecord* cell = FirstSelectedCell(text);
  if (!cell || (cell->Prev() && cell->Prev()->IsCell())) return false;
  while (cell && cell->Has(parCellSelected)) cell = cell->Next();
  return !cell || !cell->IsCell();
}

TWPParRecord& RemoveSelectedTable(TWPRTFText& text) {
  const UndoGroup group(text, UndoAction::ChangeTable);
  TWPParRecord* par = FirstSelectedCell(text);
  TWPParRecord* last = par;
  while (last->Next() && last->Next()->IsCell()) last = last->Next();
  TWPParRecord& place = InsertParagraphAfter(text, last);
  place.ParFlags.Set(parNewPage, par->Has(parNewPage));
  text.ClearSelection();
  while (par != &place) par = DeleteParagraph(text, *par);
  return place;
}

bool SelectCellRange(TWPRTFText& text, TWPParRecord* from, TWPParRecord* to) {
  if (text.CellSelCount > 0) ClearCellSelection(text);
  if (!from || !to || !from->IsCell() || !to->IsCell()) return false;
  if (!ReachesThroughCells(from, to)) std::swap(from, to);
  if (!ReachesThroughCells(from, to)) return false;

  const int left = std::min(LeftOf(*from), LeftOf(*to));
  const int right = std::max(RightOf(*from), RightOf(*to));
  const TWPParRecord* behind = LastCellOfRow(*to).Next();
  for (TWPParRecord* cell = &FirstCellOfRow(*from); cell != behind; cell = cell->Next()) {
    if (LeftOf(*cell) < left || RightOf(*cell) > right) continue;
    cell->ParFlags.Add(parCellSelected);
    ++text.CellSelCount;
  }
  text.Host().Repaint();
  return true;
}

TWPParRecord& SplitCell(TWPRTFText& text, TWPParRecord& par, bool move_text) {
  const UndoGroup group(text, UndoAction::ChangeTable);
  text.History.SaveUndo(&par, SnapshotKind::Paragraph);
  if (!par.IsCell()) MakeLoneCell(text, par);
  TWPCell& left = par.GetParExtraData();
  if ((left.CellFlags & kColumnSpanBits) > 0) --left.CellFlags;

  TWPParRecord& half = par.Chain().InsertParagraphAfter(par);
  half.Borders() = par.Borders();
  half.ParFlags.Remove(parNewPage);
  half.ParFlags |= {parIsCell, parCellHasPrev};
  half.ParFlags.Take({parCellHasNext}, par.ParFlags);
  par.ParFlags.Add(parCellHasNext);
  TWPCell& right = half.GetParExtraData();
  right.TableNo = left.TableNo;
  right.Padding = left.Padding;
  right.Width = static_cast<std::uint8_t>(left.Width - left.Width / 2);
  left.Width /= 2;
  right.Left = static_cast<std::uint8_t>(std::min(left.Left + left.Width, kRowWidth));
  if (move_text) {
    half.SetContent(par.Content());
    par.SetContent({});
  }
  par.MarkChanged();
  text.History.SaveUndo(&half, SnapshotKind::ParInserted);
  return half;
}

TWPParRecord& CombineCell(TWPRTFText& text, TWPParRecord& par) {
  const UndoGroup group(text, UndoAction::ChangeTable);
  const bool ends_row = par.Has(parCellHasPrev) && !par.Has(parCellHasNext) && par.Prev();
  TWPParRecord& left = ends_row ? *par.Prev() : par;
  if (left.Has(parCellHasNext) && left.Next())
    AbsorbNextCell(text, left);
  else
    LeaveTable(text, left);
  return left;
}

void SplitCells(TWPRTFText& text) {
  const UndoGroup group(text, UndoAction::ChangeTable);
  if (text.CellSelCount == 0) {
    text.Cursor = {&SplitCell(text, *text.Cursor.par, false), 0};
  } else {
    for (TWPParRecord& par : text.Edited())
      if (par.Has(parCellSelected)) SplitCell(text, par, false);
    ClearCellSelection(text);
  }
  ReformatPages(text);
}

void CombineCells(TWPRTFText& text) {
  const UndoGroup group(text, UndoAction::ChangeTable);
  if (text.CellSelCount == 0) {
    CombineCell(text, *text.Cursor.par);
  } else {
    for (TWPParRecord& par : text.Edited())
      while (par.ParFlags.HasAll({parCellSelected, parCellHasNext}) && par.Next() &&
             par.Next()->Has(parCellSelected))
        CombineCell(text, par);
  }
  ReformatPages(text);
}

void ClearAndCombineCells(TWPRTFText& text) {
  const UndoGroup group(text, UndoAction::ChangeTable);
  const auto empty = [&text](TWPParRecord& par) { DeleteTextInPar(text, {&par, 0}, par.Length()); };
  if (text.CellSelCount == 0) {
    empty(*text.Cursor.par);
    CombineCell(text, *text.Cursor.par);
  } else {
    for (TWPParRecord& par : text.Edited())
      if (par.Has(parCellSelected)) empty(par);
    for (TWPParRecord* par = text.FirstPar(); par; par = par->Next())
      if (par->Has(parCellSelected)) par = &CombineCell(text, *par);
    ClearCellSelection(text);
  }
  ReformatPages(text);
}

}  // namespace quillbox::wp
