#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace quillbox::study {

// Word files written elsewhere may be in UTF-8, end their lines in other ways and hold
// blank ones. In memory they are ANSI text, every line with an entry and CR LF. This is
// the way there and back: a file that is saved keeps its encoding and its line ends,
// and entries with characters that the code page lacks stay as they were written.
class DictionaryText {
 public:
  DictionaryText() = default;                       // of a new file
  explicit DictionaryText(std::string_view bytes);  // raises when they are no text

  const std::string& Text() const { return text_; }
  int EntriesWithLostCharacters() const;
  std::string Bytes(std::string_view text) const;  // of this text after it was edited

 private:
  std::string text_;
  bool utf8_ = false;
  bool marked_ = false;  // it begins with a byte order mark
  std::string line_end_ = "\r\n";
  // How entries were written, in their order, where the code page changed them.
  std::map<std::string, std::vector<std::string>, std::less<>> originals_;
};

// Calls `take` with every line that holds more than blanks.
template <class Take>
void ForEachLine(std::string_view text, const Take& take) {
  while (!text.empty()) {
    const std::string_view line = text.substr(0, text.find_first_of("\r\n"));
    if (line.find_first_not_of(" \t") != line.npos) take(line);
    text.remove_prefix(std::min(line.size() + 1, text.size()));
  }
}

}  // namespace quillbox::study
