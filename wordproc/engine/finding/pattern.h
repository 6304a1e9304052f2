#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "wordproc/document/text/paragraph.h"

namespace quillbox::wp {

class TWPRTFText;

// What every character of a hit must have.
enum class AttrTest : std::uint8_t {
  SameFont,  // as FilterAttr
  SameSize,
  Bold,
  Underline,
  Hidden,
  Italic,
  Hyperlink,
  Bookmark,
  SameColor,
  SameBGColor,
  Object,  // these three: the one of FilterNumber, unless that is 0
  Insertpoint,
  Footnote,
};
using AttrTests = EnumSet<AttrTest, std::uint16_t>;

// How a pattern is compared with the text.
struct FindOptions {
  bool CaseSensitive = false;
  bool WholeWord = false;  // a hit has delimiters, other signs or the paragraph's ends on both sides
  // 0: none. The first in a pattern stands for any text within the paragraph, further ones for
  // one character; a pattern of nothing else finds the next word.
  char16_t Wildcard = 0;
  char16_t StopChar = 0;         // ends a word
  bool WordMode = false;         // any word is found, whatever AttrFilter says
  bool BlankDelimiters = false;  // only blanks and control characters part words
  bool HiddenEndsWord = false;   // hidden characters and objects are no part of a word
  WrtStyle SkipMask;             // characters with one of these styles are stepped over
  bool SkipMarks = false;        // and those that open or close a bookmark: a word may lie half inside
  AttrTests AttrFilter;
  TWPCharAttrRecord FilterAttr;
  int FilterNumber = 0;
};

// The characters [start, end) of a paragraph.
struct Hit {
  int start = 0;
  int end = 0;
};

inline constexpr size_t kLongestPatternPart = 255;

// A pattern, ready to be sought in one paragraph after the other. Searching backwards is
// the same walk in the other direction, with the pattern turned round.
class Pattern {
 public:
  Pattern(std::u16string_view pattern, const FindOptions& options, const TWPRTFText& text, bool backward);

  // The first hit that starts at `offset` or later; backwards, the last that ends there or earlier.
  std::optional<Hit> Find(const TWPParRecord& par, int offset);

  bool CharMatches(int index, char16_t wanted) const;
  bool IsDelimiter(char16_t c) const;

 private:
  // From the index of its first character in the direction of the walk to the one beyond its last.
  struct Stretch {
    int first;
    int beyond;
  };
  bool Inside(int index) const { return index >= 0 && index < par_->Length(); }
  bool IsSkipped(int index) const;
  int Unskipped(int index) const;
  bool PassesFilter(const TWPCharAttrRecord& attr) const;
  bool PartsWords(char16_t c) const;
  bool StartsWord(int index) const;
  bool IsWordEnd(int beyond) const;
  bool EndsWord(int index) const;
  std::optional<int> MatchAt(std::u16string_view part, int index) const;
  std::optional<int> FindTail(int index) const;
  std::optional<Stretch> FindParts(int index) const;
  std::optional<Stretch> FindWord(int index) const;

  const FindOptions& options_;
  WrtStyle hidden_;
  bool full_color_mode_;
  int step_;
  std::u16string head_;  // what the walk meets first
  std::u16string tail_;
  bool has_wildcard_ = false;
  const TWPParRecord* par_ = nullptr;
};

}  // namespace quillbox::wp
