#include "wordproc/document/document.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/links.h"
#include "wordproc/document/edit/marks.h"
#include "wordproc/document/edit/removal.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/document/objects/entries.h"

// InsertParChain: the three ways in which read paragraphs enter a text.
namespace quillbox::wp {
namespace {

// What belongs to a place on the page more than to the text that stands there.
void TakeSetting(ParProperties& par, const ParProperties& source) {
  par.IndentLeft = source.IndentLeft;
  par.IndentRight = source.IndentRight;
  par.IndentFirst = source.IndentFirst;
  par.Tabs = source.Tabs;
  par.Color = source.Color;
  par.Shading = source.Shading;
}

void TakeSpacing(ParProperties& par, const ParProperties& source) {
  par.SpaceBefore = source.SpaceBefore;
  par.SpaceBetween = source.SpaceBetween;
  par.SpaceAfter = source.SpaceAfter;
  par.ParFlags.Take({parMultSpacing}, source.ParFlags);
}

// Between the marks that came back for the text before and behind the cell.
TextPos EndOfClosingMarks(TWPParRecord& cell) {
  TextPos place{&cell, 0};
  while (cell.CharAt(place.offset) == kRangeEnd) ++place.offset;
  return place;
}

void FillCell(TWPRTFText& text, TWPParRecord& cell, const TWPParRecord& source) {
  text.History.SaveUndo(&cell, SnapshotKind::Paragraph);
  cell.Insert(EndOfClosingMarks(cell).offset, source.Content());
  TakeSetting(cell, source);
  cell.StyleNo = source.StyleNo;
  const TWPCell* named = source.Cell();
  if (!named || (named->CellName.empty() && named->CellCommand.empty())) return;
  TWPCell& record = cell.GetParExtraData();
  record.CellName = named->CellName;
  record.CellCommand = named->CellCommand;
  record.CellFormat = named->CellFormat;
}

TWPParRecord* CellOfNextRow(TWPParRecord& cell, int column) {
  TWPParRecord* found = LastCellOfRow(cell).Next();
  if (!found || !found->IsCell()) return nullptr;
  for (; column > 0 && found->Has(parCellHasNext) && found->Next(); --column) found = found->Next();
  return found;
}

using CellPairs = std::vector<std::pair<TWPParRecord*, TWPParRecord*>>;

// The block keeps its shape: each of its rows begins in the column of the first.
CellPairs PairCells(TWPParRecord& first, const ParChain& chain) {
  const int column = first.Index() - FirstCellOfRow(first).Index();
  CellPairs pairs;
  TWPParRecord* target = &first;
  TWPParRecord* source = chain.First();
  while (target && source && source->IsCell()) {
    pairs.emplace_back(target, source);
    const bool row_goes_on = target->Has(parCellHasNext) && source->Has(parCellHasNext);
    target = row_goes_on ? target->Next() : CellOfNextRow(*target, column);
    source = row_goes_on ? source->Next() : LastCellOfRow(*source).Next();
  }
  return pairs;
}

// Those for which the table has no room. They go as from a text, so that bookmarks keep their other cells.
void DropCellsWithoutPlace(TWPRTFText& text, ParChain& chain, const CellPairs& pairs) {
  const ScopedValue unrecorded(text.History.UndoSuspended, text.History.UndoSuspended + 1);
  auto pair = pairs.begin();
  for (TWPParRecord* source = chain.First(); source;) {
    const bool has_place = pair != pairs.end() && pair->second == source;
    pair += has_place;
    source = has_place ? source->Next() : DeleteParagraph(text, *source);
  }
}

// The references of the ranges that are open behind a cell, in the order of their marks.
void FollowRanges(const TWPParRecord& cell, std::vector<TWPCharAttrRecord>& open) {
  cell.Content().ForEachRun(0, cell.Length(), [&](int start, int end, const TWPCharAttrRecord& attr) {
    for (int i = start; i < end && attr.Style.Has(afsIsObject); ++i) {
      if (cell.CharAt(i) == kRangeStart) open.push_back(attr);
      if (cell.CharAt(i) != kRangeEnd) continue;
      const auto mate = std::find_if(open.rbegin(), open.rend(),
                                     [&attr](const TWPCharAttrRecord& each) { return each.Obj == attr.Obj; });
      if (mate != open.rend()) open.erase(std::next(mate).base());
    }
  });
}

// A bookmark that spans cells of the block is parted where other cells will lie between them.
void PartRanges(TWPRTFText& text, const CellPairs& pairs) {
  std::vector<TWPCharAttrRecord> open;
  for (size_t i = 0; i + 1 < pairs.size(); ++i) {
    const auto& [cell, source] = pairs[i];
    const auto& [next_cell, next_source] = pairs[i + 1];
    FollowRanges(*source, open);
    if (cell->Next() == next_cell || open.empty()) continue;
    StyledText closing, opening;
    for (const TWPCharAttrRecord& attr : open) {
      closing.Append(kRangeEnd, attr);
      opening.Append(kRangeStart, attr);
    }
    AddLineRefs(text, closing);
    AddLineRefs(text, opening);
    source->Insert(source->Length(), closing);
    next_source->Insert(0, opening);
    open.clear();  // the next cell has them
  }
}

TextPos OverwriteCells(TWPRTFText& text, TWPParRecord& first, ParChain& chain) {
  const CellPairs pairs = PairCells(first, chain);
  DropCellsWithoutPlace(text, chain, pairs);
  PartRanges(text, pairs);
  // All are emptied first: the marks of the old text must not find mates in the new one.
  for (const auto& [cell, source] : pairs) {
    text.History.SaveUndo(cell, SnapshotKind::Paragraph);
    DeleteTextInPar(text, {cell, 0}, cell->Length());
  }
  for (const auto& [cell, source] : pairs) FillCell(text, *cell, *source);
  return EndOf(*pairs.back().first);
}

TextPos InsertAsLines(TWPRTFText& text, TextPos place, const ParChain& chain) {
  TWPParRecord& cell = *place.par;
  text.History.SaveUndo(&cell, SnapshotKind::Paragraph);
  if (cell.Empty()) {
    TakeSetting(cell, *chain.First());
    TakeSpacing(cell, *chain.First());
  }
  StyledText lines = TargetOfCutLink(place);  // the link may go on behind them
  for (const TWPParRecord& par : chain) {
    lines.Append(par.Content());
    if (par.Next()) lines.Append(kLineBreak, WithoutReference(par.AttrAt(par.Length())));
  }
  cell.Insert(place.offset, lines);
  return {&cell, place.offset + lines.Length()};
}

// The paragraph in which others came in goes on behind them as it was. Its page and its count begin above.
void GoOn(TWPParRecord& first, TWPParRecord& last, const ParProperties& own) {
  last.Properties() = own;
  last.ParFlags.Remove(parNewPage);
  if (first.Number != own.Number) return;
  first.NumberStart = own.NumberStart;
  last.NumberStart = 0;
}

TextPos InsertAsParagraphs(TWPRTFText& text, TextPos place, const ParChain& chain) {
  TWPParRecord& par = *place.par;
  text.History.SaveUndo(&par, SnapshotKind::Paragraph);
  const ParProperties own = par.Properties();
  const TWPCharAttrRecord own_mark = par.Attr;
  const StyledText tail = par.Content().Slice(place.offset, par.Length());
  const TWPParRecord* source = chain.First();
  const bool at_start = source->IsCell() ? place.offset == 0 : !HoldsText(par, 0, place.offset);
  const bool goes_on = HoldsText(par, place.offset, par.Length());
  const StyledText target = TargetOfCutLink(place);
  par.Erase(place.offset, tail.Length());
  par.Insert(place.offset, target);
  place.offset += target.Length();

  // Words alone bring no format along, but into an empty text. A heading does into a plain line, unless it is one
  // of a table, with lines around it.
  const bool is_heading =
      (source->Align == paralCenter || source->Has(parKeepWithNext)) && source->BrdLines == BorderSet{};
  const bool is_plain = own.Number == 0 && own.Align == paralLeft;
  const bool takes_format = at_start && ((!goes_on && ((is_heading && is_plain) || par.Chain().Count() == 1)) ||
                                         source->Next() || source->IsCell());
  if (takes_format) {
    par.Properties() = source->Properties();
    par.ParFlags.Remove(parCellSelected);
    if (own.Has(parNewPage)) par.ParFlags.Add(parNewPage);
    par.SetCell(source->Cell());
    par.Attr = source->Attr;
    par.MarkChanged();
  }
  if (at_start || !source->IsCell()) {
    par.Insert(place.offset, source->Content());
    source = source->Next();
  }
  TWPParRecord* last = &par;
  for (; source; source = source->Next()) {
    last = &par.Chain().InsertCopy(last, *source);
    text.History.SaveUndo(last, SnapshotKind::ParInserted);
  }

  if (last->IsCell()) {
    if (tail.Empty()) return EndOf(*last);
    last = &par.Chain().InsertBlank(last);
    text.History.SaveUndo(last, SnapshotKind::ParInserted);
  }
  if (last != &par && (goes_on || last->Empty())) {
    GoOn(par, *last, own);
    last->Attr = own_mark;
  }
  const TextPos seam = EndOf(*last);
  last->Insert(seam.offset, tail);
  return seam;
}

}  // namespace

bool HasRoomFor(TWPParRecord& place, const ParChain& chain) {
  if (!place.IsCell() || !chain.First()->IsCell()) return true;
  const CellPairs pairs = PairCells(place, chain);
  auto pair = pairs.begin();
  for (const TWPParRecord& source : chain) {
    if (pair != pairs.end() && pair->second == &source)
      ++pair;
    else if (source.IsCell() || !source.Empty())
      return false;
  }
  return true;
}

bool LeavesOldCells(TWPParRecord& place, ParChain& chain) {
  TWPParRecord& source = *chain.First();
  if (!place.IsCell() || (place.Prev() && place.Prev()->IsCell()) || !source.Has(parCellHasNext)) return false;
  const TWPParRecord* next_row = LastCellOfRow(source).Next();
  if (!next_row || !next_row->IsCell()) return false;
  size_t cells = 0;
  bool hold_text = false;
  for (const TWPParRecord* cell = &place; cell && cell->IsCell(); cell = cell->Next(), ++cells)
    hold_text |= HoldsText(*cell, 0, cell->Length());
  return hold_text && PairCells(place, chain).size() < cells;
}

bool InsertParChain(TWPRTFText& text, TextPos& place, ParChain& chain) {
  if (!place) return false;
  const UndoGroup group(text, UndoAction::Paste);
  PurgeDeletedChars(text);
  DropLoneMarks(text, chain);
  // `place` may be the cursor, which follows every change on the way.
  TextPos start = Clamped(place);
  start.offset = BehindLinkTarget(start);
  const bool into_cell = start.par->IsCell();
  if (!into_cell)
    place = InsertAsParagraphs(text, start, chain);
  else if (chain.First()->IsCell())
    place = OverwriteCells(text, *start.par, chain);
  else
    place = InsertAsLines(text, start, chain);
  chain.Clear();
  return !into_cell;
}

}  // namespace quillbox::wp
