#pragma once

#include "charting/engine/axes/scale.h"
#include "charting/engine/core/attributes.h"

namespace quillbox::chart {

class TCustomAxisPanel;
class TChartSeries;

enum class Direction { X, Y, Z };
enum class TAxisLabelStyle { Auto, None, Value, Mark, Text };
enum class TAxisLabelAlign { Default, Opposite };

class TChartAxisTitle : public TChartPart {
  CHART_CLASS
  using TChartPart::TChartPart;
  CHART_VALUE(std::string, Caption, "")  // lines parted by CR
  CHART_RANGE(int, Angle, 0, 0, 360)
  CHART_VALUE(bool, Visible, true)
  CHART_PART(TPlotFont, Font)
};

class TChartAxis : public TCollectionItem, public ChangeSink {
  CHART_CLASS
  enum class Place { Left, Right, Top, Bottom, Depth };
  TChartAxis(TCustomAxisPanel& chart, Place place);
  explicit TChartAxis(TCollection* custom_axes);  // of a chart, which owns it; free it with delete
  ~TChartAxis() override;
  void Assign(const TPersistent& source) override;
  void Changed() override;
  TCustomAxisPanel* ParentChart() const { return chart_; }
  bool IsDepthAxis() const { return depth_; }
  bool IsCustom() const { return Collection() != nullptr; }
  Direction GetDirection() const { return depth_ ? Direction::Z : GetHorizontal() ? Direction::X : Direction::Y; }

  // ---- Range. An automatic bound is that of the series as they are now, painted or not. ----
  bool GetAutomatic() const { return minimum_.automatic && maximum_.automatic; }
  void SetAutomatic(bool on);
  bool GetAutomaticMinimum() const { return minimum_.automatic; }
  void SetAutomaticMinimum(bool on);  // switched off, the bound stays where it is
  bool GetAutomaticMaximum() const { return maximum_.automatic; }
  void SetAutomaticMaximum(bool on);
  double GetMinimum() const;
  void SetMinimum(double value);  // raises AxisException above the maximum; does not end "automatic"
  double GetMaximum() const;
  void SetMaximum(double value);
  void SetMinMax(double minimum, double maximum);  // in either order; both become fixed
  void RecalcAutoMinMax();
  bool GetLogarithmic() const { return logarithmic_; }
  void SetLogarithmic(bool on);  // raises AxisException when the range is not positive
  CHART_RANGE(int, LogarithmicBase, 10, 2, 100)
  CHART_RANGE(double, Increment, 0, 0, 1e300)  // 0: automatic
  CHART_VALUE(bool, ExactDateTime, true)
  CHART_VALUE(bool, Inverted, false)
  bool IsDateTimeAxis() const;

  // ---- Place ----
  CHART_VALUE(bool, Visible, true)
  CHART_VALUE(bool, Horizontal, false)
  CHART_VALUE(bool, OtherSide, false)
  CHART_RANGE(double, StartPosition, 0, 0, 100)  // percent of the plot, from its left or top
  CHART_RANGE(double, EndPosition, 100, 0, 100)
  CHART_RANGE(double, PositionPercent, 0, -100, 100)  // how far into the plot

  // ---- Texts ----
  CHART_PART(TChartAxisTitle, Title)
  CHART_RANGE(int, TitleSize, 0, 0, 1000)  // pixels more than the title needs
  CHART_VALUE(bool, Labels, true)
  CHART_VALUE(TAxisLabelStyle, LabelStyle, TAxisLabelStyle::Auto)
  CHART_VALUE(bool, LabelsOnAxis, true)  // at its very ends too
  CHART_VALUE(bool, RoundFirstLabel, true)
  CHART_RANGE(int, LabelsAngle, 0, 0, 360)
  CHART_RANGE(int, LabelsSeparation, 10, 0, 100)
  CHART_RANGE(int, LabelsSize, 0, 0, 1000)  // 0: as they need
  CHART_VALUE(bool, LabelsMultiLine, false)
  CHART_VALUE(bool, LabelsExponent, false)
  CHART_VALUE(TAxisLabelAlign, LabelsAlign, TAxisLabelAlign::Default)
  CHART_PART(TPlotFont, LabelsFont)
  CHART_VALUE(std::string, AxisValuesFormat, "#,##0.###")
  CHART_VALUE(std::string, DateTimeFormat, "")

  // ---- Lines ----
  CHART_RANGE(int, TickLength, 4, 0, 1000)
  CHART_RANGE(int, TickInnerLength, 0, 0, 1000)
  CHART_VALUE(bool, TickOnLabelsOnly, true)
  CHART_VALUE(bool, GridCentered, false)
  CHART_RANGE(int, MinorTickLength, 2, 0, 1000)
  CHART_RANGE(int, MinorTickCount, 1, 0, 1000)
  CHART_PART(TChartPen, Axis, kAxisColor)
  CHART_PART(TChartPen, Grid, kGridColor)
  CHART_PART(TChartPen, Ticks, kAxisColor)
  CHART_PART(TChartPen, TicksInner, kAxisColor)
  CHART_PART(TChartPen, MinorTicks, kAxisColor)
  CHART_PART(TChartPen, MinorGrid, kGridColor, kHidden)

  // ---- On the screen; valid without a paint ----
  const AxisScale& Scale() const;
  int CalcPosValue(double value) const { return ToPixel(Scale().ToPixel(value)); }
  double CalcPosPoint(int pixel) const { return Scale().ToValue(pixel); }
  void Scroll(double pixels);  // what is shown moves by so much

  // ---- For the chart's layout ----
  std::vector<TChartSeries*> BoundSeries() const;  // the active ones that it measures
  void Stretch(const Rect& plot, double depth);
  void SetPixelOf(double value) { scale_ = scale_.WithPixelOf(value); }
  void TakeScaleOf(const TChartAxis& other) { scale_ = other.scale_; }
  const AxisScale& CurrentScale() const { return scale_; }
  struct Bound {
    bool automatic = true;
    bool given = false;  // a value was set while it was automatic: it counts once that ends
    double value = 0;
  };
  std::pair<Bound, Bound> SaveRange() const { return {minimum_, maximum_}; }
  void RestoreRange(const std::pair<Bound, Bound>& range);

 private:
  Extent SeriesExtent() const;
  void SetBoundAutomatic(Bound& bound, bool on, double current);
  TCustomAxisPanel* chart_ = nullptr;
  bool depth_ = false, logarithmic_ = false;
  Bound minimum_, maximum_;
  AxisScale scale_;
};

class TChartCustomAxes : public TCollection {
 public:
  explicit TChartCustomAxes(TCustomAxisPanel* chart);
  TChartAxis* Add() { return static_cast<TChartAxis*>(TCollection::Add()); }
  TChartAxis* Items(int index) const { return static_cast<TChartAxis*>(TCollection::Items(index)); }
};

}  // namespace quillbox::chart
