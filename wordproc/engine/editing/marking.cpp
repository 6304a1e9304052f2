#include "wordproc/engine/editing/marking.h"

#include "wordproc/document/edit/tables.h"
#include "wordproc/engine/editing/input.h"

namespace quillbox::wp {

void SelectionMarking::SetSelectionMark(TextPos place, SelectionMark mark) {
  if (place && NoBlockMarking) return;
  if (place) place = Clamped(place);
  if (place && mark == SelectionMark::End && text_.SelStart) {
    if (place == text_.SelEnd) return;
    MoveEnd(place);
  } else {
    const bool had_one = text_.HasTextSelection() || text_.CellSelCount > 0;
    text_.ClearSelection();
    text_.SelStart = place;
    if (!place) Extending = false;
    if (!had_one) return;
  }
  text_.CheckSelectionChanged();
  engine_.Selection.SelectionChanged();
}

void SelectionMarking::MoveEnd(TextPos place) {
  text_.SelEnd = place;
  const TextRange range = text_.Selection();
  TWPParRecord& first = *range.start.par;
  const bool covers_cell = first.IsCell() && !first.Empty() && range.start.offset == 0 &&
                           range.end == EndOf(first) && !engine_.Fields.IsForm() &&
                           engine_.Positions.FirstLine(first).IsLast();
  if (range.end.par != &first || covers_cell)
    SelectCellRange(text_, &first, range.end.par);  // drops the old block in any case
  else if (text_.CellSelCount > 0)
    ClearCellSelection(text_);
}

void SelectionMarking::PrepareSelectionExtend(bool extend) {
  if (extend && text_.SelEnd != text_.Cursor && !(Extending && text_.HasTextSelection()))
    SetSelectionMark(text_.Cursor, SelectionMark::Anchor);
  Extending = extend;
}

TWPParRecord* SelectionMarking::SelectionEndParExcluded() const {
  const TextRange range = text_.Selection();
  return range.end.par != range.start.par && range.end.offset == 0 ? range.end.par : nullptr;
}

std::vector<TWPParRecord*> SelectionMarking::TargetParagraphs() const {
  std::vector<TWPParRecord*> targets;
  if (text_.CellSelCount > 0) {
    for (TWPParRecord& par : text_.Edited())
      if (par.Has(parCellSelected)) targets.push_back(&par);
    return targets;
  }
  const TextRange range = text_.Selection();
  for (TWPParRecord* par = range.start.par; par != range.end.par; par = par->Next()) targets.push_back(par);
  if (!SelectionEndParExcluded()) targets.push_back(range.end.par);
  return targets;
}

}  // namespace quillbox::wp
