#pragma once

#include <optional>

#include "charting/engine/series/series.h"

namespace quillbox::chart {

// Where the points of one series begin and end when series stand on top of each other, point by point.
class Stack {
 public:
  explicit Stack(const TChartSeries& alone) : values_(&alone.MainValueList()) {}
  enum class Signs { Together, Apart };  // apart: negative values make a stack of their own, downwards
  Stack(const TChartSeries& series, const std::vector<TChartSeries*>& peers, bool percent, Signs signs);

  bool Stacked() const { return values_ == nullptr; }
  double Base(int index) const { return Stacked() ? levels_[index].first : 0; }
  double Top(int index) const { return Stacked() ? levels_[index].second : (*values_)[index]; }
  Extent Range() const;  // of a real stack
  // What fills the scale at that point where stacks show percentages.
  std::optional<double> Whole(int index) const {
    return index < std::ssize(wholes_) ? std::optional(wholes_[index]) : std::nullopt;
  }

 private:
  const TChartValueList* values_ = nullptr;
  std::vector<std::pair<double, double>> levels_;
  std::vector<double> wholes_;
  bool percent_ = false;
};

}  // namespace quillbox::chart
