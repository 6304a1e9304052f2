#include "charting/engine/functions/function.h"

#include <numeric>

#include "charting/engine/series/series.h"

namespace quillbox::chart {
namespace {

double Sum(std::span<const double> values) { return std::accumulate(values.begin(), values.end(), 0.0); }
double Mean(std::span<const double> values) { return Sum(values) / static_cast<double>(values.size()); }

const TChartSeries& LongestOf(const std::vector<TChartSeries*>& sources) {
  const auto shorter = [](const TChartSeries* a, const TChartSeries* b) { return a->GetCount() < b->GetCount(); };
  return **std::max_element(sources.begin(), sources.end(), shorter);
}

void AddResult(TChartSeries& target, double place, double value, const std::string& label = {},
               TColor color = clDefault) {
  if (target.IsHorizontal()) std::swap(place, value);
  target.AddXY(place, value, label, color);
}

size_t PointsOf(double period, size_t most) {
  return static_cast<size_t>(std::clamp(std::round(period), 1.0, static_cast<double>(most) + 1));
}

}  // namespace

// The points of all sources, place by place.
struct TPlotFunction::Samples {
  std::vector<double> places;
  std::vector<std::vector<double>> values;  // of each source; not-a-number where it has no point
};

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
  if (sources.size() == 1 || GetPeriod() > 0)
    CalculatePeriods(sources, target);
  else
    CalculateAcross(sources, target);
}

TPlotFunction::Samples TPlotFunction::DrawnPoints(const std::vector<TChartSeries*>& sources, bool by_place) const {
  const TChartValueList& places = LongestOf(sources).SecondaryValueList();
  const auto has = [](const TChartSeries* source, int i) { return i < source->GetCount() && source->IsDrawn(i); };
  std::vector<int> drawn;
  for (int i = 0; i < places.GetCount(); ++i)
    if (NeedsFirstSource() ? has(sources[0], i)
                           : std::any_of(sources.begin(), sources.end(), [&](auto* s) { return has(s, i); }))
      drawn.push_back(i);
  if (by_place)
    std::stable_sort(drawn.begin(), drawn.end(), [&places](int a, int b) { return places[a] < places[b]; });
  Samples samples;
  for (const int i : drawn) samples.places.push_back(places[i]);
  for (const TChartSeries* source : sources) {
    std::vector<double>& values = samples.values.emplace_back();
    for (const int i : drawn)
      values.push_back(has(source, i) ? source->MainValueList()[i] : std::numeric_limits<double>::quiet_NaN());
  }
  return samples;
}

double TPlotFunction::CombineRange(const Samples& samples, size_t first, size_t end) const {
  const auto range = [=](const std::vector<double>& values) {
    return std::span(values).subspan(first, end - first);
  };
  if (samples.values.size() == 1) return Combine(range(samples.values[0]));
  std::vector<std::vector<double>> present;
  for (const std::vector<double>& values : samples.values) {
    std::vector<double>& own = present.emplace_back();
    std::copy_if(range(values).begin(), range(values).end(), std::back_inserter(own),
                 [](double value) { return !std::isnan(value); });
  }
  return CombineSources(present);
}

double TPlotFunction::CombineSources(const std::vector<std::vector<double>>& sources) const {
  std::vector<double> all;
  for (const std::vector<double>& values : sources) all.insert(all.end(), values.begin(), values.end());
  return Combine(all);
}

void TPlotFunction::CalculatePeriods(const std::vector<TChartSeries*>& sources, TChartSeries& target) const {
  constexpr double kSlack = 1e-5;  // of a period: a point on the full hour is not a rounding error before it
  const Samples samples = DrawnPoints(sources, GetPeriodStyle() == psRange && GetPeriod() > 0);
  const std::vector<double>& places = samples.places;
  if (places.empty()) return;
  if (GetPeriod() == 0) {
    const auto ends = std::minmax_element(places.begin(), places.end());
    const double value = CombineRange(samples, 0, places.size());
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
    AddResult(target, AlignedPlace(places[first], places[end - 1]), CombineRange(samples, first, end));
  }
}

void TPlotFunction::CalculateAcross(const std::vector<TChartSeries*>& sources, TChartSeries& target) const {
  const TChartSeries& longest = LongestOf(sources);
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
  if (GetPeriod() == 0) return TPlotFunction::Calculate(sources, target);
  const Samples samples = DrawnPoints(sources);
  const size_t count = samples.places.size(), window = PointsOf(GetPeriod(), count);
  for (size_t first = 0; first + window <= count; ++first)
    AddResult(target, AlignedPlace(samples.places[first], samples.places[first + window - 1]),
              CombineRange(samples, first, first + window));
}

double TAddFunction::Combine(std::span<const double> values) const { return Sum(values); }
double TSubtractFunction::Combine(std::span<const double> values) const {
  return values[0] - Sum(values.subspan(1));
}
double TSubtractFunction::CombineSources(const std::vector<std::vector<double>>& sources) const {
  double difference = 2 * Sum(sources[0]);
  for (const std::vector<double>& values : sources) difference -= Sum(values);
  return difference;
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
