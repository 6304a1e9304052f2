#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace quillbox {

// 0x00BBGGRR, red in the low byte. With the high bit set the rest is the index
// of a system colour, resolved when it is drawn.
using TColor = std::uint32_t;

constexpr TColor RGB(unsigned r, unsigned g, unsigned b) {
  return (r & 0xFF) | ((g & 0xFF) << 8) | ((b & 0xFF) << 16);
}
constexpr int RedOf(TColor c) { return static_cast<int>(c & 0xFF); }
constexpr int GreenOf(TColor c) { return static_cast<int>((c >> 8) & 0xFF); }
constexpr int BlueOf(TColor c) { return static_cast<int>((c >> 16) & 0xFF); }

inline constexpr TColor clBlack = 0x000000, clMaroon = 0x000080, clGreen = 0x008000, clOlive = 0x008080,
                        clNavy = 0x800000, clPurple = 0x800080, clTeal = 0x808000, clGray = 0x808080,
                        clSilver = 0xC0C0C0, clRed = 0x0000FF, clLime = 0x00FF00, clYellow = 0x00FFFF,
                        clBlue = 0xFF0000, clFuchsia = 0xFF00FF, clAqua = 0xFFFF00, clWhite = 0xFFFFFF,
                        clMoneyGreen = 0xC0DCC0, clSkyBlue = 0xF0CAA6, clCream = 0xF0FBFF, clMedGray = 0xA4A0A0;

inline constexpr TColor clNone = 0x1FFFFFFF;     // no colour of its own
inline constexpr TColor clDefault = 0x20000000;  // whatever the place uses

// System colours: 0x80000000 plus their index.
inline constexpr TColor clScrollBar = 0x80000000, clBackground = 0x80000001, clActiveCaption = 0x80000002,
                        clInactiveCaption = 0x80000003, clMenu = 0x80000004, clWindow = 0x80000005,
                        clWindowFrame = 0x80000006, clMenuText = 0x80000007, clWindowText = 0x80000008,
                        clCaptionText = 0x80000009, clActiveBorder = 0x8000000A, clInactiveBorder = 0x8000000B,
                        clAppWorkSpace = 0x8000000C, clHighlight = 0x8000000D, clHighlightText = 0x8000000E,
                        clBtnFace = 0x8000000F, clBtnShadow = 0x80000010, clGrayText = 0x80000011,
                        clBtnText = 0x80000012, clInactiveCaptionText = 0x80000013, clBtnHighlight = 0x80000014,
                        cl3DDkShadow = 0x80000015, cl3DLight = 0x80000016, clInfoText = 0x80000017,
                        clInfoBk = 0x80000018;
inline constexpr int kSystemColorCount = 25;

// Resolves a system colour through the current table; other colours as they are.
TColor ColorToRGB(TColor color);
// The user interface fills the table from the desktop's palette at its start.
void SetSystemColor(int index, TColor rgb);

// `color` laid over `ground`; a weight of 256 hides the ground.
constexpr TColor BlendColors(TColor color, TColor ground, int weight) {
  const auto mix = [weight](int a, int b) {
    return static_cast<unsigned>((a * weight + b * (256 - weight)) / 256);
  };
  return RGB(mix(RedOf(color), RedOf(ground)), mix(GreenOf(color), GreenOf(ground)),
             mix(BlueOf(color), BlueOf(ground)));
}

// "clRed" <-> clRed; other values are written "$00BBGGRR". Names ignore case.
std::string ColorToString(TColor color);
bool IdentToColor(const std::string& name, TColor& color);
TColor StringToColor(const std::string& text);  // raises EConvertError
std::vector<std::string> ColorNames();

}  // namespace quillbox
