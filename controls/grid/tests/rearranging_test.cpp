#include <algorithm>
#include <functional>
#include <random>

#include "controls/grid/tests/grid_fixture.h"

namespace quillbox {
namespace {

using Texts = std::vector<std::string>;

class Rearranging : public GridFixture {
 protected:
  std::vector<Texts> Shown() const {
    std::vector<Texts> rows(static_cast<size_t>(grid.GetRowCount()));
    for (int row = 0; row < grid.GetRowCount(); ++row)
      for (int col = 0; col < grid.GetColCount(); ++col) rows[row].push_back(grid.GetCellText(col, row));
    return rows;
  }
  // Every range is a rectangle inside the grid whose cells all name the same base.
  void ExpectSoundRanges() {
    for (int row = 0; row < grid.GetRowCount(); ++row) {
      for (int col = 0; col < grid.GetColCount(); ++col) {
        const TGridRect span = grid.CellSpan(col, row);
        ASSERT_TRUE(span.Contains(col, row) && span.left >= 0 && span.top >= 0);
        for (int y = span.top; y <= span.bottom; ++y)
          for (int x = span.left; x <= span.right; ++x) ASSERT_EQ(grid.CellSpan(x, y), span);
      }
    }
  }
};

template <class List>
void Move(List& list, int from, int to) {
  const auto item = list[from];
  list.erase(list.begin() + from);
  list.insert(list.begin() + to, item);
}

TEST_F(Rearranging, EveryCellGoesOnShowingItsText) {
  Show();
  std::mt19937 random(4);
  const auto between = [&](int first, int last) { return first + static_cast<int>(random() % (last - first + 1)); };
  std::vector<Texts> model;
  for (int step = 0; step < 1500; ++step) {
    if (step % 25 == 0 || grid.GetRowCount() < 5 || grid.GetColCount() < 4) {
      grid.ClearAll();
      Fill(6, 9);
      model = Shown();
    }
    const int rows = grid.GetRowCount(), cols = grid.GetColCount();
    const int row = between(1, rows - 2),
              last_row = between(row, step % 3 == 0 ? rows - 1 : std::min(rows - 1, row + 2));
    const int col = between(1, cols - 2), last_col = between(col, cols - 1);
    const int action = between(0, 15);
    switch (action) {
      case 0:
        if (last_row - row + 2 == rows) continue;  // a grid keeps one row that is not fixed
        grid.RemoveRows(row, last_row - row + 1);
        model.erase(model.begin() + row, model.begin() + last_row + 1);
        break;
      case 1:
        grid.InsertRows(row, 1 + step % 3);
        model.insert(model.begin() + row, 1 + step % 3, Texts(cols));
        break;
      case 2:
        grid.RemoveCols(col, std::max(1, last_col - col));
        for (Texts& texts : model) texts.erase(texts.begin() + col, texts.begin() + std::max(col + 1, last_col));
        break;
      case 3:
        grid.InsertCols(col, 1 + step % 3);
        for (Texts& texts : model) texts.insert(texts.begin() + col, 1 + step % 3, "");
        break;
      case 4:
        grid.SwapColumns(col, last_col);
        for (Texts& texts : model) std::swap(texts[col], texts[last_col]);
        break;
      case 5:
        grid.SwapRows(row, last_row);
        std::swap(model[row], model[last_row]);
        break;
      case 6:
        grid.MoveRow(last_row, row);
        Move(model, last_row, row);
        break;
      case 7:
        grid.HideRows(row, last_row);
        ExpectSoundRanges();
        testing::GrabImage(grid);
        grid.MoveColumn(col, last_col);
        grid.ShowAllRows();
        for (Texts& texts : model) Move(texts, col, last_col);
        break;
      case 8: {
        grid.SortSettings.Column = col;
        grid.SortSettings.Direction = step % 2 ? sdAscending : sdDescending;
        grid.SortRows();
        const std::vector<Texts> sorted = Shown();
        ASSERT_TRUE(std::is_permutation(model.begin(), model.end(), sorted.begin()));
        model = sorted;
        break;
      }
      case 9:
        grid.ClearRect(col, row, last_col, row);
        std::fill(model[row].begin() + col, model[row].begin() + last_col + 1, "");
        break;
      case 10:
        grid.HideColumns(col, last_col);
        testing::GrabImage(grid);
        grid.MoveRow(row, last_row);
        grid.ShowAllColumns();
        Move(model, row, last_row);
        break;
      default:
        grid.MergeCells(col, row, last_col - col + 1, last_row - row + 1);
        for (int y = row; y <= last_row; ++y)
          for (int x = col; x <= last_col; ++x) model[y][x] = model[row][col];
    }
    ASSERT_EQ(Shown(), model) << "step " << step << ", action " << action;
    ASSERT_NO_FATAL_FAILURE(ExpectSoundRanges());
    testing::GrabImage(grid);
  }
}

TEST_F(Rearranging, RangesShrinkAndGetHiddenRowsBack) {
  Fill(3, 8);
  grid.MergeCells(1, 1, 1, 4);
  grid.HideRows(1, 2);
  EXPECT_EQ(grid.CellSpan(1, 2), (TGridRect{1, 1, 1, 2}));
  grid.SetCellText(1, 1, "new");
  grid.ShowAllRows();
  EXPECT_EQ(grid.CellSpan(1, 2), (TGridRect{1, 1, 1, 4}));
  EXPECT_EQ(grid.GetCellText(1, 1), "new");
  EXPECT_EQ(grid.GetCellText(1, 0), "1,0");
  grid.SetRowCount(3);
  EXPECT_EQ(grid.CellSpan(1, 2), (TGridRect{1, 1, 1, 2}));
}

TEST_F(Rearranging, HeadingsStayFixedWhenEverythingWasHidden) {
  Fill(3, 4);
  grid.HideRows(1, 3);
  grid.HideColumns(1, 2);
  grid.ShowAllRows();
  grid.ShowAllColumns();
  EXPECT_EQ(grid.GetFixedRows(), 1);
  EXPECT_EQ(grid.GetFixedCols(), 1);
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 1, 1, 1}));
}

TEST_F(Rearranging, TheRowThatStandsInForHiddenOnesGoesAlone) {
  struct Case {
    const char* name;
    std::function<void()> change;  // while no row passes the filter
    Texts added;
  } cases[] = {
      {"nothing", [] {}, {}},
      {"it was removed", [&] { grid.RemoveRows(1, 1); }, {}},
      {"a row was added", [&] { grid.AddRow(), grid.SetCellText(1, 2, "new"); }, {"new"}},
      {"an empty one was added", [&] { grid.AddRow(); }, {""}},
      {"it was written to", [&] { grid.SetCellText(1, 1, "new"); }, {"new"}},
      {"it was sorted away", [&] { grid.AddRow(), grid.SetCellText(1, 2, "a"), grid.SortRows(); }, {"a"}},
  };
  grid.Filter.Add(1, "nowhere");
  for (const Case& c : cases) {
    grid.ClearAll();
    Fill(3, 5);
    grid.SetFilterActive(true);
    EXPECT_EQ(grid.GetRowCount(), 2);
    c.change();
    grid.SetFilterActive(false);
    Texts expected{"1,1", "1,2", "1,3", "1,4"};
    expected.insert(expected.end(), c.added.begin(), c.added.end());
    EXPECT_EQ(Column(1), expected) << c.name;
    EXPECT_EQ(grid.GetCellText(1, 0), "1,0") << c.name;
    EXPECT_EQ(grid.GetFixedRows(), 1) << c.name;
  }

  Fill(3, 5);
  grid.SetRowCount(5);
  grid.HideRows(1, 4);
  grid.AddRow();
  grid.SortSettings.Column = 1;
  grid.SortSettings.Direction = sdDescending;
  grid.SortRows();
  grid.ShowAllRows();
  EXPECT_EQ(Column(1), (Texts{"1,1", "1,2", "1,3", "1,4", ""}));
  EXPECT_EQ(grid.GetFixedRows(), 1);
}

TEST_F(Rearranging, HidingTakesNoHeadingIntoAFilterAndNoRowThatIsNotThere) {
  Fill(3, 5);
  grid.Filter.Add(1, "nowhere");
  grid.HideRows(1, 4);
  grid.SetFilterActive(true);
  EXPECT_EQ(grid.GetCellText(1, 0), "1,0");
  grid.SetFilterActive(false);
  EXPECT_EQ(Column(1), (Texts{"1,1", "1,2", "1,3", "1,4"}));

  grid.HideRows(4, 4);
  grid.RemoveRows(1, 1);
  grid.HideRows(2, 3);  // there is no row 3 now
  grid.ShowAllRows();
  EXPECT_EQ(Column(1), (Texts{"1,2", "1,3", "1,4"}));
}

TEST_F(Rearranging, NodesInsideNodesHideTheirOwnRows) {
  Fill(2, 10);
  const std::pair<int, int> nodes[] = {{1, 6}, {2, 3}, {7, 3}};
  for (const auto& [row, span] : nodes) {
    TCellGraphic& node = grid.CreateCellGraphic(0, row);
    node.CellType = ctNode;
    node.CellIndex = span;
  }
  const auto shown = [&] {
    std::string rows;
    for (int row = 1; row < grid.GetRowCount(); ++row) rows += std::to_string(grid.RealRowIndex(row));
    return rows;
  };
  grid.CollapseNode(2);
  EXPECT_EQ(shown(), "1256789");
  grid.CollapseNode(1);
  EXPECT_EQ(shown(), "1789");
  grid.ExpandNode(1);
  EXPECT_EQ(shown(), "1256789");  // the inner one is still closed
  grid.ExpandNode(2);
  EXPECT_EQ(shown(), "123456789");
}

TEST_F(Rearranging, TheFooterCountsTheRowsThatAreThere) {
  Fill(2, 6);
  for (int row = 1; row < 5; ++row) grid.SetCellText(1, row, "2");
  grid.FloatingFooter.SetVisible(true);
  grid.GetCellProperties(1, 5).FooterTotal = TCellProperties::Total::Sum;
  grid.HideRows(2, 3);
  EXPECT_EQ(grid.GetCellFloat(1, 3), 4);
  grid.ShowAllRows();
  EXPECT_EQ(grid.GetCellFloat(1, 5), 8);
}

TEST_F(Rearranging, TheStretchedColumnMakesRoomForTheScrollBar) {
  grid.ColumnSize.SetStretch(true);
  grid.ColumnSize.StretchColumn = -1;
  Show();
  const auto free = [&] {
    int used = 0;
    for (int col = 0; col < grid.GetColCount(); ++col) used += grid.GetColWidth(col);
    return grid.ClientWidth() - used;
  };
  const int width = grid.ClientWidth();
  for (const int rows : {100, 3, 100}) {
    grid.SetRowCount(rows);
    EXPECT_EQ(grid.ClientWidth() < width, rows == 100);
    EXPECT_EQ(free(), 1) << rows;
  }
  form.SetClientSize(500, 4000);
  testing::ProcessEvents();
  EXPECT_EQ(free(), 1);
}

TEST_F(Rearranging, RowsBeforeTheFirstAreNotSelected) {
  Fill(2, 5);
  grid.MouseActions.DisjunctRowSelect = true;
  grid.SelectRows(-1, 3);
  EXPECT_EQ(grid.GetSelectedRowCount(), 2);
  EXPECT_TRUE(grid.IsRowSelected(1));
}

TEST_F(Rearranging, TheLastColumnCountsBehindAHiddenOne) {
  Fill(5, 3);
  grid.HideColumn(1);
  for (const int col : {3, 4}) grid.SetCellText(col, 1, "7");
  grid.FloatingFooter.SetVisible(true);
  grid.GetCellProperties(4, 2).FooterTotal = TCellProperties::Total::Sum;
  grid.UpdateFooter(-1);
  EXPECT_EQ(grid.GetCellFloat(4, 2), 7);
  grid.MergeEqualCellsInRow(1, true);
  EXPECT_EQ(grid.GetBaseCell(4, 1), (TGridCoord{3, 1}));
}

}  // namespace
}  // namespace quillbox
