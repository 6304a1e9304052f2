#pragma once

#include "wordproc/document/document.h"
#include "wordproc/formats/css/css_parser.h"

namespace quillbox::wp {

// Carries parsed declarations into the format of a paragraph and the look of characters.
class TWPCSSParserStyleWP : public TWPCSSParserStyle {
 public:
  void ApplyToParagraph(TWPRTFText& text, ParProperties& par) const;
  void ApplyToAttribute(TWPRTFText& text, TWPCharAttrRecord& attr) const;

  bool BackgroundToCharacters = false;  // else "background-color" shades the paragraph

 private:
  void AfterParse() override;
  void ApplyBorderWidth(const TWPCSSParserStyleElement& element, ParBorders& borders) const;

  bool has_border_style_ = false;
};

}  // namespace quillbox::wp
