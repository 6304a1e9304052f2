#pragma once

#include <string>
#include <vector>

#include "wordproc/engine/layout/context.h"

namespace quillbox::wp {

// In the text that the line breaker sees.
inline constexpr char16_t kUnseen = 0;      // hidden, or a mark that is not shown
inline constexpr char16_t kSolid = 0xFFFC;  // an object
inline constexpr int kWidestAdvance = UINT16_MAX;
inline constexpr int kCodeMarkerPixels = 14;  // before the name of a bookmark or code that is shown
inline constexpr TSize kMarkerPixels{10, 16};

// Characters of one height, from the end of the piece before.
struct Piece {
  int end = 0;
  int height = 0;
  int ascent = 0;
};

// A paragraph before it is broken into lines.
struct MeasuredPar {
  std::u16string seen;
  std::vector<std::uint16_t> advances;
  std::vector<Piece> pieces;
  std::vector<Obstacle> obstacles;  // its own floating objects
  bool has_objects = false;         // that have a rectangle
  bool has_page_fields = false;     // their text depends on the pages
};

// Page numbers come at their widest unless `exact_fields`.
void MeasurePar(LayoutContext& context, TWPParRecord& par, bool exact_fields, MeasuredPar& measured);

// Gives afsBookmark to the characters inside bookmarks and takes it from the others. `depth`
// bookmarks are open at the start; returns how many are at the end.
int MarkBookmarkSpans(TWPRTFText& text, TWPParRecord& par, int depth);

// The number or bullet of a paragraph.
struct NumberLabel {
  std::u16string text;
  TWPCharAttrRecord attr;
  FontRef font;
  int room = 0;  // up to the paragraph's text
};
NumberLabel NumberLabelOf(LayoutContext& context, const TWPParRecord& par);  // no font without one

TTextObj* EntryOf(const TWPRTFText& text, const TWPCharAttrRecord& attr);  // null for plain characters
TSize ObjectSize(const LayoutContext& context, TTextObj& entry);           // layout units
bool ShowsCode(const LayoutContext& context, const TTextObj& entry);       // its marker and name

}  // namespace quillbox::wp
