#pragma once

#include <limits>
#include <vector>

// From values to pixels, and the choice of ticks. Nothing here knows a chart.
namespace quillbox::chart {

// The values that something needs of an axis. A flush end, like the foot of bars, wants no air beyond it.
struct Extent {
  double min = std::numeric_limits<double>::infinity();
  double max = -std::numeric_limits<double>::infinity();
  bool flush_min = false, flush_max = false;

  bool Empty() const { return !(min <= max); }
  void Include(double value, bool flush = false);  // passes over what is not finite
  void Include(const Extent& other);
  Extent Widened(double by, bool flush) const;
  Extent Flush() const { return Widened(0, true); }
};

class AxisScale {
 public:
  AxisScale() = default;
  // Takes any two numbers and makes a range of them that has a width.
  AxisScale(double low, double high, double low_pixel, double high_pixel, bool logarithmic);
  // With so many pixels free between each bound and its end of the axis.
  AxisScale Padded(double at_low, double at_high) const;
  // About the same middle.
  AxisScale WithPixelOf(double value) const;
  double ValueOfPixel() const { return Length() > 0 ? (high_ - low_) / Length() : 0; }  // not on a logarithmic one

  double ToPixel(double value) const;  // finite and bounded, whatever the value
  double ToValue(double pixel) const;
  double Low() const { return Value(low_); }
  double High() const { return Value(high_); }
  double LowPixel() const { return low_pixel_; }
  double HighPixel() const { return high_pixel_; }
  double Length() const;
  bool Logarithmic() const { return logarithmic_; }

 private:
  double Value(double linear) const;
  double low_ = 0, high_ = 1;  // logarithms on a logarithmic scale
  double low_pixel_ = 0, high_pixel_ = 1;
  bool logarithmic_ = false;
};

inline constexpr int kMostTicks = 1000;

// The least of 1, 2 and 5 times a power of ten that is not below `least`.
double RoundStep(double least);
// The same among the standard date steps, then in years.
double RoundDateStep(double least);

// Each gives at most kMostTicks values from `low` to `high`.
std::vector<double> StepsFrom(double origin, double step, double low, double high);
std::vector<double> CalendarSteps(double step, double low, double high);  // months begin on their first day
std::vector<double> PowersBetween(double base, int every, double low, double high);

}  // namespace quillbox::chart
