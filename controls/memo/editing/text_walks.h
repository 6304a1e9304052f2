#pragma once

#include <optional>
#include <string_view>

#include "controls/memo/marks/rules.h"
#include "controls/memo/text/memo_text.h"

// Steps through a text by characters, words and columns, and the search. Places are offsets.
namespace quillbox::memo {

// A break is one step. Codes next to the character are passed with it when asked.
int CharacterBefore(const MemoText& text, int offset, bool pass_codes);
int CharacterAfter(const MemoText& text, int offset, bool pass_codes);

// Back over separators and then over a word; on over a word and then over separators. The
// start and the end of a paragraph are stops.
int PreviousWordStart(const MemoText& text, int offset, const SeparatorSet& separators);
int NextWordStart(const MemoText& text, int offset, const SeparatorSet& separators);
int WordStart(const MemoText& text, int offset, const SeparatorSet& separators);  // of the word at or before it
int WordEnd(const MemoText& text, int offset, const SeparatorSet& separators);

// A visual column counts a tab up to its stop, and no codes.
int VisualColumn(const MemoText& text, int offset, int tab_stops);
int OffsetAtVisualColumn(const MemoText& text, int paragraph, int column, int tab_stops);  // at most its end

struct TextSearch {
  std::string_view wanted;
  bool forward = true;
  bool match_case = false;
  bool whole_word = false;
  TpmUpperCase upper_case = pmuAscii;
};
// The start of the first hit from `offset` on, or of the last that begins before it.
std::optional<int> FindInText(const MemoText& text, int offset, const TextSearch& search,
                              const SeparatorSet& separators);

}  // namespace quillbox::memo
