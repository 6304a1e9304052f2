#pragma once

#include <functional>

#include "charting/engine/chart.h"

namespace quillbox::row_chart {

// Changes series, as a mode, a button or the chart editor does. Where their values then run along the
// other axis, or reach elsewhere, the axes follow; a range that the user has set stays unless it cuts them.
void ChangeSeries(chart::TChart& chart, const std::function<void()>& change);

// Before the chart gets other series: the values run upwards again.
void StandUpright(chart::TChart& chart);

}  // namespace quillbox::row_chart
