#include <gtest/gtest.h>

#include "platform/base/files.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/tests/pixel_art.h"

namespace quillbox {
namespace {

TBitmap Sample() {
  TBitmap bitmap(5, 3);
  for (int y = 0; y < 3; ++y)
    for (int x = 0; x < 5; ++x) bitmap.Canvas().SetPixel(x, y, RGB(40 * x, 90 * y, 200));
  return bitmap;
}

std::string Saved(const TBitmap& bitmap, const std::string& format) {
  TMemoryStream stream;
  bitmap.SaveAs(stream, format);
  return std::string(stream.Text());
}

TEST(Bitmap, ComesBackFromItsFiles) {
  const TBitmap sample = Sample();
  for (const char* format : {"BMP", "PNG", "JPEG"}) {
    const std::string file = Saved(sample, format);
    TPicture picture;
    TMemoryStream stream(file);
    picture.LoadFromStream(stream);
    ASSERT_EQ(picture.GetWidth(), 5) << format;
    ASSERT_EQ(picture.GetHeight(), 3) << format;
    if (std::string(format) != "JPEG") {
      EXPECT_TRUE(SamePixels(picture.Bitmap(), sample)) << format;
    }
  }
  EXPECT_EQ(Saved(sample, "BMP").size(), 54u + 3 * 16);  // 24 bits a pixel, rows of whole words
}

TEST(Bitmap, IsACopyOfItsOwn) {
  TBitmap first = Sample();
  TCanvas& canvas = first.Canvas();
  TBitmap second(first);
  canvas.SetPixel(0, 0, clRed);
  second.ScanLine(1)[1] = 0xFF00FF00;
  EXPECT_EQ(second.Canvas().GetPixel(0, 0), RGB(0, 0, 200));
  EXPECT_EQ(first.Canvas().GetPixel(1, 1), RGB(40, 90, 200));
  first.SetSize(2, 9);
  EXPECT_EQ(first.Canvas().GetPixel(0, 0), clRed);
  EXPECT_EQ(first.Canvas().GetPixel(1, 8), clWhite);
}

TEST(Bitmap, IsDrawnStretchedMirroredAndSeeThrough) {
  TBitmap mark(3, 2);                     // ##.
  mark.Canvas().SetPixel(0, 0, clBlack);  // #..
  mark.Canvas().SetPixel(1, 0, clBlack);
  mark.Canvas().SetPixel(0, 1, clBlack);
  const auto draw = [&](const TRect& target, const TRect& part) {
    TBitmap bitmap(6, 4);
    bitmap.Canvas().CopyRect(target, mark, part);
    return Art(bitmap);
  };
  EXPECT_EQ(draw({0, 0, 3, 2}, {0, 0, 3, 2}), "##....\n#.....\n......\n......\n");
  EXPECT_EQ(draw({0, 0, 6, 4}, {0, 0, 3, 2}), "####..\n####..\n##....\n##....\n");
  EXPECT_EQ(draw({0, 0, 3, 2}, {3, 0, 0, 2}), ".##...\n..#...\n......\n......\n");
  EXPECT_EQ(draw({0, 0, 3, 2}, {0, 2, 3, 0}), "#.....\n##....\n......\n......\n");

  TBitmap ground(3, 2);
  ground.Canvas().Brush().SetColor(clRed);
  ground.Canvas().FillRect({0, 0, 3, 2});
  mark.Transparent = true;  // the bottom left pixel is black
  ground.Canvas().Draw(0, 0, mark);
  EXPECT_EQ(ground.Canvas().GetPixel(0, 0), clRed);
  EXPECT_EQ(ground.Canvas().GetPixel(2, 0), clWhite);
}

// Pictures come from anywhere. A bad one is refused with a message, and what was
// shown before stays.
TEST(Picture, RefusesDamagedFiles) {
  const std::string png = Saved(Sample(), "PNG"), bmp = Saved(Sample(), "BMP");
  std::string huge = bmp;
  huge.replace(18, 8, std::string("\xFF\xFF\xFF\x7F\xFF\xFF\xFF\x7F", 8));
  std::string wide = png;
  wide.replace(16, 8, std::string("\x7F\xFF\xFF\xFF\x7F\xFF\xFF\xFF", 8));
  const std::string files[] = {"",
                               "no picture at all",
                               png.substr(0, png.size() / 2),
                               png.substr(0, 8),
                               huge,
                               wide,
                               bmp.substr(0, 20),
                               "<svg xmlns='http://www.w3.org/2000/svg' width='5' height='5'/>"};
  TPicture picture;
  picture.Assign(Sample());
  for (const std::string& file : files) {
    TMemoryStream stream(file);
    EXPECT_THROW(picture.LoadFromStream(stream), EInvalidGraphic) << file.size();
    EXPECT_EQ(picture.GetWidth(), 5);
  }
}

TEST(Picture, IsSavedInTheFormatOfItsName) {
  const std::string name = TempFileName("picture", ".png");
  TPicture picture;
  picture.Assign(Sample());
  picture.SaveToFile(name);
  EXPECT_EQ(ReadFile(name).substr(1, 3), "PNG");
  TPicture read;
  read.LoadFromFile(name);
  EXPECT_TRUE(SamePixels(read.Bitmap(), Sample()));
}

TEST(Glyphs, AreAllDrawn) {
  for (const std::string& name : GlyphNames()) {
    TBitmap ground(20, 20);
    ground.Canvas().Draw(0, 0, NamedGlyph(name, 20, clBlack));
    int dark = 0;
    for (const char c : Art(ground)) dark += c == '#';
    EXPECT_GT(dark, 15) << name;
    EXPECT_LT(dark, 300) << name;
  }
  EXPECT_TRUE(NamedGlyph("no such glyph").Empty());
}

TEST(Clipboard, HoldsSeveralFormatsTogether) {
  const TBitmap sample = Sample();
  const std::string cells("TPF0\0\x01", 6);
  Clipboard().Set({"caf\xE9", {{"Rich Text Format", "{\\rtf1}"}, {"Cells of a test", cells}}, &sample});
  EXPECT_EQ(Clipboard().GetText(), "caf\xE9");
  EXPECT_EQ(Clipboard().GetFormat("Rich Text Format"), "{\\rtf1}");
  EXPECT_EQ(Clipboard().GetFormat("Cells of a test"), cells);
  EXPECT_FALSE(Clipboard().HasFormat("HTML Format"));
  ASSERT_TRUE(Clipboard().HasBitmap());
  EXPECT_TRUE(SamePixels(Clipboard().GetBitmap(), sample));
  Clipboard().SetText("only text");
  EXPECT_FALSE(Clipboard().HasFormat("Cells of a test"));
  EXPECT_FALSE(Clipboard().HasBitmap());
}

}  // namespace
}  // namespace quillbox
