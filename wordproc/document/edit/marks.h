#pragma once

#include <vector>

#include "wordproc/document/text/chain.h"

// The characters that open and close bookmarks and other code ranges.
namespace quillbox::wp {

class TWPRTFText;

// The mark that closes (forward) or opens the range of `reference`, seen from `from`, which
// may be its mate. Nested ranges of one reference pair by depth. None when there is none.
TextPos FindFieldMarkEnd(TextPos from, int reference, bool forward);

bool HoldsText(const TWPParRecord& par, int from, int to);  // anything but such marks

// The bookmarks that end in the range and begin before it, by reference. No end is the end of the text.
std::vector<int> BookmarksOpenedBefore(const TWPRTFText& text, TextRange range);

// The first object or opening mark at or after `place` whose entry is among `references`:
// `place` is left on it and the entry's number returned; 0 at the end.
int NextObjectMark(TextPos& place, const std::vector<int>& references);

// Gives that mate afsDelete and returns its paragraph, or null.
TWPParRecord* MarkFieldMate(TWPRTFText& text, TextPos from, int reference, bool forward);
// Remove the characters with afsDelete; cursor and selection keep their characters.
void RemoveDeletedChars(TWPRTFText& text, TWPParRecord& par);
void PurgeDeletedChars(TWPRTFText& text);

// For characters that are about to go: those with `style` give back their entries, and the
// mates of their marks get afsDelete. Returns how many there were.
int ReleaseRefsInLine(TWPRTFText& text, TWPParRecord& par, TOneWrtStyle style, int from, int to);
int ReleaseRefsInPar(TWPRTFText& text, TWPParRecord& par, TOneWrtStyle style);

}  // namespace quillbox::wp
