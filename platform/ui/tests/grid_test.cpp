#include <gtest/gtest.h>

#include "platform/ui/grids.h"
#include "platform/ui/testing.h"

namespace quillbox {
namespace {

using testing::Click;
using testing::PressKey;

// A grid that counts what it draws and can refuse a cell.
class Grid : public TStringGrid {
 public:
  using TStringGrid::LastTopRow;
  using TStringGrid::TStringGrid;
  int drawn = 0;
  TGridCoord refused;

 protected:
  void DrawCell(int col, int row, const TRect& rect, TGridDrawState state) override {
    ++drawn;
    TStringGrid::DrawCell(col, row, rect, state);
  }
  bool SelectCell(int col, int row) override { return TGridCoord{col, row} != refused; }
};

class GridTest : public ::testing::Test {
 protected:
  GridTest() {
    grid.SetParent(&form);
    grid.SetAlign(alClient);
    form.SetClientSize(400, 300);
    grid.SetColCount(8);
    grid.SetRowCount(100);
  }
  void Show() {
    form.Show();
    testing::ProcessEvents();
    grid.FocusIfPossible();
  }
  TGridCoord Cell() const { return {grid.GetCol(), grid.GetRow()}; }
  TPoint Middle(int col, int row) const {
    const TRect rect = grid.CellRect(col, row);
    return {(rect.left + rect.right) / 2, (rect.top + rect.bottom) / 2};
  }
  void ClickCell(int col, int row, TShiftState shift = {}) {
    const TPoint p = Middle(col, row);
    Click(grid, p.x, p.y, mbLeft, shift);
  }

  TForm form;
  Grid& grid = *new Grid(&form);
};

TEST_F(GridTest, CountsKeepEverythingInside) {
  EXPECT_EQ(Cell(), (TGridCoord{1, 1}));
  grid.SetCol(7);
  grid.SetRow(99);
  grid.SetColCount(3);
  grid.SetRowCount(10);
  EXPECT_EQ(Cell(), (TGridCoord{2, 9}));
  EXPECT_THROW(grid.SetFixedCols(3), EInvalidOperation);
  EXPECT_THROW(grid.SetRow(10), EInvalidOperation);
  EXPECT_EQ(Cell(), (TGridCoord{2, 9}));
  grid.SetCells(2, 9, "kept");
  grid.SetRowCount(1);
  EXPECT_EQ(grid.GetFixedRows(), 0);
  grid.SetRowCount(20);
  EXPECT_EQ(grid.GetCells(2, 9), "kept");
  EXPECT_EQ(grid.GetRow(), 0);
}

TEST_F(GridTest, LongGridsPaintOnlyWhatIsSeen) {
  grid.SetRowCount(200'000);
  Show();
  grid.SetTopRow(199'999);
  grid.drawn = 0;
  grid.Repaint();
  EXPECT_GT(grid.drawn, 0);
  EXPECT_LT(grid.drawn, 200);
  // The last page is full, and what is drawn there is what a point there finds.
  EXPECT_EQ(grid.GetTopRow(), grid.LastTopRow());
  const TRect last = grid.CellRect(1, 199'999);
  ASSERT_FALSE(last.Empty());
  EXPECT_LE(last.bottom, grid.ClientHeight());
  EXPECT_GT(last.bottom, grid.ClientHeight() - grid.GetDefaultRowHeight() - 2);
  EXPECT_EQ(grid.MouseToCell(last.left + 1, last.top + 1), (TGridCoord{1, 199'999}));
  EXPECT_EQ(grid.GetScrollBar(true).position, grid.GetTopRow() - 1);
  EXPECT_EQ(grid.GetScrollBar(true).max, 199'999);
  grid.SetRowCount(5);
  EXPECT_EQ(grid.GetTopRow(), 1);
}

TEST_F(GridTest, KeysMoveTheCurrentCell) {
  Show();
  grid.SetOptions(grid.GetOptions() | goTabs);
  const int page = grid.VisibleRowCount();
  const TShiftState none, ctrl{.ctrl = true}, shift{.shift = true};
  struct Case {
    TGridCoord from;
    int key;
    TShiftState shift;
    TGridCoord to;
  };
  const Case cases[] = {
      {{3, 3}, vkUp, none, {3, 2}},
      {{3, 3}, vkRight, none, {4, 3}},
      {{1, 1}, vkLeft, none, {1, 1}},
      {{7, 99}, vkDown, none, {7, 99}},
      {{3, 3}, vkHome, none, {1, 3}},
      {{3, 3}, vkEnd, none, {7, 3}},
      {{3, 3}, vkHome, ctrl, {1, 1}},
      {{3, 3}, vkEnd, ctrl, {7, 99}},
      {{3, 3}, vkPageDown, none, {3, 3 + page}},
      {{3, 40}, vkPageUp, none, {3, 40 - page}},
      {{3, 3}, vkPageDown, ctrl, {3, 99}},
      {{7, 3}, vkTab, none, {1, 4}},
      {{7, 99}, vkTab, none, {1, 1}},
      {{1, 1}, vkTab, shift, {7, 99}},
  };
  for (const Case& c : cases) {
    grid.SetCol(c.from.x);
    grid.SetRow(c.from.y);
    PressKey(grid, c.key, c.shift);
    EXPECT_EQ(Cell(), c.to) << "key " << c.key << " from " << c.from.x << "," << c.from.y << " to " << grid.GetCol()
                            << "," << grid.GetRow();
    EXPECT_FALSE(grid.CellRect(c.to.x, c.to.y).Empty()) << "out of view after key " << c.key;
  }
}

TEST_F(GridTest, SelectsRangesAndAsksForEveryCell) {
  Show();
  grid.refused = {2, 4};
  ClickCell(2, 3);
  ClickCell(2, 4);
  EXPECT_EQ(Cell(), (TGridCoord{2, 3}));
  ClickCell(3, 6, {.shift = true});
  EXPECT_EQ(grid.GetSelection(), (TGridRect{2, 3, 3, 6}));
  testing::Drag(grid, Middle(3, 5), Middle(1, 2));
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 2, 3, 5}));
  // Nothing selected: the current cell stays, and the next move selects again.
  grid.SetSelection({8, 100, 8, 100});
  EXPECT_EQ(Cell(), (TGridCoord{1, 2}));
  EXPECT_FALSE(grid.GetSelection().Contains(1, 2));
  PressKey(grid, vkDown);
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 3, 1, 3}));
}

TEST_F(GridTest, BordersAndHeadingsCanBeDragged) {
  Show();
  grid.SetOptions(grid.GetOptions() | goColSizing | goColMoving);
  grid.SetCells(1, 5, "one");
  grid.SetCells(3, 5, "three");
  const TRect second = grid.CellRect(2, 0);
  testing::Drag(grid, {second.right - 1, 5}, {second.right + 39, 5});
  EXPECT_EQ(grid.GetColWidth(2), 64 + 40);
  EXPECT_EQ(grid.GetColWidth(1), 64);
  testing::Drag(grid, Middle(1, 0), Middle(3, 0));
  EXPECT_EQ(grid.GetCells(3, 5), "one");
  EXPECT_EQ(grid.GetCells(2, 5), "three");
  EXPECT_EQ(grid.GetColWidth(1), 64 + 40);
}

TEST_F(GridTest, TextsAreEditedInPlace) {
  Show();
  grid.SetOptions((grid.GetOptions() | goEditing) & ~goRangeSelect);
  grid.SetCells(2, 2, "old");
  ClickCell(2, 2);
  EXPECT_FALSE(grid.GetEditorMode());
  testing::TypeText(grid, "n");
  PressKey('E');
  EXPECT_TRUE(grid.GetEditorMode());
  EXPECT_EQ(grid.GetCells(2, 2), "ne");  // typing replaces, every change arrives at once
  PressKey(vkEscape);
  EXPECT_EQ(grid.GetCells(2, 2), "old");
  EXPECT_FALSE(grid.GetEditorMode());
  ClickCell(2, 2);  // on the current cell
  EXPECT_TRUE(grid.GetEditorMode());
  PressKey(vkDown);
  EXPECT_EQ(Cell(), (TGridCoord{2, 3}));
  EXPECT_FALSE(grid.GetEditorMode());
}

TEST_F(GridTest, RowsTakeTheirTextsAndObjectsAlong) {
  TStringList texts;
  texts.AddObject("a", &form);
  texts.Add("b");
  grid.SetRows(4, texts);
  EXPECT_EQ(grid.GetCells(1, 4), "b");
  EXPECT_EQ(grid.GetObjects(0, 4), &form);
  TStringList back;
  grid.GetRows(4, back);
  EXPECT_EQ(back.GetCount(), 8);
  EXPECT_EQ(back.GetObject(0), &form);
}

}  // namespace
}  // namespace quillbox
