// What is shown, saved and exported is what it claims to be.
#include <chrono>
#include <filesystem>

#include "app/export/grid_rows.h"
#include "app/report/report_window.h"
#include "app/tests/main_window_fixture.h"
#include "platform/base/numbers.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/printers.h"
#include "workbench/case_memo.h"
#include "workbench/result_grid.h"

using namespace quillbox;
using namespace quillbox::study;
using namespace quillbox::testing;
using ::testing::ElementsAre;
using ::testing::StartsWith;

namespace {

const std::vector<PeopleFolder::Case> kForty(40, {"F", 30, "19991231", "Busy bees, lazy dogs"});

struct OneAnswer : ExportRows {
  OneAnswer() { columns_ = {{"DAY", 'D', 8, 0}, {"BEFORE", 'C', 30, 0}}; }
  int Count() const override { return 1; }
  std::string Cell(int, int col) const override {
    return col == 0 ? "12/31/2024" : "Do something about the bakery";
  }
};

// A spreadsheet shows "###" for a date that is wider than its column, and cuts texts between others.
TEST(GridOfRows, DatesAndTextsFitTheirColumns) {
  constexpr int kDigitOfSpreadsheets = 7;
  const auto grid = GridOfRows(OneAnswer());
  EXPECT_GT(grid->GetColWidth(0), 10 * kDigitOfSpreadsheets);
  EXPECT_GT(grid->GetColWidth(1), 30 * kDigitOfSpreadsheets);
}

class ResultsTest : public MainWindowTest {
 protected:
  void Export(const char* what, const std::string& name) {
    TFileDialog::Answer = [name](TFileDialog&) { return name; };
    WhenModal([what](TForm& dialog) {
      Click(Find<TRadioButton>(dialog, what));
      Click(Find<TButton>(dialog, "Save..."));
    });
    Press(*form, "Export");
  }
  std::string Saved(TForm1::PageNumber page, const std::string& extension) {
    const std::string name = TempFileName("table", extension);
    TFileDialog::Answer = [name](TFileDialog&) { return name; };
    Press(form->Page(page), "SaveTable");
    return FileExists(name) ? ReadFile(name) : "";
  }
  void Filter(const std::string& condition, const char* button) {
    WhenModal([=](TForm& dialog) {
      Find<TEdit>(dialog, "Condition1").SetText(condition);
      Click(Find<TButton>(dialog, button));
    });
    Press(*form, "Filter");
  }
};

}  // namespace

TEST_F(ResultsTest, AnExportSparesTheStudyAndAsksAboutOtherFiles) {
  const PeopleFolder folder(kForty);
  ASSERT_TRUE(RenameFile(folder.DataFileName(), folder.InFolder("Study.dat")));
  SaveFile(folder.InFolder("words.txt"), "LAZY\r\n");
  folder.WriteOptions("Exclusion List=words.txt\r\n");
  Open({folder.InFolder("Study.dat"), {"TEXT"}, {"AGE"}});
  const std::string memos = ReadFile(folder.InFolder("Study.FPT"));
  form->ShowKeyword("BEES", KwicSource::Included);

  Export("Keywords in context", folder.InFolder("Study.animals"));
  EXPECT_EQ(Info(), "Saved: " + folder.InFolder("Study.animals.dbf"));
  for (const char* name : {"study.dbf", "WORDS.txt"}) {
    messages.clear();
    Export("Keywords in context", folder.InFolder(name));
    ASSERT_FALSE(messages.empty()) << name;
    EXPECT_THAT(messages.back(), HasSubstr("belongs to the open study")) << name;
  }
  EXPECT_EQ(ReadFile(folder.InFolder("Study.FPT")), memos);
  EXPECT_EQ(ReadFile(folder.InFolder("words.txt")), "LAZY\r\n");

  answer = mrNo;
  SaveFile(folder.InFolder("other.fpt"), "memos");
  Export("Keywords in context", folder.InFolder("other"));
  EXPECT_THAT(messages.back(), HasSubstr("other.fpt"));
  EXPECT_EQ(ReadFile(folder.InFolder("other.fpt")), "memos");
  Export("Word counts by case", folder.InFolder("Study.animals"));  // the name that is written was not asked about
  EXPECT_THAT(messages.back(), HasSubstr("\"Study.animals.dbf\" exists already"));
  answer = mrYes;
  messages.clear();
  Export("Keywords in context", folder.InFolder("Study.animals"));
  EXPECT_EQ(messages.size(), 1u);  // its memos go with it
}

TEST_F(ResultsTest, AStoppedExportSavesNothing) {
  const PeopleFolder folder(kForty);
  Open(folder.Line());
  ClickTab(TForm1::kKwic);
  AtCase(10, [this] { form->StopPass(); });
  form->ShowKeyword("BEES", KwicSource::Included);
  const std::string contexts = Saved(TForm1::kKwic, ".csv");
  EXPECT_THAT(contexts, StartsWith("RECNO,BEFORE,KEYWORD,AFTER,SEX,AGE,"));
  EXPECT_THAT(contexts, HasSubstr("Stopped after 9 of 40 cases"));

  AtCase(30, [this] { form->StopPass(); });  // in the list that is made for the export
  Export("Keywords in context", folder.InFolder("contexts.csv"));
  EXPECT_EQ(Info(), "Nothing was saved");

  // And while the file is being written.
  auto& bar = Find<workbench::PassBar>(*form, "Info");
  bar.OnRunning = [this](TObject*, bool running) {
    if (running) form->StopPass();
  };
  for (const char* name : {"counts.dbf", "counts.xlsx", "counts.html", "counts.csv", "counts.txt"}) {
    Export("Word counts by case", folder.InFolder(name));
    EXPECT_EQ(Info(), "Nothing was saved") << name;
  }
  EXPECT_TRUE(FindFiles(folder.folder, "co*").empty());
  EXPECT_TRUE(messages.empty());
}

TEST_F(ResultsTest, ClosingWaitsForAFileThatIsBeingSaved) {
  const PeopleFolder folder(kForty);
  for (const std::string name : {"counts.csv", "nowhere/counts.csv"}) {
    Open(folder.Line());
    form->Recount();
    Find<workbench::PassBar>(*form, "Info").OnRunning = [this](TObject*, bool running) {
      if (running) form->Close();
    };
    const bool can_be_saved = name == "counts.csv";
    IgnoringErrors([&] { Export("Word counts by case", folder.InFolder(name)); });
    ProcessEvents();
    EXPECT_EQ(FileExists(folder.InFolder(name)), can_be_saved);
    EXPECT_EQ(form->GetVisible(), !can_be_saved);
  }
}

TEST_F(ResultsTest, AStoppedPassSaysHowFarItCame) {
  const PeopleFolder folder(kForty);
  Open(folder.Line());
  const std::string note = "Stopped after 24 of 40 cases";
  AtCase(25, [this] { form->StopPass(); });
  for (const TForm1::PageNumber page : {TForm1::kFrequencies, TForm1::kCrosstab, TForm1::kPhrases}) {
    ClickTab(page);
    if (page == TForm1::kPhrases) {
      AtCase(25, [this] { form->StopPass(); });
      Press(form->Page(page), "  Go");
    }
    auto& label = Find<TLabel>(form->Page(page), "StopNote");
    EXPECT_TRUE(label.Showing()) << page;
    EXPECT_THAT(label.GetCaption(), StartsWith(note)) << page;
    for (const char* extension : {".csv", ".html", ".txt"})
      EXPECT_THAT(Saved(page, extension), HasSubstr(note)) << page;
    TAdvStringGrid& grid = Grid(page);
    grid.SelectRows(1, grid.GetRowCount() - 1);
    Clipboard().SetText("");
    PressKey(grid, 'C', {.ctrl = true});
    EXPECT_EQ(Clipboard().GetText(), "") << page;
    EXPECT_THAT(std::exchange(messages, {}), ElementsAre(StartsWith(note))) << page;
  }

  ClickTab(TForm1::kFrequencies);
  Press(*form, "Recount");
  EXPECT_FALSE(Find<TLabel>(form->Page(TForm1::kFrequencies), "StopNote").Showing());
  EXPECT_THAT(Saved(TForm1::kFrequencies, ".csv"), StartsWith("Word frequencies,FREQUENCY,"));
  EXPECT_EQ(Grid(TForm1::kFrequencies).GetCellText(0, 0), "");
}

TEST_F(ResultsTest, TheCrosstabIsThatOfTheFilterShown) {
  const SampleFolder sample;
  Open(sample.Line());
  ClickTab(TForm1::kCrosstab);
  Choose(*form, "CrossWith", "SEX");
  Choose(*form, "StatType", "Chi-square");
  Filter("PLACE=4", "Apply");
  EXPECT_THAT(Info(), HasSubstr("out of date"));
  EXPECT_THAT(Statistics(), HasSubstr("Out of date"));
  Filter("", "Close");
  Choose(*form, "DisplayStat", "Count");
  const TAdvStringGrid& grid = Grid(TForm1::kCrosstab);
  EXPECT_EQ(grid.GetRowCount() - 1, study->LastCount()->IncludedWords().GetCount());
  EXPECT_THAT(Info(), ::testing::EndsWith("2 columns"));
  EXPECT_NE(grid.GetCellText(3, RowOf(grid, "ANIMALS")), "");

  Filter("PLACE>2", "Apply");
  const std::string table = Saved(TForm1::kCrosstab, ".txt");
  EXPECT_THAT(
      table, StartsWith("Crosstab\r\nKeyword frequency with SEX, Count\r\nText variables: LIKES, "
                        "CHANGES\r\nDictionary: Neighbourhood.CAT\r\nFilter: PLACE>2\r\nNumber of cases: 100\r\n"));
  EXPECT_EQ(study->LastCount()->CasesProcessed(), 100);
  EXPECT_EQ(grid.GetColCount(), 5);

  Choose(*form, "StatType", "Student's F");
  Click(Find<TRadioButton>(*form, "Relative"));
  EXPECT_THAT(Saved(TForm1::kCrosstab, ".txt"), HasSubstr("with SEX, Count, Student's F (Relative)\r\n"));

  Choose(*form, "StatType", "Pearson's R");
  EXPECT_THAT(Info(), HasSubstr("needs numbers"));
  EXPECT_TRUE(messages.empty());
}

TEST_F(ResultsTest, ACrosstabOfSingleCasesStoresNoCells) {
  const PeopleFolder folder(kForty);
  Open(folder.Line());
  ClickTab(TForm1::kCrosstab);
  Choose(*form, "CrossWith", "<cases number>");
  TAdvStringGrid& grid = Grid(TForm1::kCrosstab);
  EXPECT_EQ(StrToFloat(grid.GetCellText(40, 2)), 1);
  EXPECT_EQ(grid.StoredText(40, 2), "");

  // Sorted by a heading, a row is still its keyword's.
  grid.SortSettings.Column = 0;
  grid.SortSettings.Direction = sdDescending;
  grid.SortRows();
  EXPECT_EQ(grid.GetCellText(0, 1), "LAZY");
  EXPECT_EQ(workbench::ItemOfRow(grid, 1), 3);
}

TEST_F(ResultsTest, TheJumpToContextsKeepsTheLetterCase) {
  const TableFolder folder("TEXT,M,10,0;", {{"The LORD and the lord, my Lord"}, {"LORD"}});
  folder.WriteOptions("Case sensitive=1\r\n");
  Open(folder.Line());
  for (const char* word : {"lord", "Lord", "LORD"}) {
    ClickTab(TForm1::kFrequencies);
    TAdvStringGrid& words = Grid(TForm1::kFrequencies);
    workbench::ChooseRow(words, RowOf(words, word));
    PressKey(words, vkReturn);
    Press(Kwic(), "  Go");
    ASSERT_FALSE(Kwic().List()->rows.empty());
    for (const KwicRow& row : Kwic().List()->rows) EXPECT_EQ(row.Keyword, word);
  }
}

TEST_F(ResultsTest, RecountRefreshesTheListInFrontAndElseItSaysWhatDoes) {
  const PeopleFolder folder(kForty);
  Open(folder.Line());
  const auto outdate = [&](int sentences) {
    study->ChangeOptions([&](Options& options) { options.MinStat = sentences; });
    EXPECT_THAT(Info(), HasSubstr("(out of date: press Go)"));
  };
  form->ShowKeyword("BEES", KwicSource::Included);
  outdate(2);
  Press(*form, "Recount");
  EXPECT_EQ(Info(), "Number of items: 40");

  ClickTab(TForm1::kPhrases);
  Press(*form, "Recount");  // nobody has asked for phrases
  EXPECT_FALSE(Results(TForm1::kPhrases).HasTable());
  Press(form->Page(TForm1::kPhrases), "  Go");
  outdate(3);
  Press(*form, "Recount");
  EXPECT_THAT(Info(), ::testing::EndsWith("phrases"));

  ClickTab(TForm1::kKwic);  // this counts no more, and the list is the old one
  EXPECT_THAT(Info(), HasSubstr("(out of date: press Go)"));
}

TEST_F(ResultsTest, NoOtherWordStandsAboveTheListOfOne) {
  const SampleFolder sample;
  Open(sample.Line());
  form->ShowKeyword("ANIMALS", KwicSource::Included);
  auto& word = Find<TOvcComboBox>(Kwic(), "KWICWord");
  Choose(Kwic(), "KWICList", "Leftover");
  EXPECT_EQ(word.GetItemIndex(), -1);
  Choose(Kwic(), "KWICList", "Included");
  EXPECT_EQ(word.GetText(), "ANIMALS");

  form->ShowKeyword("CULTURE AND SPORT", KwicSource::Included);
  const std::string shown = Info();
  PressKey(word, vkEscape);  // once too often
  EXPECT_EQ(word.GetText(), "CULTURE AND SPORT");
  EXPECT_EQ(Info(), shown);
}

TEST_F(ResultsTest, AReportThatWouldFillTheMemoryIsRefused) {
  std::string text;
  for (int i = 0; i < 400; ++i) text += "bees" + std::string(400, ',');  // 400 times 160,000 characters
  const TableFolder folder("TEXT,M,10,0;", {{text}});
  Open(folder.Line());
  form->ShowKeyword("BEES", KwicSource::UserDefined);
  Press(Kwic(), "ReportBTN");
  ASSERT_EQ(messages.size(), 1u);
  EXPECT_NE(messages[0].find("too long for a report"), std::string::npos);
}

TEST_F(ResultsTest, ContextsAreNotMixedWithTextsThatWereWrittenSince) {
  const TableFolder folder("TEXT,M,10,0;", {{"Busy bees"}, {"Lazy bees"}});
  Open(folder.Line());
  form->ShowKeyword("BEES", KwicSource::UserDefined);
  auto& text = Find<workbench::CaseMemo>(Kwic(), "CaseText");
  EXPECT_EQ(text.GetText(), "Busy bees");

  const std::string memos = NameToSystem(folder.InFolder("Study.FPT"));
  std::filesystem::last_write_time(memos, std::filesystem::last_write_time(memos) + std::chrono::hours(1));
  Kwic().Grid().SetRow(2);
  ProcessEvents();
  ASSERT_EQ(text.GetText(), "");
  EXPECT_TRUE(messages.empty());
  Press(Kwic(), "ReportBTN");
  ASSERT_EQ(messages.size(), 1u);
  EXPECT_THAT(messages[0], HasSubstr("Another program has changed"));
}

TEST_F(ResultsTest, AnOldTableStandsBelowItsOwnChoicesWhenTheDataHaveChanged) {
  const PeopleFolder folder(kForty);
  Open(folder.Line());
  ClickTab(TForm1::kCrosstab);
  const std::string data = NameToSystem(folder.DataFileName());
  std::filesystem::last_write_time(data, std::filesystem::last_write_time(data) + std::chrono::hours(1));
  EXPECT_EQ(Saved(TForm1::kCrosstab, ".csv"), "");
  EXPECT_THAT(messages, ElementsAre(HasSubstr("Another program has changed")));
  EXPECT_THAT(Info(), HasSubstr("(out of date: another program"));
  EXPECT_THROW(Choose(*form, "CrossWith", "<cases number>"), Exception);
  EXPECT_EQ(Grid(TForm1::kCrosstab).GetColCount(), 41);
  EXPECT_THAT(Info(), HasSubstr("(out of date: another program"));
}

TEST_F(ResultsTest, AReportSparesTheStudy) {
  const PeopleFolder folder(kForty);
  SaveFile(folder.InFolder("words.txt"), "LAZY\r\n");
  folder.WriteOptions("Exclusion List=words.txt\r\n");
  Open(folder.Line());
  form->ShowKeyword("BEES", KwicSource::Included);
  TFileDialog::Answer = [&](TFileDialog&) { return folder.InFolder("words.txt"); };
  WhenModal([](TForm& window) {
    dynamic_cast<TReportDlg&>(window).RtfMemo().Files.SaveAsDialog();
    window.Close();
  });
  Press(Kwic(), "ReportBTN");
  EXPECT_EQ(ReadFile(folder.InFolder("words.txt")), "LAZY\r\n");
  ASSERT_FALSE(messages.empty());
  EXPECT_THAT(messages.back(), HasSubstr("belongs to the open study"));
}

TEST_F(ResultsTest, TheReportShowsAWideWindowWhole) {
  std::string words;
  for (int i = 0; i < 60; ++i) words += "extraordinary ";
  const TableFolder folder("TEXT,M,10,0;", {{words + "bees " + words}});
  folder.WriteOptions("KWIC Delimiter=4\r\nKWIC Window=30\r\n");
  Open(folder.Line());
  form->ShowKeyword("BEES", KwicSource::UserDefined);
  std::string report;
  WhenModal([&](TForm& window) {
    report = dynamic_cast<TReportDlg&>(window).RtfMemo().GetText();
    window.Close();
  });
  Press(Kwic(), "ReportBTN");
  const std::string half = words.substr(0, words.size() / 2);
  EXPECT_THAT(report, ::testing::EndsWith("\r\n[Case #1]\r\n" + half + "bees " + half.substr(0, half.size() - 1)));
}

TEST_F(ResultsTest, TheReportQuotesWhatWasWritten) {
  const TableFolder folder(
      "TEXT,M,10,0;", {{"Repair (the lift)!"}, {"\"Lift\" or stairs"}, {"Stairs/lift!"}, {"No\r\nlift\r\nat all"}});
  Open(folder.Line());
  form->ShowKeyword("LIFT", KwicSource::UserDefined);
  std::string report;
  WhenModal([&](TForm& window) {
    report = dynamic_cast<TReportDlg&>(window).RtfMemo().GetText();
    window.Close();
  });
  Press(Kwic(), "ReportBTN");
  EXPECT_EQ(report,
            "Keyword: LIFT\r\nText variable: TEXT\r\n[Case #1]\r\nRepair (the lift)!\r\n[Case #2]\r\n"
            "\"Lift\" or stairs\r\n[Case #3]\r\nStairs/lift!\r\n[Case #4]\r\nNo lift at all");
}

TEST_F(ResultsTest, TheReportQuotesThePunctuationInAPhrase) {
  const TableFolder folder("TEXT,M,10,0;", {{"Plant more trees,\r\nthe square is hot"}});
  Open(folder.Line());
  form->ShowKeyword("TREES_THE_SQUARE", KwicSource::UserDefined);
  WhenModal([&](TForm& window) {
    EXPECT_THAT(dynamic_cast<TReportDlg&>(window).RtfMemo().GetText(),
                HasSubstr("Plant more trees, the square is hot"));
    window.Close();
  });
  Press(Kwic(), "ReportBTN");
}

TEST_F(ResultsTest, CasesWithoutAValueAreNotSaidToBeCounted) {
  const TableFolder folder("AGE,N,3,0;TEXT,M,10,0;SEX,C,1,0;",
                           {{"30", "bees", "f"}, {"", "bees", ""}, {"40", "bees", ""}, {"40", "bees", "m"}});
  Open(folder.Line());
  EXPECT_TRUE(FindControl(*form, "Number of cases: 4"));
  form->Recount();
  const std::string counted = "Number of cases: 2 of 4 (1 has no AGE, 1 more has no SEX)";
  EXPECT_TRUE(FindControl(*form, counted));
  const std::string statistics = Statistics();
  EXPECT_THAT(statistics, HasSubstr(counted));
  EXPECT_EQ(statistics.find("Number of cases"), statistics.rfind("Number of cases"));
  AtCase(3, [this] { form->StopPass(); });  // nobody knows yet how many of the others lack one
  form->Recount();
  EXPECT_TRUE(FindControl(*form, "Number of cases: 1 of 4"));

  TProgress progress;  // a condition takes what is blank for 0
  study->SetFilter({true, "AGE<35", "", ""}, progress);
  form->Recount();
  EXPECT_TRUE(FindControl(*form, "Filter: AGE<35   Number of cases: 1 of 2 (1 has no AGE)"));

  study::CommandLine line = folder.Line();
  line.variables = {"SEX"};  // so that nothing keeps them out
  Open(line);
  study->SetFilter({true, "AGE<45", "", ""}, progress);
  form->Recount();
  EXPECT_TRUE(FindControl(*form,
                          "Filter: AGE<45   Number of cases: 2 of 4 (2 have no SEX); the filter lets 1 "
                          "without AGE pass"));
  study->SetFilter({true, "AGE<35 AND !MISSING(AGE)", "", ""}, progress);
  ProcessEvents();
  EXPECT_TRUE(FindControl(*form, "Filter: AGE<35 AND !MISSING(AGE)   Number of cases: 1"));
}

TEST_F(ResultsTest, ATableStaysAsItIsWhileItIsSaved) {
  const PeopleFolder folder(kForty);
  Open(folder.Line());
  ClickTab(TForm1::kFrequencies);
  form->RunPass([this](TProgress&) {
    Choose(*form, "Show", "Leftover");
    Choose(*form, "SortWordList", "Word ending");
  });
  EXPECT_EQ(Find<TComboBox>(*form, "Show").GetText(), "All");
  EXPECT_EQ(Find<TComboBox>(*form, "SortWordList").GetText(), "Frequency");
  EXPECT_EQ(Grid(TForm1::kFrequencies).GetRowCount(), 5);
}

TEST_F(ResultsTest, PrintingIsAPassAndNamesTheFilter) {
  const SampleFolder sample;
  Open(sample.Line());
  Filter("PLACE=4", "Apply");
  form->ShowKeyword("ANIMALS", KwicSource::Included);
  SetPrinterChoice([&](PrintRange&) {
    Printer().SetOutputFile(sample.InFolder("contexts.pdf"));
    return true;
  });
  for (const bool stop : {true, false}) {
    Find<workbench::PassBar>(*form, "Info").OnRunning = [&](TObject*, bool running) {
      if (running && stop) form->StopPass();
    };
    WhenModal([](TForm& dialog) { Click(Find<TButton>(dialog, "OK")); });
    Press(Kwic(), "PrintTable");
    EXPECT_EQ(Info(), stop ? "Nothing was printed" : "Printed: Key-Word-In-Context");
    EXPECT_EQ(FileExists(sample.InFolder("contexts.pdf")), !stop);
  }
  EXPECT_THAT(Grid(TForm1::kKwic).PrintSettings.TitleLines.GetTextStr(), HasSubstr("Filter: PLACE=4"));
  SetPrinterChoice({});
  Printer().SetOutputFile("");
}

TEST_F(ResultsTest, AStoppedSortLeavesTheContextsInTheOrderThatIsNamed) {
  TableFolder::Rows rows(4000, {"bees, bees, bees"});
  rows.back() = {"bees ahead"};
  rows.front() = {"bees zoom"};
  const TableFolder folder("TEXT,M,10,0;", rows);
  Open(folder.Line());
  form->ShowKeyword("BEES", KwicSource::Included);
  for (const bool stop : {true, false}) {
    Find<workbench::PassBar>(*form, "Info").OnRunning = [&](TObject*, bool running) {
      if (running && stop) form->StopPass();
    };
    Choose(*form, "KWICSort", "Keyword & After");
    EXPECT_EQ(Find<TComboBox>(*form, "KWICSort").GetText(), stop ? "Case number" : "Keyword & After");
    const TAdvStringGrid& grid = Grid(TForm1::kKwic);
    EXPECT_EQ(grid.GetCellText(0, grid.GetRowCount() - 1), stop ? "4000" : "1");
    EXPECT_EQ(Info(), "Number of items: 11996");
  }
}

TEST_F(ResultsTest, NegativeWeightsDoNotSwellTheSharesOfOtherWords) {
  const TableFolder folder("TEXT,M,10,0;", {{"bees bees bees bad"}});
  SaveFile(folder.InFolder("Study.CAT"), "TONE\r\n\tBAD (-1)\r\n");
  folder.WriteOptions("Category List=Study.CAT\r\nCategorization=1\r\n");
  Open(folder.Line());
  ClickTab(TForm1::kFrequencies);
  const TAdvStringGrid& grid = Grid(TForm1::kFrequencies);
  EXPECT_EQ(grid.GetCellText(2, RowOf(grid, "BEES")), "75.0%");
}
