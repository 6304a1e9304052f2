#include "analysis_windows/row_chart/row_series.h"

#include <algorithm>
#include <cmath>

#include "analysis_windows/row_chart/row_axes.h"

namespace quillbox::row_chart {
namespace {

using chart::TChart;
using chart::TChartSeries;

TChartSeries& AddBars(TChart& chart, const std::string& title, const std::string& value_format) {
  constexpr int kDepth = 40, kArrowLength = 5;
  auto* series = new chart::TBarSeries(&chart);
  chart.AddSeries(series);
  series->SetTitle(title);
  series->SetDepth(kDepth);
  series->SetValueFormat(value_format);
  chart::TSeriesMarks& marks = series->Marks();
  marks.SetVisible(false);
  marks.SetArrowLength(kArrowLength);
  marks.SetSkipCrowded(true);
  marks.SetStyle(chart::TSeriesMarksStyle::Value);
  marks.Frame().SetVisible(true);
  marks.Arrow().SetVisible(true);
  return *series;
}

void WriteTitles(TChart& chart, const RowChartData& data) {
  chart.Title().Text().SetTextStr(data.Title());
  for (chart::TChartTitle* title : {&chart.SubTitle(), &chart.SubFoot(), &chart.Foot()}) title->Text().Clear();
  chart.LeftAxis().Title().SetCaption(data.captions.display);
  chart.BottomAxis().Title().SetCaption(data.captions.with);
  chart.RightAxis().Title().SetCaption("Categories");  // kept for the exchange, not for what stands on this axis
  chart.RightAxis().Title().SetVisible(false);
  if (!chart.Legend().IsVerticalLayout()) chart.Legend().SetTopPos(0);
}

// `index` counts from 0.
chart::TSeriesPointerStyle LinePointerStyle(size_t index) {
  using namespace chart;
  constexpr TSeriesPointerStyle kStyles[] = {psRectangle,    psTriangle,  psCross, psStar,
                                             psDownTriangle, psDiagCross, psCircle};
  return kStyles[index % std::size(kStyles)];
}

void DressLines(TChart& chart) {
  constexpr int kMarkerSize = 3, kLineWidth = 2;
  const std::vector<chart::TLineSeries*> lines = SeriesOf<chart::TLineSeries>(chart);
  for (size_t i = 0; i < lines.size(); ++i) {
    lines[i]->Pointer().SetStyle(LinePointerStyle(i));
    lines[i]->Pointer().SetHorizSize(kMarkerSize);
    lines[i]->Pointer().SetVertSize(kMarkerSize);
    lines[i]->LinePen().SetWidth(kLineWidth);
  }
}

// So that the first and the last markers are not cut in two.
void WidenAutomaticRange(chart::TChartAxis& axis) {
  constexpr double kShare = 0.025, kMostMargin = 1;
  const double margin = std::min((axis.GetMaximum() - axis.GetMinimum()) * kShare, kMostMargin);
  if (margin > 0) axis.SetMinMax(axis.GetMinimum() - margin, axis.GetMaximum() + margin);
}

// Its points lie anywhere, not in the places of groups.
bool IsMap(const TChart& chart) {
  const auto lies_between = [](double place) { return place != std::floor(place); };
  return std::any_of(chart.SeriesList().begin(), chart.SeriesList().end(), [&](const TChartSeries* series) {
    const std::vector<double>& places = series->SecondaryValueList().Values();
    return std::any_of(places.begin(), places.end(), lies_between);
  });
}

// A series for each point of the first one.
void ExchangeSeries(TChart& chart) {
  const std::vector<TChartSeries*> old = SeriesOf<TChartSeries>(chart);
  for (int point = 0; point < old.front()->GetCount(); ++point) {
    TChartSeries& series = AddBars(chart, old.front()->GetPointLabel(point), old.front()->GetValueFormat());
    const TChartSeries::Update update(series);
    for (const TChartSeries* source : old)
      if (point < source->GetCount() && !source->IsNullPoint(point))
        series.Add(source->MainValueList()[point], source->GetTitle(), source->StoredColor(point));
      else
        series.AddNull(source->GetTitle());
  }
  // The first series has the first colour again.
  std::vector<TColor> colors;
  for (const TChartSeries* series : SeriesOf<TChartSeries>(chart)) colors.push_back(series->GetSeriesColor());
  for (const TChartSeries* series : old) delete series;
  for (int i = 0; i < chart.GetSeriesCount(); ++i) chart.GetSeries(i)->SetSeriesColor(colors[i]);
}

}  // namespace

void FillChart(TChart& chart, const RowChartData& data) {
  EmptyChart(chart);
  WriteTitles(chart, data);
  for (const RowChartData::Row& row : data.rows) {
    TChartSeries& series = AddBars(chart, row.keyword, data.ValueFormat());
    const TChartSeries::Update update(series);
    for (size_t group = 0; group < data.groups.size(); ++group) series.Add(row.values[group], data.groups[group]);
  }
  const ValueScale scale(data.Smallest(), data.Largest());
  chart::TChartAxis& axis = chart.LeftAxis();
  axis.SetLogarithmic(false);  // it begins at 0 or below
  axis.SetMinMax(scale.minimum, scale.maximum);
  axis.SetIncrement(scale.increment);
  std::string format = chart.RightAxis().GetAxisValuesFormat();
  std::erase(format, '%');
  if (data.captions.percentages) format += '%';
  for (chart::TChartAxis* side : {&axis, &chart.RightAxis()}) side->SetAxisValuesFormat(format);
}

void EmptyChart(TChart& chart) {
  StandUpright(chart);
  chart.FreeAllSeries();
  chart.BottomAxis().SetAutomatic(true);
}

bool ExchangeVariables(TChart& chart) {
  if (chart.GetSeriesCount() == 0 || IsMap(chart)) return false;
  ChangeSeries(chart, [&] { ExchangeSeries(chart); });
  const std::string below = chart.BottomAxis().Title().GetCaption();
  chart.BottomAxis().Title().SetCaption(chart.RightAxis().Title().GetCaption());
  chart.RightAxis().Title().SetCaption(below);
  return true;
}

void ChangeMode(TChart& chart, ChartMode mode) {
  const bool lines = mode == ChartMode::Lines;
  const ClassInfo& wanted = lines ? chart::TLineSeries::Info() : chart::TBarSeries::Info();
  ChangeSeries(chart, [&] {
    for (TChartSeries* series : SeriesOf<TChartSeries>(chart))
      if (&series->Class() != &wanted) chart::ChangeSeriesType(series, &wanted);
  });
  chart.BottomAxis().SetAutomatic(true);
  chart.LeftAxis().SetEndPosition(lines ? 99 : 100);
  if (!lines) return;
  DressLines(chart);
  WidenAutomaticRange(chart.BottomAxis());
}

void ShowIn3D(TChart& chart, bool on) {
  ChangeSeries(chart, [&] {
    for (chart::TBarSeries* bars : SeriesOf<chart::TBarSeries>(chart))
      bars->SetMultiBar(on ? chart::TMultiBar::None : chart::TMultiBar::Side);
  });
  for (chart::TLineSeries* line : SeriesOf<chart::TLineSeries>(chart))
    line->Pointer().SetVisible(!on || line->GetCount() == 1);  // one point makes no line
  chart.SetView3D(on);
}

}  // namespace quillbox::row_chart
