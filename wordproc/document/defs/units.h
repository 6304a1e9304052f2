#pragma once

#include <algorithm>
#include <cstdint>

namespace quillbox::wp {

// Documents measure in twips.
inline constexpr int kTwipsPerInch = 1440;
inline constexpr int kTwipsPerPoint = 20;
inline constexpr double kTwipsPerCm = 566.929;
inline constexpr int kScreenPixelsPerInch = 96;
inline constexpr int kPointsPerInch = 72;

int CmToTwips(double cm);
int InchToTwips(double inches);
constexpr double TwipsToCm(int twips) { return twips / kTwipsPerCm; }

// Indents and spacings stay within the 16 bits that the file formats allow.
constexpr int ClampTwips(std::int64_t twips) {
  return static_cast<int>(std::clamp<std::int64_t>(twips, INT16_MIN, INT16_MAX));
}

// Between screen pixels and the units in which the text is laid out.
struct Measures {
  bool UseRefResolution = false;
  int RefResolution = kTwipsPerInch;
  int ScreenResolution = kScreenPixelsPerInch;
  int Zooming = 100;  // percent
  bool ZoomOff = false;

  int ScreenToDoc(int pixels) const;
  int DocToScreen(int units) const;
};

}  // namespace quillbox::wp
