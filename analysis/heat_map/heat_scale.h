#pragma once

#include <string>
#include <vector>

#include "platform/base/colors.h"

namespace quillbox {

// In the order of their list.
enum class HeatScheme { Monochrome1, Monochrome2, Multicolor1, Multicolor2, Multicolor3, GrayScale };
std::vector<std::string> HeatSchemeNames();

TColor HeatColor(HeatScheme scheme, double x);  // x from 0 to 100

// Which colour a percentage gets, and the legend that says so.
struct HeatScale {
  static constexpr int kLegendSteps = 11;

  // Where the scale ends at first: above 5 at the next whole number.
  static double MaximumFor(double largest_percent);

  double ColorLow() const { return ValueAt(from); }  // takes the first colour of the scheme
  double ColorHigh() const { return ValueAt(to); }   // takes the last
  double ColorFactor() const;                        // 0 when they are the same
  TColor ColorOf(double percent) const;
  std::u16string LegendLabel(int step) const;  // a value, or a limit with the sign of what lies beyond it
  TColor LegendColor(int step) const { return HeatColor(scheme, 100.0 * step / (kLegendSteps - 1)); }

  HeatScheme scheme = HeatScheme::Monochrome1;
  double minimum = 0, maximum = 0;
  int from = 0, to = 100;  // the part of the scale over which the colours run, in per cent
  double smallest_percent = 0, largest_percent = 0;  // of the map

 private:
  double ValueAt(double position) const { return (maximum - minimum) * position * 0.01 + minimum; }
};

}  // namespace quillbox
