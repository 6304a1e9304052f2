#pragma once

#include <map>
#include <memory>
#include <string>

#include "charting/engine/chart.h"

namespace quillbox::row_chart {

// What the series of a chart looked like, by their kind and title. They are replaced when the chart
// changes between bars and lines, or exchanges its variables, and look as before when it changes back.
class SeriesLooks {
 public:
  void Keep(const chart::TChart& chart);
  // What only series of that kind have; the rest has come along, and may have been changed meanwhile.
  void GiveBackOwnOfKind(chart::TChart& chart) const;
  void GiveBackAll(chart::TChart& chart) const;  // but titles and values
  void Forget() { looks_.clear(); }

 private:
  using Key = std::pair<const ClassInfo*, std::string>;
  std::map<Key, std::unique_ptr<chart::TChartSeries>> looks_;
};

}  // namespace quillbox::row_chart
