#include <sys/resource.h>
#include <csignal>
#include <cstdio>

#include "controls/grid/tests/grid_fixture.h"
#include "platform/base/files.h"

namespace quillbox {
namespace {

bool Holds(const std::string& text, const std::string& part) { return text.find(part) != std::string::npos; }

class Exports : public GridFixture {
 protected:
  std::string File(const std::string& extension) { return TempFileName("export", extension); }
  // What a program prints.
  static std::string Output(const std::string& command) {
    std::string text;
    FILE* pipe = popen(command.c_str(), "r");
    for (int c = std::fgetc(pipe); c != EOF; c = std::fgetc(pipe)) text += static_cast<char>(c);
    pclose(pipe);
    return text;
  }
  // One row of cells below a heading row.
  void Row(const std::vector<std::string>& texts) {
    grid.SetColCount(static_cast<int>(texts.size()));
    grid.SetRowCount(2);
    for (size_t i = 0; i < texts.size(); ++i) grid.SetCellText(static_cast<int>(i), 1, texts[i]);
  }
  std::string Delimited() {
    grid.SaveFixedCells = false;
    grid.SetFixedCols(0);
    const std::string name = File(".csv");
    grid.SaveToCSV(name);
    return ReadFile(name);
  }
};

TEST_F(Exports, FieldsAreQuotedWhereTheyWouldSplit) {
  Row({"a", "", "1,5", "x\"y", "two\r\nlines"});
  EXPECT_EQ(Delimited(), "a,\"\",\"1,5\",\"x\"\"y\",\"two\nlines\"\r\n");
  grid.QuoteEmptyCells = false;
  grid.Delimiter = '\t';
  EXPECT_EQ(Delimited(), "a\t\t1,5\t\"x\"\"y\"\t\"two\nlines\"\r\n");
  grid.Delimiter = ',';
  grid.AlwaysQuotes = true;
  EXPECT_EQ(Delimited(), "\"a\",\"\",\"1,5\",\"x\"\"y\",\"two\nlines\"\r\n");
  grid.AlwaysQuotes = false;
  grid.TildeBreaks = true;
  EXPECT_EQ(Delimited(), "a,^,1,5,x\"y,two~lines\r\n");
}

TEST_F(Exports, DelimitedTextHasTheShownColumnsAndCanGrow) {
  Fill(4, 3);
  grid.HideColumn(2);
  const std::string name = File(".csv");
  grid.SaveToCSV(name);
  const std::string once = "\"0,0\",\"1,0\",\"3,0\"\r\n\"0,1\",\"1,1\",\"3,1\"\r\n\"0,2\",\"1,2\",\"3,2\"\r\n";
  EXPECT_EQ(ReadFile(name), once);
  grid.WriteCSVFile(name, true);
  EXPECT_EQ(ReadFile(name), once + once);
  SaveFile(name, "a last line without an end");
  grid.WriteCSVFile(name, true);
  EXPECT_EQ(ReadFile(name), "a last line without an end\r\n" + once);
  grid.SaveHiddenCells = true;
  grid.SaveToCSV(name);
  EXPECT_NE(ReadFile(name).find("\"2,1\""), std::string::npos);
  EXPECT_THROW(grid.SaveToCSV(TempFolder() + "/none/x.csv"), EAdvGridError);
}

TEST_F(Exports, ColumnsOfEqualWidth) {
  grid.SetColCount(2);
  FillColumn(0, {"a", "bbb", "cc"});
  FillColumn(1, {"x", "one\r\ntwo", "wide"});
  grid.Multilinecells = true;
  grid.OnGetAlignment = [](TObject*, int, int col, TAlignment& across, TVAlignment&) {
    across = col == 0 ? taRightJustify : taCenter;
  };
  const std::string name = File(".txt");
  grid.SaveToFixedText(name);
  EXPECT_EQ(ReadFile(name), "         \r\n  a   x  \r\nbbb  one \r\n     two \r\n cc wide \r\n");
}

TEST_F(Exports, HtmlTableShowsCellsAsTheyAre) {
  Fill(3, 3);
  grid.MergeCells(1, 1, 2, 2);
  grid.SetCellText(1, 1, "a < b & c");
  grid.SetCellText(0, 2, "<B>bold</B>");
  grid.OnGetDisplText = [](TObject*, int col, int row, std::string& text) {
    if (col == 0 && row == 1) text = "=1+2";
  };
  grid.HTMLSettings.SaveColor = false;
  grid.OnGetCellColor = [](TObject*, int row, int col, TGridDrawState, TBrush&, TFont& font) {
    if (row == 1 && col == 1) font.SetStyle(fsBold | fsItalic);
  };
  const std::string name = File(".html");
  grid.SaveToHTML(name);
  const std::string page = ReadFile(name);
  EXPECT_TRUE(Holds(page, "<table border=\"1\" cellspacing=\"0\" cellpadding=\"0\"  width=\"100%\">\r\n")) << page;
  EXPECT_NE(page.find("<td colspan=\"2\" rowspan=\"2\" nowrap><b><i>a &lt; b &amp; c</i></b></td>"),
            std::string::npos)
      << page;
  EXPECT_NE(page.find("<B>bold</B>"), std::string::npos);
  EXPECT_NE(page.find("<td style=\"mso-number-format:'\\@'\" sdnum=\"1033;0;@\" nowrap"), std::string::npos);
  EXPECT_EQ(page.find("2,2"), std::string::npos);  // covered
  grid.HTMLSettings.BreakLines = true;
  grid.SaveToHTML(name);
  EXPECT_EQ(ReadFile(name).find("nowrap"), std::string::npos);
  grid.OnGetDisplText = {};
  grid.HTMLSettings.XHTML = true;
  grid.URLShow = true;
  grid.SetCellText(0, 2, "");
  grid.SetCellText(0, 1, "http://a.org/x y>");
  grid.SaveToHTML(name);
  EXPECT_NE(ReadFile(name).find("<br/>"), std::string::npos);
  EXPECT_NE(ReadFile(name).find("<a href=\"http://a.org/x%20y%3E\">a.org/x y&gt;</a>"), std::string::npos)
      << ReadFile(name);
}

TEST_F(Exports, MergedCellsSpanTheShownColumns) {
  Fill(4, 2);
  grid.SetFixedRows(0);
  grid.SetFixedCols(0);
  grid.MergeCells(0, 0, 3, 1);
  grid.HTMLSettings.SaveColor = false;
  const std::string name = File(".html");
  const struct {
    int hidden;
    const char* cell;
  } cases[] = {{1, "<td colspan=\"2\" nowrap>0,0</td>"}, {0, "<td nowrap>0,0</td>"}};
  for (const auto& [hidden, cell] : cases) {
    grid.HideColumn(hidden);
    grid.SaveToHTML(name);
    const std::string row = "<tr>\r\n" + std::string(cell) + "\r\n<td nowrap>3,0</td>\r\n</tr>";
    EXPECT_NE(ReadFile(name).find(row), std::string::npos) << ReadFile(name);
  }
}

TEST_F(Exports, WorkbookHoldsNumbersAsNumbers) {
  Row({"word", "1,234.5", "12.5%", "007", "-", "caf\xE9", "1,5", "1234,567", "3.", "  5", " ", "1.10"});
  grid.TextColumns = {11};
  const std::string name = File(".xlsx");
  grid.SaveToXLS(name);
  const std::string sheet = Output("unzip -p '" + NameToSystem(name) + "' xl/worksheets/sheet1.xml");
  for (const char* part : {"<v>1234.5</v>", "<v>0.125</v>", "<t>007</t>", "<t>-</t>", "<t>caf\xC3\xA9</t>",
                           "<t>1,5</t>", "<t>1234,567</t>", "<t>3.</t>", "<v>5</v>", "<t>1.10</t>"}) {
    EXPECT_NE(sheet.find(part), std::string::npos) << part << " in " << sheet;
  }
}

TEST_F(Exports, WorkbookCellsStandAsOnTheScreen) {
  Row({"12", "left", "right", "centred", "12/31/1999", "12/31/1999", "no date"});
  grid.SetFixedCols(0);
  for (int col = 0; col < grid.GetColCount(); ++col) grid.SetCellText(col, 0, "Heading");
  grid.OnGetAlignment = [](TObject*, int, int col, TAlignment& align, TVAlignment&) {
    align = col == 2 ? taRightJustify : col == 3 ? taCenter : taLeftJustify;
  };
  grid.OnGetFormat = [](TObject*, int col, TSortStyle& style, std::string&, std::string&) {
    if (col >= 5) style = ssDateTime;
  };
  const std::string name = File(".xlsx");
  grid.SaveToXLS(name);
  const std::string sheet = Output("unzip -p '" + NameToSystem(name) + "' xl/worksheets/sheet1.xml");
  const std::string styles = Output("unzip -p '" + NameToSystem(name) + "' xl/styles.xml");
  const auto format_of = [&](const std::string& cell) {
    const size_t place = sheet.find("r=\"" + cell + "\" s=\"");
    size_t format = styles.find("<cellXfs");
    for (int left = place == sheet.npos ? 0 : std::stoi(sheet.substr(place + cell.size() + 8)); left >= 0; --left)
      format = styles.find("<xf ", format + 1);
    return styles.substr(format, styles.find("<xf ", format + 1) - format);
  };
  const struct {
    const char *cell, *format;
    bool has;
  } cases[] = {{"A1", "\"right\"", true},  {"B1", "horizontal", false}, {"C1", "\"right\"", true},
               {"C2", "\"right\"", true},  {"D1", "\"center\"", true},  {"D2", "\"center\"", true},
               {"E2", "Id=\"14\"", false}, {"F2", "Id=\"14\"", true},   {"G2", "Id=\"14\"", false}};
  for (const auto& c : cases) EXPECT_EQ(Holds(format_of(c.cell), c.format), c.has) << c.cell << format_of(c.cell);
  EXPECT_TRUE(Holds(sheet, "<v>36525</v>")) << sheet;
}

TEST_F(Exports, AWorkbookGainsSheetsAndOneOfTheSameNameIsRefilled) {
  const std::string name = File(".xlsx");
  const auto part = [&](const std::string& path) {
    return Output("unzip -p '" + NameToSystem(name) + "' xl/" + path);
  };
  Row({"old", "gone", "beside"});
  grid.SetRowCount(4);
  grid.SetCellText(0, 3, "below");
  grid.WriteXLSFile(name, "Words");
  const std::string first = part("worksheets/sheet1.xml");

  Row({"1.250", " "});
  grid.WriteXLSFile(name, "A & B");
  EXPECT_EQ(part("worksheets/sheet1.xml"), first);
  EXPECT_TRUE(Holds(part("workbook.xml"), R"(<sheet name="A &amp; B" sheetId="2")"));
  const std::string second = part("worksheets/sheet2.xml");
  EXPECT_TRUE(Holds(second, "<v>1.25</v>") && Holds(second, "> </t>") && !Holds(second, "tabSelected")) << second;

  Row({"12.345%", ""});
  grid.WriteXLSFile(name, "WORDS");
  const std::string refilled = part("worksheets/sheet1.xml");
  EXPECT_TRUE(Holds(refilled, R"(<row r="2"><c r="A2" s="2"><v>0.12345</v></c><c r="C2")")) << refilled;
  EXPECT_TRUE(Holds(refilled, "beside") && Holds(refilled, "below") && !Holds(refilled, "gone"));
  EXPECT_FALSE(Holds(part("workbook.xml"), "WORDS"));
  EXPECT_TRUE(Holds(part("styles.xml"), R"(<numFmt numFmtId="165" formatCode="0.000%"/>)"));
  EXPECT_TRUE(Holds(part("styles.xml"), R"(<cellXfs count="3">)"));

  for (const std::string& other : {std::string("no workbook"), ReadFile(name).substr(0, 2000)}) {
    SaveFile(name, other);
    EXPECT_THROW(grid.WriteXLSFile(name, "Words"), EAdvGridError);
    EXPECT_TRUE(ReadFile(name) == other);
  }
}

TEST_F(Exports, AWorkbookWhosePartsStandInAnotherOrderGainsASheet) {
  const std::string name = File(".xlsx"), file = "'" + NameToSystem(name) + "'";
  Fill(30, 100);
  grid.WriteXLSFile(name, "Old");
  // Most of the archive stays as it is, and stands first.
  Output("d=$(mktemp -d) && cd $d && unzip -q " + file + " && rm " + file + " && zip -q " + file +
         " xl/theme/theme1.xml xl/worksheets/sheet1.xml && zip -qr " + file + " . ; rm -r $d");
  grid.WriteXLSFile(name, "New");
  EXPECT_EQ(Output("unzip -tqq " + file + " 2>&1"), "");
  EXPECT_TRUE(Holds(Output("unzip -p " + file + " xl/workbook.xml"), "New"));
}

TEST_F(Exports, ASheetWithATableIsNotRefilled) {
  const std::string name = File(".xlsx"), file = "'" + NameToSystem(name) + "'";
  grid.WriteXLSFile(name, "Old");
  Output("d=$(mktemp -d) && cd $d && unzip -q " + file +
         " && sed -i 's#</worksheet>#<tableParts/></worksheet>#' xl/worksheets/sheet1.xml && zip -q " + file +
         " xl/worksheets/sheet1.xml ; rm -r $d");
  const std::string before = ReadFile(name);
  EXPECT_THROW(grid.WriteXLSFile(name, "Old"), EAdvGridError);
  EXPECT_TRUE(ReadFile(name) == before);
  grid.WriteXLSFile(name, "New");
}

TEST_F(Exports, PlainFilesHaveBareNumbersAndWholeLines) {
  Row({"  12.5%", "   7", " word", "one\ntwo"});
  grid.SaveTitle = "Counts";
  EXPECT_EQ(Delimited(), "12.5%,7, word,\"one\ntwo\"\r\n");
  const std::string name = File(".txt");
  grid.SaveToFixedText(name);
  EXPECT_TRUE(ReadFile(name).starts_with("Counts\r\n\r\n") && Holds(ReadFile(name), " word one two \r\n"));
}

TEST_F(Exports, PagesAreWholeAndShowNoSelection) {
  Fill(3, 4);
  grid.SetFixedRows(2);
  grid.MergeCells(0, 0, 1, 2);
  grid.SetCellText(1, 0, "");
  grid.SetCellText(1, 2, "caf\xE9 & \x01\r\nmore");
  grid.SetCellText(2, 2, "<B>open <IMG SRC=x>");
  grid.SetCellText(1, 3, "http://a.org/?a=1&b=2");
  grid.SaveTitle = "A < B";
  grid.URLShow = grid.HTMLSettings.XHTML = true;
  grid.HTMLSettings.ColumnWidths = {40};
  grid.SetRowSelected(2, true);
  grid.OnGetCellColor = [&](TObject*, int row, int, TGridDrawState, TBrush& brush, TFont&) {
    if (grid.IsRowSelected(row)) brush.SetColor(clBlue);
  };
  const std::string name = File(".html");
  grid.SaveToHTML(name);
  grid.WriteHTMLFile(name, true);
  const std::string page = ReadFile(name);
  EXPECT_EQ(Output("xmllint --noout '" + NameToSystem(name) + "' 2>&1"), "");
  for (const char* part : {"charset=utf-8", "<caption>A &lt; B</caption>", "caf&#233;", "rowspan=\"2\""})
    EXPECT_TRUE(Holds(page, part)) << part;
  EXPECT_FALSE(Holds(page, "#0000FF"));
  EXPECT_TRUE(grid.IsRowSelected(2));
}

TEST_F(Exports, WorkbookKeepsDecimalsAndTellsItsLimits) {
  Row({"12.345%", "0.000", std::string(40000, 'x')});
  grid.SaveTitle = "Counts\r\nFilter";
  const std::string name = File(".xlsx");
  grid.SaveToXLS(name);
  const std::string parts = Output("unzip -p '" + NameToSystem(name) + "'");
  for (const char* part : {"\"0.000%\"", "\"0.000\"", "x [cut off: 40000 characters", "<t>Counts</t>",
                           "<t>Filter</t>", "<row r=\"5\""})
    EXPECT_TRUE(Holds(parts, part)) << part;
  grid.SetColCount(17000);
  try {
    grid.SaveToXLS(name);
    ADD_FAILURE();
  } catch (const EAdvGridError& error) {
    EXPECT_TRUE(Holds(error.Message(), "at most 16384 columns"));
  }
}

TEST_F(Exports, AWorkbookThatFoundNoRoomReplacesNothing) {
  Fill(4, 3000);
  const std::string name = File(".xlsx");
  SaveFile(name, "good");
  rlimit before{};
  ::getrlimit(RLIMIT_FSIZE, &before);
  const rlimit small{200'000, before.rlim_max};  // enough for the packed file, not for its rows
  std::signal(SIGXFSZ, SIG_IGN);
  ::setrlimit(RLIMIT_FSIZE, &small);
  EXPECT_THROW(grid.SaveToXLS(name), EAdvGridError);
  ::setrlimit(RLIMIT_FSIZE, &before);
  EXPECT_TRUE(ReadFile(name) == "good");
}

}  // namespace
}  // namespace quillbox
