// A series' points: adding, removing, sorting and copying them.

#include "charting/engine/panel/axis_panel.h"
#include "charting/engine/series/series.h"

namespace quillbox::chart {
namespace {

// An order in which not-a-number has a place as well: the last.
struct InOrder {
  bool descending;
  bool operator()(double a, double b) const { return std::isnan(b) ? !std::isnan(a) : descending ? a > b : a < b; }
};
InOrder OrderOf(const TChartValueList& list) { return {list.GetOrder() == TChartListOrder::Descending}; }

// For the lists that are only as long as their last entry that is not `blank`.
template <class T>
void InsertSparse(std::vector<T>& list, size_t index, const T& value, const T& blank) {
  if (index >= list.size() && value == blank) return;
  if (index > list.size()) list.resize(index, blank);
  list.insert(list.begin() + static_cast<std::ptrdiff_t>(index), value);
}

template <class T>
void EraseSparse(std::vector<T>& list, size_t index) {
  if (index < list.size()) list.erase(list.begin() + static_cast<std::ptrdiff_t>(index));
}

template <class T>
void Permute(std::vector<T>& list, const std::vector<int>& order, const T& blank) {
  if (list.empty()) return;
  list.resize(order.size(), blank);
  std::vector<T> sorted;
  sorted.reserve(order.size());
  for (const int old_index : order) sorted.push_back(std::move(list[old_index]));
  list = std::move(sorted);
}

}  // namespace

const TChartValueList* TChartSeries::OrderedList() const {
  if (SecondaryValueList().GetOrder() != TChartListOrder::None) return &SecondaryValueList();
  return MainValueList().GetOrder() != TChartListOrder::None ? &MainValueList() : nullptr;
}

int TChartSeries::Add(double value, const std::string& label, TColor color) {
  const Point p = Oriented(GetCount(), value);
  return AddXY(p.x, p.y, label, color);
}

int TChartSeries::AddXY(double x, double y, const std::string& label, TColor color) {
  XValues().PendingValue = x;
  YValues().PendingValue = y;
  int index = GetCount();
  if (const TChartValueList* list = OrderedList(); list && update_depth_ > 0) {
    unsorted_ = true;
  } else if (list) {
    const std::vector<double>& values = list->values_;
    index = static_cast<int>(std::upper_bound(values.begin(), values.end(), list->PendingValue, OrderOf(*list)) -
                             values.begin());
  }
  for (TChartValueList* list : value_lists_) list->InsertPending(index);
  InsertSparse(colors_, index, color, clDefault);
  InsertSparse(labels_, index, label, {});
  if (auto& positions = Marks().Positions().positions_; index < static_cast<int>(positions.size()))
    positions.emplace(positions.begin() + index);
  DataChanged();
  return index;
}

void TChartSeries::Delete(int index) {
  if (index < 0 || index >= GetCount()) PointIndexError(index);
  for (TChartValueList* list : value_lists_) {
    EraseSparse(list->values_, index);
    list->summary_.reset();
  }
  EraseSparse(colors_, index);
  EraseSparse(labels_, index);
  EraseSparse(Marks().Positions().positions_, index);
  DataChanged();
}

void TChartSeries::Clear() {
  for (TChartValueList* list : value_lists_) {
    list->values_.clear();
    list->summary_ = TChartValueList::Summary();
  }
  colors_.clear();
  labels_.clear();
  Marks().Positions().Clear();
  if (OnClearValues) OnClearValues(this);
  DataChanged();
}

void TChartSeries::AssignValues(const TChartSeries& source) {
  if (&source == this) return;
  const Update update(*this);
  Clear();
  AppendValues(source);
}

void TChartSeries::AppendValues(const TChartSeries& source) {
  const Update update(*this);
  for (int i = 0, count = source.GetCount(); i < count; ++i) {
    CompleteCopiedPoint(source, i);
    const Point p = Oriented(source.SecondaryValueList()[i], source.MainValueList()[i]);
    AddXY(p.x, p.y, source.GetPointLabel(i), source.StoredColor(i));
  }
}

void TChartSeries::CompleteCopiedPoint(const TChartSeries& source, int index) {
  for (int k = 2; k < std::min(value_lists_.GetCount(), source.value_lists_.GetCount()); ++k)
    value_lists_.GetValueList(k).PendingValue = source.value_lists_.GetValueList(k)[index];
}

std::vector<int> TChartSeries::OrderBy(const TChartValueList& list) {
  const InOrder before = OrderOf(list);
  std::vector<std::pair<double, int>> sorted;
  sorted.reserve(list.values_.size());
  for (const double value : list.values_) sorted.emplace_back(value, static_cast<int>(sorted.size()));
  std::stable_sort(sorted.begin(), sorted.end(),
                   [before](const auto& a, const auto& b) { return before(a.first, b.first); });
  std::vector<int> order;
  order.reserve(sorted.size());
  for (const auto& entry : sorted) order.push_back(entry.second);
  return order;
}

void TChartSeries::Reorder(const std::vector<int>& order) {
  for (TChartValueList* values : value_lists_) Permute(values->values_, order, 0.0);
  Permute(colors_, order, clDefault);
  Permute(labels_, order, {});
  Permute(Marks().Positions().positions_, order, {});
  PointsChanged();
}

void TChartSeries::SortBy(const TChartValueList& list) {
  if (!std::is_sorted(list.values_.begin(), list.values_.end(), OrderOf(list))) Reorder(OrderBy(list));
}

bool TChartSeries::SharesPlacesWith(const TChartSeries& other) const {
  if (chart_ != other.chart_) return false;
  const bool counted = !SeriesHasCustomXValues(*this, kAllPoints) && !SeriesHasCustomXValues(other, kAllPoints);
  // While one lies or is a pie they have no axis in common, but may have one again at any time.
  if (counted && HasLabelList() && labels_ == other.labels_) return true;
  if (IsHorizontal() != other.IsHorizontal() || UsesAxes() != other.UsesAxes()) return false;
  if (chart_ && UsesAxes() && &AxisFor(SecondaryDirection()) != &other.AxisFor(SecondaryDirection())) return false;
  return counted || SecondaryValueList().Values() == other.SecondaryValueList().Values();
}

// Points that were only numbered are numbered anew, so that they really stand in the new order. The axis
// has one label for each place, so what other series have there goes with it.
void TChartSeries::SortByMandatoryValues() {
  if (MainValueList().GetOrder() == TChartListOrder::None) return;
  const std::vector<int> order = OrderBy(MainValueList());
  if (SeriesHasCustomXValues(*this, kAllPoints)) {
    Reorder(order);
    return DataChanged();
  }
  std::vector<TChartSeries*> moved{this};
  if (chart_)
    for (TChartSeries* other : chart_->SeriesList())
      if (other != this && other->sources_.empty() && SharesPlacesWith(*other)) moved.push_back(other);
  for (TChartSeries* series : moved) series->BeginUpdate();  // what is calculated from them waits for all
  for (TChartSeries* series : moved) {
    if (series != this) series->MainValueList().SetOrder(TChartListOrder::None);
    series->MovePlaces(order);
  }
  for (TChartSeries* series : moved) series->EndUpdate();
}

// Of numbered points, that at order[i] comes to the place i.
void TChartSeries::MovePlaces(std::vector<int> order) {
  while (GetCount() < std::ssize(order)) AddNull();
  for (int i = static_cast<int>(order.size()); i < GetCount(); ++i) order.push_back(i);
  Reorder(order);
  SecondaryValueList().FillSequence();
}

TColor TChartSeries::StoredColor(int index) const {
  return static_cast<size_t>(index) < colors_.size() ? colors_[index] : clDefault;
}

TColor TChartSeries::GetValueColor(int index) const {
  if (const TColor stored = StoredColor(index); stored != clDefault) return stored;
  return GetColorEachPoint() ? DefaultPaletteColor(index) : GetSeriesColor();
}

void TChartSeries::SetPointColor(int index, TColor color) {
  if (index < 0 || index >= GetCount()) PointIndexError(index);
  if (static_cast<size_t>(index) >= colors_.size()) colors_.resize(index + 1, clDefault);
  colors_[index] = color;
  DataChanged();
}

std::string TChartSeries::GetPointLabel(int index) const {
  return static_cast<size_t>(index) < labels_.size() ? labels_[index] : std::string();
}

void TChartSeries::SetPointLabel(int index, const std::string& label) {
  if (index < 0 || index >= GetCount()) PointIndexError(index);
  if (static_cast<size_t>(index) >= labels_.size()) labels_.resize(index + 1);
  labels_[index] = label;
  DataChanged();
}

void TChartSeries::DataChanged() {
  PointsChanged();
  data_changed_ = update_depth_ > 0;
  if (data_changed_) return Changed();
  if (!linked_.empty() && !recalculating_) RecalculateDependents();
  Tell(TSeriesEventKind::DataChanged);
}

void TChartSeries::EndUpdate() {
  if (--update_depth_ > 0) return;
  if (const TChartValueList* list = OrderedList(); std::exchange(unsorted_, false) && list) SortBy(*list);
  if (data_changed_) DataChanged();
}

void TChartSeries::FillSampleValues(int count) {
  static RandomGenerator seeds = [] {
    RandomGenerator generator;
    generator.Randomize();
    return generator;
  }();
  seeds.Next();
  FillSampleValues(count, seeds.GetSeed() ^ 0x9E3779B9u);
}

void TChartSeries::FillSampleValues(int count, std::uint32_t seed) {
  const Update update(*this);
  RandomGenerator random(seed);
  Clear();
  if (count > 0) AddSampleValues(count, random);
}

// A walk that keeps above zero and is drawn back to its middle.
void TChartSeries::AddSampleValues(int count, RandomGenerator& random) {
  double value = 30 + random.Next(40);
  for (int i = 0; i < count; ++i) {
    value = 8 + std::round(value * 0.4) + random.Next(45);
    Add(value);
  }
}

void TChartSeries::PrepareForGallery(bool enabled) {
  constexpr int kGalleryPoints = 6;
  const int place = chart_ ? chart_->IndexOfSeries(this) : 0;
  const int usual = NumSampleValues();
  FillSampleValues(usual == TChartSeries::NumSampleValues() ? kGalleryPoints : usual, 7 + 1'234'567 * place);
  Marks().SetVisible(false);
  Marks().Font().SetHeight(-9);
  Marks().SetArrowLength(3);
  if (enabled) return;
  SetColorEachPoint(false);
  SetSeriesColor(place % 2 == 0 ? clSilver : clMedGray);
  for (int i = 0; i < GetCount(); ++i) SetPointColor(i, GetSeriesColor());
}

bool SeriesHasCustomColors(const TChartSeries& series, int points) {
  for (int i = 0; i < std::min(series.GetCount(), points); ++i)
    if (const TColor color = series.GetValueColor(i); color != clDefault && color != series.GetSeriesColor())
      return true;
  return false;
}

bool SeriesHasCustomXValues(const TChartSeries& series, int points) {
  const TChartValueList& list = series.SecondaryValueList();
  const int count = series.GetCount();
  if (count > 0 && (list.MinValue() != 0 || list.MaxValue() != count - 1)) return true;
  for (int i = 0; i < std::min(count, points); ++i)
    if (list[i] != i) return true;
  return false;
}

bool SeriesHasLabels(const TChartSeries& series, int points) {
  for (int i = 0; series.HasLabelList() && i < std::min(series.GetCount(), points); ++i)
    if (!series.GetPointLabel(i).empty()) return true;
  return false;
}

}  // namespace quillbox::chart
