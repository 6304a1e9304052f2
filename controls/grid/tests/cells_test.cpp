#include "controls/grid/tests/grid_fixture.h"
#include "platform/ui/clipboard.h"

// Texts, merged ranges, hidden columns and rows, and what changes the shape of the grid.
namespace quillbox {
namespace {

using Cells = GridFixture;
using Texts = std::vector<std::string>;

TEST_F(Cells, MergedRangeIsOneCell) {
  Fill(6, 6);
  EXPECT_FALSE(grid.HasCellProperties(2, 2));
  grid.MergeCells(1, 1, 3, 2);
  EXPECT_EQ(grid.GetCellText(3, 2), "1,1");
  grid.SetCellText(2, 2, "new");
  EXPECT_EQ(grid.GetCellText(1, 1), "new");
  EXPECT_EQ(grid.GetMergeExtent(3, 2), (TPoint{2, 1}));
  EXPECT_EQ(grid.GetBaseCell(3, 2), (TGridCoord{1, 1}));
  grid.SplitCells(2, 2);
  EXPECT_EQ(grid.GetCellText(2, 2), "2,2");
  EXPECT_FALSE(grid.IsMergedCell(1, 1));
  grid.MergeCells(4, 4, 1, 1);
  EXPECT_FALSE(grid.IsMergedCell(4, 4));
}

TEST_F(Cells, KeysAndClicksTreatMergedCellsAsOne) {
  Fill(6, 8);
  grid.MergeCells(2, 2, 2, 3);
  Show();
  ClickCell(3, 4);
  EXPECT_EQ((TGridCoord{grid.GetCol(), grid.GetRow()}), (TGridCoord{2, 2}));
  testing::PressKey(grid, vkRight);
  EXPECT_EQ(grid.GetCol(), 4);
  testing::PressKey(grid, vkLeft);
  testing::PressKey(grid, vkDown);
  EXPECT_EQ((TGridCoord{grid.GetCol(), grid.GetRow()}), (TGridCoord{2, 5}));
}

TEST_F(Cells, HiddenColumnsStayInTheStore) {
  Fill(5, 4);
  grid.SetColWidth(2, 33);
  grid.HideColumn(2);
  EXPECT_EQ(grid.GetColCount(), 4);
  EXPECT_EQ(grid.RealColIndex(2), 3);
  EXPECT_EQ(grid.DisplayColIndex(3), 2);
  EXPECT_EQ(grid.GetCellText(2, 1), "2,1");
  grid.HideRow(2);  // takes the hidden column's cell along
  EXPECT_EQ(grid.GetCellText(2, 2), "2,3");
  grid.ShowAllRows();
  EXPECT_EQ(grid.GetCellText(2, 2), "2,2");
  grid.ShowAllColumns();
  EXPECT_EQ(grid.GetColWidth(2), 33);
  EXPECT_EQ(grid.GetColCount(), 5);
  grid.HideColumns(0, 4);
  EXPECT_EQ(grid.GetColCount(), 1);
}

TEST_F(Cells, HiddenRowsComeBackAtTheirPlaces) {
  Fill(2, 10);
  const Texts all = Column(1);
  grid.GetCellProperties(1, 4).FontSize = 20;
  grid.HideRows(3, 5);
  EXPECT_EQ(grid.GetRowCount(), 7);
  EXPECT_EQ(grid.RealRowIndex(3), 6);
  EXPECT_EQ(grid.DisplayRowIndex(6), 3);
  EXPECT_TRUE(grid.IsRowHidden(4));
  grid.ShowAllRows();
  EXPECT_EQ(Column(1), all);
  EXPECT_EQ(grid.GetCellProperties(1, 4).FontSize, 20);
  // Rows between that were never hidden keep their places.
  grid.HideRow(5);
  grid.HideRow(3);
  grid.HideRow(8);
  grid.ShowRows(3, 5);
  EXPECT_EQ(grid.GetRowCount(), 9);
  grid.ShowAllRows();
  EXPECT_EQ(Column(1), all);
  // When the grid has shrunk meanwhile, they stand at its end.
  grid.HideRow(9);
  grid.SetRowCount(4);
  grid.ShowAllRows();
  EXPECT_EQ(Column(1), (Texts{"1,1", "1,2", "1,3", "1,9"}));
}

TEST_F(Cells, FilterShowsWhatEveryConditionAccepts) {
  FillColumn(1, {"apple", "pear", "avocado", "plum", "apricot"});
  FillColumn(2, {"5", "6", "20", "7", "8"});
  const Texts all = Column(1);
  int reported = 0;
  grid.OnFilterProgress = [&](TObject*, int percent) { reported = percent; };
  grid.Filter.Add(1, "a*");
  grid.Filter.Add(2, "<10");
  grid.SetFilterActive(true);
  EXPECT_EQ(Column(1), (Texts{"apple", "apricot"}));
  EXPECT_EQ(reported, 100);
  grid.SetFilterActive(false);
  EXPECT_EQ(Column(1), all);
  grid.Filter.Clear();
  grid.Filter.Add(1, "none");
  grid.SetFilterActive(true);
  EXPECT_EQ(Column(1), Texts{""});  // one empty row to stand on
  EXPECT_EQ(grid.GetFixedRows(), 1);
  grid.SetFilterActive(false);
  EXPECT_EQ(Column(1), all);
  EXPECT_EQ(grid.GetFixedRows(), 1);
}

TEST_F(Cells, RowsAndColumnsKeepTheirCellsTogether) {
  Fill(4, 6);
  grid.GetCellProperties(2, 3).FontSize = 9;
  grid.SetRowHeight(3, 50);
  grid.InsertRows(2, 2);
  EXPECT_EQ(Column(2), (Texts{"2,1", "", "", "2,2", "2,3", "2,4", "2,5"}));
  EXPECT_EQ(grid.GetRowHeight(5), 50);
  EXPECT_EQ(grid.GetRowHeight(3), grid.GetDefaultRowHeight());
  grid.RemoveRows(2, 2);
  EXPECT_TRUE(grid.HasCellProperties(2, 3));
  grid.RemoveCols(1, 1);
  EXPECT_TRUE(grid.HasCellProperties(1, 3));
  EXPECT_EQ(grid.GetCellText(1, 3), "2,3");
  grid.InsertCols(1, 1);
  EXPECT_EQ(grid.GetCellText(2, 3), "2,3");
  grid.SortSettings.Column = 2;
  grid.SwapColumns(2, 3);
  EXPECT_EQ(grid.GetCellText(3, 3), "2,3");
  EXPECT_EQ(grid.SortSettings.Column, 3);
  grid.SetRow(5);
  grid.RemoveRows(3, 3);
  EXPECT_EQ(grid.GetRow(), 2);
  grid.RemoveRows(1, 2);  // nothing is left to select
  EXPECT_FALSE(grid.GetSelection().Contains(grid.GetCol(), grid.GetRow()));
}

TEST_F(Cells, EqualNeighboursMerge) {
  FillColumn(1, {"A", "A", "B", "B", "B"});
  FillColumn(2, {"x", "x", "x", "x", "y"});
  grid.MergedColumns().SetCommaText("1,2");
  EXPECT_EQ(grid.GetMergeExtent(1, 1).y, 1);
  EXPECT_EQ(grid.GetMergeExtent(1, 3).y, 2);
  EXPECT_EQ(grid.GetMergeExtent(2, 1).y, 1);  // only inside the groups of column 1
  EXPECT_EQ(grid.GetMergeExtent(2, 3).y, 1);
  EXPECT_FALSE(grid.IsMergedCell(2, 5));
}

TEST_F(Cells, NumbersAreReadFromTexts) {
  grid.SetCellInteger(1, 1, -12);
  EXPECT_EQ(grid.GetCellText(1, 1), "-12");
  EXPECT_EQ(grid.GetCellInteger(2, 1), 0);
  grid.SetCellText(1, 1, "12a");
  EXPECT_THROW(grid.GetCellInteger(1, 1), EAdvGridError);
  grid.SetCellText(1, 1, "3000000000");
  EXPECT_THROW(grid.GetCellInteger(1, 1), EAdvGridError);
  grid.SetCellFloat(1, 1, 3.14159);
  EXPECT_EQ(grid.GetCellText(1, 1), "3.14");
  const std::pair<const char*, double> floats[] = {
      {"(1,234.50)", -1234.5}, {"$ 12.5", 12.5}, {"12a", 12}, {"abc", 0}};
  for (const auto& [text, value] : floats) {
    grid.SetCellText(1, 1, text);
    EXPECT_EQ(grid.GetCellFloat(1, 1), value) << text;
  }
  grid.SetCellText(1, 1, "1.2.3");
  EXPECT_THROW(grid.GetCellFloat(1, 1), EAdvGridError);
}

TEST_F(Cells, AreReachedByTheColumnThatIsShown) {
  Fill(4, 4);
  grid.HideColumn(1);
  grid.SetOptions(grid.GetOptions() | goEditing);
  Clipboard().SetText("a\tb");
  EXPECT_EQ(grid.PasteFromClipboardAt(1, 2), 2);
  EXPECT_EQ(grid.GetCellText(2, 2) + grid.GetCellText(3, 2), "ab");
  grid.SetCellText(2, 1, "one\r\nfourteen");
  EXPECT_EQ(grid.ColumnTextWidth(1), 3);
  grid.Multilinecells = true;
  EXPECT_EQ(grid.ColumnTextWidth(1), 8);
}

TEST_F(Cells, RowFlagsAnswerForRowsOfTheGridOnly) {
  Fill(3, 6);
  EXPECT_THROW(grid.IsRowSelected(6), EAdvGridError);
  EXPECT_THROW(grid.SetRowSelected(-1, true), EAdvGridError);
  grid.SelectRows(2, 2);
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 2, 2, 3}));
  EXPECT_EQ(grid.GetSelectedRowCount(), 0);
  grid.MouseActions.DisjunctRowSelect = true;
  grid.SelectRows(4, 9);
  EXPECT_EQ(grid.GetSelectedRowCount(), 2);
  grid.RemoveRows(4, 1);
  EXPECT_TRUE(grid.IsRowSelected(4));
  EXPECT_EQ(grid.GetSelectedRowCount(), 1);
}

TEST_F(Cells, OneColumnTakesTheRoomThatIsLeft) {
  Show();
  grid.SetColCount(3);
  grid.SetColWidth(0, 100);
  grid.SetColWidth(1, 100);
  EXPECT_THROW(grid.StretchColumn(5), Exception);
  EXPECT_THROW(grid.StretchColumn(-2), Exception);
  grid.ColumnSize.SetStretch(true);
  EXPECT_EQ(grid.GetColWidth(2), grid.ClientWidth() - 200 - 1);
  form.SetClientSize(650, 400);
  testing::ProcessEvents();
  EXPECT_EQ(grid.GetColWidth(2), grid.ClientWidth() - 200 - 1);
}

TEST_F(Cells, HeadingsAreWrittenByTheList) {
  Fill(3, 3);
  grid.ColumnHeaders.SetTextStr("Word\r\nFre\\nquency");
  EXPECT_EQ(grid.GetCellText(1, 0), "Fre\rquency");
  EXPECT_EQ(grid.GetCellText(2, 0), "2,0");
  TStringList others;
  others.Add("Case");
  grid.ColumnHeaders.Assign(others);  // as a whole: nothing else stays in the row
  EXPECT_EQ(grid.GetCellText(0, 0), "Case");
  EXPECT_EQ(grid.GetCellText(1, 0) + grid.GetCellText(2, 0), "");
}

TEST_F(Cells, NodesHideTheirRows) {
  Fill(3, 9);
  grid.CreateCellGraphic(0, 2).CellType = ctNode;
  grid.CreateCellGraphic(0, 6).CellType = ctNode;
  const Texts all = Column(1);
  grid.CollapseNode(2);
  EXPECT_EQ(Column(1), (Texts{"1,1", "1,2", "1,6", "1,7", "1,8"}));
  EXPECT_TRUE(grid.IsNodeCollapsed(2));
  grid.CollapseNode(2);
  grid.ExpandNode(2);
  EXPECT_EQ(Column(1), all);
}

}  // namespace
}  // namespace quillbox
