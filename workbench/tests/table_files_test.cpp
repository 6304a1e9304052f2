#include "workbench/table_files.h"

#include <gtest/gtest.h>

#include "platform/base/files.h"
#include "platform/ui/printers.h"
#include "platform/ui/testing.h"
#include "workbench/testing/test_workbench.h"

namespace quillbox::workbench {
namespace {

TEST(TableFiles, OtherProgramsReadTheTextsOfADelimitedFileAsTheyAre) {
  const study::TableFolder folder("TEXT,M,10,0;", {{"word"}});
  TestWorkbench bench{folder};
  study::Origin origin;
  origin.text_variables = {"LIKES"};
  TAdvStringGrid grid(nullptr);
  grid.SetRowCount(2);
  const auto saved = [&](const std::vector<std::string>& headings, const std::vector<std::string>& cells) {
    grid.SetColCount(static_cast<int>(cells.size()));
    for (int col = 0; col < grid.GetColCount(); ++col) {
      grid.SetCells(col, 0, headings[static_cast<size_t>(col)]);
      grid.SetCells(col, 1, cells[static_cast<size_t>(col)]);
    }
    TFileDialog::Answer = [&](TFileDialog&) { return folder.InFolder("table.csv"); };
    EXPECT_TRUE(SaveTableToDisk(bench, "Words\r\nKeyword: A", origin, grid));
    return ReadFile(folder.InFolder("table.csv"));
  };
  EXPECT_EQ(saved({"", "=SUM", "-", "N", "S", "M"}, {"=1+1", "+a", "-b|c", "-1.5", "  -2%", "@x"}),
            "Words, =SUM,-,N,S,M\r\n =1+1,+a, -b|c,-1.5,-2%,@x\r\n");
  EXPECT_EQ(saved({"", "N"}, {"CAF\xC9", "1"}), "\xEF\xBB\xBFWords,N\r\nCAFÉ,1\r\n");
  EXPECT_EQ(saved({"A", "B"}, {"1", "2"}), "A,B\r\n1,2\r\n");
  // Half a table says so, in a further column where all have names.
  origin.StopAfter(12);
  EXPECT_EQ(saved({"", "N"}, {"A", "1"}), "Words; Stopped after 12 of 0 cases,N\r\nA,1\r\n");
  EXPECT_EQ(saved({"A", "B"}, {"1", "2"}), "A,B,Words; Stopped after 12 of 0 cases\r\n1,2,\"\"\r\n");
}

TEST(TableFiles, AMergedTitleStandsOnceInTheFile) {
  const study::TableFolder folder("TEXT,M,10,0;", {{"word"}});
  TestWorkbench bench{folder};
  TAdvStringGrid grid(nullptr);
  grid.SetFixedRows(0);
  grid.SetRowCount(1);
  grid.SetColCount(3);
  grid.SetCells(0, 0, "Steps");
  grid.MergeCells(0, 0, 3, 1);
  TFileDialog::Answer = [&](TFileDialog&) { return folder.InFolder("table.csv"); };
  EXPECT_TRUE(SaveTableToDisk(bench, "", {}, grid));
  EXPECT_EQ(ReadFile(folder.InFolder("table.csv")), "Steps,\"\",\"\"\r\n");
  EXPECT_TRUE(grid.IsMergedCell(2, 0));
  grid.SetCells(0, 0, "");  // its room for the title, though the table has no headings
  EXPECT_TRUE(SaveTableToDisk(bench, "Steps", {}, grid));
  EXPECT_EQ(ReadFile(folder.InFolder("table.csv")), "Steps,\"\",\"\"\r\n");
}

struct PrintedTable : ::testing::Test {
  PrintedTable() {
    SetPrinterChoice([this](PrintRange& chosen) {
      pages = chosen.to;
      chosen = range;
      Printer().SetOutputFile(folder.InFolder("table.pdf"));
      return true;
    });
  }
  ~PrintedTable() override {
    SetPrinterChoice({});
    Printer().SetOutputFile("");
  }

  const study::TableFolder folder{"TEXT,M,10,0;", {{"word"}}};
  TestWorkbench bench{folder};
  TAdvStringGrid grid{nullptr};
  PrintRange range;
  int pages = 0;
};

TEST_F(PrintedTable, APageThatItHasNotIsNoSuccess) {
  range.from = range.to = 5;
  testing::WhenModal([](TForm& dialog) { testing::Click(testing::Find<TButton>(dialog, "OK")); });
  EXPECT_THROW(PrintTheGrid(bench, "Words", {}, grid), EPrinter);
  EXPECT_EQ(pages, 1);
}

// The first line is the heading, which the user may word.
TEST_F(PrintedTable, ALongFilterIsWhole) {
  for (const std::string part : {"ID=1 .OR. ", "ID=1.OR."}) {
    std::string filter = "Filter: ";
    for (int i = 0; i < 60; ++i) filter += part;
    testing::WhenModal([](TForm& dialog) { testing::Click(testing::Find<TButton>(dialog, "OK")); });
    ASSERT_TRUE(PrintTheGrid(bench, "Words\r\n" + filter, {}, grid));
    const TStringList& lines = grid.PrintSettings.TitleLines;
    std::string printed;
    for (int i = 1; i + 1 < lines.GetCount(); ++i) {
      EXPECT_LT(lines.Text(i).size(), 200u);
      EXPECT_TRUE(i + 2 == lines.GetCount() || lines.Text(i).size() > 60) << lines.Text(i);
      printed += lines.Text(i);
    }
    EXPECT_EQ(printed, filter);
    EXPECT_EQ(lines.Text(lines.GetCount() - 1), "Out of date: the study has changed since");
  }
}

}  // namespace
}  // namespace quillbox::workbench
