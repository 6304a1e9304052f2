#pragma once

#include "charting/engine/series/series.h"

namespace quillbox::chart {

// Points as tiers above each other, without axes.
class TCustomTierSeries : public TChartSeries {
  CHART_CLASS
  explicit TCustomTierSeries(TComponent* owner);
  int NumSampleValues() const override { return 5; }
  bool UsesAxes() const override { return false; }
  void Prepare(const Projection& view) override;
  void Draw(Stage& stage) const override;
  std::optional<MarkAnchor> AnchorOf(int index, const Projection& view) const override;

 protected:
  // Heights from 0 at the top to 1; widths as shares of the whole.
  struct Tier {
    int index;
    double top, bottom, top_width, bottom_width;
  };
  virtual std::vector<Tier> Tiers() const = 0;  // by index
  virtual bool IsRound() const = 0;
  virtual void DrawOverTier(Stage& stage, const Tier& tier) const {}
  Point3 Edge(double height, double width, double side) const;

 private:
  void DrawTier(Stage& stage, const Tier& tier) const;
  Projection own_view_;
  Rect caption_;
  std::vector<Tier> tiers_;
};

// The first point is its foot; each tier is as high as its value.
class TPyramidSeries : public TCustomTierSeries {
  CHART_CLASS
  explicit TPyramidSeries(TComponent* owner);
  CHART_RANGE(int, SizePercent, 80, 0, 100)
  bool UsesSeriesColor() const override { return !GetColorEachPoint(); }

 protected:
  std::vector<Tier> Tiers() const override;
  bool IsRound() const override { return false; }
};

// Each tier is as wide as its quota (Y). Its colour tells whether what was reached is at least the
// quota, less by no more than DifferenceLimit percent, or less still.
class TFunnelSeries : public TCustomTierSeries {
  CHART_CLASS
  explicit TFunnelSeries(TComponent* owner);
  CHART_PART(TChartValueList, OpportunityValues, "Opportunity")
  CHART_PART(TChartPen, LinesPen, clWhite)  // across each tier, as long as what was reached
  CHART_VALUE(TColor, AboveColor, DefaultPaletteColor(2))
  CHART_VALUE(TColor, WithinColor, DefaultPaletteColor(1))
  CHART_VALUE(TColor, BelowColor, DefaultPaletteColor(3))
  CHART_RANGE(double, DifferenceLimit, 30, 1, 50)
  int AddSegment(double quota, double opportunity, const std::string& label = {}, TColor color = clDefault);
  TColor GetValueColor(int index) const override;
  bool ListsValuesInLegend() const override { return true; }

 protected:
  std::vector<Tier> Tiers() const override;
  bool IsRound() const override { return true; }
  void DrawOverTier(Stage& stage, const Tier& tier) const override;
  void AddSampleValues(int count, RandomGenerator& random) override;
};

}  // namespace quillbox::chart
