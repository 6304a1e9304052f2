#include "charting/engine/core/palette.h"

#include <algorithm>
#include <cmath>
#include <iterator>

namespace quillbox::chart {

TColor GroundInPictures(TColor on_screen) {
  static constexpr TColor kForTheScreen[] = {clBtnFace, kConceptMapGround, kCorrespondenceMapGround};
  const bool replaced =
      std::find(std::begin(kForTheScreen), std::end(kForTheScreen), on_screen) != std::end(kForTheScreen);
  return replaced ? clWhite : on_screen;
}

TColor DefaultPaletteColor(int index) {
  static constexpr TColor kColors[] = {RGB(0x1F, 0x6F, 0xB2), RGB(0xEB, 0xA1, 0x1E), RGB(0x13, 0x9C, 0x78),
                                       RGB(0x86, 0x26, 0x56), RGB(0x92, 0xCB, 0xEE), RGB(0xD2, 0x58, 0x14),
                                       RGB(0xEE, 0xDF, 0x6A), RGB(0x36, 0x2C, 0x80), RGB(0xD4, 0x8C, 0xB4),
                                       RGB(0x59, 0x62, 0x6B), RGB(0xA6, 0xD4, 0x9F), RGB(0x7A, 0x52, 0x1E)};
  constexpr unsigned kCount = std::size(kColors);
  const auto place = static_cast<unsigned>(index);
  const TColor color = kColors[place % kCount];
  switch (place / kCount % 3) {
    case 1: return Lighter(color, 0.45);
    case 2: return Darker(color, 0.35);
    default: return color;
  }
}

TColor MixColors(TColor color, TColor other, double share) {
  if (color == clNone) return clNone;
  const double bounded = share > 0 ? std::min(share, 1.0) : 0;
  return BlendColors(ColorToRGB(other), ColorToRGB(color), static_cast<int>(std::lround(bounded * 256)));
}

bool IsDark(TColor color) {
  const TColor rgb = ColorToRGB(color);
  return 299 * RedOf(rgb) + 587 * GreenOf(rgb) + 114 * BlueOf(rgb) < 140'000;
}

}  // namespace quillbox::chart
