#pragma once

#include "charting/engine/series/pointer.h"
#include "charting/engine/series/series.h"

namespace quillbox::chart {

// A series on a disc, which lies tilted in a 3-D chart.
class TCircledSeries : public TChartSeries {
  CHART_CLASS
  explicit TCircledSeries(TComponent* owner) : TChartSeries(owner) {}
  CHART_VALUE(bool, Circled, true)  // else it fills its room as an ellipse
  CHART_RANGE(int, RotationAngle, 0, 0, 360)
  CHART_RANGE(int, CustomXRadius, 0, 0, 2000)  // 0: automatic
  CHART_RANGE(int, CustomYRadius, 0, 0, 2000)
  CHART_VALUE(TColor, CircleBackColor, clDefault)
  bool UsesAxes() const override { return false; }

 protected:
  struct Disc {
    Point centre;
    Size radii;
    double thickness = 0;
    Point At(double degrees, double share = 1) const { return OnEllipse(centre, Scaled(share), degrees); }
    Size Scaled(double share) const { return {radii.width * share, radii.height * share}; }
    Rect Bounds(double share = 1) const { return Rect::Around(centre, Scaled(2 * share)); }
  };
  void FitDisc(const Rect& room, double thickness_share, double spread = 1);
  void DrawPlate(Painter& painter, std::span<const Point> outline, const Stroke& rim) const;
  void DrawPointerAt(Painter& painter, const TSeriesPointer& pointer, Point centre, TColor color) const;
  bool HasRoomForLabels() const;  // in a tiny chart they would leave nothing of the disc
  Disc disc_;
};

enum class TPieOtherStyle { None, BelowPercent, BelowValue };

class TPieOtherSlice : public TChartPart {
  CHART_CLASS
  using TChartPart::TChartPart;
  CHART_VALUE(TPieOtherStyle, Style, TPieOtherStyle::None)
  CHART_VALUE(double, Value, 0)
  CHART_VALUE(std::string, Text, "Other")
};

// Slices run clockwise from twelve o'clock.
class TPieSeries : public TCircledSeries {
  CHART_CLASS
  explicit TPieSeries(TComponent* owner);
  TChartPen& PiePen() { return Pen(); }
  CHART_VALUE(bool, Dark3D, true)
  CHART_RANGE(int, ExplodeBiggest, 0, 0, 100)
  CHART_RANGE(int, AngleSize, 360, 1, 360)
  CHART_VALUE(bool, UsePatterns, false)
  CHART_PART(TPieOtherSlice, OtherSlice)
  CHART_PART(TPlotShadow, Shadow)

  int NumSampleValues() const override { return 6; }
  bool UsesSeriesColor() const override { return false; }
  bool ListsValuesInLegend() const override { return true; }
  void Prepare(const Projection& view) override;
  void Draw(Stage& stage) const override;
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;
  std::vector<LegendEntry> LegendEntries(int first, int end) const override;
  void DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const override;

 protected:
  virtual double HoleShare() const { return 0; }
  void AddSampleValues(int count, RandomGenerator& random) override;
  double MarkValue(int index) const override;
  std::string MarkLabel(int index) const override;

 private:
  struct Slice {
    int index = 0;  // of the grouped slice: its first point
    double value = 0;
    bool grouped = false;
    double from = 0, to = 0;  // degrees, anticlockwise
    Point shift;
  };
  bool IsGrouped(int index) const;
  std::vector<Slice> Slices() const;
  const Slice* SliceOf(int index) const;
  Fill FillOf(int index, TColor color) const;
  TColor ColorOf(const Slice& slice) const;
  std::vector<Point> TopOf(const Slice& slice, Point shift) const;
  void DrawSides(Stage& stage) const;
  std::vector<Slice> slices_;
  Rect caption_;
};

class TDonutSeries : public TPieSeries {
  CHART_CLASS
  using TPieSeries::TPieSeries;
  CHART_RANGE(int, DonutPercent, 55, 0, 100)

 protected:
  double HoleShare() const override { return std::min(GetDonutPercent(), 99) / 100.0; }
};

}  // namespace quillbox::chart
