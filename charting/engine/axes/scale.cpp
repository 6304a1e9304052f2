#include "charting/engine/axes/scale.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "charting/engine/core/formats.h"
#include "platform/base/dates.h"

namespace quillbox::chart {
namespace {
constexpr double kLargest = 1e305;  // differences of values up to here do not overflow
constexpr double kSlack = 1e-9;     // of a step
}  // namespace

void Extent::Include(double value, bool flush) {
  if (!std::isfinite(value)) return;
  if (value <= min) flush_min = flush || (value == min && flush_min);
  if (value >= max) flush_max = flush || (value == max && flush_max);
  min = std::min(min, value);
  max = std::max(max, value);
}

void Extent::Include(const Extent& other) {
  if (other.Empty()) return;
  Include(other.min, other.flush_min);
  Include(other.max, other.flush_max);
}

Extent Extent::Widened(double by, bool flush) const {
  if (Empty()) return *this;
  return std::isfinite(min - by) && std::isfinite(max + by) ? Extent{min - by, max + by, flush, flush} : *this;
}

AxisScale::AxisScale(double low, double high, double low_pixel, double high_pixel, bool logarithmic)
    : low_pixel_(low_pixel), high_pixel_(high_pixel), logarithmic_(logarithmic) {
  low = std::isnan(low) ? 0 : std::clamp(low, -kLargest, kLargest);
  high = std::isnan(high) ? low : std::clamp(high, low, kLargest);
  if (logarithmic) {
    high = high > 0 ? std::log(high) : 1;
    low = low > 0 ? std::log(low) : std::min(0.0, high - std::log(1000));
  }
  const double size = std::max(std::abs(low), std::abs(high));
  if (high - low <= size * 1e-13 || high - low < 1e-290) {
    const double half = size > 1e-290 && (size < 1 || size > 1e6) ? size / 2 : 1;
    low -= half;
    high += half;
  }
  low_ = low;
  high_ = high;
}

AxisScale AxisScale::Padded(double at_low, double at_high) const {
  constexpr double kMostShare = 0.25;
  if (Length() < 1) return *this;
  const double below = std::min(at_low / Length(), kMostShare), above = std::min(at_high / Length(), kMostShare);
  const double whole = (high_ - low_) / (1 - below - above);
  AxisScale padded = *this;
  padded.low_ -= whole * below;
  padded.high_ += whole * above;
  return padded;
}

AxisScale AxisScale::WithPixelOf(double value) const {
  const double middle = low_ + (high_ - low_) / 2, half = value * Length() / 2;
  AxisScale scale = *this;
  if (half > 0 && std::isfinite(middle - half) && std::isfinite(middle + half))
    std::tie(scale.low_, scale.high_) = std::pair(middle - half, middle + half);
  return scale;
}

double AxisScale::Length() const { return std::abs(high_pixel_ - low_pixel_); }

double AxisScale::Value(double linear) const {
  constexpr double kLargestPower = 700;
  return logarithmic_ ? std::exp(std::clamp(linear, -kLargestPower, kLargestPower)) : linear;
}

double AxisScale::ToPixel(double value) const {
  constexpr double kFarthest = 500;  // lengths of the axis
  if (logarithmic_) value = value > 0 ? std::log(value) : low_;
  const double share = (value - low_) / (high_ - low_);
  return low_pixel_ + (high_pixel_ - low_pixel_) * (share > -kFarthest ? std::min(share, kFarthest) : -kFarthest);
}

double AxisScale::ToValue(double pixel) const {
  return Value(Length() > 0 ? low_ + (high_ - low_) * ((pixel - low_pixel_) / (high_pixel_ - low_pixel_)) : low_);
}

double RoundStep(double least) {
  if (!(least > 1e-300)) return 1e-300;
  const double power = std::pow(10, std::floor(std::log10(std::min(least, kLargest))));
  for (const double factor : {1, 2, 5})
    if (factor * power >= least * (1 - kSlack)) return factor * power;
  return 10 * power;
}

double RoundDateStep(double least) {
  for (const double step : DateTimeSteps())
    if (step >= least * (1 - kSlack)) return step;
  const double year = DateTimeSteps().back();
  return year * RoundStep(least / year);
}

std::vector<double> StepsFrom(double origin, double step, double low, double high) {
  std::vector<double> values;
  const double first = std::ceil((low - origin) / step - kSlack);
  for (int i = 0; i < kMostTicks; ++i) {
    const double value = origin + (first + i) * step;
    if (!(value <= high + step * kSlack) || (i > 0 && value <= values.back())) break;
    values.push_back(value);
  }
  return values;
}

std::vector<double> CalendarSteps(double step, double low, double high) {
  constexpr double kHalfMonth = 15, kDaysPerMonth = 30.4, kLongestStep = 3e6;
  if (step < kHalfMonth || step > kLongestStep || !IsValidDate(low) || !IsValidDate(high))
    return StepsFrom(0, step, low, high);
  const int months = std::max(1, static_cast<int>(std::lround(step / kDaysPerMonth)));
  int year = 0, month = 0, day = 0;
  DecodeDate(low, year, month, day);
  std::vector<double> values;
  for (int index = (year * 12 + month - 1) / months * months; values.size() < kMostTicks; index += months) {
    TDateTime first = 0;
    if (index < 12) continue;
    if (!TryEncodeDate(index / 12, index % 12 + 1, 1, first) || first > high) break;
    if (first >= low) values.push_back(first);
    const double middle = first + kHalfMonth;
    if (step == kHalfMonth && middle >= low && middle <= high) values.push_back(middle);
  }
  return values;
}

std::vector<double> PowersBetween(double base, int every, double low, double high) {
  std::vector<double> values = StepsFrom(0, every, std::log(low) / std::log(base), std::log(high) / std::log(base));
  for (double& value : values) value = std::pow(base, value);
  return values;
}

}  // namespace quillbox::chart
