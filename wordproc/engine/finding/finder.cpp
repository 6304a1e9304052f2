#include "wordproc/engine/finding/finder.h"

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

bool TWPTextFinder::Replace(std::u16string_view replacement) {
  const TextPos hit = Place();
  const int end = std::min(hit.offset + FoundLen, hit.par->Length());
  if (!Text->Deleting.MayChange({hit, {hit.par, end}})) return false;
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
