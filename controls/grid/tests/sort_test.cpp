#include <algorithm>
#include <random>

#include "controls/grid/tests/grid_fixture.h"

namespace quillbox {
namespace {

using Sorting = GridFixture;
using Texts = std::vector<std::string>;

TEST_F(Sorting, TellsNumbersDatesAndTextsApart) {
  struct Case {
    const char* what;
    Texts given, sorted;
    TSortStyle style = ssAutoDetect;
    const char* suffix = "";
  };
  const Case cases[] = {
      {"numbers", {"10", "9", "-3", "2.5"}, {"-3", "2.5", "9", "10"}},
      {"thousands", {"1,200", "300", "1,100", "9"}, {"9", "300", "1,100", "1,200"}},
      {"numbers with their sign", {"40.0%", "5.5%", "100.0%", "0 %"}, {"0 %", "5.5%", "40.0%", "100.0%"}},
      {"numbers in line", {" 12", "120", "  5", "1000"}, {"  5", " 12", "120", "1000"}},
      {"texts", {"b", "a10", "a9", "B"}, {"B", "a10", "a9", "b"}},
      {"dates", {"12/5/1999", "1/7/2001", "3/4/1998"}, {"3/4/1998", "12/5/1999", "1/7/2001"}},
      {"percentages", {"40 %", "5 %", "100 %"}, {"5 %", "40 %", "100 %"}, ssNumber, " %"},
      {"grouped", {"1,200", "300", "1,100"}, {"300", "1,100", "1,200"}, ssNumberGrouped},
      {"words of the language",
       {"zebra", "Apfel", "\xC4pfel", "apfel"},
       {"apfel", "Apfel", "\xC4pfel", "zebra"},
       ssLocaleText},
      {"markup", {"<B>b</B>", "a"}, {"a", "<B>b</B>"}, ssPlainText},
      {"days first", {"3/4/05", "2/5/05", "30/3/05"}, {"30/3/05", "3/4/05", "2/5/05"}, ssDateDMY},
  };
  grid.SetColCount(2);
  grid.SortSettings.Column = 1;
  for (const Case& c : cases) {
    grid.OnGetFormat = [&](TObject*, int, TSortStyle& style, std::string&, std::string& suffix) {
      if (c.style != ssAutoDetect) style = c.style;
      suffix = c.suffix;
    };
    FillColumn(1, c.given);
    grid.SortSettings.Direction = sdAscending;
    grid.SortRows();
    EXPECT_EQ(Column(1), c.sorted) << c.what;
    grid.SortSettings.Direction = sdDescending;
    grid.SortRows();
    EXPECT_EQ(Column(1), Texts(c.sorted.rbegin(), c.sorted.rend())) << c.what << ", descending";
  }
}

TEST_F(Sorting, NumbersAmongWordsLeaveTheirOrder) {
  std::mt19937 random(3);
  Texts given, words;
  for (int i = 0; i < 1000; ++i) {
    std::string word;
    for (int k = 0; k < 5; ++k) word += static_cast<char>('a' + random() % 26);
    given.push_back(i % 20 == 0 ? std::to_string(1000 - i) : i % 50 == 1 ? "" : word);
    if (i % 20 != 0 && i % 50 != 1) words.push_back(word);
  }
  grid.SetColCount(2);
  FillColumn(1, given);
  grid.SortSettings.Column = 1;
  grid.SortRows();
  const Texts sorted = Column(1);
  EXPECT_TRUE(sorted.front().empty());
  EXPECT_EQ(sorted[20], "20");
  EXPECT_EQ(sorted[69], "1000");
  std::sort(words.begin(), words.end());
  EXPECT_EQ(Texts(sorted.begin() + 70, sorted.end()), words);
}

TEST_F(Sorting, SetCheckBoxesFollowClearOnes) {
  grid.SetColCount(3);
  FillColumn(2, {"on", "off", "on", "off"});
  for (int row = 1; row <= 4; ++row) {
    TCellGraphic& box = grid.CreateCellGraphic(1, row);
    box.CellType = ctCheckBox;
    box.CellBoolean = row % 2 == 1;
  }
  grid.SortSettings.Column = 1;
  grid.SortSettings.Full = false;
  grid.SortRows();
  EXPECT_EQ(Column(2), (Texts{"off", "off", "on", "on"}));
}

TEST_F(Sorting, OrdersManyRowsAndMovesThemWhole) {
  std::mt19937 random(5);
  const int count = 3000;
  grid.SetColCount(4);
  grid.SetRowCount(count + 1);
  for (int row = 1; row <= count; ++row) {
    const int group = static_cast<int>(random() % 20);
    const int number = static_cast<int>(random() % 1000);
    grid.SetCellInteger(1, row, group);
    grid.SetCellInteger(2, row, number);
    grid.SetCellInteger(3, row, group * 1000 + number);
    if (number == 7) grid.GetCellProperties(3, row).FontSize = group + 1;
  }
  grid.HideColumn(2);  // hidden cells move and decide as well
  grid.SortSettings.Column = 1;
  grid.SortRows();
  int last = -1;
  for (int row = 1; row <= count; ++row) {
    const int sum = grid.GetCellInteger(3, row);
    ASSERT_EQ(sum, grid.GetCellInteger(1, row) * 1000 + grid.GetCellInteger(2, row));
    ASSERT_GE(sum, last) << "row " << row;
    ASSERT_EQ(grid.HasCellProperties(3, row), sum % 1000 == 7);
    last = sum;
  }
  EXPECT_EQ(grid.GetRowCount(), count + 1);
  EXPECT_EQ(grid.GetColCount(), 3);
}

TEST_F(Sorting, SeveralColumnsEachWithItsDirection) {
  EXPECT_THROW(grid.SortRowsIndexed(), EAdvGridError);
  grid.SetColCount(3);
  FillColumn(1, {"a", "b", "a", "b", "c"});
  FillColumn(2, {"1", "2", "3", "4", "5"});
  grid.SortIndexes().AddSortIndex(1, false);
  grid.SortIndexes().AddSortIndex(2, true);
  grid.SortRowsIndexed();
  EXPECT_EQ(Column(1), (Texts{"c", "b", "b", "a", "a"}));
  EXPECT_EQ(Column(2), (Texts{"5", "2", "4", "1", "3"}));
}

TEST_F(Sorting, BlanksKeepTheirSide) {
  grid.SetColCount(2);
  grid.SortSettings.Column = 1;
  grid.SortSettings.IgnoreBlanks = true;
  grid.SortSettings.BlankPos = blLast;
  for (const TSortDirection direction : {sdAscending, sdDescending}) {
    FillColumn(1, {"", "b", "", "a"});
    grid.SortSettings.Direction = direction;
    grid.SortRows();
    EXPECT_EQ(Column(1), direction == sdAscending ? (Texts{"a", "b", "", ""}) : (Texts{"b", "a", "", ""}));
  }
}

TEST_F(Sorting, LeavesEverythingAloneWhenItCannotSort) {
  grid.SetColCount(2);
  FillColumn(1, {"c", "a", "b"});
  const Texts given = Column(1);
  grid.SortSettings.Column = -1;
  grid.SortRows();
  EXPECT_EQ(Column(1), given);
  grid.SortSettings.Column = 1;
  grid.OnGetFormat = [](TObject*, int, TSortStyle& style, std::string&, std::string&) { style = ssUserCompare; };
  grid.OnCustomCompare = [](TObject*, const std::string&, const std::string&, int&) { throw Exception("no"); };
  EXPECT_THROW(grid.SortRows(), Exception);
  EXPECT_EQ(Column(1), given);
  EXPECT_FALSE(grid.PaintingLocked());
  // A comparison that contradicts itself still ends.
  grid.OnCustomCompare = [](TObject*, const std::string&, const std::string&, int& result) { result = 1; };
  grid.SortRows();
  Texts now = Column(1);
  std::sort(now.begin(), now.end());
  EXPECT_EQ(now, (Texts{"a", "b", "c"}));
}

TEST_F(Sorting, TheCurrentRowFollowsItsData) {
  grid.SetColCount(3);
  FillColumn(1, {"c", "a", "b"});
  grid.SortSettings.Column = 1;
  grid.MouseActions.DisjunctRowSelect = true;
  grid.SetRow(1);
  grid.SetRowSelected(1, true);
  grid.SortRows();
  EXPECT_EQ(grid.GetRow(), 1);
  grid.SortSettings.Direction = sdDescending;
  grid.SortRows();
  grid.Navigation.MoveRowOnSort = true;
  grid.SortSettings.Direction = sdAscending;
  grid.SortRows();
  EXPECT_EQ(grid.GetRow(), 3);
  EXPECT_TRUE(grid.IsRowSelected(3));
}

TEST_F(Sorting, WithinNodesTheCurrentRowAlwaysFollowsItsData) {
  grid.SetColCount(3);
  FillColumn(1, {"", "c", "a", "b"});
  grid.NodeRowCount = 1;
  grid.CreateCellGraphic(0, 1).CellType = ctNode;
  grid.SortSettings.Column = 1;
  grid.SetRow(2);
  grid.SortRowsWithinNodes();
  EXPECT_EQ(Column(1), (Texts{"", "a", "b", "c"}));
  EXPECT_EQ(grid.GetRow(), 4);
}

TEST_F(Sorting, HeadingsStayWhenOnlyNormalCellsMove) {
  grid.SetColCount(2);
  FillColumn(0, {"1", "2", "3"});
  FillColumn(1, {"c", "a", "b"});
  grid.SortSettings.Column = 1;
  grid.SortSettings.NormalCellsOnly = true;
  grid.SortRows();
  EXPECT_EQ(Column(0), (Texts{"1", "2", "3"}));
  EXPECT_EQ(Column(1), (Texts{"a", "b", "c"}));
}

TEST_F(Sorting, AClickShowsWhatComesFirst) {
  grid.SetColCount(2);
  Texts numbers;
  for (int i = 1; i <= 200; ++i) numbers.push_back(std::to_string(i));
  FillColumn(1, numbers);
  grid.SortSettings.Show = true;
  grid.SortSettings.Column = 1;
  grid.Navigation.MoveRowOnSort = true;
  Show();
  ClickCell(1, 0);
  EXPECT_EQ(grid.GetCellText(1, 1), "200");
  EXPECT_EQ(grid.GetRow(), 200);  // still on its data
  EXPECT_EQ(grid.GetTopRow(), 1);
  testing::PressKey(grid, vkUp);
  EXPECT_EQ(grid.GetRow(), 199);
  EXPECT_GT(grid.GetTopRow(), 1);
}

TEST_F(Sorting, ClicksOnTheHeadingSort) {
  grid.SetColCount(4);
  FillColumn(1, {"b", "c", "a"});
  FillColumn(2, {"1", "2", "3"});
  grid.SortSettings.Show = true;
  grid.SortSettings.Column = 2;
  int refused = -1;
  grid.OnCanSort = [&](TObject*, int col, bool& sort) { sort = col != refused; };
  Show();
  ClickCell(1, 0);
  EXPECT_EQ(Column(1), (Texts{"a", "b", "c"}));
  ClickCell(1, 0);
  EXPECT_EQ(Column(1), (Texts{"c", "b", "a"}));
  refused = 2;
  ClickCell(2, 0);
  EXPECT_EQ(Column(2), (Texts{"2", "1", "3"}));
  // The end of a sizing is no click.
  grid.SetOptions(grid.GetOptions() | goColSizing);
  const TRect heading = grid.CellRect(1, 0);
  testing::Drag(grid, {heading.right - 1, 5}, {heading.right + 20, 5});
  EXPECT_EQ(grid.GetColWidth(1), heading.Width() + 21);
  EXPECT_EQ(Column(1), (Texts{"c", "b", "a"}));
  // The sort column keeps its data when columns move.
  grid.MoveColumn(1, 3);
  EXPECT_EQ(grid.SortSettings.Column, 3);
}

}  // namespace
}  // namespace quillbox
