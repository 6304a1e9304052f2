#include "charting/engine/series/value_list.h"

#include <numeric>

#include "charting/engine/series/series.h"

namespace quillbox::chart {

CHART_TABLE(TChartValueList, TPersistent, PUBLISH(Name), PUBLISH(DateTime),
            PUBLISH_ENUM(Order, "loNone", "loAscending", "loDescending"))

void PointIndexError(int index) { throw EListError("List index out of bounds (" + std::to_string(index) + ")"); }

TChartValueList::TChartValueList(TChartSeries* series, const char* name) : TChartPart(series), series_(*series) {
  SetName(name);
  series->value_lists_.lists_.push_back(this);
}

double TChartValueList::GetValue(int index) const {
  if (index < 0 || index >= GetCount()) PointIndexError(index);
  return values_[index];
}

void TChartValueList::SetValue(int index, double value) {
  if (index < 0 || index >= GetCount()) PointIndexError(index);
  values_[index] = value;
  summary_.reset();
  series_.DataChanged();
}

void TChartValueList::FillSequence() {
  std::iota(values_.begin(), values_.end(), 0.0);
  summary_.reset();
  series_.DataChanged();
}

void TChartValueList::Summary::Add(double value) {
  range.Include(value);
  if (std::isfinite(value)) total += std::abs(value);
}

const TChartValueList::Summary& TChartValueList::Figures() const {
  if (!summary_) {
    summary_ = Summary();
    for (const double value : values_) summary_->Add(value);
  }
  return *summary_;
}

void TChartValueList::InsertPending(int index) {
  values_.insert(values_.begin() + index, PendingValue);
  if (summary_) summary_->Add(PendingValue);
  PendingValue = 0;
}

}  // namespace quillbox::chart
