#pragma once

#include "charting/engine/core/attributes.h"
#include "charting/engine/drawing/stage.h"

namespace quillbox::chart {

class TCustomChart;

class TChartWall : public TChartPart {
  CHART_CLASS
  enum class Side { Left, Right, Bottom, Back };
  TChartWall(TCustomChart* chart, Side side);
  TCustomChart* ParentChart() const { return chart_; }
  CHART_VALUE(bool, Visible, true)
  CHART_VALUE(TColor, Color, kWallColor)
  CHART_RANGE(int, Size, 0, 0, 100)
  CHART_VALUE(bool, Transparent, false)
  CHART_VALUE(bool, Dark3D, true)
  CHART_PART(TChartPen, Pen, kFrameColor)
  CHART_PART(TChartBrush, Brush)
  CHART_PART(TChartGradient, Gradient)
  TChartPen& GetPen() { return Pen(); }

  // A left or back wall that would hide the points goes to the opposite side. A right or bottom wall
  // stays where it is and lets them shine through.
  bool HidesPoints(const Projection& view) const;
  void Draw(Stage& stage) const;

 private:
  TCustomChart* chart_;
  Side side_;
};

}  // namespace quillbox::chart
