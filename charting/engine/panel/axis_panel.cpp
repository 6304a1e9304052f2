// The series, axes and pages of a chart.
#include "charting/engine/panel/axis_panel.h"

#include "charting/engine/series/series.h"
#include "platform/ui/forms.h"
#include "platform/ui/printers.h"

namespace quillbox::chart {

CHART_TABLE(TCustomAxisPanel, TCustomPlotPanelExtended, PUBLISH_PART(LeftAxis), PUBLISH_PART(RightAxis),
            PUBLISH_PART(TopAxis), PUBLISH_PART(BottomAxis), PUBLISH_PART(DepthAxis), PUBLISH_PART(CustomAxes),
            PUBLISH(AxisVisible), PUBLISH(AxisBehind), PUBLISH(EqualScales), PUBLISH(View3D),
            PUBLISH_PART(View3DOptions), PUBLISH(View3DWalls), PUBLISH(Chart3DPercent), PUBLISH(ClipPoints),
            PUBLISH(MarginLeft), PUBLISH(MarginTop), PUBLISH(MarginRight), PUBLISH(MarginBottom),
            PUBLISH(MaxPointsPerPage), PUBLISH(ScaleLastPage), PUBLISH(Page))

TCustomAxisPanel::TCustomAxisPanel(TComponent* owner) : TCustomPlotPanelExtended(owner) {}

TCustomAxisPanel::~TCustomAxisPanel() { Destroying(); }

void TCustomAxisPanel::BeforeDestruction() {
  for (TChartSeries* series : std::exchange(series_, {})) {
    series->SetCustomHorizAxis(nullptr);
    series->SetCustomVertAxis(nullptr);
    series->chart_ = nullptr;
  }
  TCustomPlotPanelExtended::BeforeDestruction();
}

void TCustomAxisPanel::Changed() {
  layout_stale_ = true;
  if (OnChanged && !std::exchange(change_posted_, true))
    Application().Post(this, [this] {
      change_posted_ = false;
      if (OnChanged) OnChanged(this);
    });
  TCustomPlotPanelExtended::Changed();
}

TChartSeries* TCustomAxisPanel::GetSeries(int index) const {
  if (index < 0 || index >= GetSeriesCount()) PointIndexError(index);
  return series_[index];
}

std::vector<TChartSeries*> TCustomAxisPanel::ActiveSeries() const {
  std::vector<TChartSeries*> active;
  std::copy_if(series_.begin(), series_.end(), std::back_inserter(active),
               [](const TChartSeries* s) { return s->GetActive(); });
  return active;
}

int TCustomAxisPanel::IndexOfSeries(const TChartSeries* series) const {
  const auto found = std::find(series_.begin(), series_.end(), series);
  return found == series_.end() ? -1 : static_cast<int>(found - series_.begin());
}

void TCustomAxisPanel::AddSeries(TChartSeries* series) {
  if (series->chart_ == this) return;
  series->SetParentChart(nullptr);
  if (!series->HasSeriesColor()) {
    int index = 0;
    const auto uses_it = [&index](const TChartSeries* other) {
      return other->GetSeriesColor() == DefaultPaletteColor(index);
    };
    while (index < GetSeriesCount() && std::any_of(series_.begin(), series_.end(), uses_it)) ++index;
    // A file may leave out the colour of a pen, which then follows the colour that the file gives the series.
    if (IsLoading())
      series->color_ = DefaultPaletteColor(index);
    else
      series->SetSeriesColor(DefaultPaletteColor(index));
  }
  series_.push_back(series);
  series->chart_ = this;
  series->Tell(TSeriesEventKind::Added);
}

void TCustomAxisPanel::RemoveSeries(TChartSeries* series) {
  if (!series || series->chart_ != this) return;
  std::erase(series_, series);
  Broadcast(TPlotSeriesEvent(TSeriesEventKind::Removed, series));
  if (series->custom_horiz_) series->SetCustomHorizAxis(nullptr);
  if (series->custom_vert_) series->SetCustomVertAxis(nullptr);
  series->chart_ = nullptr;
  SeriesRemoved(*series);
  Changed();
}

void TCustomAxisPanel::ExchangeSeries(int a, int b) {
  TChartSeries* first = GetSeries(a);
  series_[a] = GetSeries(b);
  series_[b] = first;
  first->Tell(TSeriesEventKind::Exchanged);
}

void TCustomAxisPanel::FreeAllSeries() {
  while (!series_.empty()) series_.back()->Free();
}

bool TCustomAxisPanel::IsValidDataSource(const TChartSeries* series, const TComponent* source) const {
  const auto* other = dynamic_cast<const TChartSeries*>(source);
  return other && other != series && series->Accepts(*other);
}

std::vector<TChartAxis*> TCustomAxisPanel::Axes() {
  std::vector<TChartAxis*> axes{&left_, &right_, &top_, &bottom_, &depth_};
  for (int i = 0; i < CustomAxes().Count(); ++i) axes.push_back(CustomAxes().Items(i));
  return axes;
}

void TCustomAxisPanel::ForgetAxis(TChartAxis& axis) {
  for (TChartSeries* series : series_) {
    if (series->custom_horiz_ == &axis) series->SetCustomHorizAxis(nullptr);
    if (series->custom_vert_ == &axis) series->SetCustomVertAxis(nullptr);
  }
  Changed();
}

void TCustomAxisPanel::SetMaxPointsPerPage(int points) {
  if (points == points_per_page_) return;
  points_per_page_ = std::max(0, points);
  Changed();
  Broadcast(TChartChangePage());
}

int TCustomAxisPanel::PageCount() const {
  if (points_per_page_ == 0) return 1;
  int most = 1;
  for (const TChartSeries* series : series_)
    if (series->GetActive() && series->IsPaged()) most = std::max(most, series->GetCount());
  return (most - 1) / points_per_page_ + 1;
}

// A loaded page number waits for its points.
int TCustomAxisPanel::GetPage() const { return IsLoading() ? page_ : std::min(page_, PageCount()); }

void TCustomAxisPanel::SetPage(int page) {
  const int old = GetPage();
  page_ = std::max(1, IsLoading() ? page : std::min(page, PageCount()));
  if (page_ == old) return;
  Changed();
  Broadcast(TChartChangePage());
  if (OnPageChange && !IsLoading()) OnPageChange(this);
}

std::string TCustomAxisPanel::LegendText(const TChartSeries& series, int index) const {
  return series.MarkText(index, TSeriesMarksStyle::Label);
}

void PrintChartPages(TCustomAxisPanel& chart, int from_page, int to_page) {
  const int shown = chart.GetPage();
  try {
    PrintJob job(Printer(), chart.GetName());
    for (int page = from_page; page <= std::min(to_page, chart.PageCount()); ++page) {
      if (page > from_page) Printer().NewPage();
      chart.SetPage(page);
      chart.PrintPartialRect(chart.CalcPrinterRect());
    }
    job.Finish();
  } catch (...) {
    chart.SetPage(shown);
    throw;
  }
  chart.SetPage(shown);
}

}  // namespace quillbox::chart
