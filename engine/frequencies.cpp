#include "engine/frequencies.h"

#include <cmath>

#include "platform/base/numbers.h"

namespace quillbox {

double Settled(double frequency) {
  constexpr double kFinest = 1e-9;
  const double whole = std::nearbyint(frequency);
  if (whole == frequency) return frequency;
  return whole + std::nearbyint((frequency - whole) / kFinest) * kFinest;
}

std::string FrequencyText(double frequency) {
  const double settled = Settled(frequency);
  return settled == std::nearbyint(settled) ? FloatToStr(settled) : FixedText(settled, 2);
}

}  // namespace quillbox
