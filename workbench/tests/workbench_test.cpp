#include <gtest/gtest.h>

#include "platform/ui/testing.h"
#include "workbench/form_parts.h"
#include "workbench/pass_bar.h"
#include "workbench/settings.h"
#include "workbench/testing/test_workbench.h"

using namespace quillbox;
using namespace quillbox::testing;
using namespace quillbox::workbench;

namespace {

class WorkbenchTest : public ::testing::Test {
 protected:
  const study::TableFolder folder{"GROUP,N,2,0;TEXT,M,10,0;", {{"1", "Busy bees. Lazy dogs"}, {"2", "Bees"}}};
  TestWorkbench bench{folder};
};

}  // namespace

TEST_F(WorkbenchTest, AWindowRecountsWithItsOwnDisplay) {
  ASSERT_TRUE(bench.Recount());
  const study::CountPtr first = bench.GetStudy().LastCount();
  EXPECT_TRUE(bench.RecountIfNeeded());
  EXPECT_EQ(bench.GetStudy().LastCount(), first);

  bench.display.status.clear();
  bench.GetStudy().ChangeOptions(
      [](study::Options& options) { options.OccIndicator = OccurrenceUnit::SameSentence; });
  TestDisplay own;
  EXPECT_TRUE(bench.RecountIfNeeded(&own));
  EXPECT_NE(own.status, "");
  EXPECT_EQ(bench.display.status, "");
  EXPECT_EQ(bench.GetStudy().LastCount()->Options().OccIndicator, OccurrenceUnit::SameSentence);
  EXPECT_EQ(first->Options().OccIndicator, OccurrenceUnit::ByCase);
}

TEST_F(WorkbenchTest, OnePassAtATimeAndAlwaysAnEnd) {
  const PassEnd end = bench.RunPass([&](TProgress&) {
    EXPECT_TRUE(bench.display.running);
    EXPECT_EQ(bench.RunPass([](TProgress&) { FAIL(); }), PassEnd::Refused);
    EXPECT_FALSE(bench.Recount());
  });
  EXPECT_EQ(end, PassEnd::Finished);
  EXPECT_THROW(bench.RunPass([](TProgress&) { throw Exception("Disk full"); }), Exception);
  EXPECT_FALSE(bench.display.running);
  EXPECT_FALSE(bench.PassRuns());
}

TEST_F(WorkbenchTest, EscapeStopsThePassAndLeavesTheWindowOpen) {
  TForm form;
  TColumn* column = MakeDialogFrame(form, "Heat map");
  int closed = 0;
  TButton* close = AddButton(column, "Close", "", "", [&] { ++closed; });
  close->Cancel = true;
  auto* bar = Make<PassBar>(column, bench);
  form.Show();
  ProcessEvents();
  const auto pass = [&](TProgress& progress) {
    PressKey(*close, vkEscape);
    EXPECT_TRUE(progress.Stopped());
  };
  EXPECT_EQ(bench.RunPass(pass, bar), PassEnd::Stopped);
  EXPECT_EQ(closed, 0);
  PressKey(*close, vkEscape);
  EXPECT_EQ(closed, 1);
}

TEST_F(WorkbenchTest, EachWindowKeepsItsOwnPlace) {
  TForm first, second;
  first.SetNormalBounds({10, 20, 410, 320});
  SaveWindowPosition(first, "Dendrogram");
  EXPECT_FALSE(RestoreWindowPosition(second, "Heat map"));
  EXPECT_TRUE(RestoreWindowPosition(second, "Dendrogram"));
  EXPECT_EQ(second.NormalBounds(), first.NormalBounds());
  TIniFile("QUILLBOX.INI").WriteString("Quillbox", "Heat map", "0\t0\t5000\t4000");
  RestoreWindowPosition(second, "Heat map");
  EXPECT_LE(second.NormalBounds().Height(), Screen().WorkArea().Height());

  EXPECT_TRUE(FeatureIsOn("Discriminant", true));
  SaveFile(JoinPath(ExtractFileDir(ProgramIniPath()), "Quillbox4.INI"), "[OPTIONS]\r\nDiscriminant=0\r\n");
  EXPECT_FALSE(FeatureIsOn("Discriminant", true));
}
