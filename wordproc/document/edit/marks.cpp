#include "wordproc/document/edit/marks.h"

#include <map>
#include <set>

#include "wordproc/document/document.h"
#include "wordproc/document/edit/removal.h"
#include "wordproc/document/objects/entries.h"

namespace quillbox::wp {
namespace {

bool IsLiveObject(const TWPCharAttrRecord& attr) {
  return attr.Style.Has(afsIsObject) && !attr.Style.Has(afsDelete);
}

// Blanks alone are not worth a bookmark.
bool IsText(char16_t c) { return c > u' ' || c == kObjectChar; }

bool HasText(TextPos from, TextPos to) {
  for (const TWPParRecord* par = from.par; par; par = par->Next()) {
    const std::u16string_view chars = par->Text().substr(0, par == to.par ? to.offset : par->Length());
    if (std::any_of(chars.begin() + (par == from.par ? from.offset : 0), chars.end(), IsText)) return true;
    if (par == to.par) break;
  }
  return false;
}

// Counts the marks of one reference on the way from a place, until one has no mate among them.
class MateSearch {
 public:
  MateSearch(int reference, bool forward) : reference_(reference), forward_(forward) {}

  // Forward from the character at `from`, backward from the one before it.
  TextPos From(TextPos from) {
    for (TWPParRecord* par = from.par; par; par = forward_ ? par->Next() : par->Prev()) {
      const int whole = forward_ ? 0 : par->Length();
      const int offset = SearchIn(*par, par == from.par ? std::clamp(from.offset, 0, par->Length()) : whole);
      if (offset >= 0) return {par, offset};
    }
    return {};
  }

 private:
  int SearchIn(const TWPParRecord& par, int boundary) {
    const int step = forward_ ? 1 : -1;
    int offset = forward_ ? boundary : boundary - 1;
    if (offset < 0 || offset >= par.Length()) return -1;
    const int run_count = static_cast<int>(par.Runs().size());
    for (int index = par.Content().RunIndexAt(offset); index >= 0 && index < run_count; index += step) {
      const AttrRun& run = par.Runs()[index];
      const int beyond = forward_ ? run.end : par.Content().RunStart(index) - 1;
      if (IsLiveObject(run.attr) && run.attr.Obj == reference_) {
        for (; offset != beyond; offset += step)
          if (IsTheMate(par.Text()[offset])) return offset;
      }
      offset = beyond;
    }
    return -1;
  }

  bool IsTheMate(char16_t c) {
    if (c == (forward_ ? kRangeStart : kRangeEnd)) ++depth_;
    return c == (forward_ ? kRangeEnd : kRangeStart) && --depth_ < 0;
  }

  int reference_;
  bool forward_;
  int depth_ = 0;
};

TWPParRecord* MarkForDeletion(TWPRTFText& text, TextPos mark) {
  if (!mark) return nullptr;
  mark.par->ChangeAttrs(mark.offset, mark.offset + 1, [](TWPCharAttrRecord& attr) { attr.Style.Add(afsDelete); });
  mark.par->ParFlags.Add(parHasDeleted);
  std::vector<TWPParRecord*>& pending = text.DeletedMarksPending;
  if (pending.empty() || pending.back() != mark.par) pending.push_back(mark.par);
  return mark.par;
}

}  // namespace

void LoneMarks::Scan(const TWPParRecord& par, int from, int to) {
  par.Content().ForEachRun(from, to, [&](int start, int end, const TWPCharAttrRecord& attr) {
    const std::u16string_view chars = par.Text().substr(start, end - start);
    saw_text_ |= std::any_of(chars.begin(), chars.end(), IsText);
    if (!IsLiveObject(attr)) return;
    for (const char16_t c : chars) {
      if (!IsRangeMark(c)) continue;
      std::vector<size_t>& open = open_[attr.Obj];
      const bool closes_one = c == kRangeEnd && !open.empty();
      if (closes_one) {
        marks_[open.back()].lone = false;
        open.pop_back();
      }
      if (c == kRangeStart) open.push_back(marks_.size());
      if (!closes_one) marks_.push_back({c, attr});
    }
  });
}

void LoneMarks::MarkMates(TWPRTFText& text, TextPos start, TextPos end, Bookmarks bookmarks) {
  SettleMates(text, false, start, end, bookmarks);
  SettleMates(text, true, start, end, bookmarks);
}

// From the mark next to the mates outwards, so that of one reference the inner ranges come first.
void LoneMarks::SettleMates(TWPRTFText& text, bool opening, TextPos start, TextPos end, Bookmarks bookmarks) {
  std::set<int> kept;
  const auto settle = [&](Mark& mark) {
    if (!mark.lone || (mark.c == kRangeStart) != opening || kept.contains(mark.attr.Obj)) return;
    const TextPos mate = MateSearch(mark.attr.Obj, opening).From(opening ? end : start);
    const TTextObj* entry = text.References.FindReference(mark.attr.Obj);
    const bool may_stay = bookmarks == Bookmarks::KeepTheirText && entry && entry->IsCode(kBookmarkKind);
    if (mate && may_stay && (opening ? HasText(end, mate) : HasText(mate, start))) {
      kept.insert(mark.attr.Obj);
      return;
    }
    MarkForDeletion(text, mate);
    mark.lone = false;
  };
  if (opening)
    std::for_each(marks_.rbegin(), marks_.rend(), settle);
  else
    std::for_each(marks_.begin(), marks_.end(), settle);
}

StyledText LoneMarks::Kept(char16_t c) const {
  StyledText kept;
  for (const Mark& mark : marks_)
    if (mark.lone && mark.c == c) kept.Append(c, mark.attr);
  return kept;
}

std::vector<int> LoneMarks::OpenedBefore() const {
  std::vector<int> references;
  for (const Mark& mark : marks_)
    if (mark.lone && mark.c == kRangeEnd) references.push_back(mark.attr.Obj);
  return references;
}

TextPos LoneMarks::PutBack(TWPRTFText& text, TextPos before, TextPos behind) const {
  const auto put = [&text](const TextPos& place, const StyledText& marks) {
    if (marks.Empty()) return;
    text.History.SaveUndo(place.par, SnapshotKind::Text);
    AddLineRefs(text, marks);
    place.par->Insert(place.offset, marks);
    for (TextPos* moved : {&text.Cursor, &text.SelStart, &text.SelEnd})
      if (moved->par == place.par && moved->offset > place.offset) moved->offset += marks.Length();
  };
  put(behind, Kept(kRangeStart));
  const StyledText closing = Kept(kRangeEnd);
  put(before, closing);
  for (TextPos* moved : {&text.Cursor, &text.SelStart, &text.SelEnd})
    if (*moved == before) moved->offset += closing.Length();
  if (before) before.offset += closing.Length();
  return before;
}

void DropLoneMarks(TWPRTFText& text, const ParChain& chain) {
  std::vector<TextPos> lone;
  std::map<int, std::vector<TextPos>> open;
  for (TWPParRecord& par : chain) {
    par.Content().ForEachRun(0, par.Length(), [&](int start, int end, const TWPCharAttrRecord& attr) {
      for (int i = start; i < end && IsLiveObject(attr); ++i) {
        if (par.CharAt(i) == kRangeStart) open[attr.Obj].push_back({&par, i});
        if (par.CharAt(i) != kRangeEnd) continue;
        std::vector<TextPos>& marks = open[attr.Obj];
        marks.empty() ? lone.push_back({&par, i}) : marks.pop_back();
      }
    });
  }
  for (const auto& [reference, marks] : open) lone.insert(lone.end(), marks.begin(), marks.end());
  const ScopedValue unrecorded(text.History.UndoSuspended, text.History.UndoSuspended + 1);
  for (const TextPos& mark : lone) MarkForDeletion(text, mark);
  PurgeDeletedChars(text);
}

bool HoldsText(const TWPParRecord& par, int from, int to) {
  while (from < to && IsRangeMark(par.CharAt(from)) && par.AttrAt(from).Style.Has(afsIsObject)) ++from;
  return from < to;
}

std::vector<int> BookmarksOpenedBefore(const TWPRTFText& text, TextRange range) {
  LoneMarks marks;
  for (const TWPParRecord* par = range.start.par; par; par = par == range.end.par ? nullptr : par->Next())
    marks.Scan(*par, par == range.start.par ? range.start.offset : 0,
               par == range.end.par ? range.end.offset : par->Length());
  std::vector<int> bookmarks = marks.OpenedBefore();
  std::erase_if(bookmarks, [&text](int reference) {
    const TTextObj* entry = text.References.FindReference(reference);
    return !entry || !entry->IsCode(kBookmarkKind);
  });
  return bookmarks;
}

TextPos FindFieldMarkEnd(TextPos from, int reference, bool forward) {
  if (!from) return {};
  const TWPCharAttrRecord& attr = from.par->AttrAt(from.offset);
  const bool is_ours = attr.Style.Has(afsIsObject) && attr.Obj == reference;
  if (is_ours && from.par->CharAt(from.offset) == kRangeStart) ++from.offset;
  return MateSearch(reference, forward).From(from);
}

int NextObjectMark(TextPos& place, const std::vector<int>& references) {
  for (TWPParRecord* par = place.par; par; par = par->Next()) {
    const int from = par == place.par ? std::max(place.offset, 0) : 0;
    if (from >= par->Length()) continue;
    for (size_t index = par->Content().RunIndexAt(from); index < par->Runs().size(); ++index) {
      const AttrRun& run = par->Runs()[index];
      if (!run.attr.Style.Has(afsIsObject)) continue;
      if (std::find(references.begin(), references.end(), run.attr.Obj) == references.end()) continue;
      for (int offset = std::max(from, par->Content().RunStart(static_cast<int>(index))); offset < run.end;
           ++offset) {
        if (par->CharAt(offset) != kObjectChar && par->CharAt(offset) != kRangeStart) continue;
        place = {par, offset};
        return run.attr.Obj;
      }
    }
  }
  return 0;
}

TWPParRecord* MarkFieldMate(TWPRTFText& text, TextPos from, int reference, bool forward) {
  return MarkForDeletion(text, FindFieldMarkEnd(from, reference, forward));
}

void RemoveDeletedChars(TWPRTFText& text, TWPParRecord& par) {
  std::vector<std::pair<int, int>> spans;
  par.Content().ForEachRun(0, par.Length(), [&](int start, int end, const TWPCharAttrRecord& attr) {
    if (attr.Style.Has(afsDelete)) spans.emplace_back(start, end);
  });
  const UndoGroup group(text, UndoAction::DeleteText);
  par.ParFlags.Add(parHasDeleted);  // tells the snapshot to keep the marks as live ones
  for (auto span = spans.rbegin(); span != spans.rend(); ++span) {
    CloseGapInPositions(text, par, span->first, span->second);
    EraseChars(text, par, span->first, span->second);
  }
  par.ParFlags.Remove(parHasDeleted);
}

void PurgeDeletedChars(TWPRTFText& text) {
  const UndoGroup group(text, UndoAction::DeleteText);
  for (TWPParRecord* par : std::exchange(text.DeletedMarksPending, {})) RemoveDeletedChars(text, *par);
}

int ReleaseRefsInLine(TWPRTFText& text, TWPParRecord& par, TOneWrtStyle style, int from, int to) {
  int count = 0;
  par.Content().ForEachRun(from, to, [&](int start, int end, const TWPCharAttrRecord& attr) {
    if (!attr.Style.Has(style)) return;
    count += end - start;
    for (int i = start; i < end; ++i) {
      if (style == afsIsObject) text.References.Release(attr.Obj);
      if (style == afsIsFootnote) text.Footnotes.Release(attr.Obj);
      if (style == afsIsInsertpoint) text.Insertpoints.Release(attr.Obj);
    }
  });
  if (count == 0) return 0;
  if (style == afsIsObject) {
    LoneMarks marks;
    marks.Scan(par, from, to);
    marks.MarkMates(text, {&par, from}, {&par, to}, LoneMarks::Bookmarks::Go);
  }
  text.History.SaveUndo(&par, SnapshotKind::Text);
  StyledText released = par.Content().Slice(from, to);
  released.ChangeAttrs(0, released.Length(), [style](TWPCharAttrRecord& attr) {
    if (attr.Style.Has(style)) attr.Obj = 0;
  });
  par.Replace(from, released.Length(), released);
  return count;
}

int ReleaseRefsInPar(TWPRTFText& text, TWPParRecord& par, TOneWrtStyle style) {
  return ReleaseRefsInLine(text, par, style, 0, par.Length());
}

}  // namespace quillbox::wp
