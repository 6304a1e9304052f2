#pragma once

#include "platform/base/colors.h"

namespace quillbox::chart {

// The calm greys of everything that is not data.
inline constexpr TColor kTextColor = RGB(0x26, 0x2B, 0x30);
inline constexpr TColor kAxisColor = RGB(0x6B, 0x72, 0x79);
inline constexpr TColor kFrameColor = RGB(0xC3, 0xC8, 0xCE);
inline constexpr TColor kGridColor = RGB(0xE1, 0xE4, 0xE8);
inline constexpr TColor kWallColor = RGB(0xF2, 0xF4, 0xF6);

// What lies behind the program's maps on the screen.
inline constexpr TColor kConceptMapGround = RGB(128, 255, 255), kCorrespondenceMapGround = RGB(0xEC, 0xFC, 0xFD);
// These and the grey of a window serve the screen alone, and are white in a picture that leaves
// the program. Any other ground was chosen by the user, and stays.
TColor GroundInPictures(TColor on_screen);

// Colours of series and points, in order. Neighbours differ in lightness as well as in
// hue, so they stay apart for colour-blind readers and in grey print.
TColor DefaultPaletteColor(int index);

// `color` at 0, `other` at 1.
TColor MixColors(TColor color, TColor other, double share);
inline TColor Darker(TColor color, double share) { return MixColors(color, clBlack, share); }
inline TColor Lighter(TColor color, double share) { return MixColors(color, clWhite, share); }
inline TColor ColorOr(TColor color, TColor fallback) { return color == clDefault ? fallback : color; }
bool IsDark(TColor color);

}  // namespace quillbox::chart
