#include "charting/engine/series/stacking.h"

namespace quillbox::chart {

Stack::Stack(const TChartSeries& series, const std::vector<TChartSeries*>& peers, bool percent, Signs signs)
    : percent_(percent) {
  const auto value_of = [](const TChartSeries& s, int i) {
    return i < s.GetCount() && s.IsDrawn(i) ? s.MainValueList()[i] : 0;
  };
  for (int i = 0; i < series.GetCount(); ++i) {
    const double own = value_of(series, i);
    double base = 0, total = 0;
    bool below = true;
    for (const TChartSeries* peer : peers) {
      below = below && peer != &series;
      const double value = value_of(*peer, i);
      total += std::abs(value);
      if (below && (signs == Signs::Together || (value < 0) == (own < 0))) base += value;
    }
    const double scale = percent && total > 0 ? 100 / total : 1;
    levels_.emplace_back(base * scale, (base + own) * scale);
    if (percent) wholes_.push_back(total);
  }
}

Extent Stack::Range() const {
  constexpr double kNearlyAll = 99.999999;
  Extent extent;
  for (const auto& level : levels_) extent.Include(percent_ && level.second > kNearlyAll ? 100 : level.second);
  extent.flush_max = percent_ && extent.max == 100;
  return extent;
}

}  // namespace quillbox::chart
