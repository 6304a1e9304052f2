#pragma once

#include "charting/engine/core/shape.h"

namespace quillbox::chart {

class TCustomAxisPanel;

class TChartTitle : public TPlotCustomShape {
  CHART_CLASS
  TChartTitle(ChangeSink* owner, int font_height, TFontStyles style);
  CHART_PART(TChartStrings, Text)
  void SetText(const TStrings& lines) { Text().Assign(lines); }
  void SetText(const std::string& lines) { Text().SetTextStr(lines); }
  CHART_VALUE(bool, AdjustFrame, true)  // else the frame is as wide as the chart
  CHART_VALUE(TAlignment, Alignment, taCenter)

  // Takes its place at the top or the bottom of `room` and returns what is left.
  Rect LayOut(const TCustomAxisPanel& chart, const Rect& room, bool at_top);
  void Draw(Painter& painter) const;

 private:
  std::string shown_;  // broken to the width of the chart
  Rect rect_;
};

}  // namespace quillbox::chart
