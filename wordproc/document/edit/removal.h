#pragma once

#include <unordered_map>
#include <vector>

#include "wordproc/document/text/paragraph.h"

namespace quillbox::wp {

class TWPRTFText;

// Follows the marks of a stretch of text that is about to go, and finds those whose mates
// lie outside it. A mark never stays without its mate. For the sources of edit/ alone.
class LoneMarks {
 public:
  // Piece by piece, in the order of the text.
  void Scan(const TWPParRecord& par, int from, int to);
  // Gives afsDelete to the mates before `start` and from `end` on.
  void MarkMates(TWPRTFText& text, TextPos start, TextPos end) const;

 private:
  std::unordered_map<int, int> open_;  // by reference: how many of its ranges are open
  std::vector<int> closed_;            // the references of ranges that were opened before
};

// Gives back the references of the characters in [from, to) and removes them, with an undo step.
void EraseChars(TWPRTFText& text, TWPParRecord& par, int from, int to);
// The same for a paragraph; the only one is emptied and loses its cell. Returns its successor.
TWPParRecord* EraseParagraph(TWPRTFText& text, TWPParRecord& par);
// Cursor and selection in [from, to] go to `from`; those behind keep their characters.
void CloseGapInPositions(TWPRTFText& text, const TWPParRecord& par, int from, int to);
// Purges the deleted marks; returns `place` as it is afterwards.
TextPos PurgeKeeping(TWPRTFText& text, TextPos place);

}  // namespace quillbox::wp
