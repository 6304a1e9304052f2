#pragma once

#include <vector>

#include "analysis_windows/row_chart/row_chart_data.h"
#include "charting/engine/chart.h"

namespace quillbox::row_chart {

enum class ChartMode { Bars, Lines };

// Titles, scale and a bar series for each row, in place of the series that the chart has.
void FillChart(chart::TChart& chart, const RowChartData& data);
void EmptyChart(chart::TChart& chart);

// A bar series for each point of the first series, with a point for each of the old series.
// A map that was opened has no variables to exchange: it stays as it is, and the answer is false.
bool ExchangeVariables(chart::TChart& chart);

void ChangeMode(chart::TChart& chart, ChartMode mode);
// Bars stand side by side in a flat chart and behind each other in 3-D; lines have markers when flat or of one
// point.
void ShowIn3D(chart::TChart& chart, bool on);

// The series of one kind.
template <class Series>
std::vector<Series*> SeriesOf(chart::TChart& chart) {
  std::vector<Series*> found;
  for (int i = 0; i < chart.GetSeriesCount(); ++i)
    if (auto* series = dynamic_cast<Series*>(chart.GetSeries(i))) found.push_back(series);
  return found;
}

}  // namespace quillbox::row_chart
