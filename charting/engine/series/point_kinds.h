#pragma once

#include "charting/engine/series/point_series.h"

// Points that say more than where they are.
namespace quillbox::chart {

class TBubbleSeries : public TPointSeries {
  CHART_CLASS
  explicit TBubbleSeries(TComponent* owner);
  CHART_PART(TChartValueList, RadiusValues, "Radius")  // in the units of Y
  int AddBubble(double x, double y, double radius, const std::string& label = {}, TColor color = clDefault);
  int NumSampleValues() const override { return 8; }
  Extent ExtentOn(Direction direction) const override;
  Insets Room() const override;
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;

 protected:
  void DrawPointer(Stage& stage, int index, Point3 place) const override;
  bool PointersLookAlike() const override { return false; }
  void AddSampleValues(int count, RandomGenerator& random) override;

 private:
  double RadiusOf(int index) const;  // in pixels
};

// With lines from each point to both axes.
class TMyPointSeries : public TPointSeries {
  CHART_CLASS
  using TPointSeries::TPointSeries;
  CHART_PART(TChartPen, LinesPen)
  void Draw(Stage& stage) const override;
};

// The pointer is a badge that bears a picture.
class TCustomImagePointSeries : public TPointSeries {
  CHART_CLASS
  explicit TCustomImagePointSeries(TComponent* owner);
  CHART_PART(TChartPicture, ImagePoint)

 protected:
  void DrawPointer(Stage& stage, int index, Point3 place) const override;
  bool PointersLookAlike() const override { return false; }
  virtual std::vector<Point> Emblem(int index, const Rect& rect) const = 0;  // without a picture
};

class TImagePointSeries : public TCustomImagePointSeries {
  CHART_CLASS
  using TCustomImagePointSeries::TCustomImagePointSeries;

 protected:
  std::vector<Point> Emblem(int index, const Rect& rect) const override;
};

// Shows whether each value has risen, fallen or stayed.
class TDeltaPointSeries : public TCustomImagePointSeries {
  CHART_CLASS
  using TCustomImagePointSeries::TCustomImagePointSeries;

 protected:
  std::vector<Point> Emblem(int index, const Rect& rect) const override;
};

// Pen and brush are those of its pointer.
class TArrowSeries : public TPointSeries {
  CHART_CLASS
  explicit TArrowSeries(TComponent* owner);
  CHART_PART(TChartValueList, EndXValues, "EndX")
  CHART_PART(TChartValueList, EndYValues, "EndY")
  CHART_RANGE(int, ArrowWidth, 16, 1, 100)  // the length of the head
  CHART_RANGE(int, ArrowHeight, 14, 1, 100)
  int AddArrow(double x0, double y0, double x1, double y1, const std::string& label = {}, TColor color = clDefault);
  int NumSampleValues() const override { return 8; }
  Extent ExtentOn(Direction direction) const override;
  void DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const override;

 protected:
  void DrawPointer(Stage& stage, int index, Point3 place) const override;
  bool PointersLookAlike() const override { return false; }
  void AddSampleValues(int count, RandomGenerator& random) override;
};

// Tasks from a start (X) to an end, in rows (Y); each may lead to the task with another index.
class TGanttSeries : public TPointSeries {
  CHART_CLASS
  explicit TGanttSeries(TComponent* owner);
  CHART_PART(TChartValueList, EndValues, "End")
  CHART_PART(TChartValueList, NextTask, "NextTask")  // -1: none
  CHART_PART(TChartPen, ConnectingPen, kAxisColor)
  int AddGantt(double start, double end, double row, const std::string& label = {}, TColor color = clDefault);
  int NumSampleValues() const override { return 5; }
  bool IsHorizontal() const override { return true; }
  Extent ExtentOn(Direction direction) const override;
  void Draw(Stage& stage) const override;

 protected:
  void DrawPointer(Stage& stage, int index, Point3 place) const override;
  bool PointersLookAlike() const override { return false; }
  void AddSampleValues(int count, RandomGenerator& random) override;
  void CompleteCopiedPoint(const TChartSeries& source, int index) override;
};

}  // namespace quillbox::chart
