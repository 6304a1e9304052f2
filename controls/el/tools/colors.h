#pragma once

#include "platform/base/colors.h"

// System colours are resolved first. Channels stay between 0 and 255 whatever the percentage.
namespace quillbox::el {

inline TColor ResolveSystemColor(TColor color) { return ColorToRGB(color); }
inline int ColorRed(TColor color) { return RedOf(ColorToRGB(color)); }
inline int ColorGreen(TColor color) { return GreenOf(ColorToRGB(color)); }
inline int ColorBlue(TColor color) { return BlueOf(ColorToRGB(color)); }
TColor MakeRGB(int red, int green, int blue);

TColor LighterColor(TColor color, int percent);  // these two round halves to even,
TColor DarkerColor(TColor color, int percent);
TColor LightenByPercent(TColor color, int percent);  // these away from zero
TColor ScaleByPercent(TColor color, int percent);

struct Hls {  // each from 0 to 252
  int hue = 0, lightness = 0, saturation = 0;
  friend bool operator==(const Hls&, const Hls&) = default;
};
Hls RGBToHLS(TColor color);
TColor HLSToRGB(Hls hls);
int HueToRGB(int n1, int n2, int hue);

// The colours of a button's frame.
struct FrameColors {
  TColor highlight = clBtnHighlight, face = clBtnFace, shadow = clBtnShadow, dark = cl3DDkShadow;
};
FrameColors ShadesOf(TColor face);

}  // namespace quillbox::el
