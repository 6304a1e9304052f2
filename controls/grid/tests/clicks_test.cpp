#include "controls/grid/tests/grid_fixture.h"
#include "platform/ui/clipboard.h"

// What one press and its release tell, ask and select.
namespace quillbox {
namespace {

using testing::PressKey;

class Clicks : public GridFixture {
 protected:
  TCellGraphic& Graphic(int col, int row, TCellType type) {
    TCellGraphic& graphic = grid.CreateCellGraphic(col, row);
    graphic.CellType = type;
    return graphic;
  }
  void MakeRadioGroup(int col, int row, int index) {
    TCellGraphic& group = Graphic(col, row, ctRadio);
    auto options = std::make_unique<TStringList>();
    options->SetCommaText("a,b,c");
    group.SetObject(std::move(options));
    group.CellIndex = index;
  }
  void AllowEditing() { grid.SetOptions(grid.GetOptions() | goEditing); }
};

TEST_F(Clicks, AreToldOnceWhateverStandsInTheCell) {
  Fill(5, 12);
  AllowEditing();
  grid.MouseActions.ColSelect = grid.MouseActions.RowSelect = grid.MouseActions.AllSelect = true;
  grid.FixedFooters = 1;
  grid.NodeRowCount = 1;
  Graphic(0, 10, ctNode);
  TCellGraphic& button = Graphic(1, 3, ctButton);
  button.CellIndex = 60 | 20 << 16;
  MakeRadioGroup(1, 4, 0);
  Graphic(1, 5, ctCheckBox);
  grid.SetCellText(1, 6, "<A HREF=\"CELL://R5C2\">WWWWWWWW</A>");
  grid.SetCellText(1, 7, R"(<CONTROL ID="c" TYPE="CHECK" VALUE="TRUE" WIDTH="50">WWWWWWWW)");
  std::string told;
  grid.OnClick = [&](TObject*) { told += "click "; };
  grid.OnButtonClick = [&](TObject*, int, int) { told += "button "; };
  Show();
  const std::pair<TGridCoord, const char*> cells[] = {{{2, 2}, "a text"},
                                                      {{0, 10}, "a node"},
                                                      {{1, 3}, "a button"},
                                                      {{1, 4}, "a radio group"},
                                                      {{1, 5}, "a check box"},
                                                      {{1, 6}, "a link"},
                                                      {{1, 7}, "a control in markup"},
                                                      {{2, 0}, "a column"},
                                                      {{0, 0}, "everything"},
                                                      {{2, 11}, "a footer"}};
  for (const auto& [cell, what] : cells) {
    told.clear();
    ClickCell(cell.x, cell.y);
    EXPECT_EQ(told, grid.IsButtonCell(cell.x, cell.y) ? "button click " : "click ") << what;
  }
}

TEST_F(Clicks, SelectUpToTheLastDataCell) {
  Fill(6, 8);
  grid.MouseActions.ColSelect = grid.MouseActions.RowSelect = grid.MouseActions.AllSelect = true;
  grid.FixedRightCols = grid.FixedFooters = 1;
  Show();
  ClickCell(0, 0);
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 1, 4, 6}));
  ClickCell(2, 0);
  EXPECT_EQ(grid.GetSelection(), (TGridRect{2, 1, 2, 6}));
  ClickCell(0, 3);
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 3, 4, 3}));
  testing::Drag(grid, Middle(0, 5), Middle(0, 7));
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 5, 4, 6}));
  testing::Drag(grid, Middle(3, 0), Middle(5, 0));
  EXPECT_EQ(grid.GetSelection(), (TGridRect{3, 1, 4, 6}));
  grid.SelectRows(2, 2);
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 2, 4, 3}));
  grid.SelectRows(1, 7);
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 1, 4, 6}));
  EXPECT_TRUE(grid.IsCellSelected(4, 6));
  grid.SetOptions(grid.GetOptions() | goRowSelect);  // the rectangle goes over the whole row now
  EXPECT_FALSE(grid.IsCellSelected(5, 6));
  grid.MouseActions.DisjunctRowSelect = true;
  grid.SelectRows(1, 7);
  EXPECT_TRUE(grid.IsCellSelected(4, 6));
  EXPECT_FALSE(grid.IsCellSelected(4, 7) || grid.IsCellSelected(5, 6));
}

TEST_F(Clicks, AskOnceWhetherTheCurrentCellMayChange) {
  Fill(4, 8);
  Show();
  int rows = 0, columns = 0, cells = 0;
  grid.OnRowChanging = [&](TObject*, int, int, bool& allow) { allow = ++rows == 0; };
  grid.OnColChanging = [&](TObject*, int, int, bool&) { ++columns; };
  grid.OnCellChanging = [&](TObject*, int, int, int, int, bool&) { ++cells; };
  ClickCell(2, 3);
  EXPECT_EQ((TGridCoord{rows, columns}), (TGridCoord{1, 1}));
  EXPECT_EQ(cells, 1);
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 1, 1, 1}));
  grid.Navigation.AlwaysEdit = true;
  AllowEditing();
  ClickCell(2, 3);
  testing::ProcessEvents();
  EXPECT_TRUE(grid.GetEditorMode());  // still where it was
  grid.CloseCellEditor();
  grid.Navigation.AlwaysEdit = false;
  grid.OnRowChanging = {};
  testing::Drag(grid, Middle(1, 2), Middle(2, 4));
  EXPECT_EQ(grid.GetSelection(), (TGridRect{1, 2, 2, 4}));
}

TEST_F(Clicks, SpaceTellsTheOptionThatItHasChosen) {
  Fill(3, 4);
  AllowEditing();
  MakeRadioGroup(1, 1, 1);
  MakeRadioGroup(1, 2, -1);  // by its cell's text
  grid.SetCellText(1, 2, "b");
  int told = -1;
  grid.OnRadioClick = grid.OnRadioMouseUp = [&](TObject*, int, int, int option) { told = option; };
  Show();
  for (const int row : {1, 2}) {
    grid.SetRow(row);
    for (const int option : {2, 0}) {
      PressKey(grid, vkSpace);
      EXPECT_EQ(told, option) << row;
    }
  }
  grid.SetRowHeight(2, 100);
  const TRect cell = grid.CellRect(1, 2);
  testing::Click(grid, cell.left + 5, cell.bottom - 5);  // below the options: the release tells what is chosen
  EXPECT_EQ(told, 0);
}

TEST_F(Clicks, TheSelectionsCornerFillsAlsoWhatIsNotEdited) {
  Fill(4, 8);
  grid.SelectionRectangle = grid.SelectionResizer = grid.Navigation.AllowSmartClipboard = true;
  grid.OnCanEditCell = [](TObject*, int row, int, bool& allow) { allow = row != 3; };
  Show();
  const TRect corner = grid.CellRect(1, 1);
  testing::Drag(grid, {corner.right - 2, corner.bottom - 2}, Middle(1, 4));
  EXPECT_EQ(Column(1), (std::vector<std::string>{"1,1", "1,1", "1,3", "1,1", "1,5", "1,6", "1,7"}));
  grid.PasteSelectionFromClipboard();
  EXPECT_FALSE(grid.CanEditCell(1, 1));
}

TEST_F(Clicks, HoveringStaysInTheGrid) {
  Fill(3, 8);
  grid.Hovering = true;
  Show();
  const auto rest = [&](int row) {
    testing::MoveMouse(grid, Middle(1, row).x, Middle(1, row).y);
    grid.WMTimer(111);
    return grid.GetRow();
  };
  EXPECT_EQ(rest(3), 3);
  TPanel& cover = *Make<TPanel>(&grid);
  cover.SetBounds(0, 0, 400, 300);
  testing::ProcessEvents();
  EXPECT_EQ(rest(5), 3);
}

}  // namespace
}  // namespace quillbox
