#pragma once

#include "charting/engine/series/stacking.h"

namespace quillbox::chart {

enum class TBarStyle { Rectangle, Pyramid, InvPyramid, Cylinder, Ellipse, Arrow, RectGradient, Cone };
// None: behind each other. SideAll: all bars of one series, then those of the next.
enum class TMultiBar { None, Side, Stacked, Stacked100, SideAll };

class TCustomBarSeries : public TChartSeries {
  CHART_CLASS
  explicit TCustomBarSeries(TComponent* owner) : TChartSeries(owner) {}
  CHART_VALUE(TBarStyle, BarStyle, TBarStyle::Rectangle)
  CHART_RANGE(int, BarWidthPercent, 70, 1, 100)
  CHART_RANGE(int, OffsetPercent, 0, -100, 100)
  CHART_PART(TChartGradient, Gradient)  // of RectGradient; it ends in the bar's own colour
  CHART_VALUE(bool, Dark3D, true)
  CHART_VALUE(bool, SideMargins, true)
  CHART_VALUE(bool, AutoMarkPosition, true)
  CHART_RANGE(int, StackGroup, 0, 0, 100)
  CHART_VALUE(bool, UseYOrigin, true)  // else bars rise from the end of the axis
  CHART_VALUE(double, YOrigin, 0)
  TChartPen& BarPen() { return Pen(); }
  TChartBrush& BarBrush() { return Brush(); }
  TMultiBar GetMultiBar() const { return multi_bar_; }
  void SetMultiBar(TMultiBar multi);  // for all bar series of its class in its chart

  int NumSampleValues() const override { return 6; }
  double SecondaryShift() const override;
  bool SharesLayerWith(const TChartSeries& other) const override;
  Extent ExtentOn(Direction direction) const override;
  Insets Room() const override;
  void Prepare(const Projection& view) override;
  void Draw(Stage& stage) const override;
  Point3 PlaceOf(int index) const override;  // the middle of a bar's end
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;

 protected:
  // In pixels: its two sides along the secondary axis, and its foot and end along the main one.
  struct Bar {
    double near = 0, far = 0, foot = 0, end = 0;
    double Middle() const { return (near + far) / 2; }
  };
  Bar BarOf(int index) const;
  Rect RectOf(const Bar& bar) const {
    return Rect::Between(Oriented(bar.near, bar.foot), Oriented(bar.far, bar.end));
  }
  virtual double FootValue(int index) const;
  double MarkWhole(int index) const override {
    return stack_.Whole(index).value_or(TChartSeries::MarkWhole(index));
  }
  virtual void DrawBar(Stage& stage, int index, const Bar& bar) const;
  double FaceZ(const Projection& view) const { return view.NearZ() > 0 ? Layer().back : Layer().front; }

 private:
  bool IsStacked() const { return multi_bar_ == TMultiBar::Stacked || multi_bar_ == TMultiBar::Stacked100; }
  std::vector<TCustomBarSeries*> Row() const;  // those that share its places, itself among them
  double SlotWidth() const;                    // between two places, as a value
  Stack MakeStack() const;
  std::vector<Point> OutlineOf(const Bar& bar) const;
  void DrawRound(Stage& stage, const Bar& bar, const Material& material) const;

  TMultiBar multi_bar_ = TMultiBar::Side;
  Stack stack_{*this};
  double shift_ = 0, offset_ = 0, width_ = 0;  // of all its bars: a value, and two in pixels
};

class TBarSeries : public TCustomBarSeries {
  CHART_CLASS
  using TCustomBarSeries::TCustomBarSeries;
};

class THorizBarSeries : public TCustomBarSeries {
  CHART_CLASS
  using TCustomBarSeries::TCustomBarSeries;
  bool IsHorizontal() const override { return true; }
};

}  // namespace quillbox::chart
