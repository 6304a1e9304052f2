#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "platform/base/ansi.h"
#include "platform/base/text_tools.h"

namespace quillbox::spelling {

using Words = std::vector<std::string>;

inline bool IsAllLower(std::string_view word) { return std::none_of(word.begin(), word.end(), IsCharUpper); }
inline bool IsAllUpper(std::string_view word) { return std::none_of(word.begin(), word.end(), IsCharLower); }

inline bool HoldsInAnyCase(const Words& words, std::string_view word) {
  return std::any_of(words.begin(), words.end(),
                     [word](const std::string& each) { return SameLetters(each, word); });
}

// The low byte of a language identifier is the language without its country.
constexpr int kEnglish = 9, kRussian = 25;
constexpr int PrimaryLanguage(int language) { return language & 0xFF; }

}  // namespace quillbox::spelling
