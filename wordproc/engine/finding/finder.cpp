#include "wordproc/engine/finding/finder.h"

#include <algorithm>
#include <vector>

#include "platform/ui/input.h"
#include "wordproc/document/edit/characters.h"
#include "wordproc/engine/editing/input.h"

namespace quillbox::wp {
namespace {

constexpr int kReplacementsBetweenKeyTests = 30;
constexpr size_t kLongestKeptPattern = 256;

}  // namespace

TWPTextFinder::TWPTextFinder() : StopRequested([] { return KeyIsDown(vkEscape); }) {}

TWPRTFText& TWPTextFinder::Document() const { return Text->Text; }

// ---- The position ----

void TWPTextFinder::Reset() {
  found_ = at_end_ = false;
  FoundPos = FoundLen = position_ = par_index_ = par_offset_ = 0;
}

void TWPTextFinder::ClearSearch() {
  static_cast<FindOptions&>(*this) = {
      .BlankDelimiters = BlankDelimiters, .SkipMask = {}, .AttrFilter = {}, .FilterAttr = {}};
  Backward = KeepPosition = false;
  ReplaceText.clear();
  FoundAttr = {};
  Reset();
}

int TWPTextFinder::SetPosition(int position) {
  Reset();
  if (!Text || position <= 0) return 0;
  FoundPos = position;
  StandAt(Document().Edited().PosAt(position));
  at_end_ = position > Document().Edited().Length();
  return position_ - par_offset_;
}

void TWPTextFinder::StandAt(TextPos place) {
  position_ = place.Absolute();
  par_index_ = place.par->Index();
  par_offset_ = place.offset;
}

TextPos TWPTextFinder::Place() const {
  const ParChain& chain = Document().Edited();
  TWPParRecord* kept = KeepPosition ? chain.At(par_index_) : nullptr;
  return kept ? TextPos{kept, std::min(par_offset_, kept->Length())} : chain.PosAt(position_);
}

// ---- Searching ----

bool TWPTextFinder::Prepare(std::u16string_view pattern, bool backward) {
  Backward = backward;
  LastPattern = pattern.substr(0, kLongestKeptPattern);
  const bool had_hit = std::exchange(found_, false);
  if (!Text || pattern.empty() || (at_end_ && !backward)) return false;
  TextPos place = Place();
  if (had_hit && !backward) place.offset = std::min(place.offset + FoundLen, place.par->Length());
  StandAt(place);
  at_end_ = false;
  return true;
}

bool TWPTextFinder::FindNext(std::u16string_view pattern) {
  if (!Prepare(pattern, false)) return false;
  Pattern sought(pattern, *this, Document(), false);
  return FindForward(sought);
}

bool TWPTextFinder::FindPrevious(std::u16string_view pattern) {
  if (!Prepare(pattern, true)) return false;
  Pattern sought(pattern, *this, Document(), true);
  return FindBackward(sought);
}

bool TWPTextFinder::FindForward(Pattern& pattern) {
  for (TextPos from = Place(); from; from = {from.par->Next(), 0})
    if (Take(*from.par, pattern.Find(*from.par, from.offset))) return true;
  StandAt(EndOf(*Document().Edited().Last()));
  at_end_ = true;
  return false;
}

bool TWPTextFinder::FindBackward(Pattern& pattern) {
  for (TextPos from = Place();; from = EndOf(*from.par->Prev())) {
    if (Take(*from.par, pattern.Find(*from.par, from.offset))) return true;
    if (!from.par->Prev()) break;
  }
  StandAt({Document().FirstPar(), 0});
  return false;
}

bool TWPTextFinder::Take(TWPParRecord& par, const std::optional<Hit>& hit) {
  found_ = hit.has_value();
  if (!hit) return false;
  StandAt({&par, hit->start});
  FoundPos = position_;
  FoundLen = hit->end - hit->start;
  FoundAttr = par.AttrAt(hit->start);
  return true;
}

std::u16string TWPTextFinder::GetFoundText() const {
  if (!found_ || !Text) return {};
  const TextPos hit = Place();
  return std::u16string(hit.par->Text().substr(hit.offset, FoundLen));
}

// ---- Replacing ----

// Leaves one stretch between the marks that the search has crossed, for the replacement. One that is
// all there is of a bookmark goes first: without it the bookmark would be lost.
Hit TWPTextFinder::DeleteAllButOneStretch(TWPParRecord& par, Hit hit) {
  const auto is = [&par](int index, char16_t mark) { return par.CharAt(index) == mark; };
  std::vector<Hit> stretches{{hit.start, hit.start}};
  for (int i = hit.start; i < hit.end; ++i) {
    if (is(i, kRangeStart) || is(i, kRangeEnd))
      stretches.push_back({i + 1, i + 1});
    else
      stretches.back().end = i + 1;
  }
  std::erase_if(stretches, [](const Hit& stretch) { return stretch.start == stretch.end; });
  const auto is_whole = [&](const Hit& one) { return is(one.start - 1, kRangeStart) && is(one.end, kRangeEnd); };
  auto kept = std::find_if(stretches.begin(), stretches.end(), is_whole);
  if (kept == stretches.end()) kept = stretches.begin();
  for (auto one = stretches.end(); one-- != stretches.begin();) {
    if (one == kept) continue;
    const int length = one->end - one->start, marks = is_whole(*one) ? 1 : 0;
    DeleteTextInPar(Document(), {&par, one->start - marks}, length + 2 * marks);
    if (one < kept) *kept = {kept->start - length, kept->end - length};
  }
  return *kept;
}

bool TWPTextFinder::Replace(std::u16string_view replacement) {
  TextPos hit = Place();
  int end = std::min(hit.offset + FoundLen, hit.par->Length());
  if (!Text->Deleting.MayChange({hit, {hit.par, end}})) return false;
  if (SkipMarks && hit.offset < end) {
    const Hit stretch = DeleteAllButOneStretch(*hit.par, {hit.offset, end});
    hit.offset = stretch.start;
    end = stretch.end;
  }
  TWPCharAttrRecord look = FoundAttr.Style.Has(afsAutomatic) && !FoundAttr.Style.Has(afsIsInsertpoint)
                               ? FoundAttr
                               : WithoutReference(FoundAttr);
  look.Style -= {afsWasChecked, afsMisSpelled, afsHyphen, afsHotStyle};
  const TextPos place = DeleteTextInPar(Document(), hit, end - hit.offset);  // a bookmark keeps what is left of it
  InsertTextInPar(Document(), place, replacement, look);
  StandAt(place);
  FoundPos = position_;
  FoundLen = static_cast<int>(replacement.size());
  return true;
}

bool TWPTextFinder::ReplaceFound(std::u16string_view replacement) {
  if (!found_ || !Text || Text->ReadOnly) return false;
  {
    const SeparateStep step(Document(), UndoAction::Input);
    if (!Replace(replacement)) return false;
  }
  ReplaceText = replacement;
  Text->FormatAndShow();
  return true;
}

int TWPTextFinder::ReplaceAll(std::u16string_view pattern, std::u16string_view replacement) {
  ReplaceCount = 0;
  if (!Text || Text->ReadOnly || !Prepare(pattern, false)) return 0;
  ReplaceText = replacement;
  Pattern sought(pattern, *this, Document(), false);
  std::optional<Hit> last;
  {
    const SeparateStep step(Document(), UndoAction::Input);
    while (FindForward(sought)) {
      const bool replaced = Replace(replacement);
      if (replaced) last = Hit{FoundPos, FoundPos + FoundLen};
      Prepare(pattern, false);  // steps behind the hit
      if (replaced && ++ReplaceCount % kReplacementsBetweenKeyTests == 0 && StopRequested && StopRequested()) break;
    }
  }
  if (!last) return 0;
  FoundPos = last->start;
  FoundLen = last->end - last->start;
  Text->FormatAndShow();
  return ReplaceCount;
}

}  // namespace quillbox::wp
