#pragma once

#include <unordered_map>
#include <vector>

#include "wordproc/document/text/chain.h"

namespace quillbox::wp {

class TWPRTFText;

// Follows the marks of a stretch of text that is about to go, and finds those whose mates lie outside it. A mark
// never stays without its mate: either the mate goes too, or the mark comes back. For the sources of edit/ alone.
class LoneMarks {
 public:
  enum class Bookmarks : std::uint8_t { Go, KeepTheirText };

  // Piece by piece, in the order of the text.
  void Scan(const TWPParRecord& par, int from, int to);
  bool SawText() const { return saw_text_; }
  // The mates before `start` and from `end` on get afsDelete, but for those of bookmarks that keep some text.
  void MarkMates(TWPRTFText& text, TextPos start, TextPos end, Bookmarks bookmarks);
  // When the stretch is gone: the marks of the bookmarks that were kept, closing ones at `before` and opening ones
  // at `behind`. Returns `before` as it is afterwards, between the two when they are one place.
  TextPos PutBack(TWPRTFText& text, TextPos before, TextPos behind) const;
  std::vector<int> OpenedBefore() const;  // the references of ranges that end in the stretch

 private:
  struct Mark {
    char16_t c;
    TWPCharAttrRecord attr;
    bool lone = true;
  };
  void SettleMates(TWPRTFText& text, bool opening, TextPos start, TextPos end, Bookmarks bookmarks);
  StyledText Kept(char16_t c) const;

  std::vector<Mark> marks_;
  std::unordered_map<int, std::vector<size_t>> open_;  // by reference: the marks of its ranges that are open
  bool saw_text_ = false;
};

// The same for paragraphs that are about to come: the marks that came without their mates. No undo step.
void DropLoneMarks(TWPRTFText& text, const ParChain& chain);

// Gives back the references of the characters in [from, to) and removes them, with an undo step.
void EraseChars(TWPRTFText& text, TWPParRecord& par, int from, int to);
// The same for a paragraph; the only one is emptied and loses its cell. Returns its successor.
TWPParRecord* EraseParagraph(TWPRTFText& text, TWPParRecord& par);
// Cursor and selection in [from, to] go to `from`; those behind keep their characters.
void CloseGapInPositions(TWPRTFText& text, const TWPParRecord& par, int from, int to);
// Purges the deleted marks; returns `place` as it is afterwards.
TextPos PurgeKeeping(TWPRTFText& text, TextPos place);

}  // namespace quillbox::wp
