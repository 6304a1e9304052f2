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
  // Of the names of points, where they stand too close for their font:
  double text_scale = 1;      // they are that much smaller
  int left_out = 0;           // that have no room even so
  double missing_length = 0;  // so much longer, the axis had room for all of them in their font
};

// Chooses ticks and texts for the axis as it is stretched now, so that no two labels touch.
// `most_thickness` bounds the room that texts of points may take beside the axis; a turned axis is seen shorter,
// by `foreshortening`.
AxisLabels ChooseLabels(const TChartAxis& axis, const TextStyle& style, double most_thickness,
                        double foreshortening = 1);

inline constexpr double kExponentScale = 0.75;

}  // namespace quillbox::chart
