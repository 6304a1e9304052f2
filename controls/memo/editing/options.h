#pragma once

namespace quillbox::memo {

enum TKeywordMemoOption : unsigned {
  pmoKeepColumnPos = 1 << 0,   // the caret may stand beyond the end of a line
  pmoPutExtraSpaces = 1 << 1,  // typing there fills the gap with spaces
  pmoWrapCaret = 1 << 2,       // Right goes on into the next paragraph all the same
  pmoInsertKeyActive = 1 << 3,
  pmoWideOverwriteCaret = 1 << 4,
  pmoLargeWordSelect = 1 << 5,  // a double click takes the separators behind the word too
  pmoAutoScrollBars = 1 << 6,
  pmoNoDragnDrop = 1 << 7,
  pmoAutoIndent = 1 << 8,
  pmoBackIndent = 1 << 9,
  pmoWindowsSelColors = 1 << 10,  // the selection has colours of its own and is not inverted
  pmoFullLineSelect = 1 << 11,
  pmoDiscardTrailingSpaces = 1 << 12,
  pmoNoFineScroll = 1 << 13,
  pmoNoLineSelection = 1 << 14,
  pmoNoDefaultPopup = 1 << 15,
  pmoBlockSelection = 1 << 16,
  pmoAutoLineBreak = 1 << 17,  // a text is saved with the line ends it was loaded with
  pmoPlainClipboard = 1 << 18,
};
using TKeywordMemoOptions = unsigned;

inline constexpr TKeywordMemoOptions kDefaultOptions =
    pmoWrapCaret | pmoInsertKeyActive | pmoWideOverwriteCaret | pmoAutoScrollBars;

}  // namespace quillbox::memo
