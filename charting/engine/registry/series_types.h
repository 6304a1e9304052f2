#pragma once

#include "charting/engine/functions/function.h"
#include "charting/engine/panel/chart.h"

// Making, copying and replacing series. A class is named by its table: &TBarSeries::Info().
namespace quillbox::chart {

using TSeriesClass = const ClassInfo*;
using TFunctionClass = const ClassInfo*;

// With a name that is new in the owner, on the chart, and with a function when a class is given.
TChartSeries* CreateNewSeries(TComponent* owner, TCustomAxisPanel* chart, TSeriesClass series_class,
                              TFunctionClass function_class = nullptr);
TPlotFunction* CreateSeriesFunction(TChartSeries& series, TFunctionClass function_class);
TChartSeries* CloneChartSeries(const TChartSeries& series);

// The new series takes over points, name, place, sources, dependents and tools of the old one, which is
// freed, and the settings that both types share.
void ReplaceSeriesInstance(TChartSeries* old_series, TChartSeries* new_series);
void ChangeSeriesType(TChartSeries*& series, TSeriesClass new_class);
template <class T>
T* ChangeSeriesType(TChartSeries* series) {
  ChangeSeriesType(series, &T::Info());
  return static_cast<T*>(series);
}

void FillSeriesTitles(const TCustomAxisPanel& chart, TStrings& titles);  // the objects are the series

}  // namespace quillbox::chart
