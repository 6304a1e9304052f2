#include <gtest/gtest.h>

#include "platform/base/ansi.h"
#include "platform/ui/tests/pixel_art.h"

namespace quillbox {
namespace {

// Every character five pixels wide, every line ten high.
class FixedWidths {
 public:
  FixedWidths() { SetMeasurer(&measurer_); }
  ~FixedWidths() { SetMeasurer(nullptr); }

 private:
  PlainMeasurer measurer_;
};

TBitmap Drawn(const std::function<void(TCanvas&)>& draw, int width = 240, int height = 60) {
  TBitmap bitmap(width, height);
  TCanvas& canvas = bitmap.Canvas();
  canvas.Brush().SetStyle(bsClear);
  canvas.Font().SetHeight(-10);
  canvas.Font().SetColor(clBlack);
  draw(canvas);
  return bitmap;
}

// What is measured is what is drawn: the whole text and its characters one by one,
// each moved by its width, give the same pixels. No pair of letters is drawn closer.
TEST(Text, IsAsWideAsItsCharacters) {
  for (const char* name : {"Tahoma", "Arial", "Times New Roman", "Courier New", "Symbol"}) {
    const std::string text = "AVATAR Type, W\xE4lder fi";
    const TBitmap whole = Drawn([&](TCanvas& c) {
      c.Font().SetName(name);
      c.TextOut(2, 2, text);
    });
    const TBitmap single = Drawn([&](TCanvas& c) {
      c.Font().SetName(name);
      int x = 2;
      for (const char letter : text) {
        c.TextOut(x, 2, std::string(1, letter));
        x += c.TextWidth(std::string(1, letter));
      }
      EXPECT_EQ(x, 2 + c.TextWidth(text));
    });
    EXPECT_TRUE(SamePixels(whole, single)) << name;
    EXPECT_FALSE(SamePixels(whole, TBitmap(240, 60))) << name;
  }
}

TEST(Text, BytesFollowTheCodePage) {
  const auto draw = [](const std::string& text) { return Drawn([&](TCanvas& c) { c.TextOut(0, 0, text); }); };
  const TBitmap western = draw("\xE6");
  SetProcessCodePage(CodePage::Windows1251);
  const TBitmap cyrillic = draw("\xE6");
  SetProcessCodePage(CodePage::Windows1252);
  EXPECT_FALSE(SamePixels(western, cyrillic));
  EXPECT_TRUE(SamePixels(western, draw("\xE6")));
}

TEST(Text, BreaksByTheGivenWidths) {
  const FixedWidths fixed;
  struct Case {
    const char* text;
    int width;  // in characters
    unsigned flags;
    int columns, lines;  // of the rectangle that it needs
  };
  const Case cases[] = {
      {"aaa bbb ccc", 7, dtWordBreak, 7, 2},
      {"aaa bbb ccc", 6, dtWordBreak, 3, 3},
      {"aaa bbb ccc", 6, 0, 11, 1},
      {"aaa bbb ccc", 6, dtWordBreak | dtSingleLine, 11, 1},
      {"a  b", 1, dtWordBreak, 1, 2},
      {"abcdefgh ij", 4, dtWordBreak, 8, 2},                  // a long word sticks out
      {"abcdefgh ij", 4, dtWordBreak | dtEditControl, 4, 3},  // but not in an editor
      {"one\r\ntwo\nthree", 50, 0, 5, 3},
      {"one\r\n\r\ntwo\r\n", 50, 0, 3, 3},
      {"", 50, 0, 0, 1},
      {"&File && more", 50, 0, 11, 1},
      {"&File && more", 50, dtNoPrefix, 13, 1},
      {"a\tb\tc", 50, dtExpandTabs, 17, 1},
  };
  TBitmap bitmap(1, 1);
  bitmap.Canvas().Font().SetHeight(-10);
  for (const Case& c : cases) {
    TRect rect{3, 4, 3 + 5 * c.width, 4};
    EXPECT_EQ(bitmap.Canvas().DrawText(c.text, rect, c.flags | dtCalcRect), 10 * c.lines) << c.text;
    EXPECT_EQ(rect, TRect::Sized(3, 4, 5 * c.columns, 10 * c.lines)) << c.text << ", " << c.width;
  }
}

TEST(Text, StandsWhereTheFlagsSay) {
  const FixedWidths fixed;
  struct Case {
    const char* text;
    unsigned flags;
    const char* drawn;  // at x, y
    int x, y;
  };
  const Case cases[] = {
      {"abcd", dtLeft, "abcd", 10, 10},
      {"abcd", dtCenter, "abcd", 25, 10},
      {"abcd", dtRight | dtSingleLine | dtBottom, "abcd", 40, 35},
      {"abcd", dtSingleLine | dtVCenter, "abcd", 10, 22},
      {"abcdefghijkl", dtSingleLine | dtEndEllipsis, "abcdefg...", 10, 10},
      {"abcdefghijk&l", dtSingleLine | dtEndEllipsis, "abcdefg...", 10, 10},  // without the marked letter
      {"abcdefghij", dtSingleLine | dtEndEllipsis, "abcdefghij", 10, 10},
  };
  for (const Case& c : cases) {
    const TBitmap bitmap = Drawn([&](TCanvas& canvas) {
      TRect rect{10, 10, 60, 45};
      canvas.DrawText(c.text, rect, c.flags);
    });
    const TBitmap expected = Drawn([&](TCanvas& canvas) { canvas.TextOut(c.x, c.y, c.drawn); });
    EXPECT_TRUE(SamePixels(bitmap, expected)) << c.text << ", " << c.flags;
  }
}

TEST(Text, StaysInsideItsRectangle) {
  const TRect rect{20, 20, 50, 30};
  const TBitmap bitmap = Drawn([&](TCanvas& c) {
    c.Font().SetHeight(-30);
    c.TextRect(rect, 10, 10, "WWWW");
    TRect same = rect;
    c.DrawText("WWWW\nWWW", same, dtCenter);
  });
  int inside = 0, outside = 0;
  for (int y = 0; y < bitmap.GetHeight(); ++y)
    for (int x = 0; x < bitmap.GetWidth(); ++x)
      if ((bitmap.ScanLine(y)[x] & 0xFFFFFF) != 0xFFFFFF) ++(rect.Contains({x, y}) ? inside : outside);
  EXPECT_GT(inside, 50);
  EXPECT_EQ(outside, 0);
}

TEST(Text, KeepsItsSizeInPointsOnAnotherDevice) {
  TFont printer;
  printer.SetPixelsPerInch(600);
  printer.Assign(TFont("Arial", 12, fsBold));
  EXPECT_EQ(printer.GetSize(), 12);
  EXPECT_EQ(printer.GetHeight(), -100);
  EXPECT_EQ(printer.GetStyle(), unsigned{fsBold});
}

}  // namespace
}  // namespace quillbox
