#pragma once

#include <array>
#include <cstdint>
#include <unordered_map>

#include "platform/base/text_metrics.h"
#include "platform/ui/src/qt_all.h"

namespace quillbox {

// What drawing needs of a font at one height: its widths, and the glyph of each byte.
struct FontFace {
  static constexpr std::uint8_t kNoGlyph = 255;

  FontMetrics metrics;
  int em = 0;  // the height of the characters
  std::array<char16_t, 256> characters{};
  mutable std::unordered_map<char16_t, int> wide_widths;  // those asked for so far
  std::array<quint32, 256> glyphs{};
  std::array<std::uint8_t, 256> source{};  // index into `fonts`; blanks have no glyph
  std::vector<QRawFont> fonts;             // the font itself, then those that help out
  int underline = 1;                       // below the base line
  int strike_out = 3;                      // above it
  int line_width = 1;
};

// Stays valid until the code page changes.
const FontFace& FaceOf(const FontSpec& spec);
int WideWidthOf(const FontSpec& spec, char16_t character);
// Grows whenever faces given out before have become invalid.
unsigned FaceGeneration();

// The installed font that stands for `name`: itself where it exists, else one with
// the same widths.
QString InstalledFamily(const std::string& name);
// The name for pictures that go to other programs. For most fonts these take a stand-in of the same widths
// themselves, but a wider one for those that are condensed here; and signs have become ordinary characters.
std::string NameForOthers(const std::string& name);
std::vector<std::string> FontsWithStandIns();  // those that are worth offering

// Fonts whose bytes are signs: 0 for a byte without one.
bool IsSymbolFont(const std::string& name);
char16_t SymbolToUnicode(const std::string& font, unsigned char byte);

}  // namespace quillbox
