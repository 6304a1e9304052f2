#pragma once

#include "wordproc/document/document.h"
#include "wordproc/engine/layout/lines.h"
#include "wordproc/engine/layout/width_cache.h"

namespace quillbox::wp {

// What every step of the layout works with, and the geometry that needs no lines.
class LayoutContext {
 public:
  explicit LayoutContext(TWPRTFText& text) : Text(text) {}
  LayoutContext(const LayoutContext&) = delete;
  LayoutContext& operator=(const LayoutContext&) = delete;

  TWPRTFText& Text;
  LayoutSettings Settings;
  LayoutEvents Events;
  WidthCache Fonts{Text, Settings, Events};

  int ToUnits(int twips) const;
  int ToTwips(int units) const;
  int Pixels(int count) const;  // so many pixels at 100 %
  int TextWidth() const;        // of the text area

  // Where a paragraph or cell is drawn; the text area for null.
  Edges DrawingEdges(const TWPParRecord* par) const;
  // Where its text may stand: inside the border's spacing and the cell's padding, before indents.
  Edges TextEdges(const TWPParRecord& par) const;
  int BorderSpacing(const TWPParRecord& par) const;
  int GetLineIndent(const TWPParRecord& par, bool first_line) const;
  int GetRightIndent(const TWPParRecord& par) const;

  // The look that a character has once its highlight attribute has had its say.
  const TCharacterAttr* GetHighlightAttr(const TWPCharAttrRecord& attr) const;
  TWPCharAttrRecord ShownAttr(const TWPParRecord& par, const TWPCharAttrRecord& attr) const;
  char16_t ShownChar(char16_t c, const TWPCharAttrRecord& attr) const;
};

// The entry of the colour table mixed with white.
TColor GetShadedColor(const TTextHeader& header, int index, int percent);

}  // namespace quillbox::wp
