#pragma once

#include "wordproc/document/document.h"

// Colour indexes in either of a document's two modes: a byte each, or two in one byte.
namespace quillbox::wp {

class ColorMode {
 public:
  explicit ColorMode(const TWPRTFText& text) : full_(text.FullColorMode) {}

  int TextColor(const TWPCharAttrRecord& attr) const { return full_ ? attr.Color : attr.Color & 0x0F; }
  int Background(const TWPCharAttrRecord& attr) const { return full_ ? attr.BGColor : attr.Color >> 4; }
  int Shading(const ParProperties& par) const { return full_ ? par.Color : par.Color >> 4; }

  void SetTextColor(TWPCharAttrRecord& attr, int index) const {
    attr.Color = Byte(full_ ? index : (attr.Color & 0xF0) | (index & 0x0F));
  }
  void SetBackground(TWPCharAttrRecord& attr, int index) const {
    if (full_)
      attr.BGColor = Byte(index);
    else
      attr.Color = Byte((attr.Color & 0x0F) | index << 4);
  }
  void SetShading(ParProperties& par, int index) const { par.Color = Byte(full_ ? index : index << 4); }

 private:
  static std::uint8_t Byte(int value) { return static_cast<std::uint8_t>(value); }
  bool full_;
};

// The entry for a colour, added when there is none near it.
inline int EnterColor(TWPRTFText& text, TColor color) {
  int index = 0;
  text.Header.FindColor(color, text.FullColorMode, index);
  return index;
}

}  // namespace quillbox::wp
