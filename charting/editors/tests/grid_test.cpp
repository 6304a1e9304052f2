#include "charting/editors/data/chart_grid.h"
#include "charting/editors/pages/chart_list_box.h"
#include "charting/editors/tests/editor_fixture.h"
#include "charting/engine/tests/chart_fixture.h"

namespace quillbox::chart {
namespace {

class DataGrid : public EditorFixture {
 protected:
  TChartGrid& Open(int col, int row) {
    OpenEditor();
    OpenTab(editor->TabData);
    TChartGrid& grid = *editor->DataGrid;
    grid.SetFocus();
    grid.SetCol(col);
    grid.SetRow(row);
    testing::ProcessEvents();
    return grid;
  }

  void Type(const std::string& text) {
    for (const char c : text) testing::TypeText(*editor->GetActiveControl(), std::string(1, c));
  }

  TChartNavButton& Button(TChartNavigateBtn index) {
    return static_cast<TChartGridNavigator*>(editor->DataGrid->GetParent()->Controls(1))->Button(index);
  }
};

TEST_F(DataGrid, HasAColumnForEachListThatSaysSomething) {
  EXPECT_EQ(TChartGrid(nullptr).GetColCount(), 1);
  TChartSeries& a = AddSeries("A", {});
  for (const double x : {2, 4, 8}) a.AddXY(x, 1234.5);
  AddSeries("B", {1, 2, 3, 4, 5});
  TChartGrid& grid = Open(1, 2);
  ASSERT_EQ(grid.GetColCount(), 5);
  EXPECT_EQ(grid.GetRowCount(), 7);
  std::string headers;
  for (int col = 0; col < 5; ++col) headers += grid.GetEditText(col, 1) + '|';
  EXPECT_EQ(headers, "#|Text|X|Y|Y|");
  EXPECT_EQ(grid.GetEditText(3, 2), "1,234.5");
  a.Free();
  EXPECT_EQ(grid.GetColCount(), 3);
}

TEST_F(DataGrid, TypingPadsWithNullPointsAndWhatIsNoNumberChangesNothing) {
  TChartSeries& series = AddSeries("A", {1, 2, 3});
  series.YValues().SetOrder(TChartListOrder::Ascending);
  AddSeries("B", {}).FillSampleValues(12);
  TChartGrid& grid = Open(2, 12);
  Type("42");
  ASSERT_EQ(series.GetCount(), 11);
  EXPECT_TRUE(series.IsNullPoint(3) && series.IsNullPoint(9));
  EXPECT_EQ(series.StoredColor(10), clDefault);
  EXPECT_EQ(series.YValues()[10], 42);
  grid.SetRow(2);
  grid.OnSetEditText = [](TObject*, int, int, const std::string&) { ADD_FAILURE(); };
  Type("abc");
  EXPECT_EQ(series.YValues()[0], 1);
}

TEST_F(DataGrid, CancelAndAnUntouchedEditorKeepTheExactValue) {
  TChartSeries& series = AddSeries("A", {1234.56789, 2});
  series.SetPointColor(0, clDefault);
  TChartGrid& grid = Open(2, 2);
  testing::PressKey(vkF2);
  testing::PressKey(vkReturn);
  EXPECT_EQ(series.YValues()[0], 1234.56789);
  Type("7");
  EXPECT_EQ(series.YValues()[0], 7);
  std::string told;
  grid.OnSetEditText = [&told](TObject*, int, int, const std::string& text) { told = text; };
  testing::PressKey(vkEscape);
  EXPECT_EQ(told, "1,234.568");
  EXPECT_EQ(series.YValues()[0], 1234.56789);
  EXPECT_TRUE(editor->GetVisible());

  testing::PressKey(vkF2);
  testing::PressKey(vkBack);
  EXPECT_TRUE(series.IsNullPoint(0));
  testing::Click(Button(nbCancel));
  EXPECT_FALSE(series.IsNullPoint(0) || grid.GetEditorMode());
  grid.SetEditText(2, 2, "1,234,567.5");
  EXPECT_EQ(series.YValues()[0], 1234567.5);
}

TEST_F(DataGrid, TheNotationOfACellIsANumber) {
  TChartSeries& series = AddSeries("A", {25});
  TChartGrid& grid = Open(2, 2);
  struct Case {
    const char *format, *shown, *typed;
    double value;
  };
  for (const Case& c : {Case{"#,##0.0%", "25.0%", "45.0%", 45},
                        {"#,##0.0%", "45.0%", "1,046.5 %", 1046.5},
                        {"0.00 %", "1046.50 %", "-47", -47},
                        {"\"EUR\" 0.0 \"each\"", "-EUR 47.0 each", "EUR 48.5 each", 48.5}}) {
    series.SetValueFormat(c.format);
    EXPECT_EQ(grid.GetEditText(2, 2), c.shown);
    grid.SetEditText(2, 2, c.typed);
    EXPECT_EQ(series.YValues()[0], c.value) << c.typed;
  }
  grid.SetEditText(2, 2, "50 people");
  EXPECT_EQ(series.YValues()[0], 48.5);
  series.SetValueFormat("00e-0");
  grid.SetEditText(2, 2, "56e-1");
  EXPECT_EQ(series.YValues()[0], 5.6);
}

TEST_F(DataGrid, ANameIsThatOfAllPointsAtItsPlaceOnly) {
  const auto name_first_row = [this] {
    Open(1, 2);
    testing::PressKey(vkF2);
    for (int i = 0; i < 5; ++i) testing::PressKey(vkBack);
    Type("new");
    testing::PressKey(vkReturn);
  };
  TChartSeries& bars = AddSeries("A", {1, 2});
  TChartSeries& more = AddSeries("B", {3, 4});
  for (TChartSeries* series : {&bars, &more}) series->SetPointLabel(0, "old");
  name_first_row();
  EXPECT_EQ(bars.GetPointLabel(0) + more.GetPointLabel(0), "newnew");

  editor.reset();
  bars.Free();
  more.Free();
  TChartSeries& keywords = AddSeries<TPointSeries>("Keywords", {});
  TChartSeries& groups = AddSeries<TPointSeries>("Groups", {});
  keywords.AddXY(0.25, 1, "old");
  groups.AddXY(0.75, 1, "group");
  name_first_row();
  EXPECT_EQ(keywords.GetPointLabel(0) + groups.GetPointLabel(0), "newgroup");
}

TEST_F(DataGrid, RowsComeAndGo) {
  TChartSeries& series = AddSeries("A", {1, 2, 3});
  TChartGrid& grid = Open(2, 4);
  testing::PressKey(vkDown);
  EXPECT_EQ(series.GetCount(), 4);
  testing::PressKey(vkUp);
  EXPECT_EQ(series.GetCount(), 3);
  EXPECT_EQ(grid.GetRow(), 4);
  testing::Click(Button(nbFirst));
  testing::Click(Button(nbDelete));
  EXPECT_EQ(series.YValues().Values(), (std::vector<double>{2, 3}));
  EXPECT_EQ(series.XValues().Values(), (std::vector<double>{0, 1}));
  testing::Click(Button(nbInsert));
  EXPECT_EQ(grid.GetRow(), 4);
}

TEST_F(DataGrid, APointGoesWithoutThoseOfOtherPlaces) {
  TChartSeries& keywords = AddSeries<TPointSeries>("Keywords", {});
  TChartSeries& groups = AddSeries<TPointSeries>("Groups", {});
  for (const double x : {0.25, 0.5, 0.75}) keywords.AddXY(x, 1, "keyword");
  for (const double x : {1.25, 1.5}) groups.AddXY(x, 1, "group");
  const auto counts = [&] { return std::vector{keywords.GetCount(), groups.GetCount()}; };
  constexpr int kName = 1, kGroupValue = 4, kFirstRow = 2;
  TChartGrid& grid = Open(kName, kFirstRow);
  testing::Click(Button(nbDelete));
  EXPECT_EQ(counts(), (std::vector{2, 2}));
  grid.SetCol(kGroupValue);
  testing::Click(Button(nbDelete));
  EXPECT_EQ(counts(), (std::vector{2, 1}));
  grid.SetRow(kFirstRow + 1);  // no group stands there any more
  testing::Click(Button(nbDelete));
  EXPECT_EQ(counts(), (std::vector{1, 1}));
}

TEST_F(DataGrid, LetsGoOfASeriesThatIsFreedWhileItIsTypedIn) {
  AddSeries("A", {1, 2});
  TChartSeries& last = AddSeries("B", {3, 4});
  TChartGrid& grid = Open(3, 2);
  grid.OnSetEditText = [&](TObject*, int, int, const std::string&) { last.Free(); };
  Type("7");
  EXPECT_EQ(grid.GetColCount(), 3);
  testing::GrabImage(grid);
}

// Both stand in a window of their own here: no editor looks after them.
TEST(DataViews, ShowNothingThatHasBeenFreed) {
  const Scoped<TForm> form(new TForm);
  auto* list = Make<TChartListBox>(form.get());
  auto* grid = Make<TChartGrid>(form.get());
  auto* navigator = Make<TChartGridNavigator>(form.get());
  navigator->SetGrid(grid);
  form->Show();
  const auto columns = [grid] {
    testing::GrabImage(*grid);
    return grid->GetColCount();
  };
  Scoped<TBarSeries> removed(new TBarSeries(nullptr));
  auto* chart = new TChart(nullptr);
  chart->AddSeries(removed.get());
  AddSeriesOf<TBarSeries>(*chart, {1, 2});
  list->SetChart(chart);
  grid->SetChart(chart);
  EXPECT_EQ(columns(), 4);
  chart->RemoveSeries(removed.get());
  EXPECT_EQ(columns(), 3);
  chart->Free();
  EXPECT_EQ(columns(), 1);
  EXPECT_EQ(list->Items().GetCount(), 0);

  grid->SetSeries(removed.get());
  EXPECT_EQ(columns(), 3);
  removed->FillSampleValues(3);
  removed.reset();
  EXPECT_EQ(columns(), 1);

  TChart other(nullptr);
  AddSeriesOf<TBarSeries>(other, {1});
  grid->SetChart(&other);
  EXPECT_TRUE(navigator->Button(nbEdit).GetEnabled());
  grid->Free();
  EXPECT_FALSE(navigator->Button(nbEdit).GetEnabled());
}

}  // namespace
}  // namespace quillbox::chart
