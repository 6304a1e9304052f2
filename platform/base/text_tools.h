#pragma once

#include <algorithm>
#include <string>
#include <string_view>

#include "platform/base/ansi.h"

// Small work on text.
namespace quillbox {

// The part of `text` without any of `blanks` at that end, or at both.
constexpr std::string_view TrimmedLeft(std::string_view text, std::string_view blanks = " ") {
  return text.substr(std::min(text.find_first_not_of(blanks), text.size()));
}
constexpr std::string_view TrimmedRight(std::string_view text, std::string_view blanks = " ") {
  return text.substr(0, text.find_last_not_of(blanks) + 1);
}
constexpr std::string_view Trimmed(std::string_view text, std::string_view blanks = " ") {
  return TrimmedRight(TrimmedLeft(text, blanks), blanks);
}

// One form for all cases of a letter: a Turkish capital i with a dot is an i.
inline char FoldedLetter(char c) { return UpperChar(LowerChar(c)); }
inline std::string FoldedLetters(std::string text) {
  std::transform(text.begin(), text.end(), text.begin(), FoldedLetter);
  return text;
}

// But for case, byte by byte in the process code page.
inline bool SameLetters(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                    [](char x, char y) { return FoldedLetter(x) == FoldedLetter(y); });
}

// In one pass, so the replacement may hold what is looked for.
void ReplaceAll(std::string& text, std::string_view find, std::string_view replacement);

// A text that was written elsewhere: UTF-8, with or without its mark, or in the process code page.
std::string TextOfFile(std::string_view bytes);

// "*" stands for any bytes and "?" for one; all others must be the same.
bool MatchesWildcards(std::string_view pattern, std::string_view text);

// -1 for what is no hexadecimal digit.
constexpr int HexDigitValue(int c) {
  if (c >= '0' && c <= '9') return c - '0';
  if (c >= 'a' && c <= 'f') return c - 'a' + 10;
  if (c >= 'A' && c <= 'F') return c - 'A' + 10;
  return -1;
}

}  // namespace quillbox
