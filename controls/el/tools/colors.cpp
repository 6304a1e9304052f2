#include "controls/el/tools/colors.h"

#include <algorithm>

#include "platform/base/numbers.h"

namespace quillbox::el {
namespace {

constexpr int kRgbMax = 255, kHlsMax = 252, kHalf = kHlsMax / 2, kThird = kHlsMax / 3, kSixth = kHlsMax / 6;
constexpr int kNoHue = 2 * kThird;

template <class Function>
TColor EachChannel(TColor color, Function change) {
  return MakeRGB(change(ColorRed(color)), change(ColorGreen(color)), change(ColorBlue(color)));
}

int Share(int amount, int percent) {
  return static_cast<int>(Round(static_cast<long double>(static_cast<float>(percent) / 100) * amount));
}

int RoundedQuotient(int a, int b) { return (a + b / 2) / b; }

int WrappedHue(int hue) { return hue < 0 ? hue + kHlsMax : hue > kHlsMax ? hue - kHlsMax : hue; }

}  // namespace

TColor MakeRGB(int red, int green, int blue) {
  return RGB(std::clamp(red, 0, kRgbMax), std::clamp(green, 0, kRgbMax), std::clamp(blue, 0, kRgbMax));
}

TColor LighterColor(TColor color, int percent) {
  return EachChannel(color, [percent](int c) { return c + Share(kRgbMax - c, percent); });
}

TColor DarkerColor(TColor color, int percent) {
  return EachChannel(color, [percent](int c) { return c - Share(c, percent); });
}

TColor LightenByPercent(TColor color, int percent) {
  return EachChannel(color, [percent](int c) { return c + MulDiv(kRgbMax - c, percent, 100); });
}

TColor ScaleByPercent(TColor color, int percent) {
  return EachChannel(color, [percent](int c) { return MulDiv(c, percent, 100); });
}

Hls RGBToHLS(TColor color) {
  const int red = ColorRed(color), green = ColorGreen(color), blue = ColorBlue(color);
  const int most = std::max({red, green, blue}), least = std::min({red, green, blue});
  const int sum = most + least, delta = most - least;
  const int lightness = RoundedQuotient(sum * kHlsMax, 2 * kRgbMax);
  if (delta == 0) return {kNoHue, lightness, 0};
  const int saturation = RoundedQuotient(delta * kHlsMax, lightness <= kHalf ? sum : 2 * kRgbMax - sum);
  const auto distance = [&](int channel) { return RoundedQuotient((most - channel) * kSixth, delta); };
  const int hue = red == most     ? distance(blue) - distance(green)
                  : green == most ? kThird + distance(red) - distance(blue)
                                  : 2 * kThird + distance(green) - distance(red);
  return {WrappedHue(hue), lightness, saturation};
}

int HueToRGB(int n1, int n2, int hue) {
  hue = WrappedHue(hue);
  if (hue < kSixth) return n1 + RoundedQuotient((n2 - n1) * hue, kSixth);
  if (hue < kHalf) return n2;
  if (hue < 2 * kThird) return n1 + RoundedQuotient((n2 - n1) * (2 * kThird - hue), kSixth);
  return n1;
}

TColor HLSToRGB(Hls hls) {
  const int light = hls.lightness, saturation = hls.saturation;
  if (saturation == 0) {
    const int grey = light * kRgbMax / kHlsMax;
    return MakeRGB(grey, grey, grey);
  }
  const int high = light <= kHalf ? RoundedQuotient(light * (kHlsMax + saturation), kHlsMax)
                                  : light + saturation - RoundedQuotient(light * saturation, kHlsMax);
  const int low = 2 * light - high;
  const auto channel = [&](int hue) { return RoundedQuotient(HueToRGB(low, high, hue) * kRgbMax, kHlsMax); };
  return MakeRGB(channel(hls.hue + kThird), channel(hls.hue), channel(hls.hue - kThird));
}

FrameColors ShadesOf(TColor face) {
  constexpr int kLightest = 239;
  const Hls hls = RGBToHLS(face);
  const int light = hls.lightness;
  if (face == clBtnFace || light == 0) return {.face = face};
  const auto shade = [&](int lightness) {
    return HLSToRGB({hls.hue, std::min(kLightest, lightness), hls.saturation});
  };
  return {shade(light + light / 3), face, shade(light - light / 3), shade(light - light / 2)};
}

}  // namespace quillbox::el
