#pragma once

#include <algorithm>
#include <iterator>
#include <utility>

#include "platform/base/ansi.h"
#include "platform/base/code_page_tables.h"

// For the sources that convert or order text by other pages than that of the process.
namespace quillbox::code_pages {

constexpr const Page& FindPage(CodePage page) {
  for (const Page& p : kPages)
    if (p.number == static_cast<int>(page)) return p;
  return kPages[2];
}

constexpr char16_t ToUnicode(const Page& page, unsigned char byte) {
  return byte < 128 ? byte : page.high[byte - 128];
}

// The byte of a character, or -1.
constexpr int FromUnicode(const Page& page, char16_t code) {
  if (code < 128) return code;
  for (int i = 0; i < 128; ++i)
    if (page.high[i] == code) return 128 + i;
  return -1;
}

// The place in kLetters, or -1.
constexpr int FindLetter(char16_t code) {
  int low = 0, high = static_cast<int>(std::size(kLetters)) - 1;
  while (low <= high) {
    const int middle = (low + high) / 2;
    if (kLetters[middle].code == code) return middle;
    if (kLetters[middle].code < code)
      low = middle + 1;
    else
      high = middle - 1;
  }
  return -1;
}

// The letter that a letter and the accent behind it are together, or 0.
constexpr char16_t Compose(char32_t letter, char32_t accent) {
  constexpr char32_t kCommaBelow = 0x326, kCedilla = 0x327;  // Romanian texts have either
  if (accent == kCommaBelow) accent = kCedilla;
  const auto* const end = std::end(kCompositions);
  const auto* const at = std::lower_bound(std::begin(kCompositions), end, std::pair(letter, accent),
                                          [](const Composition& c, const auto& wanted) {
                                            return std::pair<char32_t, char32_t>(c.letter, c.accent) < wanted;
                                          });
  return at != end && at->letter == letter && at->accent == accent ? at->composed : u'\0';
}

void BuildCollation(const Page& page);

}  // namespace quillbox::code_pages
