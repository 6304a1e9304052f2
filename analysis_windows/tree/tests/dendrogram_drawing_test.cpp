#include <gtest/gtest.h>

#include "analysis_windows/tree/dendrogram_view.h"
#include "platform/ui/testing.h"

namespace quillbox::clustering {
namespace {

// A chain: each item joins all that follow it.
Dendrogram Chain(int count) {
  Dendrogram dendrogram;
  for (int item = count - 2; item >= 0; --item)
    dendrogram.tree.merges.push_back({item, item + 1, static_cast<float>(item) / static_cast<float>(count - 2)});
  dendrogram.tree.leaf_order = OrderLeaves(count, dendrogram.tree.merges);
  for (int item = 0; item < count; ++item) dendrogram.labels.push_back("Item " + std::to_string(item));
  dendrogram.title = "CHAIN";
  return dendrogram;
}

bool SamePixels(const TBitmap& a, const TBitmap& b, int top_in_b) {
  for (int y = 0; y < a.GetHeight(); ++y)
    if (!std::equal(a.ScanLine(y), a.ScanLine(y) + a.GetWidth(), b.ScanLine(y + top_in_b))) return false;
  return true;
}

TEST(DendrogramDrawing, PlacesMergesByOrderOrByLevel) {
  Dendrogram dendrogram = Chain(5);
  const DendrogramLayout ordered(dendrogram, 500);
  EXPECT_EQ(ordered.tree_width, 500 - ordered.label_width - 25);
  EXPECT_EQ(ordered.brackets.back().x, ordered.label_width + ordered.tree_width);
  EXPECT_EQ(ordered.brackets[1].y1, 3 * ordered.row_height);
  EXPECT_NEAR(ordered.brackets[1].y2, 4.5 * ordered.row_height, 0.5);
  EXPECT_EQ(ordered.brackets[1].x2, ordered.brackets[0].x);

  dendrogram.show_levels = true;
  const DendrogramLayout levelled(dendrogram, 500);
  EXPECT_EQ(levelled.brackets.front().x, levelled.label_width + 5);
  EXPECT_NEAR(levelled.brackets.back().x, levelled.label_width + 5 + levelled.tree_width / 1.02, 0.5);
}

TEST(DendrogramDrawing, AMergeStandsAboveItsLevelOnTheScale) {
  TDendrogramView view(nullptr);
  Dendrogram dendrogram = Chain(7);  // at 1.0, 0.8 ... 0.0
  dendrogram.show_levels = true;
  view.SetDendrogram(dendrogram);
  const DendrogramLayout& layout = view.Layout();
  TBitmap picture = PictureBitmap(view.Picture(), TRect::Sized(0, 0, layout.size.cx, layout.size.cy));
  for (const Bracket& bracket : layout.brackets)
    EXPECT_EQ(picture.Canvas().GetPixel(bracket.x, 8 * layout.row_height + 3), clBlack) << bracket.x;
}

TEST(DendrogramDrawing, TheMergesThatTheCutUndoesAreNotBlack) {
  TDendrogramView view(nullptr);
  Dendrogram dendrogram = Chain(5);
  dendrogram.cluster_count = 3;
  view.SetDendrogram(dendrogram);
  TBitmap picture = PictureBitmap(view.Picture(), TRect::Sized(0, 0, view.Layout().size.cx, view.Layout().size.cy));
  std::string black;
  for (const Bracket& bracket : view.Layout().brackets)
    black += picture.Canvas().GetPixel(bracket.x, bracket.y1 + 3) == clBlack ? 'y' : 'n';
  EXPECT_EQ(black, "yynn");
}

TEST(DendrogramDrawing, AnyPartLooksAsItDoesInTheWhole) {
  TDendrogramView view(nullptr);
  Dendrogram dendrogram = Chain(30);
  dendrogram.tree.merges = {};
  for (int item = 29; item > 0; --item) dendrogram.tree.merges.push_back({0, 30 - item, item / 30.0f});
  dendrogram.cluster_count = 10;
  dendrogram.show_levels = true;
  view.SetDendrogram(dendrogram);
  const DrawnPicture picture = view.Picture();
  const TBitmap whole = PictureBitmap(picture, TRect::Sized(0, 0, picture.size.cx, picture.size.cy));
  for (int top = 0; top + 37 <= picture.size.cy; top += 11)
    ASSERT_TRUE(SamePixels(PictureBitmap(picture, TRect::Sized(0, top, picture.size.cx, 37)), whole, top)) << top;
}

TEST(DendrogramView, ScrollsAndKeepsItsTopRowWhenZoomed) {
  TForm form;
  form.SetClientSize(400, 300);
  auto* view = Make<TDendrogramView>(&form);
  view->SetAlign(alClient);
  Dendrogram dendrogram = Chain(200);
  view->SetDendrogram(dendrogram);
  form.Show();
  testing::Wheel(*view, 50, 50, -240);
  EXPECT_EQ(view->GetOffset().y, 6 * view->Layout().row_height);
  dendrogram.font_size = 14;
  view->SetDendrogram(dendrogram);
  EXPECT_EQ(view->GetOffset().y, 6 * view->Layout().row_height);
  testing::PressKey(*view, vkEnd);
  EXPECT_EQ(view->GetOffset().y + view->ClientHeight(), view->Layout().size.cy);
  EXPECT_EQ(view->Layout().size.cx, view->ClientWidth());
}

}  // namespace
}  // namespace quillbox::clustering
