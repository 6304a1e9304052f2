#include "charting/engine/all_types.h"
#include "charting/engine/tests/chart_fixture.h"

namespace quillbox::chart {
namespace {

using Values = std::vector<double>;

class EventLog : public IPlotEventListener {
 public:
  void PlotEvent(const TPlotEvent& event) override {
    const auto* about_series = dynamic_cast<const TPlotSeriesEvent*>(&event);
    kinds += about_series ? std::to_string(static_cast<int>(about_series->kind)) : "P";
  }
  std::string kinds;
};

TEST(Series, KeepsLabelsAndColoursWithTheirPointsInOrder) {
  for (const bool in_one_update : {false, true}) {
    TPoint3DSeries series(nullptr);
    series.XValues().SetOrder(TChartListOrder::Ascending);
    if (in_one_update) series.BeginUpdate();
    series.AddXYZ(3, 1, 10);
    series.AddXYZ(1, 2, 20, "b", clRed);
    series.AddXYZ(3, 3, 30, "c");
    series.AddXYZ(0, 4, 40);
    if (in_one_update) series.EndUpdate();
    EXPECT_EQ(series.ZValues().Values(), (Values{40, 20, 10, 30}));
    series.Delete(0);
    EXPECT_EQ(series.GetPointLabel(0) + series.GetPointLabel(1) + series.GetPointLabel(2), "bc");
    EXPECT_EQ(series.GetValueColor(0), clRed);
    EXPECT_EQ(series.YValues().MaxValue(), 3);
  }
}

TEST(Series, TellsListenersOnceForAnUpdateAndWhenItDies) {
  EventLog log;
  TChart chart(nullptr);
  chart.AddListener(&log);
  auto* first = AddSeriesOf<TBarSeries>(chart);
  auto* second = AddSeriesOf<TBarSeries>(chart);
  EXPECT_NE(first->GetSeriesColor(), second->GetSeriesColor());
  first->SetTitle("a");
  first->SetSeriesColor(clRed);
  chart.ExchangeSeries(0, 1);
  second->SetActive(false);
  first->FillSampleValues(25);
  first->Free();
  EXPECT_EQ(log.kinds, "00234561");
  EXPECT_EQ(chart.SeriesList(), std::vector<TChartSeries*>{second});
}

// The axis shows the labels of the first series for all.
TEST(Series, SortingMovesWhatOthersHaveAtTheSamePlaces) {
  TChart chart(nullptr);
  auto* sorted = AddSeriesOf<TBarSeries>(chart);
  for (const auto& [value, label] : {std::pair(5, "City"), std::pair(19, "Sea"), std::pair(7, "Hill")})
    sorted->Add(value, label);
  auto* longer = AddSeriesOf<TLineSeries>(chart, {50, 190, 70, 1});
  auto* shorter = AddSeriesOf<TBarSeries>(chart, {51});
  auto* placed = AddSeriesOf<TPointSeries>(chart);
  placed->AddXY(0.5, 3);
  TChartSeries* sum = CreateNewSeries(&chart, &chart, &TLineSeries::Info(), &TAddFunction::Info());
  sum->SetDataSources({sorted, longer});
  for (const TChartListOrder order : {TChartListOrder::Ascending, TChartListOrder::Descending}) {
    sorted->YValues().SetOrder(order);
    sorted->SortByMandatoryValues();
  }
  EXPECT_EQ(sorted->GetPointLabel(0) + sorted->GetPointLabel(1) + sorted->GetPointLabel(2), "SeaHillCity");
  EXPECT_EQ(longer->YValues().Values(), (Values{190, 70, 50, 1}));
  EXPECT_EQ(longer->XValues().Values(), (Values{0, 1, 2, 3}));
  ASSERT_EQ(shorter->GetCount(), 3);
  EXPECT_EQ(shorter->YValues()[2], 51);
  EXPECT_TRUE(shorter->IsNullPoint(0) && shorter->IsNullPoint(1) && !shorter->IsNullPoint(2));
  EXPECT_EQ(placed->XValues()[0], 0.5);
  EXPECT_EQ(sum->YValues().Values(), (Values{209, 77, 55, 1}));
}

TEST(Series, SortingMovesPointsOfOneNameInSeriesOfOtherKinds) {
  TChart chart(nullptr);
  for (const TSeriesClass type : {&THorizBarSeries::Info(), &TBarSeries::Info(), &TPieSeries::Info()}) {
    TChartSeries* series = CreateNewSeries(&chart, &chart, type);
    for (const auto& [value, label] : {std::pair(5, "City"), std::pair(19, "Sea"), std::pair(7, "Hill")})
      series->Add(chart.GetSeriesCount() == 1 ? value : 100 - value, label);
  }
  chart.GetSeries(0)->MainValueList().SetOrder(TChartListOrder::Descending);
  chart.GetSeries(0)->SortByMandatoryValues();
  EXPECT_EQ(chart.GetSeries(0)->MainValueList().Values(), (Values{19, 7, 5}));
  for (const int other : {1, 2}) {
    EXPECT_EQ(chart.GetSeries(other)->MainValueList().Values(), (Values{81, 93, 95}));
    EXPECT_EQ(chart.GetSeries(other)->GetPointLabel(0), "Sea");
  }
}

TEST(Series, OutlivesItsChart) {
  TBarSeries series(nullptr);
  {
    TChart chart(nullptr);
    chart.AddSeries(&series);
    series.SetCustomVertAxis(chart.CustomAxes().Add());
  }
  series.Add(1);
  EXPECT_TRUE(!series.GetParentChart() && !series.GetCustomVertAxis());
}

TEST(Series, AnotherTypeKeepsPointsSettingsPlaceAndLinks) {
  TChart chart(nullptr);
  TChartSeries* series = CreateNewSeries(&chart, &chart, &TBarSeries::Info());
  series->Add(7, "seven");
  series->SetTitle("Humour");
  series->SetSeriesColor(clGreen);
  series->Marks().SetArrowLength(5);
  auto* copy = AddSeriesOf<TLineSeries>(chart);
  copy->SetDataSource(series);
  for (const TSeriesClass type :
       {&THorizBarSeries::Info(), &TPieSeries::Info(), &TPyramidSeries::Info(), &TLineSeries::Info()})
    ChangeSeriesType(series, type);
  EXPECT_EQ(chart.GetSeries(0), series);
  EXPECT_EQ(series->GetName() + series->GetTitle() + series->GetPointLabel(0), "Series1Humourseven");
  EXPECT_EQ(static_cast<TLineSeries*>(series)->LinePen().GetColor(), clGreen);
  EXPECT_EQ(series->Marks().GetArrowLength(), 5);
  EXPECT_FALSE(series->GetColorEachPoint());
  series->Add(9);
  EXPECT_EQ(copy->YValues().Values(), (Values{7, 9}));
  EXPECT_TRUE(ChangeSeriesType<TPointSeries>(series)->Pointer().GetVisible());
}

TEST(Series, AnotherTypeKeepsItsOwnLookButForWhatWasChanged) {
  TChart chart(nullptr);
  EXPECT_EQ(ChangeSeriesType<THistogramSeries>(AddSeriesOf<TBarSeries>(chart, {1}))->GetBarWidthPercent(), 100);
  auto* narrow = AddSeriesOf<TBarSeries>(chart, {1});
  narrow->SetBarWidthPercent(33);
  EXPECT_EQ(ChangeSeriesType<THistogramSeries>(narrow)->GetBarWidthPercent(), 33);
  EXPECT_EQ(ChangeSeriesType<TGanttSeries>(AddSeriesOf<TPointSeries>(chart, {1}))->Pointer().GetStyle(),
            psRectangle);
  auto* map = AddSeriesOf<TPointSeries>(chart);
  for (const double value : {1, 2}) map->Add(value, "Keyword", clRed);
  const TPieSeries* pie = ChangeSeriesType<TPieSeries>(map);
  EXPECT_NE(pie->GetValueColor(0), pie->GetValueColor(1));
  auto* area = AddSeriesOf<TAreaSeries>(chart, {1});
  area->SetMultiArea(TMultiArea::Stacked);
  EXPECT_EQ(ChangeSeriesType<TLineSeries>(area)->GetStacked(), TCustomSeriesStack::None);
}

TEST(Series, ABoxIsWholeOnEveryPageAndMarksOnlyWhatItShows) {
  TChart chart(nullptr);
  auto* box = AddSeriesOf<TBoxSeries>(chart, {1, 2, 3, 4, 5, 6, 7, 50});
  chart.SetMaxPointsPerPage(3);
  EXPECT_EQ(chart.PageCount(), 1);
  Values marked;
  for (int i = 0; i < box->GetCount(); ++i)
    if (box->AnchorOf(i, chart.View())) marked.push_back(box->YValues()[i]);
  EXPECT_EQ(marked, (Values{1, 7, 50}));
}

TEST(Series, StacksNegativeBarsDownwardsAndPercentsToAHundred) {
  TChart chart(nullptr);
  auto* first = AddSeriesOf<TBarSeries>(chart, {3, -1});
  AddSeriesOf<TBarSeries>(chart, {4, -2});
  AddSeriesOf<TBarSeries>(chart, {-1, 1});
  first->SetMultiBar(TMultiBar::Stacked);
  EXPECT_EQ(std::pair(chart.LeftAxis().GetMinimum(), chart.LeftAxis().GetMaximum()), std::pair(-3.0, 7.0));
  first->SetMultiBar(TMultiBar::Stacked100);
  EXPECT_EQ(std::pair(chart.LeftAxis().GetMinimum(), chart.LeftAxis().GetMaximum()), std::pair(-75.0, 87.5));
  chart.EnsureLayout();
  EXPECT_EQ(first->MarkText(0, TSeriesMarksStyle::Percent), "37.5 %");  // as much as it fills
  first->SetMultiBar(TMultiBar::Side);
  chart.EnsureLayout();
  EXPECT_EQ(first->MarkText(0, TSeriesMarksStyle::PercentTotal), "75 % of 4");  // of its own points
}

TEST(Series, AreasOfOneChartAreStackedTogether) {
  TChart chart(nullptr);
  auto* first = AddSeriesOf<TAreaSeries>(chart, {11, 2});
  auto* second = AddSeriesOf<TAreaSeries>(chart, {4, 6});
  first->SetMultiArea(TMultiArea::Stacked);
  EXPECT_EQ(second->GetMultiArea(), TMultiArea::Stacked);
  EXPECT_EQ(chart.LeftAxis().GetMaximum(), 15);
  second->SetMultiArea(TMultiArea::None);
  EXPECT_EQ(first->GetMultiArea(), TMultiArea::None);
}

TEST(Series, WhatJoinsStackedBarsOrAreasIsStackedWithThem) {
  for (const TSeriesClass type : {&TBarSeries::Info(), &TAreaSeries::Info()}) {
    TChart chart(nullptr);
    TChartSeries* stacked = CreateNewSeries(&chart, &chart, type);
    stacked->Add(5);
    type == &TBarSeries::Info() ? static_cast<TBarSeries*>(stacked)->SetMultiBar(TMultiBar::Stacked)
                                : static_cast<TAreaSeries*>(stacked)->SetMultiArea(TMultiArea::Stacked);
    TChartSeries* line = AddSeriesOf<TLineSeries>(chart, {6});
    ChangeSeriesType(line, type);
    EXPECT_EQ(chart.LeftAxis().GetMaximum(), 11) << type->Name();
  }
}

TEST(Series, TheNormalVariantTakesBackColoursAndStacks) {
  for (const TSeriesClass type : {&TBarSeries::Info(), &TAreaSeries::Info(), &TLineSeries::Info()}) {
    TChart chart(nullptr);
    for (const double value : {5, 6}) CreateNewSeries(&chart, &chart, type)->Add(value);
    std::vector<std::string> variants;
    chart.GetSeries(0)->AddGallerySubTypes(variants);
    for (const char* variant : {"Colors", "Marks", "Stack", "Normal"}) {
      const auto found = std::find(variants.begin(), variants.end(), variant);
      for (TChartSeries* series : chart.SeriesList())
        series->GalleryHook(static_cast<int>(found - variants.begin()));
      EXPECT_EQ(chart.LeftAxis().GetMaximum() == 11, std::string("Stack") == variant) << type->Name() << variant;
    }
    EXPECT_FALSE(chart.GetSeries(0)->GetColorEachPoint() || chart.GetSeries(0)->Marks().GetVisible());
  }
}

TEST(Series, HasNoColoursOfTheTypesThatItWasOnTheWay) {
  TChart chart(nullptr);
  TChartSeries* series = AddSeriesOf<TDonutSeries>(chart, {1, 2, 3});
  ChangeSeriesType(series, &TPolarSeries::Info());
  ChangeSeriesType(series, &TRadarSeries::Info());
  EXPECT_EQ(series->Pen().GetColor(), series->GetSeriesColor());
}

TEST(Series, BoxesAndPiesSumTheirPointsUp) {
  TChart chart(nullptr);
  const auto box = *AddSeriesOf<TBoxSeries>(chart, {1, 2, 3, 4, 5, 6, 7, 50})->Summarize();
  EXPECT_EQ((Values{box.low_whisker, box.first_quartile, box.median, box.third_quartile, box.high_whisker}),
            (Values{1, 2.75, 4.5, 6.25, 7}));
  auto* pie = AddSeriesOf<TPieSeries>(chart, {50, 4, 40, 6});
  pie->OtherSlice().SetStyle(TPieOtherStyle::BelowPercent);
  pie->OtherSlice().SetValue(10);
  chart.EnsureLayout();
  EXPECT_EQ(pie->LegendEntries(0, 4).size(), 3u);
  EXPECT_EQ(pie->MarkText(1, TSeriesMarksStyle::LabelPercent), "Other 10 %");
}

TEST(Function, CombinesSourcesPointByPointOrByPeriods) {
  struct Case {
    TFunctionClass function;
    bool both;
    double period;
    Values places, results;
  };
  for (const Case& c : std::vector<Case>{{&TAddFunction::Info(), true, 0, {0, 1, 2, 3}, {11, 23, 5, 7}},
                                         {&TSubtractFunction::Info(), true, 0, {0, 1, 2, 3}, {-9, -17, 5, 7}},
                                         {&TAverageFunction::Info(), false, 0, {0, 3}, {4, 4}},
                                         {&THighFunction::Info(), false, 3, {1, 3}, {5, 7}},
                                         {&TLowFunction::Info(), false, 2, {0.5, 2.5}, {1, 5}},
                                         {&TCountFunction::Info(), true, 0, {0, 1, 2, 3}, {2, 2, 1, 1}},
                                         {&TAddFunction::Info(), true, 2, {0.5, 2.5}, {34, 12}},
                                         {&TSubtractFunction::Info(), true, 2, {0.5, 2.5}, {-26, 12}},
                                         {&TCountFunction::Info(), true, 3, {1, 3}, {5, 1}},
                                         {&TMovingAverageFunction::Info(), true, 2, {1, 2, 3}, {8.5, 28.0 / 3, 6}},
                                         {&TMovingAverageFunction::Info(), false, 2, {1, 2, 3}, {2, 4, 6}}}) {
    TChart chart(nullptr);
    std::vector<TChartSeries*> sources{AddSeriesOf<TBarSeries>(chart, {1, 3, 5, 7})};
    if (c.both) sources.push_back(AddSeriesOf<TBarSeries>(chart, {10, 20}));
    TChartSeries* result = CreateNewSeries(&chart, &chart, &TLineSeries::Info(), c.function);
    result->SetDataSources(sources);
    result->GetFunction()->SetPeriod(c.period);
    EXPECT_EQ(result->XValues().Values(), c.places) << c.function->Name();
    EXPECT_EQ(result->YValues().Values(), c.results) << c.function->Name();
  }
}

TEST(Function, CutsRangesAtFullHoursWhateverTheOrderOfThePoints) {
  TChart chart(nullptr);
  auto* source = AddSeriesOf<TPointSeries>(chart);
  for (const double minute : {0, 30})
    for (int hour = 0; hour < 24; ++hour) source->AddXY(45'000 + (hour + minute / 60) / 24, 1);
  TChartSeries* result = CreateNewSeries(&chart, &chart, &TLineSeries::Info(), &TCountFunction::Info());
  result->SetDataSource(source);
  result->GetFunction()->SetPeriodStyle(psRange);
  result->GetFunction()->SetPeriod(1.0 / 24);
  EXPECT_EQ(result->YValues().Values(), Values(24, 2));
}

TEST(Function, GivesNoDifferenceWhereThereIsNothingToSubtractFrom) {
  TChart chart(nullptr);
  const std::vector<TChartSeries*> sources{AddSeriesOf<TBarSeries>(chart, {5}),
                                           AddSeriesOf<TBarSeries>(chart, {1, 2})};
  TChartSeries* result = CreateNewSeries(&chart, &chart, &TLineSeries::Info(), &TSubtractFunction::Info());
  result->SetDataSources(sources);
  EXPECT_EQ(result->YValues()[0], 4);
  EXPECT_TRUE(result->IsNullPoint(1));
}

TEST(Function, RefusesLoopsThroughAnySourceAndCalculatesEachDependentOnce) {
  TChart chart(nullptr);
  auto* base = AddSeriesOf<TLineSeries>(chart, {1});
  auto* other = AddSeriesOf<TLineSeries>(chart, {100});
  TChartSeries* sum = CreateNewSeries(&chart, &chart, &TLineSeries::Info(), &TAddFunction::Info());
  auto* copy = AddSeriesOf<TLineSeries>(chart);
  sum->SetDataSources({other, base, copy});
  copy->SetDataSource(base);
  EXPECT_THROW(base->SetDataSource(sum), ChartException);
  int calculations = 0;
  sum->OnClearValues = [&](TObject*) { ++calculations; };
  base->YValues().SetValue(0, 5);
  EXPECT_EQ(sum->YValues().Values(), Values{110});
  EXPECT_EQ(calculations, 1);
  other->Free();
  EXPECT_EQ(sum->YValues().Values(), Values{10});
}

}  // namespace
}  // namespace quillbox::chart
