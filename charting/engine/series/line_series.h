#pragma once

#include "charting/engine/drawing/stamps.h"
#include "charting/engine/series/pointer.h"
#include "charting/engine/series/stacking.h"

namespace quillbox::chart {

enum class TCustomSeriesStack { None, Overlap, Stack, Stack100 };

// Points with a sign each, and perhaps a line through them.
class TCustomSeries : public TChartSeries {
  CHART_CLASS
  explicit TCustomSeries(TComponent* owner) : TChartSeries(owner) {}
  CHART_PART(TChartPen, LinePen, clDefault, true, 2)  // its colour follows that of the series
  CHART_PART(TSeriesPointer, Pointer, kHidden)
  CHART_VALUE(TCustomSeriesStack, Stacked, TCustomSeriesStack::None)  // Overlap: one layer in 3-D
  CHART_VALUE(bool, ClickableLine, true)

  bool SharesLayerWith(const TChartSeries& other) const override;
  Extent ExtentOn(Direction direction) const override;
  Insets Room() const override;
  void Prepare(const Projection& view) override { stack_ = MakeStack(); }
  void Draw(Stage& stage) const override { DrawPointers(stage); }
  Point3 PlaceOf(int index) const override;
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;
  void DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const override;

 protected:
  // A stretch of the line in one colour, without gaps.
  struct Run {
    std::vector<Point> points;
    std::vector<int> indexes;
    TColor color = clDefault;
  };
  std::vector<Run> Runs(bool thinned) const;  // thinned: no more than four points in a column of pixels
  void DrawFlatRun(Stage& stage, const Run& run, const Stroke& stroke, double z) const;
  Stroke LineStroke(TColor point_color) const;
  virtual void DrawPointer(Stage& stage, int index, Point3 place) const;
  virtual bool PointersLookAlike() const { return true; }  // but for their colour
  virtual double PointerHalfDepth() const { return 0; }
  void DrawPointers(Stage& stage) const;
  void SeriesColorChanged(TColor old) override;
  double MarkWhole(int index) const override {
    return stack_.Whole(index).value_or(TChartSeries::MarkWhole(index));
  }
  const Stack& Levels() const { return stack_; }

 private:
  Stack MakeStack() const;
  std::shared_ptr<Stamps> MakeStamps(Stage& stage) const;  // null where each sign is drawn by itself
  Stack stack_{*this};
};

class TLineSeries : public TCustomSeries {
  CHART_CLASS
  using TCustomSeries::TCustomSeries;
  CHART_VALUE(bool, Stairs, false)
  CHART_VALUE(bool, InvertedStairs, false)
  CHART_VALUE(bool, Dark3D, true)
  CHART_RANGE(int, LineHeight, 0, 0, 100)  // the thickness of its band in 3-D
  CHART_PART(TChartPen, OutLine, kTextColor, kHidden)
  void Draw(Stage& stage) const override;

 protected:
  void AddStairs(Run& run) const;

 private:
  void DrawBand(Stage& stage, const Run& run) const;
};

class THorizLineSeries : public TLineSeries {
  CHART_CLASS
  using TLineSeries::TLineSeries;
  bool IsHorizontal() const override { return true; }
};

// A smooth curve through the points.
class TBezierSeries : public TCustomSeries {
  CHART_CLASS
  explicit TBezierSeries(TComponent* owner);
  void Draw(Stage& stage) const override;
};

// A thin line in one colour and nothing else, for very many points.
class TFastLineSeries : public TCustomSeries {
  CHART_CLASS
  explicit TFastLineSeries(TComponent* owner);
  CHART_VALUE(bool, DrawAllPoints, true)  // else only the first in each column of pixels
  void Draw(Stage& stage) const override;
  void PrepareForGallery(bool enabled) override;
};

enum class TMultiArea { None, Stacked, Stacked100 };

class TAreaSeries : public TLineSeries {
  CHART_CLASS
  explicit TAreaSeries(TComponent* owner);
  TMultiArea GetMultiArea() const;
  void SetMultiArea(TMultiArea multi);
  CHART_PART(TChartPen, AreaLinesPen, clDefault, kHidden)
  CHART_VALUE(TColor, AreaColor, clDefault)
  CHART_VALUE(bool, UseYOrigin, false)  // else it reaches down to the axis
  CHART_VALUE(double, YOrigin, 0)
  Extent ExtentOn(Direction direction) const override;
  void Draw(Stage& stage) const override;
  void DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const override;

 private:
  double FootOf(int index) const;
  void DrawArea(Stage& stage, const Run& top, const Run& foot) const;
};

}  // namespace quillbox::chart
