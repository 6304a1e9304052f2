#pragma once

#include "charting/engine/series/line_series.h"

// Series whose points are ranges: of prices, between two lines, or of a sample.
namespace quillbox::chart {

// Y is the close. Drawn as the line of the closes over a band from the lows to the highs.
class TOHLCSeries : public TCustomSeries {
  CHART_CLASS
  explicit TOHLCSeries(TComponent* owner);
  CHART_PART(TChartValueList, OpenValues, "Open")
  CHART_PART(TChartValueList, HighValues, "High")
  CHART_PART(TChartValueList, LowValues, "Low")
  int AddOHLC(double date, double open, double high, double low, double close);
  int NumSampleValues() const override { return 12; }
  Extent ExtentOn(Direction direction) const override;
  void Draw(Stage& stage) const override;

 protected:
  void AddSampleValues(int count, RandomGenerator& random) override;
  void CompleteCopiedPoint(const TChartSeries& source, int index) override;
};

enum class TCandleStyle { Stick, Bar, OpenClose };

class TCandleSeries : public TOHLCSeries {
  CHART_CLASS
  using TOHLCSeries::TOHLCSeries;
  CHART_VALUE(TCandleStyle, CandleStyle, TCandleStyle::Stick)
  CHART_RANGE(int, CandleWidth, 8, 0, 100)
  CHART_VALUE(bool, ShowOpenTick, true)
  CHART_VALUE(bool, ShowCloseTick, true)
  CHART_VALUE(bool, Draw3D, true)
  CHART_VALUE(bool, Dark3D, true)
  CHART_VALUE(TColor, UpCloseColor, clWhite)
  CHART_VALUE(TColor, DownCloseColor, DefaultPaletteColor(5))
  Insets Room() const override;
  void Draw(Stage& stage) const override;
  void DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const override;

 protected:
  virtual void DrawCandle(Stage& stage, int index) const;
};

// Wide candles with their four values written beside them.
class TBigCandleSeries : public TCandleSeries {
  CHART_CLASS
  explicit TBigCandleSeries(TComponent* owner);
  int NumSampleValues() const override { return 3; }
  Insets Room() const override;

 protected:
  void DrawCandle(Stage& stage, int index) const override;
};

// Y is the high line. HighBrush fills where it lies above the low one, LowBrush where it lies below.
class THighLowSeries : public TChartSeries {
  CHART_CLASS
  explicit THighLowSeries(TComponent* owner);
  CHART_PART(TChartValueList, LowValues, "Low")
  CHART_PART(TChartPen, HighPen, clDefault, true, 2)
  CHART_PART(TChartPen, LowPen, clDefault, true, 2)
  CHART_PART(TChartBrush, HighBrush)
  CHART_PART(TChartBrush, LowBrush)
  int AddHighLow(double x, double high, double low, const std::string& label = {}, TColor color = clDefault);
  int NumSampleValues() const override { return 10; }
  Extent ExtentOn(Direction direction) const override;
  void Draw(Stage& stage) const override;

 protected:
  void AddSampleValues(int count, RandomGenerator& random) override;

 private:
  void DrawStretch(Stage& stage, int index) const;  // from the point before
};

// All its main values are one sample, drawn as a box with whiskers at Position. The pointer is the box.
class TCustomBoxSeries : public TChartSeries {
  CHART_CLASS
  explicit TCustomBoxSeries(TComponent* owner) : TChartSeries(owner) {}
  CHART_VALUE(double, Position, 0)                 // boxes with the same one stand side by side
  CHART_RANGE(double, WhiskerLength, 1.5, 0, 1e6)  // in lengths of the box; beyond twice that, outliers are extreme
  CHART_PART(TSeriesPointer, Pointer, true, psRectangle, 18)
  CHART_PART(TSeriesPointer, MildOut, true, psCircle, 3)
  CHART_PART(TSeriesPointer, ExtrOut, true, psStar, 4)
  CHART_PART(TChartPen, MedianPen, clDefault, true, 2)
  CHART_PART(TChartPen, WhiskerPen, kAxisColor)

  struct Summary {
    double low_whisker = 0, first_quartile = 0, median = 0, third_quartile = 0, high_whisker = 0;
  };
  std::optional<Summary> Summarize() const;  // quartiles lie between the ordered values

  int NumSampleValues() const override { return 40; }
  bool IsPaged() const override { return false; }
  bool SharesLayerWith(const TChartSeries& other) const override { return &other.Class() == &Class(); }
  bool LabelsAxis(Direction direction) const override { return false; }
  bool CountsAlong(Direction direction) const override { return direction == SecondaryDirection(); }
  Extent ExtentOn(Direction direction) const override;
  Insets Room() const override;
  void Prepare(const Projection& view) override;
  void Draw(Stage& stage) const override;
  Point3 PlaceOf(int index) const override { return At(MainValueList()[index]); }
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;

 protected:
  void AddSampleValues(int count, RandomGenerator& random) override;

 private:
  double ShownPosition() const;
  Point3 At(double value) const;
  void DrawBox(Stage& stage, const Summary& summary) const;
  double place_ = 0;  // in pixels
  std::optional<Summary> summary_;
};

class TBoxSeries : public TCustomBoxSeries {
  CHART_CLASS
  using TCustomBoxSeries::TCustomBoxSeries;
};

class THorizBoxSeries : public TCustomBoxSeries {
  CHART_CLASS
  using TCustomBoxSeries::TCustomBoxSeries;
  bool IsHorizontal() const override { return true; }
};

}  // namespace quillbox::chart
