#include "workbench/picture_files.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "platform/ui/printers.h"
#include "workbench/testing/test_workbench.h"

namespace quillbox::workbench {
namespace {

class PictureFiles : public ::testing::Test {
 protected:
  static constexpr int kRowHeight = 20;
  static TColor ColorOfRow(int row) { return RGB(row % 256, row / 256, 100); }

  PictureFiles() { origin.sample = 3; }
  ~PictureFiles() override {
    SetPrinterChoice({});
    Printer().SetOutputFile("");
  }

  // Rows of different colours. Notes the parts that it is asked for.
  DrawnPicture Stripes(int width, int rows) {
    DrawnPicture picture;
    picture.title = "Stripes";
    picture.size = {width, rows * kRowHeight};
    picture.cut_step = {1, kRowHeight};
    picture.draw = [this, width](TCanvas& canvas, const TRect& part) {
      parts.push_back(part);
      canvas.Font().SetSize(9);
      EXPECT_EQ(canvas.Font().GetHeight(), -12);  // on paper as on the screen
      for (int row = part.top / kRowHeight; row * kRowHeight < part.bottom; ++row) {
        canvas.Brush().SetColor(ColorOfRow(row));
        canvas.FillRect(TRect::Sized(0, row * kRowHeight, width, kRowHeight));
      }
    };
    return picture;
  }
  bool Save(const DrawnPicture& picture, const std::string& name, int filter = 1) {
    TFileDialog::Answer = [&](TFileDialog& dialog) {
      dialog.FilterIndex = filter;
      return folder.InFolder(name);
    };
    return SavePicture(bench, picture, origin);
  }
  bool Print(const DrawnPicture& picture) {
    SetPrinterChoice([this](PrintRange&) {
      Printer().SetOutputFile(folder.InFolder("sheets.pdf"));
      return true;
    });
    parts.clear();
    return PrintGraphic(bench, picture, origin);
  }

  study::TableFolder folder{"TEXT,M,10,0;", {{"word"}}};
  TestWorkbench bench{folder};
  std::vector<TRect> parts;
  study::Origin origin;
};

TEST_F(PictureFiles, APngIsPutTogetherFromBands) {
  ASSERT_TRUE(Save(Stripes(700, 100), "tall.png"));
  EXPECT_GT(parts.size(), 2u);
  TBitmap saved;
  saved.LoadFromFile(folder.InFolder("tall.png"));
  ASSERT_GT(saved.GetHeight(), 2 * 2000);  // fine enough for print, with the names of the texts below
  for (int y = 0; y < 2 * 2000; ++y)
    ASSERT_EQ(saved.Canvas().GetPixel(2 * 700 - 1, y), ColorOfRow(y / 2 / kRowHeight)) << y;
}

TEST_F(PictureFiles, ANarrowPictureHasSeveralLinesForTheNamesOfItsCases) {
  origin.filter = {true, "NOT EMPTY(TEXT) AND NOT TEXT=\"nobody wrote this\"", "", ""};
  ASSERT_TRUE(Save(Stripes(200, 2), "narrow.png"));
  TBitmap saved;
  saved.LoadFromFile(folder.InFolder("narrow.png"));
  EXPECT_EQ(saved.GetWidth(), 2 * 200);
  int lines = 0;
  for (int y = 2 * 2 * kRowHeight, had_letters = 0; y < saved.GetHeight(); ++y) {
    int has_letters = 0;
    for (int x = 1; x < saved.GetWidth(); ++x)
      has_letters |= saved.Canvas().GetPixel(x, y) != saved.Canvas().GetPixel(0, y);
    lines += has_letters > had_letters;
    had_letters = has_letters;
  }
  EXPECT_GE(lines, 3);
}

TEST_F(PictureFiles, TheEndingChoosesTheFormatElseTheFilter) {
  Save(Stripes(10, 2), "a.JPEG");
  EXPECT_EQ(ReadFile(folder.InFolder("a.JPEG")).substr(0, 2), "\xFF\xD8");
  Save(Stripes(10, 2), "wave 1.2", 2);
  EXPECT_EQ(ReadFile(folder.InFolder("wave 1.2.bmp")).substr(0, 2), "BM");
  EXPECT_THAT([&] { Save(Stripes(1000, 5000), "huge.bmp"); },
              ::testing::ThrowsMessage<Exception>(::testing::HasSubstr("PNG")));
}

TEST_F(PictureFiles, AStopLeavesTheOldFile) {
  SaveFile(folder.InFolder("old.png"), "old");
  bench.display.on_progress = [&](double percent) {
    if (percent > 30) bench.StopPass();
  };
  EXPECT_FALSE(Save(Stripes(700, 100), "old.png"));
  EXPECT_EQ(ReadFile(folder.InFolder("old.png")), "old");
  EXPECT_EQ(bench.display.status, "Nothing was saved");
}

TEST_F(PictureFiles, ATallPictureIsCutBetweenItsRows) {
  ASSERT_TRUE(Print(Stripes(900, 20)));
  EXPECT_EQ(parts.size(), 1u);
  EXPECT_EQ(Printer().GetOrientation(), poLandscape);

  DrawnPicture tall = Stripes(3000, 300);
  tall.in_width = [this](int width) { return Stripes(width, 300); };
  ASSERT_TRUE(Print(tall));
  EXPECT_GT(parts.size(), 3u);
  int bottom = 0;
  for (const TRect& part : parts) {
    EXPECT_EQ(part.TopLeft(), (TPoint{0, bottom}));
    EXPECT_EQ((bottom = part.bottom) % kRowHeight, 0);
  }
  EXPECT_EQ(bottom, 300 * kRowHeight);
}

TEST_F(PictureFiles, HeadingsStandOnEverySheet) {
  DrawnPicture table = Stripes(2000, 300);
  table.first_cut = {100, 2 * kRowHeight};
  table.repeat_headings = true;
  ASSERT_TRUE(Print(table));
  ASSERT_EQ(parts.size() % 3, 0u);
  const TRect last = parts.back();
  EXPECT_EQ(last.BottomRight(), (TPoint{2000, 300 * kRowHeight}));
  EXPECT_EQ(parts[parts.size() - 3], (TRect{last.left, 0, 2000, 2 * kRowHeight}));
  EXPECT_EQ(parts[parts.size() - 2], (TRect{0, last.top, 100, last.bottom}));
}

}  // namespace
}  // namespace quillbox::workbench
