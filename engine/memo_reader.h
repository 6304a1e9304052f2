#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/options.h"
#include "engine/passages.h"

namespace quillbox {

namespace wp {
class TWPRTFText;
}

bool IsFormattedMemo(std::string_view stored);  // it begins with "{\rtf"

// Word processors have bookmarks of their own, for headings and the last place of work.
inline bool IsCodeName(std::string_view bookmark) { return !bookmark.starts_with('_'); }

// The words of a document as `MemoReader` gives them, and where each byte stands in it.
struct PlacedText : OwnPassages {
  std::vector<int> places;  // one more than there are bytes: the document's end

  int OffsetOf(int place) const;  // of the first byte at or behind it
};
PlacedText WordsOf(wp::TWPRTFText& document, const CodedSegments& segments = {});

// Gives the words of stored texts. A formatted memo is read into a document of the word processor,
// whose bookmarks are its coded segments; any other text has none.
class MemoReader {
 public:
  MemoReader();
  ~MemoReader();

  // What a reader of the page sees, in the process code page, with CR LF at the end of each line, and what
  // `segments` leave out of it. The views last until the next call, and as long as `stored`.
  Passages Read(std::string_view stored, const CodedSegments& segments);
  std::string_view Text(std::string_view stored) { return Read(stored, {}).text; }
  // The value of a further variable as people may see it: an age has no codes, and is not left out for that.
  std::string ShownValue(std::string_view stored, const CodedSegments& segments);
  std::vector<std::string> Codes(std::string_view stored);
  // Adds the characters beyond ASCII of a formatted memo, to find out which code page has them.
  void CountCharacters(std::string_view stored, std::map<char32_t, std::uint64_t>& counts);

  bool Damaged() const { return damaged_; }  // the last memo: some of its text may be missing

 private:
  void Load(std::string_view memo);

  std::unique_ptr<wp::TWPRTFText> document_;  // made for the first formatted memo
  std::string text_;
  std::vector<Stretch> left_out_;
  bool damaged_ = false;
};

}  // namespace quillbox
