#include <gtest/gtest.h>

#include <functional>

#include "platform/ui/tests/pixel_art.h"

namespace quillbox {
namespace {

struct Drawing {
  const char* name;
  std::function<void(TCanvas&)> draw;
  const char* art;
};

void Check(int width, int height, const std::vector<Drawing>& drawings) {
  for (const Drawing& drawing : drawings) {
    TBitmap bitmap(width, height);
    bitmap.Canvas().Brush().SetStyle(bsClear);
    drawing.draw(bitmap.Canvas());
    EXPECT_EQ(Art(bitmap), drawing.art) << drawing.name;
  }
}

void Line(TCanvas& c, TPoint from, TPoint to) {
  c.MoveTo(from.x, from.y);
  c.LineTo(to.x, to.y);
}

TEST(Canvas, LinesLeaveOutTheirEnd) {
  Check(6, 3,
        {
            {"right",
             [](TCanvas& c) {
               Line(c, {1, 1}, {4, 1});
             },
             "......\n.###..\n......\n"},
            {"left",
             [](TCanvas& c) {
               Line(c, {4, 1}, {1, 1});
             },
             "......\n..###.\n......\n"},
            {"down",
             [](TCanvas& c) {
               Line(c, {2, 0}, {2, 2});
             },
             "..#...\n..#...\n......\n"},
            {"up",
             [](TCanvas& c) {
               Line(c, {2, 2}, {2, 0});
             },
             "......\n..#...\n..#...\n"},
            {"slanted",
             [](TCanvas& c) {
               Line(c, {0, 0}, {2, 2});
             },
             "#.....\n.#....\n......\n"},
            {"flat",
             [](TCanvas& c) {
               Line(c, {0, 0}, {5, 2});
             },
             "##....\n..##..\n....#.\n"},
            {"no length",
             [](TCanvas& c) {
               Line(c, {2, 1}, {2, 1});
             },
             "......\n......\n......\n"},
            {"around a corner",
             [](TCanvas& c) {
               Line(c, {0, 0}, {3, 0});
               c.LineTo(3, 2);
             },
             "####..\n...#..\n......\n"},
            {"dots go on around a corner",
             [](TCanvas& c) {
               const TPoint points[] = {{0, 0}, {5, 0}, {5, 3}};
               c.Pen().SetStyle(psSmallDots);
               c.Polyline(points);
             },
             "#.#.#.\n.....#\n......\n"},
            {"far outside",
             [](TCanvas& c) {
               Line(c, {-90000, 1}, {90000, 1});
             },
             "......\n######\n......\n"},
        });
}

TEST(Canvas, ShapesLeaveOutRightAndBottom) {
  Check(7, 6,
        {
            {"rectangle",
             [](TCanvas& c) {
               c.Rectangle({1, 1, 5, 5});
             },
             ".......\n.####..\n.#..#..\n.#..#..\n.####..\n.......\n"},
            {"filled, without outline",
             [](TCanvas& c) {
               c.Pen().SetStyle(psClear);
               c.Brush().SetColor(clRed);
               c.Rectangle({1, 1, 5, 3});
             },
             ".......\n.####..\n.####..\n.......\n.......\n.......\n"},
            {"wide pen grows around the line",
             [](TCanvas& c) {
               c.Pen().SetWidth(3);
               c.Rectangle({1, 1, 6, 6});
             },
             "#######\n#######\n#######\n###.###\n#######\n#######\n"},
            {"wide pen inside",
             [](TCanvas& c) {
               c.Pen().SetWidth(2);
               c.Pen().SetStyle(psInsideFrame);
               c.Rectangle({0, 0, 6, 6});
             },
             "######.\n######.\n##..##.\n##..##.\n######.\n######.\n"},
            {"frame",
             [](TCanvas& c) {
               c.Brush().SetColor(clBlue);
               c.FrameRect({0, 0, 3, 3});
             },
             "###....\n#.#....\n###....\n.......\n.......\n.......\n"},
            {"polygon",
             [](TCanvas& c) {
               const TPoint points[] = {{0, 0}, {4, 0}, {4, 4}};
               c.Polygon(points);
             },
             "#####..\n.#..#..\n..#.#..\n...##..\n....#..\n.......\n"},
            {"circle",
             [](TCanvas& c) {
               c.Ellipse({0, 0, 6, 6});
             },
             ".####..\n#....#.\n#....#.\n#....#.\n#....#.\n.####..\n"},
        });
}

TEST(Canvas, AnInvertingPenTwiceLeavesNoTrace) {
  TBitmap bitmap(20, 20);
  bitmap.Canvas().GradientFill({0, 0, 20, 20}, clRed, clNavy, true);
  const TBitmap before(bitmap);
  for (const TPenMode mode : {pmXor, pmNotXor, pmNot}) {
    TCanvas& canvas = bitmap.Canvas();
    canvas.Brush().SetStyle(bsClear);
    canvas.Pen().SetColor(mode == pmNotXor ? clBlack : clWhite);
    canvas.Pen().SetMode(mode);
    for (int round = 0; round < 2; ++round) {
      canvas.Rectangle({2, 2, 18, 18});
      Line(canvas, {0, 0}, {19, 7});
      EXPECT_EQ(SamePixels(bitmap, before), round == 1) << mode;
    }
  }
}

TEST(Canvas, ClipsAndComesBack) {
  Check(6, 3,
        {
            {"inside a rectangle and its hole",
             [](TCanvas& c) {
               c.Brush().SetColor(clBlack);
               {
                 const SavedCanvas saved(c);
                 c.SetOrigin(1, 0);
                 c.IntersectClipRect({0, 0, 4, 3});
                 c.ExcludeClipRect({1, 1, 3, 2});
                 EXPECT_EQ(c.ClipRect(), (TRect{0, 0, 4, 3}));
                 c.FillRect({-9, -9, 99, 99});
               }
               c.SetPixel(0, 0, clRed);
             },
             "#####.\n.#..#.\n.####.\n"},
            {"nothing at all",
             [](TCanvas& c) {
               c.IntersectClipRect({2, 2, 2, 2});
               c.Brush().SetColor(clBlack);
               c.FillRect({0, 0, 6, 3});
             },
             "......\n......\n......\n"},
        });
}

// 254 units are one inch, 96 pixels; y grows upwards.
TEST(Canvas, MapsTenthsOfAMillimetre) {
  TBitmap bitmap(200, 200);
  TCanvas& canvas = bitmap.Canvas();
  canvas.Brush().SetColor(clBlack);
  canvas.SetMapping(TCanvas::Mapping::TenthMillimetres);
  EXPECT_EQ(canvas.ToDevice({254, -508}), (TPoint{96, 192}));
  EXPECT_EQ(canvas.FromDevice({96, 192}), (TPoint{254, -508}));
  EXPECT_EQ(canvas.ClipRect(), (TRect{0, 0, 529, -529}));
  canvas.FillRect({127, -127, 254, -254});  // half an inch in
  canvas.SetMapping(TCanvas::Mapping::Pixels);
  EXPECT_EQ(canvas.GetPixel(48, 48), clBlack);
  EXPECT_EQ(canvas.GetPixel(95, 95), clBlack);
  EXPECT_EQ(canvas.GetPixel(47, 48), clWhite);
  EXPECT_EQ(canvas.GetPixel(96, 95), clWhite);
  EXPECT_EQ(canvas.GetPixel(200, 0), clNone);

  // Text hangs from its point in both mappings.
  canvas.Brush().SetColor(clWhite);
  canvas.FillRect({0, 0, 200, 200});
  canvas.SetMapping(TCanvas::Mapping::TenthMillimetres);
  canvas.Font().SetHeight(-100);  // 1 cm
  canvas.Brush().SetStyle(bsClear);
  TRect box{127, -127, 500, -400};
  EXPECT_EQ(canvas.DrawText("HH", box, dtLeft), canvas.TextHeight());
  int top = 200, bottom = -1;
  for (int y = 0; y < 200; ++y)
    for (int x = 0; x < 200; ++x)
      if ((bitmap.ScanLine(y)[x] & 0xFF) < 128) top = std::min(top, y), bottom = std::max(bottom, y);
  EXPECT_GT(top, 48);
  EXPECT_NEAR(bottom - top, 27, 2);  // a capital letter of 38 pixels
}

}  // namespace
}  // namespace quillbox
