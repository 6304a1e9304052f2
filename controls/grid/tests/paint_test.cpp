#include <algorithm>

#include "controls/grid/tests/grid_fixture.h"
#include "platform/base/files.h"

// What stands on the screen after changes is what a full repaint would draw.
namespace quillbox {
namespace {

using testing::PressKey;

class Painting : public GridFixture {
 protected:
  void ExpectUpToDate(const std::string& after) {
    testing::ProcessEvents();
    const TBitmap seen = testing::GrabImage(grid);
    grid.Invalidate();
    testing::ProcessEvents();
    ExpectAlike(seen, testing::GrabImage(grid), after);
  }
  static void ExpectAlike(const TBitmap& seen, const TBitmap& fresh, const std::string& after) {
    ASSERT_EQ(seen.GetHeight(), fresh.GetHeight());
    for (int y = 0; y < seen.GetHeight(); ++y) {
      const std::uint32_t *a = seen.ScanLine(y), *b = fresh.ScanLine(y);
      const auto differs = std::mismatch(a, a + seen.GetWidth(), b);
      ASSERT_EQ(differs.first, a + seen.GetWidth()) << after << ": pixel " << differs.first - a << "," << y;
    }
  }
};

TEST_F(Painting, FollowsEveryChange) {
  Fill(20, 300);
  grid.MergeCells(2, 4, 3, 6);
  grid.MergeCells(3, 0, 4, 1);
  grid.SetRowHeight(9, 40);
  grid.HideColumn(6);
  grid.SelectionRectangle = true;
  grid.ActiveCellShow = true;
  Show();
  for (const int top : {2, 5, 6, 40, 39, 299, 1}) {
    grid.SetTopRow(top);
    ExpectUpToDate("top row " + std::to_string(top));
  }
  for (const int left : {2, 3, 4, 9, 1}) {
    grid.SetLeftCol(left);
    ExpectUpToDate("left column " + std::to_string(left));
  }
  for (const int key : {vkRight, vkDown, vkDown, vkPageDown, vkEnd, vkUp, vkHome}) {
    PressKey(grid, key);
    ExpectUpToDate("key " + std::to_string(key));
    PressKey(grid, key, {.shift = true});
    ExpectUpToDate("Shift and key " + std::to_string(key));
  }
  grid.SetTopRow(1);
  grid.SetCellText(4, 8, "through the merged range");
  ExpectUpToDate("text of a merged range");
  grid.GetCellProperties(8, 3).SetBrushColor(clRed);
  ExpectUpToDate("colour behind a hidden column");
  grid.MouseActions.DisjunctRowSelect = true;
  grid.SelectRows(5, 3);
  ExpectUpToDate("selected rows");
  grid.SetRowSelected(6, false);
  ExpectUpToDate("a row less");
  TBitmap ground(8, 8);
  ground.Canvas().Brush().SetColor(clYellow);
  ground.Canvas().FillRect({0, 0, 8, 8});
  grid.BackGround.Bitmap.Assign(ground);
  ExpectUpToDate("a picture behind the cells");
}

TEST_F(Painting, AnIndentedNodeShowsItsBox) {
  grid.NodeRowCount = 1;
  grid.CellNode.Color = clRed;
  grid.CreateCellGraphic(0, 1).CellType = ctNode;
  grid.GetCellProperties(0, 1).NodeLevel = 1;
  Show();
  EXPECT_EQ(testing::GrabImage(grid).Canvas().GetPixel(9, Middle(0, 1).y + 3), clRed);
}

TEST_F(Painting, APictureInMarkupTakesTheSizeThatItsTagSays) {
  TBitmap picture(4, 4);
  picture.Canvas().Brush().SetColor(clRed);
  picture.Canvas().FillRect({0, 0, 4, 4});
  const std::string file = TempFileName("picture", ".bmp");
  picture.SaveToFile(file);
  grid.SetCellText(2, 2, "<IMG SRC=\"file://" + file + R"(" WIDTH="50" HEIGHT="16">)");
  Show();
  EXPECT_EQ(testing::GrabImage(grid).Canvas().GetPixel(Middle(2, 2).x, Middle(2, 2).y), clRed);
}

TEST_F(Painting, TheGridDrawsItsCellsWhateverDefaultDrawingSays) {
  Fill(3, 5);
  grid.SetOptions(grid.GetOptions() | goRowSelect);
  Show();
  testing::ProcessEvents();
  const TBitmap before = testing::GrabImage(grid);
  grid.DefaultDrawing = true;
  grid.Invalidate();
  ExpectAlike(before, testing::GrabImage(grid), "DefaultDrawing");
}

TEST_F(Painting, WaitsForTheEndOfAnUpdate) {
  Fill(3, 5);
  Show();
  int cells = 0;
  grid.OnGetCellColor = [&](TObject*, int, int, TGridDrawState, TBrush&, TFont&) { ++cells; };
  grid.BeginUpdate();
  grid.BeginUpdate();
  grid.SetCellText(1, 1, "new");
  grid.SetRowCount(9);
  grid.EndUpdate();
  testing::ProcessEvents();
  EXPECT_EQ(cells, 0);
  grid.EndUpdate();
  ExpectUpToDate("the update");
  EXPECT_GT(cells, 0);
}

}  // namespace
}  // namespace quillbox
