#include <gtest/gtest.h>

#include "platform/base/files.h"
#include "platform/ui/charsets.h"
#include "platform/ui/printers.h"
#include "platform/ui/tests/pixel_art.h"

namespace quillbox {
namespace {

TBitmap Drawn(int width, int height, const std::function<void(TCanvas&)>& draw) {
  TBitmap bitmap(width, height);
  bitmap.Canvas().Brush().SetColor(clBlack);
  draw(bitmap.Canvas());
  return bitmap;
}

int Greys(const TBitmap& bitmap) {
  int count = 0;
  for (int y = 0; y < bitmap.GetHeight(); ++y)
    for (int x = 0; x < bitmap.GetWidth(); ++x) count += (bitmap.ScanLine(y)[x] & 0xFF) % 0xFF != 0;
  return count;
}

TEST(FineDrawing, SmoothingSoftensOnlyWhatSlantsAndEndsWithRestore) {
  const auto line = [](bool smooth, TPoint to) {
    return Greys(Drawn(20, 20, [&](TCanvas& c) {
      c.SetSmoothing(smooth);
      {
        const SavedCanvas saved(c);
        c.SetSmoothing(!smooth);
      }
      c.MoveTo(2, 2);
      c.LineTo(to.x, to.y);
    }));
  };
  EXPECT_GT(line(true, {18, 9}), 10);
  EXPECT_EQ(line(true, {18, 2}), 0);
  EXPECT_EQ(line(false, {18, 9}), 0);
}

TEST(FineDrawing, PenEnds) {
  const auto drawn = [](TPenEndStyle end) {
    return Drawn(30, 12, [&](TCanvas& c) {
      c.Pen().SetWidth(8);
      c.Pen().SetEndStyle(end);
      c.MoveTo(10, 6);
      c.LineTo(20, 6);
    });
  };
  const auto before_start = [&](TPenEndStyle end, int y) { return drawn(end).Canvas().GetPixel(6, y) == clBlack; };
  EXPECT_TRUE(before_start(esSquare, 6) && before_start(esSquare, 2));
  EXPECT_TRUE(before_start(esRound, 6) && !before_start(esRound, 2));
  EXPECT_FALSE(before_start(esFlat, 6));
}

TEST(FineDrawing, FillsAndPicturesShineThroughAndRectanglesInvert) {
  TBitmap bitmap(3, 1), red(1, 1);
  red.Fill(clRed);
  bitmap.Fill(clBlue);
  TCanvas& c = bitmap.Canvas();
  c.Brush().SetColor(clRed);
  c.Brush().SetOpacity(51);
  c.FillRect({0, 0, 1, 1});
  c.BlendRect({1, 0, 2, 1}, red, {0, 0, 1, 1}, 51);
  c.InvertRect({2, 0, 3, 1});
  for (const int x : {0, 1}) {
    EXPECT_NEAR(RedOf(c.GetPixel(x, 0)), 51, 1);
    EXPECT_NEAR(BlueOf(c.GetPixel(x, 0)), 204, 1);
  }
  EXPECT_EQ(c.GetPixel(2, 0), clYellow);
  c.SetCopyMode(cmSrcInvert);
  c.Draw(2, 0, red);
  EXPECT_EQ(c.GetPixel(2, 0), clLime);
}

TEST(FineDrawing, ScaledMappingAndAClipThatIsLiftedOnlyAsFarAsItWasFixed) {
  EXPECT_EQ(Art(Drawn(8, 3,
                      [](TCanvas& c) {
                        c.IntersectClipRect({0, 0, 7, 3});
                        c.FixClip();
                        c.SetScale(2, 0.5);
                        EXPECT_EQ(c.FromDevice({6, 2}), (TPoint{3, 4}));
                        c.SetClipRect({0, 0, 1, 2});
                        c.FillRect({0, 0, 99, 99});
                        c.ResetClip();
                        c.FillRect({2, 4, 99, 99});
                      })),
            "##......\n........\n....###.\n");
}

TEST(FineDrawing, CharacterSetAndPitchDecideWhatIsDrawn) {
  const TBitmap bytes = Drawn(40, 20, [](TCanvas& c) {
    c.Brush().SetStyle(bsClear);
    c.Font().SetCharset(204);
    c.TextOut(0, 0, "\xC6\xF3\xEA");
    EXPECT_EQ(c.TextWidth("\xC6\xF3\xEA"), c.WideTextWidth(u"\u0416\u0443\u043A"));
  });
  const TBitmap wide = Drawn(40, 20, [](TCanvas& c) {
    c.Brush().SetStyle(bsClear);
    c.WideTextOut(0, 0, u"\u0416\u0443\u043A");
  });
  EXPECT_GT(Greys(wide), 20);
  EXPECT_EQ(Art(bytes), Art(wide));
  EXPECT_EQ(CharsetTextToUnicode("\x82\xA0z\x82", 128), u"\u3042z?");

  TFont font("No such font", 10);
  font.SetPitch(fpFixed);
  EXPECT_EQ(font.Metrics().Width("iii"), font.Metrics().Width("WWW"));
}

TEST(BitmapCanvas, LastsThroughEverySizeAndTellsThePicture) {
  TPicture picture;
  TCanvas& canvas = picture.Bitmap().Canvas();
  canvas.Brush().SetColor(clRed);
  canvas.FillRect({0, 0, 5, 5});  // still empty
  picture.Bitmap().SetSize(2, 2);
  picture.Bitmap().SetSize(30, 30);
  const TBitmap before = picture.Bitmap();
  int changes = 0;
  picture.OnChange = [&](TObject*) { ++changes; };
  canvas.TextWidth("measuring");
  EXPECT_EQ(changes, 0);
  canvas.Rectangle({0, 0, 30, 30});
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(picture.Bitmap().Canvas().GetPixel(25, 25), clRed);
  EXPECT_TRUE(SamePixels(before, TBitmap(30, 30)));
}

TEST(BitmapFiles, HaveTheWantedDepth) {
  const std::pair<TPixelFormat, int> depths[] = {{pf1bit, 1},   {pf4bit, 4},    {pf8bit, 8},  {pf15bit, 16},
                                                 {pf16bit, 16}, {pfDevice, 24}, {pf32bit, 32}};
  for (const auto& [format, bits] : depths) {
    TBitmap bitmap(11, 3), again;
    bitmap.Canvas().SetPixel(9, 0, clBlack);
    if (bits > 1) bitmap.Canvas().SetPixel(1, 2, clRed);
    bitmap.PixelFormat = format;
    TMemoryStream file;
    bitmap.SaveToStream(file);
    EXPECT_EQ(file.Text()[28], bits);
    file.SetPosition(0);
    again.LoadFromStream(file);
    for (const TPoint p : {TPoint{9, 0}, {1, 2}, {0, 0}, {10, 2}})
      EXPECT_EQ(again.Canvas().GetPixel(p.x, p.y) & 0xF8F8F8, bitmap.Canvas().GetPixel(p.x, p.y) & 0xF8F8F8)
          << bits;
  }
}

TEST(ImageList, TellsItsLinksWhicheverDiesFirst) {
  int changes = 0;
  TChangeLink link;
  link.OnChange = [&](TObject*) { ++changes; };
  {
    TImageList list;
    list.RegisterChanges(link);
    list.RegisterChanges(*std::make_unique<TChangeLink>());
    list.Add(TBitmap(16, 16));
    list.Replace(0, TBitmap(16, 16));
  }
  EXPECT_EQ(changes, 2);
  EXPECT_EQ(link.Sender(), nullptr);
}

TEST(Printer, KeepsThePixelsOfAVeryTallPictureOnTheChosenPaper) {
  TPrinter printer;
  const std::string name = TempFileName("tall", ".pdf");
  printer.SetOutputFile(name);
  EXPECT_FALSE(printer.SetPaper(9999));
  printer.SetPaperSize({1000, 2540});
  EXPECT_EQ(printer.GetPaper().code, kCustomPaper);
  ASSERT_TRUE(printer.SetPaper(11));
  EXPECT_EQ(printer.GetPaper().size, (TSize{1480, 2100}));
  TBitmap tall(8, 70'000);
  tall.Canvas().GradientFill({0, 0, 8, 70'000}, clRed, clBlue, true);
  PrintJob job(printer, "Tall");
  printer.Canvas().StretchDraw({0, 0, 500, 3000}, tall);
  job.Finish();
  const std::string pdf = ReadFile(name);
  EXPECT_NE(pdf.find("/MediaBox [0 0 420"), pdf.npos);
  const size_t picture = pdf.find("/Height 70000");
  ASSERT_NE(picture, pdf.npos);
  EXPECT_GT(pdf.find("endstream", picture) - picture, 1000U);
}

}  // namespace
}  // namespace quillbox
