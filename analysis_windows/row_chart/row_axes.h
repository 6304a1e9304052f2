#pragma once

#include <functional>
#include <memory>

#include "charting/engine/chart.h"

namespace quillbox::row_chart {

// Where the values of changed series run along the other axis, or reach elsewhere, the axes follow. A range that
// the user has set stays unless it cuts them.
class AxesFollower {
 public:
  explicit AxesFollower(chart::TChart& chart);  // knows the series as they are now
  ~AxesFollower();
  void Follow();  // what has changed since

 private:
  class Reach;
  chart::TChart& chart_;
  std::unique_ptr<const Reach> known_;
};

// Changes series, as a mode or a button does, and the axes with them.
void ChangeSeries(chart::TChart& chart, const std::function<void()>& change);

// Before the chart gets other series: the values run upwards again.
void StandUpright(chart::TChart& chart);

}  // namespace quillbox::row_chart
