#include "wordproc/document/edit/links.h"

#include "wordproc/document/defs/characters.h"

namespace quillbox::wp {
namespace {

WrtStyle StyleOf(TextPos place) {
  const bool is_char = place.par && place.offset >= 0 && place.offset < place.par->Length();
  return is_char ? place.par->AttrAt(place.offset).Style : WrtStyle{};
}

// Bookmarks begin and end inside links.
bool HasRangeMark(TextPos place) {
  return StyleOf(place).Has(afsIsObject) && IsRangeMark(place.par->CharAt(place.offset));
}

bool FollowsLinkText(TextPos place) {
  do --place.offset;
  while (HasRangeMark(place));
  return IsLinkText(place);
}

int EndOfTarget(TextPos place) {
  while (IsLinkTarget(place)) ++place.offset;
  return place.offset;
}

}  // namespace

bool IsLinkText(TextPos place) { return StyleOf(place).Has(afsHyperLink) && !StyleOf(place).Has(afsHidden); }

bool IsLinkTarget(TextPos place) {
  return StyleOf(place).Has(afsHidden) && !StyleOf(place).HasAny({afsIsObject, afsIsFootnote, afsIsInsertpoint});
}

int BehindLinkTarget(TextPos place) { return FollowsLinkText(place) ? EndOfTarget(place) : place.offset; }

StyledText TargetOfCutLink(TextPos place) {
  if (!FollowsLinkText(place)) return {};
  bool cuts_text = false;
  for (; IsLinkText(place) || HasRangeMark(place); ++place.offset) cuts_text |= IsLinkText(place);
  return cuts_text ? place.par->Content().Slice(place.offset, EndOfTarget(place)) : StyledText();
}

}  // namespace quillbox::wp
