#include "wordproc/document/document.h"

// Cursor and selection, and how they and the other pointers into the text survive its changes.
namespace quillbox::wp {

void TWPRTFText::SetCursorPos(int position) {
  if (TWPParRecord* begun = std::exchange(LastTypedPar, nullptr); begun && begun->Number != 0) begun->MarkChanged();
  Cursor = Edited().PosAt(position);
}

TextRange TWPRTFText::Selection() const {
  if (!HasTextSelection()) return {Cursor, Cursor};
  return SelReversed() ? TextRange{SelEnd, SelStart} : TextRange{SelStart, SelEnd};
}

void TWPRTFText::ClearSelection() {
  SelStart = SelEnd = {};
  if (CellSelCount == 0) return;
  for (TWPParRecord& par : Edited()) par.ParFlags.Remove(parCellSelected);
  CellSelCount = 0;
}

void TWPRTFText::CheckSelectionChanged() {
  if (!Events.OnChangeSelection) return;
  if (reported_selection_.start == SelStart && reported_selection_.end == SelEnd &&
      reported_cell_count_ == CellSelCount)
    return;
  reported_selection_ = {SelStart, SelEnd};
  reported_cell_count_ = CellSelCount;
  SelectionChanged = true;
}

void TWPRTFText::ParagraphLeaving(TWPParRecord& par) {
  host_->ParagraphLeaving(par);
  CharactersLeaving(par, 0, par.Length());
  const TextPos nearest = par.Next() ? TextPos{par.Next(), 0} : EndOf(*par.Prev());
  for (TextPos* place : {&Cursor, &SelStart, &SelEnd, &body_cursor_})
    if (place->par == &par) *place = nearest;
  if (LastTypedPar == &par) LastTypedPar = nullptr;
  if (par.Has(parCellSelected) && CellSelCount > 0) --CellSelCount;
  std::erase(DeletedMarksPending, &par);
}

void TWPRTFText::CharactersLeaving(TWPParRecord& par, int from, int to) {
  par.Content().ForEachRun(from, to, [&](int, int, const TWPCharAttrRecord& attr) {
    TTextObj* entry = attr.Style.Has(afsIsObject) ? References.FindReference(attr.Obj) : nullptr;
    if (!entry || entry->Par != &par) return;
    entry->Par = nullptr;
    entry->Placed = false;
  });
}

void TWPRTFText::ParagraphShortened(TWPParRecord& par) {
  for (TextPos* place : {&Cursor, &SelStart, &SelEnd, &body_cursor_})
    if (place->par == &par) place->offset = std::min(place->offset, par.Length());
}

void TWPRTFText::ChainClearing(ParChain& chain) {
  host_->ChainClearing(chain);
  const auto is_inside = [&chain](const TWPParRecord* par) { return par && &par->Chain() == &chain; };
  if (&chain == &Edited()) ClearSelection();
  if (is_inside(LastTypedPar)) LastTypedPar = nullptr;
  std::erase_if(DeletedMarksPending, is_inside);
  for (TTextObj& entry : References) {
    if (!is_inside(entry.Par)) continue;
    entry.Par = nullptr;
    entry.Placed = false;
  }
}

void TWPRTFText::ChainCleared(ParChain& chain) {
  if (&chain == &Edited())
    Cursor = {chain.First(), 0};
  else if (&chain == &body_)
    body_cursor_ = {chain.First(), 0};
}

}  // namespace quillbox::wp
