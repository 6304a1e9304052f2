#pragma once

#include <algorithm>
#include <string_view>

namespace quillbox::spelling {

// A dictionary file begins with four lines of plain ASCII and an empty one, which name its format
// and its maker. Files of every maker are taken; the length tells the formats apart.
inline bool IsBanner(std::string_view text) {
  constexpr int kLines = 5;
  for (int line = 1; line <= kLines; ++line) {
    const auto end = std::find_if(text.begin(), text.end(), [](char c) { return c < ' ' || c > '~'; });
    const auto length = static_cast<size_t>(end - text.begin());
    if ((length == 0) != (line == kLines) || !text.substr(length).starts_with("\r\n")) return false;
    text.remove_prefix(length + 2);
  }
  return text.empty();
}

}  // namespace quillbox::spelling
