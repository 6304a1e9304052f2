#pragma once

#include <string_view>

#include "wordproc/document/text/chain.h"

// Changing the text. Each operation records its own undo steps, gives back the references
// of what it removes and marks what it changed; none has anything laid out. Cursor and
// selection stay valid, and move only where that is said or their paragraph goes.
namespace quillbox::wp {

class TWPRTFText;

// ---- These ask IsProtectedPos and answer false when it refuses ----
// Overwrites unless `Inserting`. A locked cell refuses with a beep.
bool InsertChar(TWPRTFText& text, TextPos place, char16_t c, const TWPCharAttrRecord& attr);
// The character at `place` (both halves of a surrogate pair), and with a mark its mate. At
// the end of a paragraph that is no cell it joins the next one. False also when there is
// nothing to delete.
bool DeleteChar(TWPRTFText& text, TextPos place);
// What follows `place` becomes a new paragraph, which is returned; cursor and selection behind
// `place` go with it. Not inside a row of cells.
TWPParRecord* SplitParagraph(TWPRTFText& text, TextPos place);

// ---- These do not ask ----
// Without an attribute the new characters take the look of the one at `place`. Returns
// the change of length; 0 when the end of the paragraph was only cut off.
int ReplaceChars(TWPRTFText& text, TextPos place, int old_count, std::u16string_view chars,
                 const TWPCharAttrRecord* attr = nullptr);
void InsertTextInPar(TWPRTFText& text, TextPos place, std::u16string_view chars, const TWPCharAttrRecord& attr);
void InsertTextAtCursor(TWPRTFText& text, std::u16string_view chars, const TWPCharAttrRecord& attr);  // moves it
TextPos DeleteTextInPar(TWPRTFText& text, TextPos place, int count);  // returns where the text was

// No start is the start of the edited text, no end its end. The paragraphs of the two ends
// are joined in the format of the first; from start to start the second stays as it is.
// Rows of cells go only when the range cuts none; else all its cells are emptied. Within one paragraph it
// stops at a protected character. Cursor and selection keep their characters. Returns
// where the text was.
TextPos DeleteRange(TWPRTFText& text, TextRange range);

// A new paragraph in the format of `after`; in front of all for null.
TWPParRecord& InsertParagraphAfter(TWPRTFText& text, TWPParRecord* after);
// Returns the successor. The only paragraph is emptied; a row closes the gap of a cell.
TWPParRecord* DeleteParagraph(TWPRTFText& text, TWPParRecord& par);

// Takes the paragraphs of `chain`, whose numbers must be this document's, in at `place`,
// which ends behind them. Cells overwrite cells; paragraphs become lines of a cell. True
// when `place` was no cell.
bool InsertParChain(TWPRTFText& text, TextPos& place, ParChain& chain);
// Whether all of it has a place there: a table may have fewer cells.
bool HasRoomFor(TWPParRecord& place, const ParChain& chain);
// Whether it is a table of several rows and columns, and `place` begins a larger one that is not empty: its other
// cells would stand beside the new ones.
bool LeavesOldCells(TWPParRecord& place, ParChain& chain);

// ---- By the index of a paragraph, for the program's own writing; these have it laid out ----
// Beyond the end it is the last one. Without an attribute it is the writing attribute.
void SetParagraphText(TWPRTFText& text, int index, std::u16string_view chars,
                      const TWPCharAttrRecord* attr = nullptr);
// The new paragraph has that index.
void InsertParagraphText(TWPRTFText& text, int index, std::u16string_view chars,
                         const TWPCharAttrRecord* attr = nullptr);
void DeleteParagraphAt(TWPRTFText& text, int index);

}  // namespace quillbox::wp
