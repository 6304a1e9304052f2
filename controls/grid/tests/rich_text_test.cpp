#include "controls/grid/tests/grid_fixture.h"
#include "platform/ui/clipboard.h"

namespace quillbox {
namespace {

const std::string kRich = R"({\rtf1\ansi{\colortbl;\red255\green0\blue0;}\fs40\b\cf1 HHH red words})";

class RichText : public GridFixture {
 protected:
  RichText() {
    Fill(3, 4);
    grid.SetColWidth(1, 300);
    grid.SetCellText(1, 1, kRich);
    grid.AutoSizeRow(1);
    Show();
  }
  bool Shows(TColor color) {
    TBitmap image = testing::GrabImage(grid);
    const TRect cell = grid.CellRect(1, 1).Inflated(-3, -3);
    for (int y = cell.top; y < cell.bottom; ++y)
      for (int x = cell.left; x < cell.right; ++x)
        if (image.Canvas().GetPixel(x, y) == color) return true;
    return false;
  }
};

TEST_F(RichText, IsPaintedInItsColoursUnlessSelected) {
  EXPECT_GT(grid.GetRowHeight(1), 28);
  grid.SelectionTextColor = clYellow;
  EXPECT_TRUE(Shows(clYellow));
  EXPECT_FALSE(Shows(clRed));
  grid.SelectionRTFKeep = true;
  grid.Invalidate();
  EXPECT_TRUE(Shows(clRed));
}

TEST_F(RichText, IsCopiedAsPlainAndAsRichText) {
  grid.Navigation.AllowRTFClipboard = true;
  grid.CopySelectionToClipboard();
  EXPECT_EQ(Clipboard().GetText(), "HHH red words");
  EXPECT_EQ(Clipboard().GetFormat("Rich Text Format"), kRich);
}

TEST_F(RichText, IsEditedWithItsFormatting) {
  grid.SetOptions(grid.GetOptions() | goEditing);
  grid.OnGetEditorType = [](TObject*, int, int, TEditorType& type) { type = edRichEdit; };
  int selections = 0;
  grid.OnRichEditSelectionChange = [&](TObject*) { ++selections; };
  testing::PressKey(vkF2);
  testing::PressKey(vkDown);
  EXPECT_EQ(grid.GetCellText(1, 1), kRich);
  EXPECT_EQ(grid.GetRow(), 2);

  grid.SetRow(1);
  testing::PressKey(vkF2);
  testing::ProcessEvents();
  testing::PressKey(vkEnd);
  testing::TypeText(*form.GetActiveControl(), "!");
  testing::PressKey(vkDown);
  EXPECT_EQ(grid.PlainCellText(1, 1), "HHH red words!");
  EXPECT_TRUE(Shows(clRed));
  EXPECT_GT(selections, 0);

  grid.WordWrap = true;
  grid.SizeWhileTyping.Height = true;
  const int height = grid.GetRowHeight(2);
  testing::PressKey(vkF2);
  EXPECT_EQ(form.GetActiveControl()->GetText().substr(0, 3), "1,2");
  EXPECT_EQ(grid.GetRowHeight(2), height);
  testing::TypeText(*form.GetActiveControl(), "a");
  testing::PressKey(vkReturn);
  testing::TypeText(*form.GetActiveControl(), "b");
  EXPECT_GT(grid.GetRowHeight(2), height);
  grid.CloseCellEditor();
  EXPECT_EQ(grid.PlainCellText(1, 2), "a\r\nb");
}

}  // namespace
}  // namespace quillbox
