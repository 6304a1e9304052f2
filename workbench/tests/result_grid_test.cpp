#include "workbench/result_grid.h"

#include <gtest/gtest.h>
#include <malloc.h>

#include "platform/ui/clipboard.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::testing;
using namespace quillbox::workbench;

TEST(ResultGrid, AWideTableTakesNoRoomForCellsThatAreMadeOnDemand) {
  TForm form;
  TAdvStringGrid& grid = *MakeResultGrid(&form, {"", ""}, 1);
  SetHeadings(grid, std::vector<std::string>(2000, "Case"));
  const size_t before = mallinfo2().uordblks;
  ShowItems(grid, 1000, [](int item, int col) { return std::to_string(item + col); });
  EXPECT_LT(mallinfo2().uordblks, before + 5'000'000);  // a slot for every cell is 80 MB
  EXPECT_EQ(grid.GetCellText(1999, 1000), "2998");
}

TEST(ResultGrid, TypingChoosesTheRowThatBeginsSo) {
  TForm form;
  TAdvStringGrid& grid = *MakeResultGrid(&form, {"", "N"}, 1);
  const std::vector<std::string> words = {"BEE", "BUS", "BUSES", "CAR", "UNIT"};
  ShowItems(grid, 5, [&](int item, int col) { return col ? "1" : words[static_cast<size_t>(item)]; });
  form.Show();
  grid.SetFocus();
  TypeText(grid, "bus");
  EXPECT_EQ(ChosenTexts(grid), std::vector<std::string>{"BUS"});
  Wait(1100);
  TypeText(grid, "u");
  EXPECT_EQ(ChosenTexts(grid), std::vector<std::string>{"UNIT"});
}

TEST(ResultGrid, RowsAreChosenByNameAndFigure) {
  TForm form;
  form.SetClientSize(400, 300);
  TAdvStringGrid& grid = *MakeResultGrid(&form, {"", "N"}, 1);
  grid.SetBounds(0, 0, 400, 300);
  const std::vector<std::string> words = {"A", "B", "C", "D", "E"};
  grid.SetRowCount(6);
  for (int i = 0; i < 5; ++i) {
    grid.SetCellText(0, i + 1, words[static_cast<size_t>(i)]);
    grid.SetCellText(1, i + 1, std::to_string(9 - i));
  }
  form.Show();
  int menus = 0;
  form.OnContextPopup = [&](TObject*, TPoint, bool&) { ++menus; };
  struct Step {
    int col, row;
    TMouseButton button;
    TShiftState shift;
    std::vector<std::string> chosen;
  };
  const Step steps[] = {
      {0, 2, mbLeft, {}, {"B"}},
      {0, 4, mbLeft, {.ctrl = true}, {"B", "D"}},
      {0, 2, mbRight, {}, {"B", "D"}},  // the menu is for all of them, or for the one under the mouse
      {0, 2, mbLeft, {.ctrl = true}, {"D"}},
      {0, 5, mbLeft, {.shift = true}, {"B", "C", "D", "E"}},
      {1, 3, mbLeft, {}, {"C"}},
      {1, 1, mbRight, {}, {"A"}},  // the menu is for this one
      {1, 0, mbLeft, {}, {"A"}},   // sorts; the choice stays on its word
      {1, 0, mbRight, {}, {"A"}},
  };
  for (const Step& step : steps) {
    const TRect cell = grid.CellRect(step.col, step.row);
    Click(grid, (cell.left + cell.right) / 2, (cell.top + cell.bottom) / 2, step.button, step.shift);
    EXPECT_EQ(ChosenTexts(grid), step.chosen) << "column " << step.col << ", row " << step.row;
    EXPECT_TRUE(step.button == mbLeft || step.row == 0 || grid.GetRow() == step.row);
  }
  EXPECT_EQ(menus, 2);  // none for the rows where the headings are
  EXPECT_EQ(grid.GetCellText(0, 1), "E");

  // The chosen rows can be taken to other programs, and nothing can be lost on the way.
  ChooseRow(grid, 2);
  PressKey(grid, 'C', {.ctrl = true});
  const std::string copied = Clipboard().GetText();
  EXPECT_NE(copied.find(grid.GetCellText(0, 2) + "\t" + grid.GetCellText(1, 2)), std::string::npos) << copied;
  for (const char key : {'X', 'V'}) {
    PressKey(grid, key, {.ctrl = true});
    EXPECT_FALSE(grid.GetCellText(0, 2).empty());
    EXPECT_EQ(Clipboard().GetText(), copied);
  }

  RemoveRowsOf(grid, {"B", "C"});
  EXPECT_EQ(grid.GetRowCount(), 4);
  RemoveRowsOf(grid, {"A", "D", "E"});
  EXPECT_EQ(grid.GetRowCount(), 2);
  EXPECT_FALSE(HasData(grid));
  EXPECT_TRUE(ChosenTexts(grid).empty());
}
