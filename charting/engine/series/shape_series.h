#pragma once

#include "charting/engine/series/series.h"

namespace quillbox::chart {

enum class TChartShapeStyle {
  Rectangle,
  Circle,
  VertLine,
  HorizLine,
  Triangle,
  InvertTriangle,
  Line,
  Diamond,
  Cube,
  Cross,
  DiagCross,
  Star,
  Pyramid,
  InvertPyramid
};
// AxisOrigin: the first corner is a pair of values, the second a size in pixels.
enum class TChartShapeXYStyle { Pixels, Axis, AxisOrigin };
enum class TVertAlign { Top, Center, Bottom };

// One figure with a text, between two corners that are its two points.
class TChartShape : public TChartSeries {
  CHART_CLASS
  explicit TChartShape(TComponent* owner);
  CHART_VALUE(TChartShapeStyle, Style, TChartShapeStyle::Circle)
  CHART_VALUE(TChartShapeXYStyle, XYStyle, TChartShapeXYStyle::Axis)
  CHART_PART(TChartStrings, Text)
  CHART_PART(TPlotFont, Font)
  CHART_VALUE(TAlignment, Alignment, taCenter)
  CHART_VALUE(TVertAlign, VertAlign, TVertAlign::Center)
  CHART_VALUE(bool, RoundRectangle, false)
  CHART_VALUE(bool, Transparent, false)
  CHART_PART(TChartGradient, Gradient)
  double GetX0() const { return Corner(XValues(), 0); }
  double GetY0() const { return Corner(YValues(), 0); }
  double GetX1() const { return Corner(XValues(), 1); }
  double GetY1() const { return Corner(YValues(), 1); }
  void SetX0(double value) { SetCorner(XValues(), 0, value); }
  void SetY0(double value) { SetCorner(YValues(), 0, value); }
  void SetX1(double value) { SetCorner(XValues(), 1, value); }
  void SetY1(double value) { SetCorner(YValues(), 1, value); }

  int NumSampleValues() const override { return 2; }
  bool Accepts(const TChartSeries& other) const override { return &other.Class() == &Class(); }
  bool IsPaged() const override { return false; }
  Extent ExtentOn(Direction direction) const override;
  void Draw(Stage& stage) const override;

 protected:
  void AddSampleValues(int count, RandomGenerator& random) override;

 private:
  static double Corner(const TChartValueList& list, int index) { return index < list.GetCount() ? list[index] : 0; }
  void SetCorner(TChartValueList& list, int index, double value);
  void DrawFigure(Stage& stage, Point from, Point to) const;
  void DrawText(Stage& stage, const Rect& rect) const;
};

class TCalendarCell : public TPlotCustomShape {
  CHART_CLASS
  TCalendarCell(ChangeSink* owner, TColor ground, TColor text, TFontStyles style = 0);
  CHART_VALUE(bool, UpperCase, false)
};

// The month of Date, whose day stands out. Marks stand on the days that are its points' X values.
class TCalendarSeries : public TChartSeries {
  CHART_CLASS
  explicit TCalendarSeries(TComponent* owner);
  CHART_RANGE(double, Date, 1, 1, 2'900'000)
  CHART_PART(TCalendarCell, Months, kWallColor, kTextColor, fsBold)
  CHART_PART(TCalendarCell, WeekDays, clWhite, kAxisColor)
  CHART_PART(TCalendarCell, Days, clWhite, kTextColor)
  CHART_PART(TCalendarCell, Sunday, kWallColor, DefaultPaletteColor(5))
  CHART_PART(TCalendarCell, Trailing, clWhite, kFrameColor)
  CHART_PART(TCalendarCell, Today, DefaultPaletteColor(0), clWhite, fsBold)
  CHART_VALUE(bool, PreviousButtonVisible, true)
  CHART_VALUE(bool, NextButtonVisible, true)
  void PreviousMonth();
  void NextMonth();

  int NumSampleValues() const override { return 1; }
  bool UsesAxes() const override { return false; }
  void Prepare(const Projection& view) override { room_ = OwnShareOf(view.Plot()); }
  void Draw(Stage& stage) const override;
  bool Press(Point p) override;
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;

 protected:
  void AddSampleValues(int count, RandomGenerator& random) override;

 private:
  int HeadRows() const { return Months().GetVisible() + WeekDays().GetVisible(); }
  Rect Cell(int row, int column, int columns = 1) const;
  int FirstShownDay() const;
  const TCalendarCell& LookOf(int day) const;
  void DrawMonth(Painter& painter) const;
  Rect room_;
};

}  // namespace quillbox::chart
