#pragma once

#include <string>
#include <string_view>

#include "platform/base/lists.h"

namespace quillbox {

// ---- Fields and blanks ----
std::string GetTabField(std::string_view text, int n);  // the n-th TAB-separated field from 1, or empty
int CountTabFields(std::string_view text);              // 1 for a text without TABs
std::string_view TrimBlanks(std::string_view text);     // spaces only
std::string AsPhrase(std::string_view words);           // "new  york": as entries have it, "new_york"
bool HasEmptyWord(std::string_view phrase);             // "new__york", "_york" or "new_"
// The lines or cells of a list from elsewhere are whole entries: "- new york\n- rome" gives "new_york rome". Text
// without a line end is words parted by blanks.
std::string LinesAsEntries(std::string_view text);
void SplitOnBlanks(std::string_view words, TStrings& list);  // adds every piece; tabs and line ends are blanks

// Puts `replacement` for `old` until none is left: "aaaa" with "aa" and "a" gives
// "a". A replacement that contains `old` is put in once for each occurrence.
std::string ReplaceText(std::string text, std::string_view old, std::string_view replacement);

void OemToAnsiText(std::string& text);

// ---- Sentences. A mark ends one when `follow` comes right after it (any blank for a blank) and it is no
// dot of an abbreviation: "J. Smith", or "etc. and" while case is folded. ----
struct SentenceEnds {
  std::string_view marks;   // any of these characters
  std::string_view follow;  // empty: whatever follows, and the mark itself is dropped
  bool fold_case = true;
};
bool IsAbbreviationDot(std::string_view text, std::size_t at, bool fold_case);  // `at` from 0
std::string_view TextAfterLastSentenceEnd(std::string_view text, const SentenceEnds& ends);
std::string_view TextBeforeFirstSentenceEnd(std::string_view text, const SentenceEnds& ends);

// Where `keyword` stands in `text` followed by `context`, of which only letters and
// hyphens count. From 1; -1 when nowhere.
int LocateContextInText(std::string_view keyword, std::string_view context, std::string_view text);

}  // namespace quillbox
