#pragma once

#include "platform/base/geometry.h"

namespace quillbox::el {

enum TButtonLayout { blGlyphLeft, blGlyphRight, blGlyphTop, blGlyphBottom };

struct ContentArrangement {
  TButtonLayout layout = blGlyphLeft;
  int margin = -1;  // -1: centred
  int spacing = 4;  // -1: spread evenly
};

struct ContentPlaces {
  TRect glyph, text;
};

// A glyph that is too large for the area is made smaller, in its own proportions.
ContentPlaces CalcButtonLayout(const TRect& area, TSize glyph, TSize text, ContentArrangement arrangement);

}  // namespace quillbox::el
