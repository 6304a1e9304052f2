#pragma once

#include <span>

#include "charting/engine/core/published.h"
#include "platform/base/component.h"

namespace quillbox::chart {

class TChartSeries;

enum TFunctionPeriodStyle { psNumPoints, psRange };
enum TFunctionPeriodAlign { paFirst, paCenter, paLast };

// Makes the points of a series from those of its sources. These are cut into periods, each of which gives
// one point. With a period of 0 several sources are combined point by point, and all points of a
// single one give one value, drawn as a level line from its first point to its last.
class TPlotFunction : public TComponent {
  CHART_CLASS
  using TComponent::TComponent;
  CHART_RANGE(double, Period, 0, 0, 1e300)
  CHART_VALUE(TFunctionPeriodStyle, PeriodStyle, psNumPoints)
  CHART_VALUE(TFunctionPeriodAlign, PeriodAlign, paCenter)

  TChartSeries* ParentSeries() const { return series_; }
  void BeginUpdate() { ++update_depth_; }
  void EndUpdate();
  void Changed();  // calculates its series again
  virtual void Calculate(const std::vector<TChartSeries*>& sources, TChartSeries& target) const;

 protected:
  virtual double Combine(std::span<const double> values) const = 0;  // at least one
  // The points of a period, for each of several sources; not all are empty.
  virtual double CombineSources(const std::vector<std::vector<double>>& sources) const;
  virtual bool NeedsFirstSource() const { return false; }  // where that has no point, the result has none
  double AlignedPlace(double first, double last) const;
  struct Samples;
  Samples DrawnPoints(const std::vector<TChartSeries*>& sources, bool by_place = false) const;
  double CombineRange(const Samples& samples, size_t first, size_t end) const;

 private:
  friend class TChartSeries;
  void CalculatePeriods(const std::vector<TChartSeries*>& sources, TChartSeries& target) const;
  void CalculateAcross(const std::vector<TChartSeries*>& sources, TChartSeries& target) const;
  TChartSeries* series_ = nullptr;
  int update_depth_ = 0;
  bool changed_ = false;
};

// A window of Period points slides along the sources.
class TPlotMovingFunction : public TPlotFunction {
  CHART_CLASS
  explicit TPlotMovingFunction(TComponent* owner);
  void Calculate(const std::vector<TChartSeries*>& sources, TChartSeries& target) const override;
};

#define CHART_FUNCTION(Name, Parent)                               \
  class Name : public Parent {                                     \
    CHART_CLASS                                                    \
    using Parent::Parent;                                          \
                                                                   \
   protected:                                                      \
    double Combine(std::span<const double> values) const override; \
  }

CHART_FUNCTION(TAddFunction, TPlotFunction);
CHART_FUNCTION(TAverageFunction, TPlotFunction);
CHART_FUNCTION(TLowFunction, TPlotFunction);
CHART_FUNCTION(THighFunction, TPlotFunction);
CHART_FUNCTION(TCountFunction, TPlotFunction);
CHART_FUNCTION(TMovingAverageFunction, TPlotMovingFunction);

#undef CHART_FUNCTION

// The first less all others.
class TSubtractFunction : public TPlotFunction {
  CHART_CLASS
  using TPlotFunction::TPlotFunction;

 protected:
  double Combine(std::span<const double> values) const override;
  double CombineSources(const std::vector<std::vector<double>>& sources) const override;
  bool NeedsFirstSource() const override { return true; }
};

}  // namespace quillbox::chart
