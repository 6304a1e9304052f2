#include "platform/base/unicode.h"
#include "wordproc/document/document.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/document/edit/marks.h"
#include "wordproc/document/edit/protection.h"
#include "wordproc/document/edit/removal.h"
#include "wordproc/document/edit/tables.h"
#include "wordproc/document/objects/entries.h"

// The operations of characters.h that take text out.
namespace quillbox::wp {
namespace {

using Bookmarks = LoneMarks::Bookmarks;

// Who deletes a mark alone wants the bookmark gone; what stays of a text that was cut keeps it.
LoneMarks MarkMatesOutside(TWPRTFText& text, TextRange range) {
  LoneMarks marks;
  for (const TWPParRecord* par = range.start.par; par != range.end.par->Next(); par = par->Next())
    marks.Scan(*par, par == range.start.par ? range.start.offset : 0,
               par == range.end.par ? range.end.offset : par->Length());
  marks.MarkMates(text, range.start, range.end, marks.SawText() ? Bookmarks::KeepTheirText : Bookmarks::Go);
  return marks;
}

// The text of the next paragraph comes to the end of `par`, whose format gives way when only the next has text.
void JoinWithNext(TWPRTFText& text, TWPParRecord& par) {
  TWPParRecord& next = *par.Next();
  text.History.SaveUndo(&par, SnapshotKind::Paragraph);
  const int seam = par.Length();
  if (!next.IsCell() && !HoldsText(par, 0, seam) && HoldsText(next, 0, next.Length())) {
    const ParProperties own = par.Properties();
    par.Properties() = next.Properties();
    par.ParFlags.Take({parHasDeleted, parNewPage}, own.ParFlags);
    if (own.Number == next.Number) par.NumberStart = own.NumberStart;
  }
  par.Insert(seam, next.Content());
  AddLineRefs(text, next.Content());  // EraseParagraph gives back those of `next`
  if (next.IsCell()) {                // the row must not lose its first cell
    const ParProperties own = par.Properties();
    par.Properties() = next.Properties();
    par.IndentFirst = own.IndentFirst;
    par.IndentLeft = own.IndentLeft;
    par.IndentRight = own.IndentRight;
    par.ParFlags.Take({parCellSelected, parHasDeleted, parNewPage}, own.ParFlags);
    par.SetCell(next.Cell());
  }
  if (next.Has(parHasDeleted)) {
    par.ParFlags.Add(parHasDeleted);
    text.DeletedMarksPending.push_back(&par);
  }
  if (!par.ParObjects) par.ParObjects = std::move(next.ParObjects);
  for (TextPos* place : {&text.Cursor, &text.SelStart, &text.SelEnd})
    if (place->par == &next) *place = {&par, seam + place->offset};
  EraseParagraph(text, next);
}

void EraseKeepingPositions(TWPRTFText& text, TWPParRecord& par, int from, int to) {
  CloseGapInPositions(text, par, from, to);
  EraseChars(text, par, from, to);
}

TextPos DeleteWithinParagraph(TWPRTFText& text, TextPos start, int limit) {
  const ScopedValue by_itself(text.Switches.CheckingRange, true);
  TextPos end = start;
  while (end.offset < limit && !IsProtectedPos(text, end)) ++end.offset;
  const LoneMarks marks = MarkMatesOutside(text, {start, end});
  EraseKeepingPositions(text, *start.par, start.offset, end.offset);
  return marks.PutBack(text, start, start);
}

// Which paragraphs of a range across several go, and which only lose text.
class RangeDeletion {
 public:
  RangeDeletion(TWPRTFText& text, TextRange range) : text_(text), start_(range.start), end_(range.end) {
    TWPParRecord& first = *start_.par;
    TWPParRecord& last = *end_.par;
    const bool starts_row = start_.offset == 0 && !first.Has(parCellHasPrev);
    const bool ends_row = end_.offset == last.Length() && !last.Has(parCellHasNext);
    const bool in_one_row = &FirstCellOfRow(first) == &FirstCellOfRow(last);
    const bool ends_before_row = end_.offset == 0 && !last.Has(parCellHasPrev);
    whole_rows_ = (starts_row || !first.IsCell()) && (ends_row || ends_before_row || !last.IsCell());
    first_goes_ = starts_row && !in_one_row && whole_rows_ && (first.IsCell() || last.IsCell() || end_.offset == 0);
    last_goes_ = last.IsCell() && ends_row && !in_one_row && whole_rows_;
    end_of_first_row_ = &LastCellOfRow(first);
    start_of_last_row_ = &FirstCellOfRow(last);
  }

  TextPos Run() {
    const LoneMarks marks = MarkMatesOutside(text_, {start_, end_});
    TWPParRecord* const before = start_.par->Prev();
    TWPParRecord* const behind = end_.par->Next();
    bool in_first_row = true;
    bool in_last_row = false;
    for (TWPParRecord* par = start_.par; par != behind;) {
      TWPParRecord* const next = par->Next();
      in_last_row |= par == start_of_last_row_;
      const bool stays =
          (in_first_row && !first_goes_) || (in_last_row && !last_goes_) || (par->IsCell() && !whole_rows_);
      in_first_row &= par != end_of_first_row_;
      if (stays)
        EraseKeepingPositions(text_, *par, par == start_.par ? start_.offset : 0,
                              par == end_.par ? end_.offset : par->Length());
      else
        EraseParagraph(text_, *par);
      par = next;
    }
    if (first_goes_) {
      marks.PutBack(text_, before ? EndOf(*before) : TextPos(), PlaceOfTail(behind));
      return PlaceBehind(before);
    }
    const bool joins = !last_goes_ && !start_.par->IsCell() && !end_.par->IsCell();
    if (joins) JoinWithNext(text_, *start_.par);
    return marks.PutBack(text_, start_, joins ? start_ : PlaceOfTail(behind));
  }

 private:
  TextPos PlaceBehind(TWPParRecord* par) const {
    if (!par) return {text_.FirstPar(), 0};
    return par->Next() ? TextPos{par->Next(), 0} : EndOf(*par);
  }

  TextPos PlaceOfTail(TWPParRecord* behind) const { return {last_goes_ ? behind : end_.par, 0}; }

  TWPRTFText& text_;
  TextPos start_;
  TextPos end_;
  bool whole_rows_ = false;  // else the range cuts a row, and empties those between
  bool first_goes_ = false;  // with its row
  bool last_goes_ = false;
  const TWPParRecord* end_of_first_row_ = nullptr;
  const TWPParRecord* start_of_last_row_ = nullptr;
};

// A neighbour in the row takes the place of a cell that is about to go.
void CloseGapInRow(TWPRTFText& text, const TWPParRecord& cell) {
  const bool to_the_left = cell.Has(parCellHasPrev);
  TWPParRecord* heir = to_the_left ? cell.Prev() : cell.Has(parCellHasNext) ? cell.Next() : nullptr;
  if (!heir) return;
  text.History.SaveUndo(heir, SnapshotKind::Properties);
  heir->ParFlags.Take({to_the_left ? parCellHasNext : parCellHasPrev}, cell.ParFlags);
  if (const TWPCell* gone = cell.Cell()) {
    TWPCell& wider = heir->GetParExtraData();
    wider.Left = std::min(wider.Left, gone->Left);
    wider.Width = static_cast<std::uint8_t>(std::min(wider.Width + gone->Width, kRowWidth));
  }
  heir->MarkChanged();
}

}  // namespace

bool DeleteChar(TWPRTFText& text, TextPos place) {
  if (!place) return false;
  place = Clamped(place);
  TWPParRecord& par = *place.par;
  const bool at_end = place.offset == par.Length();
  if (at_end && (!par.Next() || par.IsCell())) return false;
  if (const ScopedValue overwriting(text.Inserting, false); IsProtectedPos(text, place)) return false;

  const UndoGroup group(text, UndoAction::DeleteText);
  if (par.Empty()) {
    EraseParagraph(text, par);  // so that the next one keeps its format
  } else if (at_end) {
    JoinWithNext(text, par);
  } else {
    const auto is_pair = [&par](int at) {
      return IsHighSurrogate(par.CharAt(at)) && IsLowSurrogate(par.CharAt(at + 1));
    };
    if (is_pair(place.offset - 1)) {
      CloseGapInPositions(text, par, place.offset - 1, place.offset);
      --place.offset;
    }
    DeleteTextInPar(text, place, is_pair(place.offset) ? 2 : 1);
  }
  return true;
}

TextPos DeleteTextInPar(TWPRTFText& text, TextPos place, int count) {
  if (!place) return place;
  place = Clamped(place);
  const TextPos end{place.par, place.offset + std::clamp(count, 0, place.par->Length() - place.offset)};
  if (end == place) return place;
  const UndoGroup group(text, UndoAction::DeleteText);
  const LoneMarks marks = MarkMatesOutside(text, {place, end});
  EraseChars(text, *place.par, place.offset, end.offset);
  return PurgeKeeping(text, marks.PutBack(text, place, place));
}

TextPos DeleteRange(TWPRTFText& text, TextRange range) {
  if (!range.start) range.start = {text.FirstPar(), 0};
  if (!range.end) range.end = EndOf(*range.start.par->Chain().Last());
  range = {Clamped(range.start), Clamped(range.end)};
  if (!IsBefore(range.start, range.end)) return range.start;

  const UndoGroup group(text, UndoAction::DeleteText);
  const bool in_one = range.start.par == range.end.par;
  return PurgeKeeping(
      text, in_one ? DeleteWithinParagraph(text, range.start, range.end.offset) : RangeDeletion(text, range).Run());
}

TWPParRecord* DeleteParagraph(TWPRTFText& text, TWPParRecord& par) {
  const UndoGroup group(text, UndoAction::DeleteText);
  LoneMarks marks;
  marks.Scan(par, 0, par.Length());
  marks.MarkMates(text, {&par, 0}, EndOf(par), Bookmarks::KeepTheirText);
  if (par.IsCell()) CloseGapInRow(text, par);
  TWPParRecord* const before = par.Prev();
  TWPParRecord* next = EraseParagraph(text, par);
  marks.PutBack(text, before ? EndOf(*before) : TextPos(), {next, 0});
  PurgeDeletedChars(text);
  return next;
}

}  // namespace quillbox::wp
