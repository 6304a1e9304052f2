#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/colors.h"

namespace quillbox::memo {

// The bits of a style. The first four are those of a font's style.
enum : unsigned {
  kBold = 1,
  kItalic = 2,
  kUnderline = 4,
  kStrikeOut = 8,
  kHighlight = 16,
  kAltFont = 32,
  kInSpan = 64,
  kRuleMade = 128,
  kFontStyleBits = 15,
  kSpecialUnderline = kStrikeOut | kHighlight,  // in a rule's style: a zigzag in place of both
  kZigzag = 128,                                // the same in a shown style
};

// Characters of the text that switch a style on and off.
enum : char { kItalicCode = 1, kBoldCode = 2, kHighlightCode = 3, kAltFontCode = 4, kUnderlineCode = 21 };

constexpr unsigned StyleOfCode(char c) {
  switch (c) {
    case kBoldCode: return kBold;
    case kItalicCode: return kItalic;
    case kUnderlineCode: return kUnderline;
    case kHighlightCode: return kHighlight;
    case kAltFontCode: return kAltFont;
    default: return 0;
  }
}
constexpr bool IsStaticCode(char c) { return StyleOfCode(c) != 0; }
constexpr bool IsBlank(char c) { return c == ' ' || c == '\t'; }
unsigned StylesToggledBy(std::string_view text);
std::string CodesThatToggle(unsigned styles);
std::string WithoutEmptyCodePairs(std::string_view text);  // pairs that enclose no text
std::string_view WithoutTrailingBlanks(std::string_view text);

inline constexpr TColor kNoColor = static_cast<TColor>(-1);
inline constexpr int kMostOpenRules = 16;
inline constexpr int kStartStopBase = -32768;  // on the stack, start/stop key i is i + kStartStopBase
inline constexpr int kLongestText = 2147483547;

// The format that rules give to the text from one column on.
struct DynFormatEntry {
  int column = 0;
  std::uint8_t style = 0;
  std::int8_t level = -1;  // of the innermost open rule on the stack
  std::int16_t cursor = 0;
  TColor background = kNoColor;
  TColor text_color = kNoColor;
  int context = 0;
  int key_length = 0;
  int stop_length = 0;
  std::array<int, kMostOpenRules> stack{};

  // False before the first span and after its end: the text's own codes decide there.
  bool Formats() const { return (style & kRuleMade) != 0 && (style != kRuleMade || level >= 0); }
  bool SameFormat(const DynFormatEntry& other) const;  // wherever the two stand
  unsigned ShownStyle(unsigned static_style, unsigned font_style) const;
};

struct DisplayLineRecord {
  int start = 0;
  int end = 0;
  int width = 0;       // up to the end of the last word
  int full_width = 0;  // with the blanks behind it
  int expandable_spaces = 0;
  int justify_from = 0;
  unsigned static_style = 0;  // at its start
  friend bool operator==(const DisplayLineRecord&, const DisplayLineRecord&) = default;
};

struct ParagraphRecord {
  std::string text;
  TColor text_color = kNoColor;
  TColor background = kNoColor;
  unsigned static_style = 0;  // at its start

  DynFormatEntry start_state;
  std::vector<DynFormatEntry> entries;  // by column
  bool marked = false;

  // They always cover the text, but are true only when it is laid out.
  std::vector<DisplayLineRecord> lines{1};
  bool laid_out = false;
  int unchanged_columns = 0;  // since the lines were made

  int Length() const { return static_cast<int>(text.size()); }
  int LineCount() const { return static_cast<int>(lines.size()); }
  int LineOf(int column) const;  // the end of a line belongs to the next
  int EntriesBefore(int column) const;
  const DynFormatEntry& EntryBefore(int index) const { return index > 0 ? entries[index - 1] : start_state; }
  const DynFormatEntry& EntryAt(int column) const { return EntryBefore(EntriesBefore(column + 1)); }
  const DynFormatEntry& EndState() const { return entries.empty() ? start_state : entries.back(); }
};

}  // namespace quillbox::memo
