#pragma once

#include <climits>
#include <string>
#include <vector>

#include "wordproc/document/text/paragraph.h"

// Reading the edited text.
namespace quillbox::wp {

class TWPRTFText;

std::u16string GetParText(const TWPRTFText& text, int index);  // raw; empty when there is none
int ParLengthAt(const TWPRTFText& text, int index);
std::u16string CopyParChars(TextPos from, int count);
std::u16string WordAtPosition(TextPos place);  // the one that starts there or next

// What a reader of the page sees: no hidden text, no marks of ranges, CR LF between
// paragraphs. With `attrs` each character gets its attribute there, and the end is CR alone.
std::u16string GetTextBuffer(const TWPRTFText& text, std::vector<TWPCharAttrRecord>* attrs = nullptr,
                             int max = INT_MAX);

// What the selection has in common, for the toolbar.
// clang-format off
enum class Differs : std::uint8_t {
  Style, Font, Size, TextColor, BGColor, Align, IndentFirst, IndentLeft, IndentRight, SpaceBefore, SpaceAfter,
  SpaceBetween, Color, Shading, Number, NumLevel, StyleNo, IsCell, ParId, BorderSides,
};
// clang-format on
struct SelectionSummary {
  TWPCharAttrRecord Attr;  // at its start
  ParProperties Par;
  WrtStyle AnyStyle;   // some selected character has these
  WrtStyle NoneStyle;  // none has these
  EnumSet<Differs> Different;
};
// `fill` starts afresh from the selection's start or the cursor, whose look also becomes
// the writing attribute; without it the selection is compared with what `summary` holds.
void GetSelectionAttributes(TWPRTFText& text, SelectionSummary& summary, bool fill = true);

// Marks the paragraphs with characters of these kinds as changed: afsIsInsertpoint,
// afsAutomatic, afsHyperLink, afsHidden, afsIsObject (only those of `reference` unless it is 0).
bool MarkParsWithAttrs(TWPRTFText& text, WrtStyle kinds, int reference = 0);

}  // namespace quillbox::wp
