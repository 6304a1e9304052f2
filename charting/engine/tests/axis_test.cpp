#include "charting/engine/tests/chart_fixture.h"

namespace quillbox::chart {
namespace {

TEST(Axis, KnowsRangeAndPixelsWithoutAPaint) {
  TChart chart(nullptr);
  auto* bars = AddSeriesOf<TBarSeries>(chart, {5, 20, 10});
  EXPECT_EQ(chart.LeftAxis().GetMinimum(), 0);
  EXPECT_EQ(chart.LeftAxis().GetMaximum(), 20);
  EXPECT_EQ(bars->YValueToPixel(0), chart.ChartRect().bottom);
  auto* line = ChangeSeriesType<TLineSeries>(bars);
  EXPECT_EQ(chart.LeftAxis().GetMinimum(), 5);
  EXPECT_EQ(chart.BottomAxis().GetMaximum(), 2);
  EXPECT_GT(line->YValueToPixel(20), chart.ChartRect().top);
}

}  // namespace
}  // namespace quillbox::chart
