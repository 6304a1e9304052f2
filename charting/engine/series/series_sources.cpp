// Series whose points come from other series.
#include <set>

#include "charting/engine/functions/function.h"
#include "charting/engine/panel/axis_panel.h"
#include "charting/engine/series/series.h"

namespace quillbox::chart {
namespace {

// Every series comes after all those that depend on it.
void GatherDependents(TChartSeries* series, std::set<TChartSeries*>& seen, std::vector<TChartSeries*>& order) {
  for (TChartSeries* dependent : series->LinkedSeries()) {
    if (!seen.insert(dependent).second) continue;
    GatherDependents(dependent, seen, order);
    order.push_back(dependent);
  }
}

}  // namespace

void TChartSeries::CheckDataSourceLoop(const TChartSeries* candidate) const {
  std::set<const TChartSeries*> seen;
  for (std::vector<const TChartSeries*> open{candidate}; !open.empty();) {
    const TChartSeries* series = open.back();
    open.pop_back();
    if (series == this) throw ChartException(PlotConst::kCircularSeries);
    if (series && seen.insert(series).second)
      open.insert(open.end(), series->sources_.begin(), series->sources_.end());
  }
}

void TChartSeries::SetDataSource(TChartSeries* source) {
  SetDataSources(source ? std::vector{source} : std::vector<TChartSeries*>());
}

void TChartSeries::SetDataSources(const std::vector<TChartSeries*>& sources) {
  for (const TChartSeries* source : sources) CheckDataSourceLoop(source);
  for (TChartSeries* old : std::exchange(sources_, std::vector(sources))) old->RemoveLinkedSeries(this);
  for (TChartSeries* source : sources_) source->AddLinkedSeries(this);
  RefreshDataSource();
}

void TChartSeries::AddLinkedSeries(TChartSeries* dependent) {
  if (std::find(linked_.begin(), linked_.end(), dependent) == linked_.end()) linked_.push_back(dependent);
}

void TChartSeries::RemoveLinkedSeries(TChartSeries* dependent) { std::erase(linked_, dependent); }

void TChartSeries::SetFunction(TPlotFunction* function) {
  if (function == function_) return;
  if (TPlotFunction* old = std::exchange(function_, function)) {
    old->series_ = nullptr;
    old->Free();
  }
  if (function) {
    if (function->series_) function->series_->function_ = nullptr;
    function->series_ = this;
    FreeNotification(function);
  }
  RefreshDataSource();
}

void TChartSeries::Notification(TComponent* component, TOperation operation) {
  if (operation == TOperation::Removed && component == function_ && function_->BeingDestroyed())
    function_ = nullptr;
  TCustomChartElement::Notification(component, operation);
}

void TChartSeries::Unlink() {
  for (TChartSeries* source : std::exchange(sources_, {})) source->RemoveLinkedSeries(this);
  for (TChartSeries* dependent : std::exchange(linked_, {})) {
    std::erase(dependent->sources_, this);
    if (!Owner() || !Owner()->BeingDestroyed()) dependent->RefreshDataSource();
  }
  TPlotFunction* function = std::exchange(function_, nullptr);
  if (!function) return;
  function->series_ = nullptr;
  // An owner that is dying frees it anyway, and is walking through its components just now.
  if (!function->Owner() || !function->Owner()->BeingDestroyed()) function->Free();
}

void TChartSeries::RefreshDataSource() {
  if (!sources_.empty() && !(chart_ && chart_->IsLoading())) Recalculate();
}

void TChartSeries::Recalculate() {
  const Update update(*this);
  Clear();
  SecondaryValueList().SetDateTime(sources_[0]->SecondaryValueList().GetDateTime());
  if (function_) return function_->Calculate(sources_, *this);
  for (const TChartSeries* source : sources_) AppendValues(*source);
}

void TChartSeries::RecalculateDependents() {
  std::set<TChartSeries*> seen{this};
  std::vector<TChartSeries*> order;
  GatherDependents(this, seen, order);
  for (auto next = order.rbegin(); next != order.rend(); ++next) {
    const ScopedValue quiet((*next)->recalculating_, true);
    (*next)->RefreshDataSource();
  }
}

bool TChartSeries::Accepts(const TChartSeries& other) const {
  return other.value_lists_.GetCount() >= value_lists_.GetCount();
}

}  // namespace quillbox::chart
