#pragma once

#include "charting/engine/series/bar_series.h"

// Bars that float, are joined, bear pictures or errors, or stand without gaps.
namespace quillbox::chart {

// Each bar begins at a value of its own.
class TBar3DSeries : public TBarSeries {
  CHART_CLASS
  using TBarSeries::TBarSeries;
  CHART_PART(TChartValueList, OffsetValues, "Offset")
  int AddBar(double x, double y, double offset, const std::string& label = {}, TColor color = clDefault);
  Extent ExtentOn(Direction direction) const override;

 protected:
  double FootValue(int index) const override;
  void AddSampleValues(int count, RandomGenerator& random) override;
};

class TBarJoinSeries : public TBarSeries {
  CHART_CLASS
  explicit TBarJoinSeries(TComponent* owner);
  CHART_PART(TChartPen, JoinPen, kAxisColor)
  void Draw(Stage& stage) const override;
};

// Until it is given a picture, its bars are piles of coins.
class TImageBarSeries : public TBarSeries {
  CHART_CLASS
  using TBarSeries::TBarSeries;
  CHART_PART(TChartPicture, Image)
  CHART_VALUE(bool, ImageTiled, false)

 protected:
  void DrawBar(Stage& stage, int index, const Bar& bar) const override;
};

enum class TErrorSeriesStyle { Left, Right, LeftRight, Top, Bottom, TopBottom };
enum class TErrorWidthUnit { Percent, Pixels };

class TCustomErrorSeries : public TBarSeries {
  CHART_CLASS
  using TBarSeries::TBarSeries;
  CHART_PART(TChartValueList, ErrorValues, "StdError")
  CHART_PART(TChartPen, ErrorPen)
  CHART_VALUE(TErrorSeriesStyle, ErrorStyle, TErrorSeriesStyle::TopBottom)
  CHART_RANGE(int, ErrorWidth, 40, 0, 100)  // of the caps; in percent, of a bar
  CHART_VALUE(TErrorWidthUnit, ErrorWidthUnits, TErrorWidthUnit::Percent)
  int AddErrorBar(double x, double y, double error, const std::string& label = {}, TColor color = clDefault);
  Extent ExtentOn(Direction direction) const override;
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;

 protected:
  void DrawError(Stage& stage, int index, const Bar& bar, const Stroke& stroke) const;
  void AddSampleValues(int count, RandomGenerator& random) override;

 private:
  bool Sideways() const { return GetErrorStyle() <= TErrorSeriesStyle::LeftRight; }
  std::vector<double> Signs() const;
};

// A dot with whiskers.
class TErrorSeries : public TCustomErrorSeries {
  CHART_CLASS
  explicit TErrorSeries(TComponent* owner);
  void DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const override;

 protected:
  void DrawBar(Stage& stage, int index, const Bar& bar) const override;
  void SeriesColorChanged(TColor old) override { LetPenFollow(ErrorPen(), old); }
};

class TErrorBarSeries : public TCustomErrorSeries {
  CHART_CLASS
  using TCustomErrorSeries::TCustomErrorSeries;

 protected:
  void DrawBar(Stage& stage, int index, const Bar& bar) const override;
};

// Pen draws its outline, LinesPen what parts its classes.
class THistogramSeries : public TCustomBarSeries {
  CHART_CLASS
  explicit THistogramSeries(TComponent* owner);
  CHART_PART(TChartPen, LinesPen, clWhite)
  CHART_RANGE(int, Transparency, 0, 0, 100)
  int NumSampleValues() const override { return 12; }

 protected:
  void DrawBar(Stage& stage, int index, const Bar& bar) const override;
  void AddSampleValues(int count, RandomGenerator& random) override;
};

// Thin sticks in its Pen, whose colour follows that of the series.
class TVolumeSeries : public TCustomBarSeries {
  CHART_CLASS
  explicit TVolumeSeries(TComponent* owner);
  int NumSampleValues() const override { return 30; }
  void DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const override;

 protected:
  void DrawBar(Stage& stage, int index, const Bar& bar) const override;
  void SeriesColorChanged(TColor old) override { LetPenFollow(Pen(), old); }
};

}  // namespace quillbox::chart
