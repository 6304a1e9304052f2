#pragma once

#include <optional>

#include "charting/engine/axes/scale.h"
#include "charting/engine/core/published.h"

namespace quillbox::chart {

class TChartSeries;

enum class TChartListOrder { None, Ascending, Descending };

// One value of every point of a series.
class TChartValueList : public TChartPart {
  CHART_CLASS
  TChartValueList(TChartSeries* series, const char* name);  // becomes the series' next list
  CHART_VALUE(std::string, Name, "")
  CHART_VALUE(bool, DateTime, false)
  CHART_VALUE(TChartListOrder, Order, TChartListOrder::None)  // in which added points take their place

  double PendingValue = 0;  // for the next point that is added
  int GetCount() const { return static_cast<int>(values_.size()); }
  double GetValue(int index) const;  // raises EListError
  double operator[](int index) const { return values_[index]; }
  const std::vector<double>& Values() const { return values_; }
  void SetValue(int index, double value);
  void FillSequence();

  // Of the finite values; 0 when there is none.
  double MinValue() const { return Range().Empty() ? 0 : Range().min; }
  double MaxValue() const { return Range().Empty() ? 0 : Range().max; }
  const Extent& Range() const { return Figures().range; }
  double TotalAbs() const { return Figures().total; }

 private:
  friend class TChartSeries;
  struct Summary {
    Extent range;
    double total = 0;
    void Add(double value);
  };
  const Summary& Figures() const;
  void InsertPending(int index);
  TChartSeries& series_;
  std::vector<double> values_;
  mutable std::optional<Summary> summary_ = Summary();  // kept up while points are only added
};

// X, Y and the further lists of a series.
class TChartValueLists {
 public:
  int GetCount() const { return static_cast<int>(lists_.size()); }
  TChartValueList& GetValueList(int index) const { return *lists_.at(index); }
  auto begin() const { return lists_.begin(); }
  auto end() const { return lists_.end(); }

 private:
  friend class TChartValueList;
  std::vector<TChartValueList*> lists_;
};

[[noreturn]] void PointIndexError(int index);

}  // namespace quillbox::chart
