#include <gtest/gtest.h>

#include <random>
#include <set>
#include <vector>

#include "controls/grid/adv_grid.h"
#include "controls/grid/markup/html_renderer.h"
#include "controls/grid/printing/print_plan.h"
#include "controls/grid/printing/printed_cells.h"
#include "platform/base/files.h"
#include "platform/ui/forms.h"
#include "platform/ui/printers.h"

using namespace quillbox;

namespace {

class GridPrint : public ::testing::Test {
 protected:
  GridPrint() : grid_(*Make<TAdvStringGrid>(&form_)) {
    SetMeasurer(&measurer_);
    grid_.SetFixedCols(0);
  }
  ~GridPrint() override { SetMeasurer(nullptr); }

  void Fill(int cols, int rows, const std::string& text) {
    grid_.SetColCount(cols);
    grid_.SetRowCount(rows);
    for (int row = 0; row < rows; ++row)
      for (int col = 0; col < cols; ++col) grid_.SetCellText(col, row, text);
  }
  PrintPlan Plan(TSize page) {
    PrintedCells cells(grid_);
    return MakePrintPlan(grid_, {0, 0, grid_.GetColCount() - 1, grid_.GetRowCount() - 1}, page, cells);
  }

  PlainMeasurer measurer_;
  TForm form_;
  TAdvStringGrid& grid_;
};

}  // namespace

TEST_F(GridPrint, PartsColumnsIntoStripsAndRowsIntoPages) {
  Fill(5, 40, "0123456789");
  const PrintPlan one = Plan({10000, 100000});
  ASSERT_EQ(one.pages.size(), 1u);
  EXPECT_EQ(one.pages[0].last_row, 39);
  const int row = one.heights[0];
  EXPECT_EQ(one.column_gap, 20);

  grid_.PrintSettings.RepeatFixedRows = true;

  const PrintPlan low = Plan({10000, one.header_height + one.footer_height + 10 * row});
  ASSERT_GE(low.pages.size(), 4u);
  EXPECT_EQ(low.pages[0].last_row, 9);
  EXPECT_EQ(low.pages[0].last_heading, -1);
  EXPECT_EQ(low.pages[1].last_heading, 0);
  EXPECT_EQ(low.pages[1].last_row, 18);
  EXPECT_EQ(low.pages.back().last_row, 39);
}

// Whatever the widths and margins, each column stands on one page, and inside its margins.
TEST_F(GridPrint, NoColumnIsLostBetweenPages) {
  std::mt19937 dice(7);
  for (int round = 0; round < 200; ++round) {
    Fill(1 + static_cast<int>(dice() % 9), 2, "x");
    for (int col = 0; col < grid_.GetColCount(); ++col) grid_.SetCellText(col, 1, std::string(dice() % 60, 'x'));
    TPrintSettings& settings = grid_.PrintSettings;
    settings.LeftSize = static_cast<int>(dice() % 300);
    settings.RightSize = static_cast<int>(dice() % 300);
    settings.Centered = dice() % 3 == 0;
    settings.RepeatFixedCols = dice() % 2 == 0;
    grid_.SetFixedCols(grid_.GetColCount() > 2 ? static_cast<int>(dice() % 3) : 0);
    const PrintPlan plan = Plan({1900, 2700});
    int next = 0;
    for (const PrintPlan::Strip& strip : plan.strips) {
      EXPECT_EQ(strip.first, next);
      next = strip.last + 1;
      EXPECT_GE(strip.Left(), settings.Centered ? 0 : settings.LeftSize);
      EXPECT_LE(strip.Right(), plan.page.cx - (settings.Centered ? 0 : settings.RightSize)) << round;
    }
    EXPECT_EQ(next, grid_.GetColCount());
  }
}

TEST_F(GridPrint, FiguresBelowAWideHeadingKeepTheirNames) {
  grid_.PrintSettings.RepeatFixedCols = true;
  const auto check = [this](int wide, int length) {
    Fill(3, 2, "x");
    grid_.SetFixedCols(1);
    grid_.SetCellText(wide, 0, std::string(static_cast<size_t>(length), 'x'));
    for (const PrintPlan::Strip& strip : Plan({1900, 2700}).strips)
      EXPECT_TRUE(strip.first == 0 ? strip.last > 0 : strip.fixed_columns == 1) << wide << ", " << length;
  };
  check(0, 500);
  for (int length = 1; length <= 200; ++length)  // also one that fits on the page, but not beside the names
    for (const int wide : {1, 2}) check(wide, length);
}

TEST_F(GridPrint, FitsColumnsToThePage) {
  Fill(4, 3, "0123456789");
  const int natural = Plan({10000, 10000}).widths[0];
  const struct {
    TFitToPage fit;
    int page;
    bool changes;
  } cases[] = {{fpShrink, 10000, false}, {fpShrink, 500, true}, {fpGrow, 500, false},
               {fpGrow, 10000, true},    {fpAlways, 500, true}, {fpNever, 500, false}};
  for (const auto& c : cases) {
    grid_.PrintSettings.FitToPage = c.fit;
    const PrintPlan plan = Plan({c.page, 10000});
    EXPECT_EQ(plan.widths[0] != natural, c.changes) << c.fit << " " << c.page;
    if (c.changes) {
      EXPECT_LE(4 * (plan.widths[0] + plan.column_gap), c.page);
    }
    TFont font;  // as the cells are drawn
    PrintedCells::SetPrintFont(font, grid_.PrintSettings.Font, plan.scale);
    EXPECT_GE(plan.heights[1], font.Metrics().height) << c.fit << " " << c.page;
  }

  // Heights that are given grow with the letters too.
  for (const auto given : {&TPrintSettings::NoAutoSizeRow, &TPrintSettings::UseFixedHeight}) {
    grid_.PrintSettings.*given = true;
    grid_.PrintSettings.FixedHeight = 50;
    grid_.PrintSettings.FitToPage = fpNever;
    const int before = Plan({10000, 10000}).heights[1];
    grid_.PrintSettings.FitToPage = fpGrow;
    const PrintPlan plan = Plan({10000, 10000});
    EXPECT_GT(plan.heights[1], before * plan.scale * 0.8);
    grid_.PrintSettings.*given = false;
  }
}

TEST_F(GridPrint, MarkupGrowsAndShrinksWithItsColumn) {
  SetMeasurer(nullptr);
  Fill(1, 1, "<B>O</B>");
  const auto ink = [&](double scale) {
    PrintPlan plan = Plan({2000, 2900});
    plan.scale = scale;
    TBitmap paper(400, 400);
    paper.Canvas().SetMapping(TCanvas::Mapping::TenthMillimetres);
    PrintedCells(grid_).Draw(paper.Canvas(), plan, 0, 0, {0, 0, 1000, -1000}, 1000, 2000, -2900);
    int rows = 0;
    for (int y = 0; y < paper.GetHeight(); ++y)
      rows += std::any_of(paper.ScanLine(y), paper.ScanLine(y) + paper.GetWidth(),
                          [](std::uint32_t pixel) { return (pixel & 0xFF) < 128; });
    return rows;
  };
  ASSERT_GT(ink(0.5), 8);
  EXPECT_NEAR(ink(1), 2 * ink(0.5), 4);
}

TEST_F(GridPrint, HeadingsThatAreCutKeepTheirBeginningAndCellsOnTheRightTheirEnd) {
  SetMeasurer(nullptr);
  Fill(1, 2, "");
  grid_.SetFixedRows(1);
  grid_.OnGetAlignment = [](TObject*, int, int, TAlignment& align, TVAlignment&) { align = taRightJustify; };
  const auto drawn = [&](int row, const std::string& begin, const std::string& end) {
    grid_.SetCellText(0, row, begin + std::string(200, 'o') + end);
    TBitmap paper(200, 40);
    paper.Canvas().SetMapping(TCanvas::Mapping::TenthMillimetres);
    PrintedCells(grid_).Draw(paper.Canvas(), Plan({2000, 2900}), 0, row, {0, 0, 500, -100}, 100, 2000, -2900);
    std::vector<std::uint32_t> pixels;
    for (int y = 0; y < paper.GetHeight(); ++y)
      pixels.insert(pixels.end(), paper.ScanLine(y), paper.ScanLine(y) + paper.GetWidth());
    return pixels;
  };
  for (const int row : {0, 1}) {
    const auto plain = drawn(row, "W", "W");
    EXPECT_EQ(drawn(row, "M", "W") != plain, row == 0);
    EXPECT_EQ(drawn(row, "W", "M") != plain, row == 1);
  }
}

TEST_F(GridPrint, WritesTheChosenPages) {
  SetMeasurer(nullptr);
  Fill(3, 200, "text");
  const std::string file = JoinPath(TempFolder(), "grid.pdf");
  Printer().SetOutputFile(file);
  int pages = 0, printed = 0;
  grid_.OnPrintStart = [&](TObject*, int count, int& from, int&) {
    pages = count;
    from = 2;
  };
  TFont font;
  PrintedCells::SetPrintFont(font, grid_.PrintSettings.Font);
  grid_.OnPrintPage = [&](TObject*, TCanvas& canvas, int, int, int) {
    ++printed;
    const PrintPlan plan = Plan({2000, 2900});
    PrintedCells(grid_).Draw(canvas, plan, 0, 1, {0, 0, 200, -50}, 50, 2000, -2900);
    EXPECT_EQ(canvas.Font().GetHeight(), font.GetHeight());  // in units of the page, not of the printer
  };
  grid_.Print();
  EXPECT_GE(pages, 3);
  EXPECT_EQ(printed, pages - 1);
  EXPECT_GT(FileSize(file), 1000);

  // Declined: no file. An error in a handler: the job is given up, and the next one works.
  DeleteFile(file);
  grid_.OnPrintStart = [](TObject*, int, int&, int& to) { to = 0; };
  grid_.Print();
  EXPECT_FALSE(FileExists(file));
  grid_.OnPrintStart = {};
  grid_.OnPrintPage = [](TObject*, TCanvas&, int, int, int) { throw Exception("no"); };
  EXPECT_THROW(grid_.Print(), Exception);
  EXPECT_FALSE(Printer().Printing());
  grid_.OnPrintPage = {};
  grid_.Print();
  EXPECT_TRUE(FileExists(file));
  Printer().SetOutputFile("");
}

TEST_F(GridPrint, HiddenColumnsLeaveTheOthersTheirAlignment) {
  Fill(3, 2, "text");
  grid_.HideColumn(0);
  std::set<int> asked;
  grid_.OnGetAlignment = [&](TObject*, int, int col, TAlignment&, TVAlignment&) { asked.insert(col); };
  Plan({2000, 2900});
  EXPECT_EQ(asked, (std::set<int>{1, 2}));
}

TEST_F(GridPrint, MarkupIsMeasuredWithItsPicturesAndEveryRowIsReported) {
  Fill(1, 3, "text");
  TBitmap picture(40, 40);
  const std::string file = TempFileName("picture", ".bmp");
  picture.SaveToFile(file);
  grid_.SetCellText(0, 1, "<IMG SRC=\"file://" + file + "\">");
  int last_row = 0;
  grid_.OnPrintNewPage = [&](TObject*, int row, bool&) { last_row = row; };
  grid_.AutoSizeColumn(0);
  const int width = grid_.GetColWidth(0);
  EXPECT_GE(Plan({2000, 2900}).heights[1], 40 * 254 / 96);
  EXPECT_EQ(last_row, 3);
  grid_.AutoSizeColumn(0);
  EXPECT_EQ(grid_.GetColWidth(0), width);  // on the screen nothing has changed

  HtmlRequest request;
  request.measure_only = request.printing = true;
  request.print_scale = 6;
  EXPECT_GE(DrawHtml(grid_.Canvas(), "<UL><LI>a</UL>", {0, 0, 1000, 1000}, request).width, 6 * 12);
  const HtmlResult combo =
      DrawHtml(grid_.Canvas(), R"(<CONTROL TYPE="COMBO" WIDTH="70">)", {0, 0, 1000, 1000}, request);
  EXPECT_EQ((TSize{combo.width, combo.height}), (TSize{6 * 70, 6 * 25}));

  TBitmap paper(100, 30);  // the lines of the table are drawn next
  paper.Canvas().Pen().SetColor(clGreen);
  DrawHtml(paper.Canvas(), "<E>wrong</E>", {0, 0, 100, 30}, {});
  EXPECT_EQ(paper.Canvas().Pen().GetColor(), clGreen);
}
