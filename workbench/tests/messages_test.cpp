#include <gtest/gtest.h>

#include "platform/ui/testing.h"
#include "workbench/login_dialog.h"
#include "workbench/result_grid.h"
#include "workbench/table_files.h"
#include "workbench/testing/test_workbench.h"

namespace quillbox::workbench {
namespace {

TEST(LoginDialog, AsksAKnownUserForHerPassword) {
  testing::WhenModal([](TForm& dialog) {
    testing::TypeText(*dialog.GetActiveControl(), "secret");
    dialog.SetModalResult(mrOk);
  });
  std::string user = "ann", password;
  EXPECT_TRUE(AskForLogin("Survey", user, password));
  EXPECT_EQ(user + ":" + password, "ann:secret");
}

TEST(SavedTables, BeginWithTheirTitle) {
  TAdvStringGrid grid(nullptr);
  TProgress progress;
  const TableFile file{TempFileName("table", ".txt"), TableFormat::FixedText};
  ASSERT_TRUE(WriteTable(grid, "Frequencies\r\nStopped", file, progress));
  EXPECT_TRUE(ReadFile(file.name).starts_with("Frequencies\r\nStopped\r\n\r\n"));
}

TEST(SavedTables, StayInSightWhileTheGaugeRunsOnceToMeasureAndOnceToWrite) {
  struct Watcher : TProgress {
    void Percent(double percent) override {
      if (percent < std::exchange(last, percent)) ++restarts;
      blank = blank || grid->PaintingLocked();
    }
    TAdvStringGrid* grid = nullptr;
    double last = 0;
    int restarts = 0;
    bool blank = false;
  } progress;
  TAdvStringGrid grid(nullptr);
  progress.grid = &grid;
  ASSERT_TRUE(WriteTable(grid, "Crosstab", {TempFileName("table", ".txt"), TableFormat::FixedText}, progress));
  EXPECT_EQ(progress.restarts, 1);
  EXPECT_FALSE(progress.blank);
}

TEST(ResultGrids, ThousandsOfNamedColumnsKeepTheirHeadings) {
  TForm form;
  std::vector<std::string> headings(2500, "ZION");
  headings[1] = "ABELBETHMAACHAH";
  TAdvStringGrid& grid = *MakeResultGrid(&form, headings, 1);
  FitColumns(grid);
  EXPECT_GT(grid.GetColWidth(1), grid.FixedFont.Metrics().Width(headings[1]));
}

TEST(SavedTables, AWorkbookCanBeStoppedWhileItIsPacked) {
  struct StopAtTheEnd : TProgress {
    void Percent(double percent) override {
      if (percent >= 100) Stop();
    }
  } progress;
  TAdvStringGrid grid(nullptr);
  const TableFile file{TempFileName("table", ".xlsx"), TableFormat::Workbook};
  SaveFile(file.name, "the old one");
  EXPECT_FALSE(WriteTable(grid, "Frequencies", file, progress));
  EXPECT_EQ(ReadFile(file.name), "the old one");
}

TEST(OpeningAStudy, TellsOnceOfCharactersThatAreLeftOver) {
  const study::TableFolder folder("TEXT,M,10,0;", {{"caf\xC3\xA9 \xE6\x97\xA5"}});
  SaveFile(folder.InFolder("Study.cpg"), "UTF-8");
  std::vector<std::string> notices;
  study::Questions questions;
  questions.notice = [&](const std::string& text) { notices.push_back(text); };
  for (int session = 0; session < 2; ++session) study::Study(folder.Line(), questions).SaveOptions();
  ASSERT_EQ(notices.size(), 1u);
  EXPECT_NE(notices[0].find("lacks 1 of"), std::string::npos);
}

}  // namespace
}  // namespace quillbox::workbench
