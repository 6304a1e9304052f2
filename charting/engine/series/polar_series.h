#pragma once

#include "charting/engine/series/pie_series.h"
#include "charting/engine/series/pointer.h"

namespace quillbox::chart {

// Points by angle (X, in degrees) and distance (Y). The first series of its class draws the web: rings
// in the grid pen of the upright axis, spokes in that of the level one. Pen's colour follows the series.
class TCustomPolarSeries : public TCircledSeries {
  CHART_CLASS
  explicit TCustomPolarSeries(TComponent* owner);
  CHART_VALUE(bool, CloseCircle, true)
  CHART_RANGE(double, AngleIncrement, 30, 0, 360)
  CHART_RANGE(double, RadiusIncrement, 0, 0, 1e300)  // 0: automatic
  CHART_PART(TChartPen, CirclePen, kFrameColor)
  CHART_VALUE(bool, CircleLabels, true)
  CHART_VALUE(bool, CircleLabelsRotated, false)
  CHART_VALUE(bool, CircleLabelsInside, false)
  CHART_VALUE(bool, ClockWiseLabels, false)
  CHART_PART(TPlotFont, CircleLabelsFont, -11)
  CHART_RANGE(int, Transparency, 75, 0, 100)
  CHART_PART(TSeriesPointer, Pointer, true, psCircle, 3)

  int NumSampleValues() const override { return 12; }
  void Prepare(const Projection& view) override;
  void Draw(Stage& stage) const override;
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;

 protected:
  struct Spoke {
    double angle;  // as the points count it
    std::string label;
  };
  virtual std::vector<Spoke> Spokes() const;
  virtual std::string AngleText(double angle) const;
  virtual bool NorthUp() const { return false; }  // 0 at the top, and clockwise
  virtual double AngleOf(int index) const { return XValues()[index]; }
  virtual std::vector<Point> Ring(double share) const;
  virtual void DrawWeb(Painter& painter) const;
  virtual void DrawFigure(Stage& stage) const;
  void DrawSpokeLabels(Painter& painter) const;
  void DrawPointers(Stage& stage) const;
  double OnScreen(double angle) const;
  double ShareOf(int index) const;
  Point PointAt(int index) const { return disc_.At(OnScreen(AngleOf(index)), ShareOf(index)); }
  void SeriesColorChanged(TColor old) override { LetPenFollow(Pen(), old); }
  void AddSampleValues(int count, RandomGenerator& random) override;

 private:
  const TCustomPolarSeries& Leader() const { return static_cast<const TCustomPolarSeries&>(*ActivePeers()[0]); }
  double low_ = 0, high_ = 1, step_ = 1;  // of the distances
  int turn_ = 0;
  bool clockwise_ = false;
};

class TCustom2DPolarSeries : public TCustomPolarSeries {
  CHART_CLASS
  using TCustomPolarSeries::TCustomPolarSeries;
};

class TPolarSeries : public TCustom2DPolarSeries {
  CHART_CLASS
  using TCustom2DPolarSeries::TCustom2DPolarSeries;
};

// One spoke for each point, named by its label.
class TRadarSeries : public TCustomPolarSeries {
  CHART_CLASS
  using TCustomPolarSeries::TCustomPolarSeries;
  int NumSampleValues() const override { return 6; }

 protected:
  std::vector<Spoke> Spokes() const override;
  bool NorthUp() const override { return true; }
  double AngleOf(int index) const override { return 360.0 * index / SpokeCount(); }
  std::vector<Point> Ring(double share) const override;
  void AddSampleValues(int count, RandomGenerator& random) override;

 private:
  int SpokeCount() const;
};

// A petal for each direction of the compass.
class TWindRoseSeries : public TPolarSeries {
  CHART_CLASS
  explicit TWindRoseSeries(TComponent* owner);
  int NumSampleValues() const override { return 16; }

 protected:
  std::string AngleText(double angle) const override;
  bool NorthUp() const override { return true; }
  void DrawFigure(Stage& stage) const override;
};

enum class TClockSeriesStyle { Decimal, Roman };

// Shows the time of day of its first point; without points it runs.
class TClockSeries : public TCustomPolarSeries {
  CHART_CLASS
  explicit TClockSeries(TComponent* owner);
  CHART_VALUE(TClockSeriesStyle, Style, TClockSeriesStyle::Roman)
  CHART_PART(TChartPen, PenHours, kTextColor, true, 5)
  CHART_PART(TChartPen, PenMinutes, kTextColor, true, 3)
  CHART_PART(TChartPen, PenSeconds)
  int NumSampleValues() const override { return 1; }
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;

 protected:
  std::vector<Spoke> Spokes() const override;
  bool NorthUp() const override { return true; }
  void DrawWeb(Painter& painter) const override;
  void DrawFigure(Stage& stage) const override;
  void AddSampleValues(int count, RandomGenerator& random) override;
};

// Impedances, with X the resistance and Y the reactance, in the plane of their reflection.
class TSmithSeries : public TCircledSeries {
  CHART_CLASS
  explicit TSmithSeries(TComponent* owner);
  CHART_VALUE(bool, CLabels, true)  // of the arcs of equal reactance
  CHART_VALUE(bool, RLabels, true)  // of the circles of equal resistance
  CHART_PART(TChartPen, CCirclePen, kGridColor)
  CHART_PART(TChartPen, RCirclePen, kGridColor)
  CHART_PART(TChartPen, CirclePen, kAxisColor)
  CHART_PART(TPlotFont, CLabelsFont, -10)
  CHART_PART(TPlotFont, RLabelsFont, -10)
  CHART_VALUE(std::string, ImagSymbol, "i")
  CHART_PART(TSeriesPointer, Pointer, true, psCircle, 3)
  int NumSampleValues() const override { return 10; }
  void Prepare(const Projection& view) override;
  void Draw(Stage& stage) const override;
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;

 protected:
  void SeriesColorChanged(TColor old) override { LetPenFollow(Pen(), old); }
  void AddSampleValues(int count, RandomGenerator& random) override;

 private:
  Point At(double resistance, double reactance) const;
  void DrawWeb(Painter& painter) const;
};

}  // namespace quillbox::chart
