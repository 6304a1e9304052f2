#include "analysis/heat_map/heat_scale.h"

#include <algorithm>
#include <cmath>

#include "platform/base/numbers.h"

namespace quillbox {
namespace {

constexpr double kRounding = 1e-9;  // 7 of 100 cases are 7.000000000000001 per cent

// The strength of a primary colour that rises to 255 over the whole scale, a half or a quarter of it.
unsigned Strength(double value) { return static_cast<unsigned>(std::nearbyint(value)); }
unsigned OverWhole(double x) { return Strength(0.01 * x * 255); }
unsigned OverHalf(double x) { return Strength(0.02 * x * 255); }
unsigned OverQuarter(double x) { return Strength(10.2 * x); }

TColor BlackToYellowToWhite(double x) {
  return x <= 50 ? RGB(OverHalf(x), OverHalf(x), 0) : RGB(255, 255, OverHalf(x - 50));
}

TColor BlackToBlueToWhiteToYellowToRed(double x) {
  if (x <= 25) return RGB(0, 0, OverQuarter(x));
  if (x <= 50) return RGB(OverQuarter(x - 25), OverQuarter(x - 25), 255);
  if (x <= 75) return RGB(255, 255, 255 - OverQuarter(x - 50));
  return RGB(255, 255 - OverQuarter(x - 75), 0);
}

// It jumps in the middle, which sets the upper half apart.
TColor BlueToGreenThenYellowToRed(double x) {
  if (x < 50) return RGB(0, Strength(5.1 * x), 255 - Strength(5.1 * x));
  return RGB(255, 255 - Strength(5.1 * (x - 50)), 0);
}

TColor GreenToBlackToRed(double x) { return x <= 50 ? RGB(0, 255 - OverHalf(x), 0) : RGB(OverHalf(x - 50), 0, 0); }

}  // namespace

std::vector<std::string> HeatSchemeNames() {
  return {"Monochrome (1)", "Monochrome (2)", "Multicolor (1)", "Multicolor (2)", "Multicolor (3)", "Gray scale"};
}

TColor HeatColor(HeatScheme scheme, double x) {
  switch (scheme) {
    case HeatScheme::Monochrome1: return RGB(OverWhole(x), OverWhole(x), 0);
    case HeatScheme::Monochrome2: return BlackToYellowToWhite(x);
    case HeatScheme::Multicolor1: return BlackToBlueToWhiteToYellowToRed(x);
    case HeatScheme::Multicolor2: return BlueToGreenThenYellowToRed(x);
    case HeatScheme::Multicolor3: return GreenToBlackToRed(x);
    case HeatScheme::GrayScale: break;
  }
  return RGB(OverWhole(x), OverWhole(x), OverWhole(x));
}

double HeatScale::MaximumFor(double largest_percent) {
  return largest_percent > 5 ? std::ceil(largest_percent - kRounding) : largest_percent;
}

double HeatScale::ColorFactor() const { return ColorHigh() > ColorLow() ? 100 / (ColorHigh() - ColorLow()) : 0; }

TColor HeatScale::ColorOf(double percent) const {
  const double x = (percent - ColorLow()) * ColorFactor();
  return HeatColor(scheme, x > 0 ? std::min(x, 100.0) : 0);
}

std::u16string HeatScale::LegendLabel(int step) const {
  constexpr double kFineStep = 0.6;
  const double width = static_cast<double>(to - from) / (kLegendSteps - 1);
  const int decimals = (maximum - minimum) * width * 0.01 < kFineStep ? 2 : 1;
  const std::string value = FixedText(ValueAt(from + step * width), decimals) + "%";
  const bool stands_for_less = step == 0 && smallest_percent < ColorLow() - kRounding;
  const bool stands_for_more = step == kLegendSteps - 1 && largest_percent > ColorHigh() + kRounding;
  return (stands_for_less   ? u"\u2264"
          : stands_for_more ? u"\u2265"
                            : u"") +
         std::u16string(value.begin(), value.end());
}

}  // namespace quillbox
