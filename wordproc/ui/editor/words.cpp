#include "wordproc/ui/editor/words.h"

#include "wordproc/document/document.h"
#include "wordproc/document/edit/links.h"
#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp {
namespace {

constexpr char16_t kFirstPunctuation = 0x2000;  // dashes, typographic quotes, ...
constexpr char16_t kLastPunctuation = 0x206F;

bool IsBlank(char16_t c) { return c == u' ' || c == kTab || c == kLineBreak; }
bool IsFieldMark(char16_t c) { return c == WPFieldStartChar || c == WPFieldEndChar; }
bool IsOneOf(std::u16string_view chars, char16_t c) { return chars.find(c) != chars.npos; }
bool EnclosesNumber(char16_t c) { return IsFieldMark(c) || IsOneOf(u"()[]{}\"\u201C\u201D\u201E", c); }

// A point or comma.
bool PartsDigits(const TWPParRecord& par, int at) {
  return IsOneOf(u".,", par.CharAt(at)) && ascii::IsDigit(par.CharAt(at - 1)) && ascii::IsDigit(par.CharAt(at + 1));
}

// From `place` to both sides, as long as the offsets belong to it.
template <class Leftwards, class Rightwards>
TextRange Grown(TextPos place, Leftwards belongs_before, Rightwards belongs_behind) {
  TextRange range{place, place};
  while (range.start.offset > 0 && belongs_before(range.start.offset - 1)) --range.start.offset;
  while (range.end.offset < place.par->Length() && belongs_behind(range.end.offset)) ++range.end.offset;
  return range;
}

TextRange NumberRange(TextPos place) {
  const TWPParRecord& par = *place.par;
  const auto belongs = [&par](int at) { return par.CharAt(at) > u' ' && !EnclosesNumber(par.CharAt(at)); };
  const auto belongs_behind = [&](int at) {
    return belongs(at) && (!IsOneOf(u".,;!?:", par.CharAt(at)) || PartsDigits(par, at));
  };
  return Grown(place, belongs, belongs_behind);
}

TextRange FieldRange(const TWPRTFText& text, TextPos place) {
  const TWPParRecord& par = *place.par;
  const auto is_mark = [&](int at) {
    return at >= 0 && at < par.Length() && par.AttrAt(at).Style.Has(afsIsInsertpoint);
  };
  const auto is_content = [&](int at) { return par.AttrAt(at).Style.Has(afsAutomatic) && !is_mark(at); };
  if (is_mark(place.offset) && par.CharAt(place.offset) != WPFieldEndChar) ++place.offset;
  TextRange range = Grown(place, is_content, is_content);
  if (text.ProtectedProp.Has(ppAllExceptForEditFields) || !is_mark(range.start.offset - 1)) return range;
  --range.start.offset;
  if (par.CharAt(range.start.offset) == WPFieldStartChar && par.CharAt(range.end.offset) == WPFieldEndChar)
    ++range.end.offset;
  return range;
}

bool MarksFilledBookmark(const TWPRTFText& text, const TWPParRecord& par, int at) {
  const char16_t c = par.CharAt(at);
  if (!IsRangeMark(c) || !par.AttrAt(at).Style.Has(afsIsObject)) return false;
  const TTextObj* entry = text.References.FindReference(par.AttrAt(at).Obj);
  const bool holds_nothing = c == kRangeStart ? par.CharAt(at + 1) == kRangeEnd : par.CharAt(at - 1) == kRangeStart;
  return entry && entry->Kind == kBookmarkKind && !holds_nothing;
}

bool BelongsToTarget(TextPos place) {
  if (!IsLinkTarget(place)) return false;
  while (IsLinkTarget(place)) --place.offset;
  return IsLinkText(place);
}

}  // namespace

bool EndsWord(char16_t c) {
  return WPIsDelimiter(c) || IsFieldMark(c) || (c >= kFirstPunctuation && c <= kLastPunctuation);
}

TextPos PastUnseenMarks(const TWPRTFText& text, TextPos place, bool forward) {
  const TWPParRecord& par = *place.par;
  const auto is_unseen = [&](int at) {
    if (at < 0 || at >= par.Length()) return false;
    return (!text.ViewOptions.Has(wpShowBookmarkCodes) && MarksFilledBookmark(text, par, at)) ||
           (text.HiddenStyles().Has(afsHidden) && BelongsToTarget({place.par, at}));
  };
  while (is_unseen(forward ? place.offset : place.offset - 1)) place.offset += forward ? 1 : -1;
  return place;
}

TextRange WordRange(TextPos place) {
  const auto in_word = [&](int at) { return !EndsWord(place.par->CharAt(at)); };
  return in_word(place.offset) ? Grown(place, in_word, in_word) : TextRange{place, place};
}

TextRange DoubleClickRange(const TWPRTFText& text, TextPos place) {
  const TWPParRecord& par = *place.par;
  const WrtStyle style = par.AttrAt(place.offset).Style;
  const char16_t c = par.CharAt(place.offset);
  if (style.Has(afsIsObject)) return {place, {place.par, place.offset + 1}};
  if (style.Has(afsProtected)) {
    const auto in_run = [&](int at) { return par.AttrAt(at).Style.Has(afsProtected) && !IsBlank(par.CharAt(at)); };
    return Grown(place, in_run, in_run);
  }
  if (style.Has(afsIsInsertpoint) || (style.Has(afsAutomatic) && text.EditOptions.Has(wpDontSelectCompleteField)))
    return FieldRange(text, place);
  return ascii::IsDigit(c) || PartsDigits(par, place.offset) ? NumberRange(place) : WordRange(place);
}

}  // namespace quillbox::wp
