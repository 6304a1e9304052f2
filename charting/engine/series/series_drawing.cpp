// What all series share when they are measured and drawn.
#include "charting/engine/panel/axis_panel.h"
#include "charting/engine/series/series.h"

namespace quillbox::chart {

bool TChartSeries::IsDrawn(int index) const {
  return !IsNullPoint(index) && std::isfinite(XValues()[index]) && std::isfinite(YValues()[index]);
}

int TChartSeries::FirstOnPage() const {
  if (!chart_ || !IsPaged()) return 0;
  return static_cast<int>(
      std::min<std::int64_t>(GetCount(), std::int64_t{chart_->GetPage() - 1} * chart_->GetMaxPointsPerPage()));
}

int TChartSeries::EndOnPage() const {
  if (!chart_ || !IsPaged() || chart_->GetMaxPointsPerPage() == 0) return GetCount();
  return std::min(GetCount(), FirstOnPage() + chart_->GetMaxPointsPerPage());
}

Extent TChartSeries::ExtentOf(const TChartValueList& list) const {
  if (&list == &SecondaryValueList() || std::find(colors_.begin(), colors_.end(), clNone) == colors_.end())
    return list.Range();
  Extent extent;
  for (int i = 0; i < GetCount(); ++i)
    if (!IsNullPoint(i)) extent.Include(list[i]);
  return extent;
}

Extent TChartSeries::ExtentOn(Direction direction) const {
  if (direction == Direction::Z) return {};
  return ExtentOf(direction == Direction::X ? XValues() : YValues());
}

// A page keeps the margins that the whole series asks for around its own points.
Extent TChartSeries::ExtentOnPage(Direction direction) const {
  const Extent whole = ExtentOn(direction);
  const int first = FirstOnPage(), end = EndOnPage();
  if (direction != SecondaryDirection() || end - first == GetCount() || whole.Empty()) return whole;
  const TChartValueList& list = SecondaryValueList();
  Extent page;
  for (int i = first; i < end; ++i) page.Include(list[i]);
  if (page.Empty()) return page;
  if (!chart_->GetScaleLastPage()) page.max += (chart_->GetMaxPointsPerPage() - (end - first)) * SmallestGap(list);
  return {page.min - (list.MinValue() - whole.min), page.max + (whole.max - list.MaxValue()), whole.flush_min,
          whole.flush_max};
}

double TChartSeries::SmallestGap(const TChartValueList& list) const {
  std::vector<double> values;
  std::copy_if(list.Values().begin(), list.Values().end(), std::back_inserter(values),
               [](double v) { return std::isfinite(v); });
  if (!std::is_sorted(values.begin(), values.end())) std::sort(values.begin(), values.end());
  double gap = std::numeric_limits<double>::infinity();
  for (size_t i = 1; i < values.size(); ++i)
    if (values[i] > values[i - 1]) gap = std::min(gap, values[i] - values[i - 1]);
  return std::isfinite(gap) ? gap : 1;
}

Size TChartSeries::LargestMark() const {
  constexpr int kSamples = 200;
  if (!Marks().GetVisible() || GetCount() == 0) return {};
  const TextStyle style = Marks().Font().ToStyle();
  Size largest;
  for (int i = 0; i < GetCount(); i += 1 + GetCount() / kSamples) {
    const Size size = Marks().SizeAround(style.Measure(MarkText(i))).Turned(Marks().GetAngle());
    largest = {std::max(largest.width, size.width), std::max(largest.height, size.height)};
  }
  return largest;
}

Insets TChartSeries::Room() const {
  const Size mark = LargestMark();
  if (mark.height == 0) return {};
  const double arrow = std::max(0, Marks().GetArrowLength());
  if (IsHorizontal()) return {0, mark.height / 2, mark.width + arrow, mark.height / 2};
  return {mark.width / 2, mark.height + arrow, mark.width / 2, 0};
}

Point3 TChartSeries::PlaceOf(int index) const {
  return AtDepth(PixelsOf(XValues()[index], YValues()[index]), layer_.Middle());
}

bool TChartSeries::InsideBox(Point3 p, const Projection& view) const {
  return !chart_->GetClipPoints() ||
         (view.Plot().Grown(1).Contains(p.Flat()) && p.z >= -1 && p.z <= view.Depth() + 1);
}

std::optional<TChartSeries::MarkAnchor> TChartSeries::AnchorOf(int index, const Projection& view) const {
  const Point3 place = PlaceOf(index);
  if (!InsideBox(place, view)) return std::nullopt;
  return MarkAnchor{view.Project(place), Oriented(0, IsHorizontal() ? 1 : -1)};
}

Rect TChartSeries::OwnShareOf(const Rect& plot) const {
  const std::vector<TChartSeries*> peers = ActivePeers();
  const int count = static_cast<int>(peers.size());
  const int place = static_cast<int>(std::find(peers.begin(), peers.end(), this) - peers.begin());
  const int columns = static_cast<int>(std::ceil(std::sqrt(count))), rows = (count + columns - 1) / columns;
  const int row = place / columns;
  const Size cell(plot.Width() / columns, plot.Height() / rows);
  return Rect::At({plot.left + place % columns * cell.width, plot.top + row * cell.height}, cell);
}

double TChartSeries::CaptionHeight() const {
  return ActivePeers().size() > 1 ? 1.5 * Marks().Font().ToStyle().LineHeight() : 0;
}

void TChartSeries::DrawCaption(Painter& painter, const Rect& place) const {
  if (place.Empty() || painter.Probing()) return;
  const TextStyle style = Marks().Font().ToStyle();
  painter.Text(style, style.Shortened(SeriesTitleOrName(*this), place.Width()), place.Centre());
}

Material TChartSeries::MaterialOf(int index, bool shaded) const {
  const Fill fill = Brush().ToFill(GetValueColor(index));
  return {fill, Pen().Around(fill.Visible() ? fill.color : GetValueColor(index)), shaded};
}

std::vector<TChartSeries*> TChartSeries::ActivePeers() const {
  std::vector<TChartSeries*> peers;
  if (!chart_) return {const_cast<TChartSeries*>(this)};
  for (TChartSeries* series : chart_->SeriesList())
    if (series == this || (series->GetActive() && &series->Class() == &Class())) peers.push_back(series);
  return peers;
}

std::vector<TChartSeries::LegendEntry> TChartSeries::LegendEntries(int first, int end) const {
  std::vector<LegendEntry> entries;
  for (int i = first; i < end; ++i)
    if (!IsNullPoint(i)) entries.push_back({i, {}, GetValueColor(i)});
  return entries;
}

void TChartSeries::DrawSymbol(Painter& painter, const Rect& rect, TColor color, int index) const {
  painter.Rectangle(rect, Brush().ToFill(color), {Darker(color, 0.25)});
}

void DrawSeriesLegendSymbol(const TChartSeries& series, TCanvas& canvas, const TRect& rect) {
  Painter painter(canvas);
  series.DrawSymbol(painter, Rect::Of(rect).Without({0, 0, 1, 1}), series.GetSeriesColor(), -1);
}

}  // namespace quillbox::chart
