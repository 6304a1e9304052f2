#pragma once

#include <algorithm>
#include <string>
#include <string_view>
#include <vector>

#include "outline/outline_tree.h"

namespace quillbox::study {

// Word files written elsewhere may be in UTF-8, end their lines in other ways and hold
// blank ones. In memory they are a tree of ANSI texts. This is the way there and back: a
// file that is saved keeps its encoding and its line ends, and entries with characters
// that the code page lacks stay as they were written. The first letter outside ASCII makes it
// UTF-8, as studies in other code pages may use it too; so do ANSI texts that would be taken for that.
class DictionaryText {
 public:
  // A list has no levels, however its lines begin. One that serves all studies has words of other languages
  // too: with letters that the code page lacks they stand for nothing here, and not for the closest word.
  enum class Layout { Tree, List, ListForAll, OlderDictionary };
  DictionaryText() = default;  // of a new file
  // Raises when the bytes are no text.
  explicit DictionaryText(std::string_view bytes, Layout layout = Layout::Tree);

  const std::string& Text() const { return text_; }
  void Load(outline::TOutlineTree& tree) const;  // raises when its lines are no tree
  // Each as it is written, in UTF-8. An accent that is written by itself is no loss.
  const std::vector<std::string>& EntriesWithLostCharacters() const { return lost_; }
  std::string Bytes(outline::TOutlineTree& tree) const;

 private:
  std::string Lines(outline::TOutlineTree& tree, bool utf8) const;

  std::string text_;  // a line for each entry, with a TAB for each level
  bool utf8_ = false;
  bool ansi_ = false;    // neither is true of plain ASCII
  bool marked_ = false;  // it begins with a byte order mark
  std::string line_end_ = "\r\n";
  // How an entry was written where the code page changed it, and its line from 1.
  struct Original {
    int line;
    std::string written;
  };
  std::vector<Original> originals_;
  std::vector<std::string> lost_;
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
