#include "controls/grid/tests/grid_fixture.h"

namespace quillbox {
namespace {

using testing::PressKey;
using Texts = std::vector<std::string>;

class Input : public GridFixture {
 protected:
  Texts Selected() const {
    Texts rows;
    for (int row = 0; row < grid.GetRowCount(); ++row) {
      if (grid.IsRowSelected(row)) rows.push_back(std::to_string(row));
    }
    return rows;
  }
  static constexpr TShiftState ctrl{.ctrl = true}, shift{.shift = true};
};

TEST_F(Input, AnySetOfRowsBySelectingWithCtrlAndShift) {
  Fill(3, 12);
  grid.MouseActions.DisjunctRowSelect = true;
  grid.SetOptions(grid.GetOptions() | goRowSelect);
  Show();
  ClickCell(1, 3);
  EXPECT_EQ(Selected(), Texts{"3"});
  ClickCell(1, 6, ctrl);
  EXPECT_EQ(Selected(), (Texts{"3", "6"}));
  ClickCell(1, 3, ctrl);
  EXPECT_EQ(Selected(), Texts{"6"});
  ClickCell(1, 2);
  ClickCell(1, 4, shift);
  EXPECT_EQ(Selected(), (Texts{"2", "3", "4"}));
  PressKey(grid, vkDown);
  EXPECT_EQ(Selected(), Texts{"5"});
  PressKey(grid, vkDown, shift);
  EXPECT_EQ(Selected(), (Texts{"5", "6"}));
  PressKey(grid, vkSpace);
  EXPECT_EQ(Selected(), Texts{"5"});
  testing::Drag(grid, Middle(1, 8), Middle(1, 10));
  EXPECT_EQ(Selected(), (Texts{"8", "9", "10"}));
}

TEST_F(Input, TheWheelMovesTheRowAndZooms) {
  Fill(3, 50);
  Show();
  const auto turn = [&](int delta, TShiftState keys = {}) { testing::Wheel(grid, 50, 50, delta, keys); };
  grid.SetRow(5);
  turn(-120);
  EXPECT_EQ(grid.GetRow(), 8);
  grid.SetRow(2);
  turn(120);
  EXPECT_EQ(grid.GetRow(), 1);
  grid.SetRow(49);
  turn(-120);
  EXPECT_EQ(grid.GetRow(), 49);
  const int width = grid.GetColWidth(1), height = grid.GetRowHeight(7);
  for (int i = 0; i < 11; ++i) turn(-120, ctrl);
  EXPECT_EQ(grid.GetColWidth(1), width + 9);  // three notches of three
  EXPECT_EQ(grid.GetRowHeight(7), height + 9);
}

TEST_F(Input, KeysInsertAndDeleteRows) {
  Fill(2, 5);
  Show();
  grid.SetRow(2);
  PressKey(grid, vkInsert);
  EXPECT_EQ(grid.GetRowCount(), 5);
  grid.Navigation.AllowInsertRow = grid.Navigation.AllowDeleteRow = true;
  PressKey(grid, vkInsert);
  EXPECT_EQ(grid.GetCellText(1, 2), "");
  EXPECT_EQ(grid.GetCellText(1, 3), "1,2");
  grid.Navigation.InsertPosition = pInsertAfter;
  PressKey(grid, vkInsert);
  EXPECT_EQ(grid.GetRow(), 3);
  grid.OnCanDeleteRow = [](TObject*, int row, bool& allow) { allow = row != 3; };
  PressKey(grid, vkDelete);
  EXPECT_EQ(grid.GetRowCount(), 7);
  grid.OnCanDeleteRow = nullptr;
  while (grid.GetRowCount() > 2) PressKey(grid, vkDelete);
  grid.SetCellText(1, 1, "last");
  PressKey(grid, vkDelete);  // emptied, not removed
  EXPECT_EQ(grid.GetRowCount(), 2);
  EXPECT_EQ(grid.GetCellText(1, 1), "");
}

TEST_F(Input, CheckBoxesAndRadioGroupsChangeBySpaceAndClick) {
  Fill(3, 5);
  grid.CreateCellGraphic(1, 1).CellType = ctCheckBox;
  TCellGraphic& data = grid.CreateCellGraphic(1, 2);
  data.CellType = ctDataCheckBox;
  grid.SetCellText(1, 2, "y");
  TCellGraphic& radio = grid.CreateCellGraphic(1, 3);
  radio.CellType = ctRadio;
  auto options = std::make_unique<TStringList>();
  options->SetTextStr("a\r\nb\r\nc");
  radio.SetObject(std::move(options));
  radio.CellIndex = 2;
  int clicks = 0;
  grid.OnCheckBoxClick = [&](TObject*, int, int, bool) { ++clicks; };
  Show();
  ClickCell(1, 1);
  bool state = true;
  EXPECT_TRUE(grid.GetCheckBoxState(1, 1, state));
  EXPECT_FALSE(state);  // the grid does not allow editing
  grid.SetOptions(grid.GetOptions() | goEditing);
  ClickCell(1, 1);
  grid.GetCheckBoxState(1, 1, state);
  EXPECT_TRUE(state);
  grid.SetRow(2);
  PressKey(grid, vkSpace);
  EXPECT_EQ(grid.GetCellText(1, 2), "Y");
  PressKey(grid, vkSpace);
  EXPECT_EQ(grid.GetCellText(1, 2), "N");
  EXPECT_EQ(clicks, 3);
  grid.SetRow(3);
  PressKey(grid, vkSpace);
  EXPECT_EQ(radio.CellIndex, 0);
  EXPECT_EQ(grid.GetCellText(1, 3), "a");
  grid.OnCanEditCell = [](TObject*, int, int, bool& allow) { allow = false; };
  PressKey(grid, vkSpace);
  EXPECT_EQ(grid.GetCellText(1, 3), "a");
}

TEST_F(Input, HeadingsSelectWholeColumnsAndRows) {
  Fill(6, 8);
  grid.MouseActions.ColSelect = grid.MouseActions.RowSelect = grid.MouseActions.AllSelect = true;
  Show();
  ClickCell(2, 0);
  EXPECT_EQ(grid.GetSelection(), (TGridRect{2, 1, 2, 7}));
  testing::Drag(grid, Middle(0, 5), Middle(0, 3));
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 3, 5, 5}));
  ClickCell(0, 0);
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 1, 5, 7}));
}

TEST_F(Input, TypingGoesToTheRowThatBeginsSo) {
  FillColumn(1, {"apple", "apricot", "banana", "cherry"});
  grid.Navigation.AutoGotoWhenSorted = grid.Navigation.AutoGotoIncremental = true;
  Show();
  testing::TypeText(grid, "apr");
  EXPECT_EQ(grid.GetRow(), 2);
  testing::TypeText(grid, "x");
  EXPECT_EQ(grid.GetRow(), 2);
  PressKey(grid, vkDown);
  testing::TypeText(grid, "c");
  EXPECT_EQ(grid.GetRow(), 4);
}

TEST_F(Input, FixedCellsAndVetoesKeepTheCurrentCell) {
  Fill(4, 8);
  grid.FixedFooters = 1;
  grid.FixedRightCols = 1;
  Show();
  grid.OnRowChanging = [](TObject*, int, int to, bool& allow) { allow = to != 3; };
  ClickCell(1, 2);
  for (const TGridCoord cell : {TGridCoord{1, 3}, TGridCoord{3, 2}, TGridCoord{1, 7}, TGridCoord{0, 4}}) {
    ClickCell(cell.x, cell.y);
    EXPECT_EQ((TGridCoord{grid.GetCol(), grid.GetRow()}), (TGridCoord{1, 2})) << cell.x << "," << cell.y;
  }
}

}  // namespace
}  // namespace quillbox
