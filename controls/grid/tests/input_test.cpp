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

TEST_F(Input, TheWheelScrollsChosenRowsAndLeavesTheFontLegible) {
  Fill(3, 600);
  grid.MouseActions.DisjunctRowSelect = true;
  Show();
  grid.SetTopRow(500);
  testing::Wheel(grid, 50, 50, -120);
  EXPECT_EQ(grid.GetTopRow(), 503);
  EXPECT_EQ(grid.GetRow(), 1);
  grid.Font().SetSize(9);
  for (int i = 0; i < 5; ++i) testing::Wheel(grid, 50, 50, 120, ctrl);
  EXPECT_EQ(grid.ZoomLevel(), -6);
}

TEST_F(Input, TheClickAfterFittingAColumnSorts) {
  Fill(4, 5);
  grid.SetOptions(grid.GetOptions() | goColSizing);
  grid.SortSettings.Show = true;
  Show();
  testing::DoubleClick(grid, grid.CellRect(1, 0).right - 1, 5);
  ClickCell(2, 0);
  EXPECT_EQ(grid.SortSettings.Column, 2);
}

TEST_F(Input, EscapeLeavesTheCellAsItWas) {
  Fill(3, 3);
  grid.SetOptions(grid.GetOptions() | goEditing);
  Texts offered, written;
  grid.OnGetEditText = [&](TObject*, int, int, std::string& text) { offered.push_back(text); };
  grid.OnSetEditText = [&](TObject*, int, int, const std::string& text) { written.push_back(text); };
  Show();
  for (const char* text : {"a<b and c>d", "<B>bold</B>"}) {
    grid.SetCellText(1, 1, text);
    PressKey(grid, vkF2);
    PressKey('X');
    EXPECT_EQ(grid.GetCellText(1, 1), "x");
    PressKey(vkEscape);
    EXPECT_EQ(grid.GetCellText(1, 1), text);
  }
  EXPECT_EQ(offered, (Texts{"a<b and c>d", "bold"}));
  EXPECT_EQ(written, (Texts{"x", "a<b and c>d", "x", "bold"}));
}

TEST_F(Input, TabAndHeadingsFireTheirEvents) {
  Fill(3, 3);
  grid.SetOptions(grid.GetOptions() | goTabs);
  grid.MouseActions.ColSelect = true;
  int clicked = -1;
  grid.OnKeyDown = [](TObject*, int& key, TShiftState) { key = 0; };
  grid.OnClickCell = [&](TObject*, int, int col) { clicked = col; };
  Show();
  PressKey(grid, vkTab);
  EXPECT_EQ(grid.GetCol(), 1);
  ClickCell(2, 0);
  EXPECT_EQ(clicked, 2);
}

TEST_F(Input, HintsAreMarkupOnlyWhereCellsWouldBe) {
  Fill(3, 3);
  grid.SetCellText(1, 1, "a<b and c>d</x>");
  grid.EnableHTML = false;
  grid.HintShowCells = true;
  Show();
  testing::MoveMouse(grid, Middle(1, 1).x, Middle(1, 1).y);
  THintInfo plain, marked;
  grid.CMHintShow(plain);
  EXPECT_TRUE(plain.text == "a<b and c>d</x>" && !plain.html && plain.can_show);
  grid.OnGridHint = [](TObject*, int, int, std::string& hint) { hint = "<B>bold</B>"; };
  grid.CMHintShow(marked);
  EXPECT_TRUE(marked.html && !marked.can_show);  // the grid draws it

  THintInfo secret;
  grid.OnGridHint = {};
  grid.OnIsPasswordCell = [](TObject*, int, int, bool& password) { password = true; };
  grid.CMHintShow(secret);
  EXPECT_EQ(secret.text, "");
}

TEST_F(Input, ADraggedHeadingLeavesNoMarks) {
  Fill(5, 4);
  grid.SetOptions(grid.GetOptions() | goColMoving);
  grid.EnhRowColMove = true;
  Show();
  testing::Drag(grid, Middle(1, 0), Middle(3, 0));
  EXPECT_EQ(grid.GetCellText(3, 1), "1,1");
  const TControl* heading = testing::FindControl(grid, "1,0");
  ASSERT_TRUE(heading);
  EXPECT_FALSE(heading->GetVisible());
}

TEST_F(Input, TheRightButtonEndsPanning) {
  Fill(3, 50);
  Show();
  const TPoint p = Middle(1, 3);
  testing::Click(grid, p.x, p.y, mbMiddle);
  ASSERT_NE(grid.CursorAt(p), crDefault);
  testing::Click(grid, p.x, p.y, mbRight);
  EXPECT_EQ(grid.CursorAt(p), crDefault);
}

TEST_F(Input, ALinkBeyondTheGridLeadsNowhere) {
  Fill(3, 3);
  grid.SetCellText(2, 2, "<A HREF=\"CELL://R50C2\">WWWWWWWW</A>");
  Show();
  const TPoint p = Middle(2, 2);
  TMouseMessage press;
  press.x = p.x;
  press.y = p.y;
  EXPECT_NO_THROW(grid.WMLButtonDown(press));
  EXPECT_EQ(grid.GetRow(), 1);
}

TEST_F(Input, WholeRowsAreFittedOnce) {
  grid.SetAlign(alNone);
  grid.SetBounds(0, 0, 200, 300);
  grid.SetColCount(20);
  Show();
  grid.SetIntegralHeight(true);
  const int height = grid.GetHeight();
  for (const int count : {21, 22}) grid.SetColCount(count);
  EXPECT_EQ(grid.GetHeight(), height);
}

TEST_F(Input, ACellTravelsWholeThroughTheClipboard) {
  Fill(3, 4);
  grid.SetOptions(grid.GetOptions() | goEditing);
  Show();
  const auto move_down = [&] {
    grid.SetRow(1);
    grid.CutSelectionToClipboard();
    grid.SetRow(2);
    grid.PasteSelectionFromClipboard();
  };
  grid.SetCellText(1, 1, "one\r\ntwo");
  move_down();
  EXPECT_EQ(Column(1), (Texts{"", "one\r\ntwo", "1,3"}));
  grid.ClipboardQuotesMultiline = true;
  grid.PasteText(1, 1, "\"a \"\"b\"\"\nc\"");
  EXPECT_EQ(grid.GetCellText(1, 1), "a \"b\"\r\nc");

  grid.Navigation.AllowFmtClipboard = true;
  grid.SetCellText(1, 1, "");
  grid.CreateCellGraphic(1, 1).CellType = ctImageList;
  move_down();
  EXPECT_EQ(grid.GetCellType(1, 2), ctImageList);
}

}  // namespace
}  // namespace quillbox
