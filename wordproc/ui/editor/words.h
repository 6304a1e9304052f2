#pragma once

#include "wordproc/document/text/paragraph.h"

namespace quillbox::wp {

class TWPRTFText;

// What a double click on the character at `place` selects: an object, a field, a number or a word.
TextRange DoubleClickRange(const TWPRTFText& text, TextPos place);

bool EndsWord(char16_t c);  // blanks, punctuation and marks

// The word to which that character belongs; an empty range on a delimiter.
TextRange WordRange(TextPos place);

// From `place` in that direction within its paragraph, past the marks of bookmarks and the targets
// of links unless they are shown. It stops at a bookmark that holds nothing.
TextPos PastUnseenMarks(const TWPRTFText& text, TextPos place, bool forward);

}  // namespace quillbox::wp
