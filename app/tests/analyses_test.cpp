#include "app/tests/main_window_fixture.h"
#include "charting/engine/chart.h"
#include "workbench/result_grid.h"

namespace quillbox {
namespace {

using testing::Find;

class AnalysesTest : public MainWindowTest {
 protected:
  AnalysesTest() {
    Open(folder.Line());
    ClickTab(TForm1::kCrosstab);
  }
  ~AnalysesTest() override {
    form.reset();
    study.reset();
  }
  std::string EnabledButtons() {
    std::string names;
    for (const char* name : {"ChartRow", "HeatBtn", "PCOChart", "DiscriminantBtn"})
      if (Find<TButton>(*form, name).GetEnabled()) names += name[0];
    return names;
  }
  // Presses the button, lets `look` see the window that opens, and closes that. Returns its caption.
  std::string Visit(
      const char* button, const std::function<void(TForm&)>& look = [](TForm&) {}) {
    std::string caption;
    testing::WhenModal([&](TForm& window) {
      caption = window.GetCaption();
      look(window);
      testing::PressKey(vkEscape);
    });
    Press(*form, button);
    return caption;
  }

  study::SampleFolder folder;
};

TEST_F(AnalysesTest, EachOpensOnTheSampleAndFollowsTheChoiceOfColumns) {
  EXPECT_EQ(Visit("HeatBtn"), "Heatmap on keyword frequency");
  EXPECT_EQ(Visit("PCOChart"), "Correspondence Analysis");
  EXPECT_EQ(Visit("DiscriminantBtn"), "Classification analysis");
  EXPECT_EQ(Visit("ChartRow"), "Chart");
  EXPECT_THAT(messages, ::testing::IsEmpty());

  Choose(*form, "CrossWith", "<variables>");
  EXPECT_EQ(EnabledButtons(), "CHP");
  Choose(*form, "CrossWith", "<other keywords>");
  EXPECT_EQ(EnabledButtons(), "");
}

TEST_F(AnalysesTest, TheChartShowsTheSelectedRowsOfACurrentTableWithoutItsStatistic) {
  Choose(*form, "StatType", Find<TComboBox>(*form, "StatType").Items().Text(1));
  Choose(*form, "DisplayStat", "Row percent");
  study->ChangeOptions([](study::Options& options) { options.PctDecimals = 0; });
  TAdvStringGrid& grid = Grid(TForm1::kCrosstab);
  workbench::ChooseRow(grid, RowOf(grid, "HOUSING"));
  grid.SetRowSelected(RowOf(grid, "NOISE"), true);
  study->CasesEdited();
  Visit("ChartRow", [&](TForm& window) {
    auto& plot = Find<chart::TChart>(window, "BarChart");
    ASSERT_EQ(plot.GetSeriesCount(), 2);
    EXPECT_EQ(plot.GetSeries(1)->GetTitle(), "NOISE");
    const chart::TChartValueList& shares = plot.GetSeries(1)->YValues();
    ASSERT_EQ(shares.GetCount(), 4);
    EXPECT_NEAR(shares[0] + shares[1] + shares[2] + shares[3], 100, 1e-9) << "rounded, as the cells are";
  });
  EXPECT_FALSE(Results(TForm1::kCrosstab).IsOutdated());
  EXPECT_EQ(grid.GetColCount(), 7);
}

}  // namespace
}  // namespace quillbox
