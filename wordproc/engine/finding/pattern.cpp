#include "wordproc/engine/finding/pattern.h"

#include "wordproc/document/document.h"
#include "wordproc/engine/finding/letter_case.h"

namespace quillbox::wp {
namespace {

constexpr char16_t kApostrophe = u'\'';
constexpr int kTextColorBits = 0x0F;
constexpr int kBackgroundBits = 0xF0;

constexpr std::pair<AttrTest, TOneWrtStyle> kStyleTests[] = {
    {AttrTest::Bold, afsBold},       {AttrTest::Underline, afsUnderline},       {AttrTest::Hidden, afsHidden},
    {AttrTest::Italic, afsItalic},   {AttrTest::Hyperlink, afsHyperLink},       {AttrTest::Bookmark, afsBookmark},
    {AttrTest::Object, afsIsObject}, {AttrTest::Insertpoint, afsIsInsertpoint}, {AttrTest::Footnote, afsIsFootnote},
};
constexpr AttrTests kNumberedTests{AttrTest::Object, AttrTest::Insertpoint, AttrTest::Footnote};

// Brackets and typographic signs, which touch a word and are no part of it. Joiners are.
bool IsSignBesideWords(char16_t c) {
  constexpr std::u16string_view kSigns = u"[\\]^`{|}~\u00A0\u00A1\u00AB\u00B4\u00BB\u00BF";
  return kSigns.find(c) != kSigns.npos || (c >= 0x2000 && c <= 0x200A) || (c >= 0x2010 && c <= 0x205E);
}

}  // namespace

Pattern::Pattern(std::u16string_view pattern, const FindOptions& options, const TWPRTFText& text, bool backward)
    : options_(options),
      hidden_(text.HiddenStyles()),
      full_color_mode_(text.FullColorMode),
      step_(backward ? -1 : 1) {
  const size_t cut = options.Wildcard != 0 ? pattern.find(options.Wildcard) : pattern.npos;
  has_wildcard_ = cut <= kLongestPatternPart;
  head_ = pattern.substr(0, std::min(cut, kLongestPatternPart));
  if (has_wildcard_) tail_ = pattern.substr(cut + 1, kLongestPatternPart);
  if (backward && has_wildcard_) std::swap(head_, tail_);
  for (std::u16string* part : {&head_, &tail_}) {
    if (backward) std::reverse(part->begin(), part->end());
    if (options.CaseSensitive) continue;
    for (char16_t& c : *part)
      if (c != options.Wildcard) c = LowerCaseOf(c);
  }
}

std::optional<Hit> Pattern::Find(const TWPParRecord& par, int offset) {
  par_ = &par;
  offset = std::clamp(offset, 0, par.Length());
  const int index = step_ > 0 ? offset : offset - 1;
  const bool wants_a_word = has_wildcard_ && head_.empty() && tail_.empty();
  const std::optional<Stretch> found = wants_a_word ? FindWord(index) : FindParts(index);
  if (!found) return std::nullopt;
  return step_ > 0 ? Hit{found->first, found->beyond} : Hit{found->beyond + 1, found->first + 1};
}

// ---- Single characters ----

bool Pattern::IsDelimiter(char16_t c) const { return options_.BlankDelimiters ? c <= u' ' : WPIsDelimiter(c); }

bool Pattern::PartsWords(char16_t c) const {
  return IsDelimiter(c) || (!options_.BlankDelimiters && IsSignBesideWords(c));
}

bool Pattern::CharMatches(int index, char16_t wanted) const {
  const char16_t c = par_->Text()[index];
  const bool is_any = options_.Wildcard != 0 && wanted == options_.Wildcard;
  if (!is_any && (options_.CaseSensitive ? c : LowerCaseOf(c)) != wanted) return false;
  return options_.AttrFilter.Empty() || PassesFilter(par_->AttrAt(index));
}

bool Pattern::PassesFilter(const TWPCharAttrRecord& attr) const {
  const AttrTests tests = options_.AttrFilter;
  const TWPCharAttrRecord& wanted = options_.FilterAttr;
  for (const auto& [test, style] : kStyleTests)
    if (tests.Has(test) && !attr.Style.Has(style)) return false;
  if (tests.HasAny(kNumberedTests) && options_.FilterNumber != 0 && attr.Obj != options_.FilterNumber) return false;
  if (tests.Has(AttrTest::SameFont) && attr.Font != wanted.Font) return false;
  if (tests.Has(AttrTest::SameSize) && attr.Size != wanted.Size) return false;

  const int differing = attr.Color ^ wanted.Color;
  const bool same_color = (full_color_mode_ ? differing : differing & kTextColorBits) == 0;
  const bool same_ground = full_color_mode_ ? attr.BGColor == wanted.BGColor : (differing & kBackgroundBits) == 0;
  return (same_color || !tests.Has(AttrTest::SameColor)) && (same_ground || !tests.Has(AttrTest::SameBGColor));
}

bool Pattern::IsSkipped(int index) const {
  const char16_t c = par_->Text()[index];
  if (options_.SkipMarks && IsRangeMark(c)) return true;
  return !options_.SkipMask.Empty() && par_->AttrAt(index).Style.HasAny(options_.SkipMask);
}

int Pattern::Unskipped(int index) const {
  while (Inside(index) && IsSkipped(index)) index += step_;
  return index;
}

// ---- Head and tail ----

bool Pattern::StartsWord(int index) const {
  int before = index - step_;
  while (Inside(before) && IsSkipped(before)) before -= step_;
  return !Inside(before) || PartsWords(par_->Text()[before]);
}

bool Pattern::IsWordEnd(int beyond) const {
  beyond = Unskipped(beyond);
  return !Inside(beyond) || PartsWords(par_->Text()[beyond]);
}

std::optional<int> Pattern::MatchAt(std::u16string_view part, int index) const {
  for (const char16_t wanted : part) {
    index = Unskipped(index);
    if (!Inside(index) || !CharMatches(index, wanted)) return std::nullopt;
    index += step_;
  }
  return index;
}

std::optional<int> Pattern::FindTail(int index) const {
  for (;; index += step_) {
    const std::optional<int> beyond = MatchAt(tail_, index);
    if (beyond && (!options_.WholeWord || IsWordEnd(*beyond))) return beyond;
    if (!Inside(index)) return std::nullopt;
  }
}

std::optional<Pattern::Stretch> Pattern::FindParts(int index) const {
  for (index = Unskipped(index); Inside(index); index = Unskipped(index + step_)) {
    std::optional<int> beyond = MatchAt(head_, index);
    if (!beyond || (options_.WholeWord && !StartsWord(index))) continue;
    if (has_wildcard_) {
      beyond = FindTail(*beyond);
      if (!beyond) break;  // a later head would not find it either
    } else if (options_.WholeWord && !IsWordEnd(*beyond)) {
      continue;
    }
    return Stretch{index, *beyond};
  }
  return std::nullopt;
}

// ---- Words ----

bool Pattern::EndsWord(int index) const {
  if (!Inside(index)) return true;
  const char16_t c = par_->Text()[index];
  if (IsDelimiter(c) || (options_.StopChar != 0 && c == options_.StopChar)) return true;
  return options_.HiddenEndsWord && par_->AttrAt(index).Style.HasAny(hidden_ | WrtStyle{afsHidden, afsIsObject});
}

std::optional<Pattern::Stretch> Pattern::FindWord(int index) const {
  const bool takes_any = options_.WordMode || options_.StopChar == u' ';
  index = Unskipped(index);
  while (Inside(index) && (EndsWord(index) || !(takes_any || CharMatches(index, options_.Wildcard))))
    index = Unskipped(index + step_);
  if (!Inside(index)) return std::nullopt;

  int last = index;
  for (;;) {
    const int next = Unskipped(last + step_);
    const bool joins = par_->CharAt(next) == kApostrophe && !EndsWord(Unskipped(next + step_));
    if (EndsWord(next) && !joins) return Stretch{index, last + step_};
    last = next;
  }
}

}  // namespace quillbox::wp
