#include "controls/memo/text/paragraph.h"

#include <algorithm>

namespace quillbox::memo {

unsigned StylesToggledBy(std::string_view text) {
  unsigned styles = 0;
  for (const char c : text) styles ^= StyleOfCode(c);
  return styles;
}

std::string CodesThatToggle(unsigned styles) {
  std::string codes;
  for (const char code : {kUnderlineCode, kItalicCode, kBoldCode, kHighlightCode, kAltFontCode})
    if (styles & StyleOfCode(code)) codes += code;
  return codes;
}

std::string WithoutEmptyCodePairs(std::string_view text) {
  std::string result;
  result.reserve(text.size());
  size_t codes_from = 0;  // where the codes at the end of the result begin
  for (const char c : text) {
    if (!IsStaticCode(c)) {
      result += c;
      codes_from = result.size();
    } else if (const size_t twin = result.find(c, codes_from); twin != result.npos) {
      result.erase(twin, 1);
    } else {
      result += c;
    }
  }
  return result;
}

std::string_view WithoutTrailingBlanks(std::string_view text) {
  while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
  return text;
}

bool DynFormatEntry::SameFormat(const DynFormatEntry& other) const {
  if (!Formats() || !other.Formats()) return Formats() == other.Formats();
  return style == other.style && level == other.level && cursor == other.cursor && context == other.context &&
         background == other.background && text_color == other.text_color &&
         std::equal(stack.begin(), stack.begin() + level + 1, other.stack.begin());
}

unsigned DynFormatEntry::ShownStyle(unsigned static_style, unsigned font_style) const {
  if (!Formats()) return static_style ^ font_style;
  const unsigned own = style & ~(kInSpan | kRuleMade);
  return (own & kSpecialUnderline) == kSpecialUnderline ? (own & ~kSpecialUnderline) | kZigzag : own;
}

int ParagraphRecord::LineOf(int column) const {
  const auto line = std::partition_point(lines.begin(), lines.end() - 1,
                                         [column](const DisplayLineRecord& each) { return each.end <= column; });
  return static_cast<int>(line - lines.begin());
}

int ParagraphRecord::EntriesBefore(int column) const {
  const auto entry = std::partition_point(entries.begin(), entries.end(),
                                          [column](const DynFormatEntry& each) { return each.column < column; });
  return static_cast<int>(entry - entries.begin());
}

}  // namespace quillbox::memo
