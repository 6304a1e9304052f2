#pragma once

#include "charting/engine/axes/axis.h"

namespace quillbox::chart {

struct AxisLabel {
  double pixel = 0;  // along the axis
  std::string text;  // empty: a tick without a label
  std::string exponent;
  Size size;  // of the text, before it is turned
};

struct AxisLabels {
  std::vector<AxisLabel> labels;
  std::vector<double> minor_pixels;
  double angle = 0;
  Size largest;  // turned
};

// Chooses ticks and texts for the axis as it is stretched now, so that no two labels touch.
// `most_thickness` bounds the room that texts of points may take beside the axis.
AxisLabels ChooseLabels(const TChartAxis& axis, const TextStyle& style, double most_thickness);

inline constexpr double kExponentScale = 0.75;

}  // namespace quillbox::chart
