#pragma once

#include "charting/engine/tools/tool.h"

// Tools that stand at the values of an axis; without one they do nothing.
namespace quillbox::chart {

class TColorLineTool : public TPlotCustomToolAxis {
  CHART_CLASS
  using TPlotCustomToolAxis::TPlotCustomToolAxis;
  CHART_VALUE(double, Value, 0)
  CHART_VALUE(bool, AllowDrag, true)
  CHART_VALUE(bool, DragRepaint, false)  // else the value changes when the button is released
  CHART_VALUE(bool, NoLimitDrag, false)  // beyond the ends of the axis
  void DrawOver(Stage& stage) override;
  void DrawOverlay(Stage& stage) override;
  bool Mouse(const ToolMouseEvent& event) override;
  TCursor CursorAt(Point p) override;

 private:
  void DrawAt(Stage& stage, double value) const;
  bool IsAt(Point p) const;
  std::optional<double> dragged_to_;
  double grasped_at_ = 0;  // pixels between the pointer and the line's place on its axis
};

class TColorBandTool : public TPlotCustomToolAxis {
  CHART_CLASS
  explicit TColorBandTool(TComponent* owner);
  CHART_VALUE(double, StartValue, 0)
  CHART_VALUE(double, EndValue, 0)
  CHART_VALUE(TColor, Color, DefaultPaletteColor(6))
  CHART_RANGE(int, Transparency, 55, 0, 100)
  CHART_VALUE(bool, DrawBehind, true)
  CHART_PART(TChartGradient, Gradient)
  void DrawBehind(Stage& stage) override;
  void DrawOver(Stage& stage) override;

 private:
  void DrawBand(Stage& stage, double z) const;
};

enum class TAxisArrowToolPosition { Start, End, Both };

// Arrows at the ends of an axis, which scroll it when they are clicked.
class TAxisArrowTool : public TPlotCustomToolAxis {
  CHART_CLASS
  using TPlotCustomToolAxis::TPlotCustomToolAxis;
  CHART_RANGE(int, Length, 16, 0, 100)
  CHART_VALUE(TAxisArrowToolPosition, Position, TAxisArrowToolPosition::Both)
  CHART_RANGE(int, ScrollPercent, 10, 1, 100)
  CHART_VALUE(bool, ScrollInverted, false)
  void DrawOver(Stage& stage) override;
  bool Mouse(const ToolMouseEvent& event) override;
  TCursor CursorAt(Point p) override { return EndAt(p) != 0 ? crHandPoint : crDefault; }

 private:
  std::vector<Point> Arrow(int end) const;  // -1 at the minimum, 1 at the maximum; empty when it has none
  int EndAt(Point p) const;
};

enum class TAnnotationPosition { LeftTop, LeftBottom, RightTop, RightBottom };

// A text in a corner of the chart, or where its shape says.
class TAnnotationTool : public TPlotCustomTool {
  CHART_CLASS
  using TPlotCustomTool::TPlotCustomTool;
  CHART_VALUE(std::string, Text, "")  // lines parted by CR
  CHART_VALUE(TAnnotationPosition, Position, TAnnotationPosition::LeftTop)
  CHART_PART(TPlotCustomShape, Shape)
  void DrawOver(Stage& stage) override;

 protected:
  virtual std::string ShownText() const { return GetText(); }
};

// In its text the first "%d" stands for the page, the second for the number of pages.
class TPageNumTool : public TAnnotationTool {
  CHART_CLASS
  explicit TPageNumTool(TComponent* owner);

 protected:
  std::string ShownText() const override;
};

// The left button turns the 3-D view.
class TRotateTool : public TPlotCustomTool {
  CHART_CLASS
  using TPlotCustomTool::TPlotCustomTool;
  bool Mouse(const ToolMouseEvent& event) override;

 private:
  std::optional<Point> pressed_at_;
  TPoint angles_at_press_;
};

}  // namespace quillbox::chart
