#include "workbench/chart_files.h"

#include <gtest/gtest.h>

#include "platform/ui/clipboard.h"
#include "workbench/testing/test_workbench.h"

namespace quillbox::workbench {
namespace {

class ChartFiles : public ::testing::Test {
 protected:
  ChartFiles() {
    plot.SetBounds(0, 0, 300, 200);
    plot.SetColor(clBtnFace);
    auto* bars = new chart::TBarSeries(&plot);
    plot.AddSeries(bars);
    bars->Add(3, "Bees");
  }
  bool Save(const std::string& name, int filter) {
    TFileDialog::Answer = [&](TFileDialog& dialog) {
      offered = dialog.FileName + ' ' + IntToStr(dialog.FilterIndex);
      dialog.FilterIndex = filter;
      return folder.InFolder(name);
    };
    return SaveChartToDisk(bench, plot, display, file);
  }

  const study::TableFolder folder{"TEXT,M,10,0;", {{"Bees"}}};
  TestWorkbench bench{folder};
  chart::TChart plot{nullptr};
  TestDisplay display;
  std::string file = "Chart", offered;
};

TEST_F(ChartFiles, PicturesHaveAWhiteGroundAndTheChartKeepsItsOwn) {
  EXPECT_TRUE(Save("wave.png", 1));
  EXPECT_EQ(offered, "Chart 5") << "as PNG";
  TBitmap saved;
  saved.LoadFromFile(folder.InFolder("wave.png"));
  EXPECT_EQ(saved.GetWidth(), 600);
  EXPECT_EQ(saved.Canvas().GetPixel(1, 1), clWhite);
  MakeChartCopyMenu(plot)->Items().Items(0)->Click();
  EXPECT_EQ(Clipboard().GetBitmap().Canvas().GetPixel(1, 1), clWhite);
  EXPECT_EQ(plot.GetColor(), clBtnFace);
}

TEST_F(ChartFiles, TheFilterChoosesTheFormatOfANameWithoutOne) {
  ASSERT_TRUE(Save("wave 1.2", 1));
  EXPECT_TRUE(ReadFile(folder.InFolder("wave 1.2.QBX")).starts_with("\x60\x30"));
  EXPECT_TRUE(Save("wave", 4));
  EXPECT_EQ(offered, folder.InFolder("wave 1.2.QBX") + " 1") << "as it was saved last";
  EXPECT_EQ(ReadFile(folder.InFolder("wave.EMF")).substr(40, 4), " EMF");
  EXPECT_EQ(display.status, "Saved: " + folder.InFolder("wave.EMF"));
  bench.answer = mrNo;  // to "replace it?"
  EXPECT_FALSE(Save("wave 1.2", 1));
  EXPECT_EQ(file, folder.InFolder("wave.EMF"));
}

}  // namespace
}  // namespace quillbox::workbench
