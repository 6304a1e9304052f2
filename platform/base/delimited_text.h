#pragma once

#include <string>
#include <string_view>

#include "platform/base/ansi.h"
#include "platform/base/unicode.h"

namespace quillbox {

// A spreadsheet that opens a delimited file would compute a text that begins like a formula; behind a
// blank it stays a text. Names such as "@bbc" and items of a list are no formulas: without a call or a link to
// another program nothing comes of them. Numbers may begin so too, and are not given here.
inline void KeepFromComputing(std::string& text) {
  const bool calls = text.find_first_of("(|!") != std::string::npos;
  if (text.starts_with('=') || (calls && text.find_first_of("+-@") == 0)) text.insert(0, 1, ' ');
}

// The bytes of a text file for other programs. Nothing in it names the process code page: they would read other
// letters, or refuse them. UTF-8 is known by its mark.
inline std::string BytesOfTextFile(std::string_view text) {
  std::string utf8 = AnsiToUtf8(text);
  if (utf8 != text) utf8.insert(0, kUtf8ByteOrderMark);
  return utf8;
}

}  // namespace quillbox
