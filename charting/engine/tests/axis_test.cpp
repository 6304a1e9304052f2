#include <cmath>
#include <set>

#include "charting/engine/axes/axis_labels.h"
#include "charting/engine/core/formats.h"
#include "charting/engine/tests/chart_fixture.h"
#include "platform/base/dates.h"

namespace quillbox::chart {
namespace {

AxisLabels LabelsOf(TChartAxis& axis, double foreshortening = 1) {
  axis.Scale();
  return ChooseLabels(axis, axis.LabelsFont().ToStyle(), 80, foreshortening);
}

std::string TextsOf(TChartAxis& axis) {
  std::string texts;
  for (const AxisLabel& label : LabelsOf(axis).labels) texts += (texts.empty() ? "" : " ") + label.text;
  return texts;
}

std::string Refusal(const std::function<void()>& attempt) {
  try {
    attempt();
  } catch (const AxisException& error) {
    return error.Message();
  }
  return {};
}

TEST(Axis, KnowsRangeAndPixelsWithoutAPaint) {
  TChart chart(nullptr);
  auto* bars = AddSeriesOf<TBarSeries>(chart, {5, 20, 10});
  EXPECT_EQ(chart.LeftAxis().GetMinimum(), 0);
  EXPECT_EQ(chart.LeftAxis().GetMaximum(), 20);
  EXPECT_EQ(bars->YValueToPixel(0), chart.ChartRect().bottom);
  auto* line = ChangeSeriesType<TLineSeries>(bars);
  line->AddNull();
  EXPECT_EQ(chart.LeftAxis().GetMinimum(), 5);
  EXPECT_EQ(chart.BottomAxis().GetMaximum(), 3);
  EXPECT_GT(line->YValueToPixel(20), chart.ChartRect().top);
}

TEST(Axis, RefusesImpossibleRangesAndKeepsItsBoundsWhenAutomaticEnds) {
  TChart chart(nullptr);
  AddSeriesOf<TLineSeries>(chart, {-2, 8});
  TChartAxis& axis = chart.LeftAxis();
  EXPECT_EQ(Refusal([&] { axis.SetMinimum(9); }), "Axis Minimum Value must be <= Maximum");
  EXPECT_EQ(Refusal([&] { axis.SetMaximum(-3); }), "Axis Maximum Value must be >= Minimum");
  EXPECT_NE(Refusal([&] { axis.SetLogarithmic(true); }), "");
  EXPECT_FALSE(axis.GetLogarithmic());
  axis.SetMaximum(50);
  EXPECT_EQ(axis.GetMaximum(), 8);
  axis.SetAutomatic(false);
  EXPECT_EQ(std::pair(axis.GetMinimum(), axis.GetMaximum()), std::pair(-2.0, 50.0));
}

TEST(Axis, EqualScalesStayEqualZoomedAndInPicturesOfAnyShape) {
  TChart chart(nullptr);
  chart.SetBounds(0, 0, 800, 300);
  chart.SetEqualScales(true);
  auto* points = AddSeriesOf<TPointSeries>(chart);
  for (const auto& [x, y] : {std::pair(-3, 2), std::pair(5, -1), std::pair(0, 0)}) points->AddXY(x, y, "name");
  chart.LeftAxis().SetMinMax(-1, 2);
  const auto pixels_of_one = [](TChartAxis& axis) {
    const AxisScale& scale = axis.CurrentScale();
    return std::abs(scale.ToPixel(1) - scale.ToPixel(0));
  };
  int pictures = 0;
  chart.OnAfterDraw = [&](TObject*) {
    ++pictures;
    EXPECT_NEAR(pixels_of_one(chart.BottomAxis()), pixels_of_one(chart.LeftAxis()), 1e-6);
    EXPECT_LE(chart.LeftAxis().CurrentScale().Low(), -1);
    EXPECT_GE(chart.LeftAxis().CurrentScale().High(), 2);
  };
  PixelsOf(chart);
  chart.CreateBitmapImage({0, 0, 200, 700});
  const TRect plot = chart.ChartRect();
  const double before = pixels_of_one(chart.LeftAxis());
  chart.OnAfterDraw = nullptr;
  chart.ZoomToRect(TRect::Sized(plot.left + 20, plot.top + 10, plot.Width() / 2, 40));
  chart.EnsureLayout();
  EXPECT_NEAR(pixels_of_one(chart.BottomAxis()), pixels_of_one(chart.LeftAxis()), 1e-6);
  EXPECT_GT(pixels_of_one(chart.LeftAxis()), 1.5 * before);
  EXPECT_EQ(pictures, 2);
}

TEST(Axis, EqualScalesHoldInDepthToo) {
  TChart chart(nullptr);
  chart.SetBounds(0, 0, 900, 400);
  chart.SetView3D(true);
  chart.SetChart3DPercent(100);
  chart.SetEqualScales(true);
  auto* points = AddSeriesOf<TPoint3DSeries>(chart);
  for (const double at : {-1, 0, 1}) points->AddXYZ(at, 3 * at, 20 * at);
  chart.EnsureLayout();
  const double unit = chart.BottomAxis().CurrentScale().ValueOfPixel();
  EXPECT_NEAR(chart.LeftAxis().CurrentScale().ValueOfPixel(), unit, 1e-9);
  EXPECT_NEAR(chart.DepthAxis().CurrentScale().ValueOfPixel(), unit, 1e-9);
}

TEST(Axis, BothSidesOfASeriesHaveOneScale) {
  TChart chart(nullptr);
  auto* low = AddSeriesOf<TBarSeries>(chart, {15, 10});
  auto* high = AddSeriesOf<TBarSeries>(chart, {24, 19});
  low->SetVertAxis(TVertAxis::Both);
  low->SetHorizAxis(THorizAxis::Both);
  EXPECT_EQ(chart.RightAxis().CalcPosValue(15), low->YValueToPixel(15));
  EXPECT_EQ(chart.TopAxis().CalcPosValue(1), low->XValueToPixel(1));
  chart.LeftAxis().SetMinMax(0, 100);
  EXPECT_EQ(chart.RightAxis().CalcPosValue(15), low->YValueToPixel(15));
  high->SetVertAxis(TVertAxis::Right);  // which has a scale of its own now
  EXPECT_NE(chart.RightAxis().CalcPosValue(15), low->YValueToPixel(15));
}

TEST(Axis, ShowsNumbersUnderPointsThatLieAnywhere) {
  TChart chart(nullptr);
  auto* points = AddSeriesOf<TPointSeries>(chart);
  for (const double x : {0, 1, 2}) points->AddXY(x, x, "name");
  EXPECT_EQ(TextsOf(chart.BottomAxis()), "name name name");
  points->XValues().SetValue(1, 0.3);
  EXPECT_EQ(TextsOf(chart.BottomAxis()).find("name"), std::string::npos);
}

TEST(Axis, ChoosesRoundLabels) {
  TChart chart(nullptr);
  auto* line = AddSeriesOf<TLineSeries>(chart, {1, 2});
  TChartAxis& axis = chart.LeftAxis();
  const auto between = [&](double low, double high) {
    axis.SetMinMax(low, high);
    return TextsOf(axis);
  };
  EXPECT_EQ(between(-0.23, 0.31), "-0.2 -0.1 0 0.1 0.2 0.3");
  EXPECT_EQ(between(0, 0.00052), "0 0.0001 0.0002 0.0003 0.0004 0.0005");
  EXPECT_EQ(between(0, 2.6e300), "0 5E+299 1E+300 1.5E+300 2E+300 2.5E+300");
  axis.SetIncrement(3);
  EXPECT_EQ(between(1, 10), "3 6 9");
  axis.SetIncrement(0);
  axis.SetLogarithmic(true);
  EXPECT_EQ(between(1, 1000), "1 10 100 1,000");
  axis.SetLogarithmicBase(4);
  EXPECT_EQ(TextsOf(axis), "1 4 16 64 256");
  EXPECT_EQ(TextsOf(chart.BottomAxis()), "0 1");

  line->XValues().SetDateTime(true);
  chart.BottomAxis().SetDateTimeFormat("d.m");
  chart.BottomAxis().SetIncrement(DateTimeSteps()[20]);
  chart.BottomAxis().SetMinMax(EncodeDate(2024, 1, 20), EncodeDate(2024, 4, 10));
  EXPECT_EQ(TextsOf(chart.BottomAxis()), "1.2 1.3 1.4");
  chart.BottomAxis().SetExactDateTime(false);
  EXPECT_EQ(TextsOf(chart.BottomAxis()), "8.2 9.3 8.4");
  chart.BottomAxis().SetDateTimeFormat("d mmmm yyyy");
  chart.BottomAxis().SetLabelsSeparation(100);
  EXPECT_LT(LabelsOf(chart.BottomAxis()).labels.size(), 3u);
  chart.BottomAxis().SetLabelsMultiLine(true);
  EXPECT_EQ(LabelsOf(chart.BottomAxis()).labels.size(), 3u);
}

TEST(Axis, BreaksThenSlantsThenThinsTheLabelsOfPoints) {
  const auto labels_of = [](int count) {
    TChart chart(nullptr);
    auto* bars = AddSeriesOf<TBarSeries>(chart);
    for (int i = 0; i < count; ++i) bars->Add(i, "Group number " + std::to_string(i));
    return LabelsOf(chart.BottomAxis());
  };
  EXPECT_EQ(labels_of(2).labels[1].text, "Group number 1");
  EXPECT_NE(labels_of(4).labels[1].text.find('\r'), std::string::npos);
  EXPECT_EQ(labels_of(10).angle, 45);
  EXPECT_EQ(labels_of(10).labels.size(), 10u);
  const AxisLabels many = labels_of(200);
  ASSERT_GT(many.labels.size(), 5u);
  constexpr double kLetters = 0.9;  // of a line; the rest is air
  EXPECT_GE(many.labels[1].pixel - many.labels[0].pixel, kLetters * many.labels[0].size.height);
}

TEST(Axis, NamesBecomeSmallerBeforeTheyAreLeftOutAndPicturesHaveRoomForAll) {
  for (const ClassInfo* type : {&TBarSeries::Info(), &THorizBarSeries::Info()}) {
    SCOPED_TRACE(type->Name());
    TChart chart(nullptr);
    chart.SetBounds(0, 0, 800, 500);
    TChartSeries* bars = AddSeriesOf<TBarSeries>(chart);
    ChangeSeriesType(bars, type);
    TChartAxis& axis = bars->IsHorizontal() ? chart.LeftAxis() : chart.BottomAxis();
    const auto add_until = [&](int count) {
      while (bars->GetCount() < count) bars->Add(1, "WORD" + IntToStr(bars->GetCount()));
      return LabelsOf(axis);
    };
    const AxisLabels smaller = add_until(bars->IsHorizontal() ? 32 : 56);
    EXPECT_LT(smaller.text_scale, 1);
    EXPECT_EQ(smaller.left_out, 0);
    EXPECT_GT(LabelsOf(axis, 0.5).left_out, 0) << "of an axis that is seen at a slant";

    const AxisLabels many = add_until(200);
    EXPECT_GT(many.left_out, 0);
    EXPECT_EQ(many.left_out + std::ssize(many.labels), 200);
    const TSize picture = chart.PictureSize();
    chart.SetBounds(0, 0, picture.cx, picture.cy);
    const AxisLabels all = LabelsOf(axis);
    EXPECT_EQ(std::pair(all.text_scale, all.left_out), std::pair(1.0, 0));
    EXPECT_EQ(std::min(picture.cx - 800, picture.cy - 500), 0) << "the other side stays";
  }
}

TEST(Axis, APictureBecomesNoStripWhereEvenThatHasNoRoomForAllNames) {
  TChart chart(nullptr);
  chart.SetBounds(0, 0, 800, 500);
  auto* bars = AddSeriesOf<TBarSeries>(chart);
  for (int day = 0; day < 731; ++day) bars->Add(1, "Day " + IntToStr(day));
  EXPECT_EQ(chart.PictureSize(), (TSize{800, 500}));
}

TEST(Axis, PicturesHaveRoomForAllNamesOfALegend) {
  for (const TLegendAlignment side : {TLegendAlignment::Bottom, TLegendAlignment::Right}) {
    TChart chart(nullptr);
    chart.SetBounds(0, 0, 600, 400);
    chart.Legend().SetAlignment(side);
    for (int i = 0; i < 150; ++i) AddSeriesOf<TBarSeries>(chart, {1})->SetTitle("Keyword " + IntToStr(i));
    const auto listed = [&] {
      PixelsOf(chart);
      return chart.Legend().Items().size();
    };
    EXPECT_LT(listed(), 150u);
    const TSize picture = chart.PictureSize();
    chart.SetBounds(0, 0, picture.cx, picture.cy);
    EXPECT_EQ(listed(), 150u);
    EXPECT_EQ(picture.cx, 600);
  }
}

TEST(Axis, BreaksLongTextsBesideLevelBarsRatherThanCuttingThem) {
  TChart chart(nullptr);
  auto* bars = AddSeriesOf<THorizBarSeries>(chart);
  for (const char* label : {"Born in town", "Came here as a child"}) bars->Add(1, label);
  EXPECT_TRUE(TextsOf(chart.LeftAxis()).find("child") != std::string::npos);
}

TEST(Axis, BreaksSlantedTextsRatherThanCuttingThem) {
  TChart chart(nullptr);
  chart.SetBounds(0, 0, 800, 400);
  auto* bars = AddSeriesOf<TBarSeries>(chart);
  for (int i = 1; i <= 12; ++i) bars->Add(1, "No time to talk with doctor " + IntToStr(i));
  const AxisLabels shown = LabelsOf(chart.BottomAxis());
  EXPECT_GT(shown.angle, 0);
  ASSERT_EQ(shown.labels.size(), 12u);
  for (const AxisLabel& label : shown.labels) EXPECT_EQ(label.text.find("..."), std::string::npos) << label.text;
}

TEST(Axis, LongTextsThatBeginAlikeCanBeToldApartWhenCut) {
  TChart chart(nullptr);
  auto* bars = AddSeriesOf<TBarSeries>(chart);
  for (const char* end : {"bus", "tram", "car", "ferry", "train", "bicycle"})
    bars->Add(1, std::string("Attitudes_towards_public_transport_by_") + end);
  const AxisLabels shown = LabelsOf(chart.BottomAxis());
  ASSERT_EQ(shown.labels.size(), 6u);
  std::set<std::string> texts;
  for (const AxisLabel& label : shown.labels) {
    EXPECT_NE(label.text.find("..."), std::string::npos) << label.text;
    EXPECT_LE(label.size.width, 80 / std::sin(Radians(shown.angle)));
    texts.insert(label.text);
  }
  EXPECT_EQ(texts.size(), 6u);
}

TEST(Axis, AFreedCustomAxisLetsGoOfItsSeries) {
  TChart chart(nullptr);
  auto* line = AddSeriesOf<TLineSeries>(chart, {100, 300});
  TChartAxis* custom = chart.CustomAxes().Add();
  line->SetCustomVertAxis(custom);
  EXPECT_EQ(std::pair(custom->GetMaximum(), chart.LeftAxis().GetMaximum()), std::pair(300.0, 0.0));
  chart.ZoomToRect({50, 50, 100, 100});
  delete custom;
  chart.UndoZoom();
  EXPECT_EQ(chart.LeftAxis().GetMaximum(), 300);
  PixelsOf(chart);
}

}  // namespace
}  // namespace quillbox::chart
