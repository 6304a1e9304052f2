#pragma once

#include <string>
#include <string_view>

namespace quillbox {

// A spreadsheet that opens a delimited file would compute a text that begins like a formula; behind a
// blank it stays a text. Numbers may begin so too, and are not given here.
inline void KeepFromComputing(std::string& text) {
  if (!text.empty() && std::string_view("=+-@").find(text[0]) != std::string_view::npos) text.insert(0, 1, ' ');
}

}  // namespace quillbox
