#include "charting/engine/functions/function.h"

#include <numeric>

#include "charting/engine/series/series.h"

namespace quillbox::chart {
namespace {

struct Samples {
  std::vector<double> places, values;
};

Samples DrawnPoints(const TChartSeries& source, bool by_place = false) {
  const TChartValueList& places = source.SecondaryValueList();
  std::vector<int> drawn;
  for (int i = 0; i < source.GetCount(); ++i)
    if (source.IsDrawn(i)) drawn.push_back(i);
  if (by_place)
    std::stable_sort(drawn.begin(), drawn.end(), [&places](int a, int b) { return places[a] < places[b]; });
  Samples samples;
  for (const int i : drawn) {
    samples.places.push_back(places[i]);
    samples.values.push_back(source.MainValueList()[i]);
  }
  return samples;
}

void AddResult(TChartSeries& target, double place, double value, const std::string& label = {},
               TColor color = clDefault) {
  if (target.IsHorizontal()) std::swap(place, value);
  target.AddXY(place, value, label, color);
}

size_t PointsOf(double period, size_t most) {
  return static_cast<size_t>(std::clamp(std::round(period), 1.0, static_cast<double>(most) + 1));
}

double Sum(std::span<const double> values) { return std::accumulate(values.begin(), values.end(), 0.0); }
double Mean(std::span<const double> values) { return Sum(values) / static_cast<double>(values.size()); }

}  // namespace

CHART_TABLE(TPlotFunction, TComponent, PUBLISH(Period), PUBLISH_ENUM(PeriodStyle, "psNumPoints", "psRange"),
            PUBLISH_ENUM(PeriodAlign, "paFirst", "paCenter", "paLast"))
CHART_TABLE(TPlotMovingFunction, TPlotFunction)
CHART_TABLE(TAddFunction, TPlotFunction)
CHART_TABLE(TSubtractFunction, TPlotFunction)
CHART_TABLE(TAverageFunction, TPlotFunction)
CHART_TABLE(TLowFunction, TPlotFunction)
CHART_TABLE(THighFunction, TPlotFunction)
CHART_TABLE(TCountFunction, TPlotFunction)
CHART_TABLE(TMovingAverageFunction, TPlotMovingFunction)

void TPlotFunction::Changed() {
  changed_ = update_depth_ > 0;
  if (!changed_ && series_) series_->RefreshDataSource();
}

void TPlotFunction::EndUpdate() {
  if (--update_depth_ == 0 && changed_) Changed();
}

double TPlotFunction::AlignedPlace(double first, double last) const {
  return GetPeriodAlign() == paFirst ? first : GetPeriodAlign() == paLast ? last : first / 2 + last / 2;
}

void TPlotFunction::Calculate(const std::vector<TChartSeries*>& sources, TChartSeries& target) const {
  if (sources.size() == 1)
    CalculatePeriods(*sources[0], target);
  else
    CalculateAcross(sources, target);
}

void TPlotFunction::CalculatePeriods(const TChartSeries& source, TChartSeries& target) const {
  constexpr double kSlack = 1e-5;  // of a period: a point on the full hour is not a rounding error before it
  const Samples samples = DrawnPoints(source, GetPeriodStyle() == psRange && GetPeriod() > 0);
  const std::vector<double>& places = samples.places;
  if (places.empty()) return;
  if (GetPeriod() == 0) {
    const auto ends = std::minmax_element(places.begin(), places.end());
    const double value = Combine(samples.values);
    AddResult(target, *ends.first, value);
    if (*ends.second > *ends.first) AddResult(target, *ends.second, value);
    return;
  }
  const auto period_of = [&](size_t i) {
    if (GetPeriodStyle() == psRange) return std::floor((places[i] - places[0]) / GetPeriod() + kSlack);
    const size_t whole_periods = i / PointsOf(GetPeriod(), places.size());
    return static_cast<double>(whole_periods);
  };
  for (size_t first = 0, end = 1; first < places.size(); first = end++) {
    while (end < places.size() && period_of(end) == period_of(first)) ++end;
    AddResult(target, AlignedPlace(places[first], places[end - 1]),
              Combine(std::span(samples.values).subspan(first, end - first)));
  }
}

void TPlotFunction::CalculateAcross(const std::vector<TChartSeries*>& sources, TChartSeries& target) const {
  const auto shorter = [](const TChartSeries* a, const TChartSeries* b) { return a->GetCount() < b->GetCount(); };
  const TChartSeries& longest = **std::max_element(sources.begin(), sources.end(), shorter);
  std::vector<double> values;
  for (int i = 0; i < longest.GetCount(); ++i) {
    values.clear();
    for (const TChartSeries* source : sources) {
      if (i < source->GetCount() && source->IsDrawn(i))
        values.push_back(source->MainValueList()[i]);
      else if (source == sources[0] && NeedsFirstSource())
        break;
    }
    AddResult(target, longest.SecondaryValueList()[i], values.empty() ? 0 : Combine(values),
              longest.GetPointLabel(i), values.empty() ? clNone : clDefault);
  }
}

TPlotMovingFunction::TPlotMovingFunction(TComponent* owner) : TPlotFunction(owner) {
  SetPeriod(3);
  SetPeriodAlign(paLast);
}

void TPlotMovingFunction::Calculate(const std::vector<TChartSeries*>& sources, TChartSeries& target) const {
  if (GetPeriod() == 0) return TPlotFunction::Calculate({sources[0]}, target);
  const Samples samples = DrawnPoints(*sources[0]);
  const size_t count = samples.values.size(), window = PointsOf(GetPeriod(), count);
  for (size_t first = 0; first + window <= count; ++first)
    AddResult(target, AlignedPlace(samples.places[first], samples.places[first + window - 1]),
              Combine(std::span(samples.values).subspan(first, window)));
}

double TAddFunction::Combine(std::span<const double> values) const { return Sum(values); }
double TSubtractFunction::Combine(std::span<const double> values) const {
  return values[0] - Sum(values.subspan(1));
}
double TAverageFunction::Combine(std::span<const double> values) const { return Mean(values); }
double TLowFunction::Combine(std::span<const double> values) const {
  return *std::min_element(values.begin(), values.end());
}
double THighFunction::Combine(std::span<const double> values) const {
  return *std::max_element(values.begin(), values.end());
}
double TCountFunction::Combine(std::span<const double> values) const { return static_cast<double>(values.size()); }
double TMovingAverageFunction::Combine(std::span<const double> values) const { return Mean(values); }

}  // namespace quillbox::chart
