#include "app/pages/kwic_page.h"
#include "app/tests/main_window_fixture.h"
#include "controls/entry/outline.h"
#include "controls/entry/ovc_combo_box.h"
#include "platform/base/numbers.h"

using namespace quillbox;
using namespace quillbox::study;
using namespace quillbox::testing;

namespace {

std::vector<std::string> ItemsOf(TComboBox& list) {
  std::vector<std::string> items;
  for (int i = 0; i < list.Items().GetCount(); ++i) items.push_back(list.Items().Text(i));
  return items;
}

using MainWindow = MainWindowTest;

const std::vector<PeopleFolder::Case> kTwenty(20, {"F", 30, "19991231", "Busy bees, lazy dogs"});

}  // namespace

TEST_F(MainWindow, FromTheTextsToTheTables) {
  const SampleFolder sample;
  Open(sample.Line());

  // Count, and look at the words in different orders.
  ClickTab(TForm1::kFrequencies);
  TAdvStringGrid& words = Grid(TForm1::kFrequencies);
  Choose(*form, "Show", "All");
  EXPECT_EQ(words.GetRowCount() - 1, study->LastCount()->CountedWords().GetCount());
  EXPECT_GE(words.GetCellFloat(1, 1), words.GetCellFloat(1, 2));
  Choose(*form, "SortWordList", "Word");
  EXPECT_LT(words.GetCellText(0, 1), words.GetCellText(0, 2));

  // A double click leads to the places where the keyword stands.
  const double housing = Frequency("HOUSING"), safety = Frequency("SAFETY");
  const int row = RowOf(words, "HOUSING");
  words.SetRow(row);
  const TRect cell = words.CellRect(0, row);
  DoubleClick(words, cell.left + 20, cell.top + 8);
  ProcessEvents();
  EXPECT_EQ(form->Notebook().GetPageIndex(), TForm1::kKwic);
  EXPECT_EQ(Kwic().Keyword(), "HOUSING");
  EXPECT_EQ(Kwic().List()->rows.size(), housing);

  // A phrase goes into a category, and the next count finds it there.
  ClickTab(TForm1::kPhrases);
  Press(form->Page(TForm1::kPhrases), "  Go");
  TAdvStringGrid& phrases = Grid(TForm1::kPhrases);
  const int phrase = RowOf(phrases, "MILES AWAY");
  const int found = phrases.GetCellInteger(1, phrase);
  phrases.ClearRowSelection();
  phrases.SetRowSelected(phrase, true);
  WhenModal([](TForm& dialog) {
    auto& categories = Find<TOutlinePlus>(dialog, "ToStr");
    for (int i = 1; i <= categories.GetItemCount(); ++i)
      if (categories.GetItem(i)->GetText() == "SAFETY") categories.SetSelectedItem(i);
    Click(Find<TButton>(dialog, "OK"));
  });
  phrases.PopupMenu->Items().Items(2)->Click();
  EXPECT_TRUE(study->RecountNeeded());
  ClickTab(TForm1::kFrequencies);
  EXPECT_FALSE(study->RecountNeeded());
  EXPECT_EQ(Frequency("SAFETY"), safety + found);

  // Only some of the cases.
  WhenModal([](TForm& dialog) {
    Find<TEdit>(dialog, "Condition1").SetText("SEX=\"F\"");
    Click(Find<TButton>(dialog, "Apply"));
  });
  Press(*form, "Filter");
  const int women = study->RecordCount();
  EXPECT_NE(
      Find<TLabel>(*form, "Panel5").GetCaption().find("Filter: SEX=\"F\"   Number of cases: " + IntToStr(women)),
      std::string::npos);
  Press(*form, "Recount");
  EXPECT_EQ(study->LastCount()->CasesProcessed(), women);
  EXPECT_LT(women, 200);
  const double of_women = Frequency("HOUSING");
  EXPECT_LT(of_women, housing);

  // Compared by variables: the columns share the frequency of each keyword.
  ClickTab(TForm1::kCrosstab);
  Choose(*form, "DisplayStat", "Count");
  TAdvStringGrid& table = Grid(TForm1::kCrosstab);
  const TS_StringList& keywords = study->LastCount()->IncludedWords();
  for (const char* variable : {"SATISF", "YEARS", "PLACE"}) {
    Choose(*form, "CrossWith", variable);
    for (int r = 1; r < table.GetRowCount(); ++r) {
      double sum = 0;
      for (int col = 1; col < table.GetColCount(); ++col) sum += StrToFloatDef(table.GetCellText(col, r), 0);
      EXPECT_EQ(sum, keywords.GetValue(keywords.IndexOf(table.GetCellText(0, r)), 1)) << variable << " " << r;
    }
  }
  const int columns = table.GetColCount();
  Choose(*form, "StatType", "Chi-square");
  ASSERT_EQ(table.GetColCount(), columns + 2);
  EXPECT_GT(table.GetCellFloat(columns, RowOf(table, "SEA AND COAST")), 20);  // people at the coast speak of it

  // The results leave as a data file and as a table.
  const std::string counts = sample.InFolder("Counts.dbf"), csv = sample.InFolder("table.csv");
  TFileDialog::Answer = [&](TFileDialog&) { return counts; };
  WhenModal([](TForm& dialog) { Click(Find<TButton>(dialog, "Save...")); });
  Press(*form, "Export");
  {
    TAdsTable saved;
    saved.SetDatabaseName(sample.folder);
    saved.SetTableName("Counts.dbf");
    saved.SetTableType(ttAdsCDX);
    saved.Open();
    int cases = 0;
    double sum = 0;
    for (saved.First(); !saved.Eof(); saved.Next(), ++cases) sum += saved.FieldByName("HOUSING").GetAsFloat();
    EXPECT_EQ(cases, women);
    EXPECT_EQ(sum, of_women);
  }
  TFileDialog::Answer = [&](TFileDialog&) { return csv; };
  Press(form->Page(TForm1::kCrosstab), "SaveTable");
  EXPECT_THAT(ReadFile(csv), HasSubstr(",City centre,"));

  // Everything chosen is there again the next day.
  Press(*form, "Close");
  EXPECT_FALSE(form->GetVisible());
  Open(sample.Line());
  EXPECT_EQ(study->RecordCount(), women);
  EXPECT_EQ(Find<TComboBox>(*form, "Show").GetText(), "All");
  EXPECT_EQ(Find<TComboBox>(*form, "SortWordList").GetText(), "Word");
  EXPECT_EQ(Find<TComboBox>(*form, "CrossWith").GetText(), "PLACE");
  ClickTab(TForm1::kFrequencies);
  EXPECT_EQ(Frequency("HOUSING"), of_women);
  EXPECT_TRUE(messages.empty()) << messages[0];
}

TEST_F(MainWindow, EndsSafelyInTheMidstOfAPass) {
  const PeopleFolder folder(kTwenty);
  struct Way {
    const char* name;
    bool stop, close;
  };
  for (const Way& way : {Way{"stop", true, false}, Way{"close", false, true}, Way{"stop and close", true, true}}) {
    for (const int record : {1, 8}) {
      Open(folder.Line());
      AtCase(record, [&] {
        if (way.stop) form->StopPass();
        if (way.close) form->Close();
        ProcessEvents();
        EXPECT_TRUE(form->GetVisible()) << way.name;  // what the pass works on stays until it ends
      });
      EXPECT_FALSE(form->Recount()) << way.name;
      EXPECT_EQ(study->LastCount()->CasesProcessed(), record - 1) << way.name;
      ProcessEvents();
      EXPECT_EQ(form->GetVisible(), !way.close) << way.name;
    }
  }
  EXPECT_TRUE(messages.empty());
}

TEST_F(MainWindow, SaysWhyATableIsEmpty) {
  const PeopleFolder folder(kTwenty);
  Open(folder.Line());
  ClickTab(TForm1::kCrosstab);
  EXPECT_EQ(Info(), "No keyword reaches the minimum of 30 (Options: Add words with).");
  ClickTab(TForm1::kFrequencies);
  EXPECT_EQ(Frequency("BUSY"), 20);
}

TEST_F(MainWindow, SaysWhomItCountsAndWhyNobody) {
  const struct {
    study::TableFolder::Rows rows;
    const char *cases, *crosstab;
  } studies[] = {
      {{{"war", "1"}, {"war", ""}, {"peace", ""}}, "Number of cases: 1 of 3 (2 have no N5)", "minimum"},
      {{{"war", ""}}, "Number of cases: 0 of 1 (1 has no N5)", "No case was counted: 1 has no N5."},
      {{{"7", "1"}, {"0", "2"}}, "Number of cases: 2", "Accept numeric characters"},
      {{{"", "1"}, {" ", "2"}}, "Number of cases: 2", "All texts are empty."},
      {{{"yes", "1"}, {"no", "2"}}, "Number of cases: 2", "All words of the texts are on the exclusion list."}};
  for (const auto& each : studies) {
    const study::TableFolder folder("TEXT,M,10,0;N5,N,3,0;", each.rows);
    SaveFile(folder.InFolder("Own.EXC"), "NO\nYES\n");
    folder.WriteOptions("Exclusion List=Own.EXC\r\n");
    Open(folder.Line());
    ClickTab(TForm1::kCrosstab);
    EXPECT_EQ(Find<TLabel>(*form, "Panel5").GetCaption(), each.cases);
    EXPECT_THAT(Info(), HasSubstr(each.crosstab));
    study->ChangeOptions([](study::Options& options) { options.ProcessNumeric = !options.ProcessNumeric; });
    EXPECT_THAT(Info(), HasSubstr("(out of date)"));
    form.reset();
    study.reset();
  }
}

TEST_F(MainWindow, TellsOfWhomTheFiguresOfACrosstabAre) {
  const study::TableFolder folder("ANN,M,10,0;BEN,M,10,0;SEX,C,1,0;",
                                  {{"war", "war", "f"}, {"-", "", "f"}, {"war", "", "m"}, {"", "", "m"}});
  folder.WriteOptions("Add words=1\r\nMinimum frequency=1\r\nTabulate=1\r\n");
  study::CommandLine line = folder.Line();
  line.text_variables = {"ANN", "BEN"};
  line.variables = {"SEX"};
  Open(line);
  ClickTab(TForm1::kCrosstab);
  Choose(*form, "CrossWith", "SEX");
  Choose(*form, "DisplayStat", "Percent of cases");
  const std::string hint = ". Filter NOT EMPTY(...) leaves out the empty ones";
  EXPECT_EQ(Info(), "100 % = all cases.  1 keyword, 2 columns.  4 cases, 2 without words in ANN, BEN" + hint);
  TProgress progress;
  study->SetFilter({true, "NOT EMPTY(ANN) OR NOT EMPTY(BEN)", "", ""}, progress);
  form->Recount();
  Choose(*form, "DisplayStat", "Category percent");
  EXPECT_EQ(Info(), "100 % = the column's cases.  1 keyword, 2 columns.  3 cases, 1 without words in ANN, BEN");
  Choose(*form, "StatType", "Chi-square");
  EXPECT_THAT(Info(), HasSubstr("Chi-square tests rates; Student's F tests these shares"));
  Choose(*form, "StatType", "Gamma");
  EXPECT_THAT(Info(), HasSubstr("Gamma needs numbers, but the values of SEX are texts"));
  ClickTab(TForm1::kFrequencies);
  EXPECT_THAT(Info(), HasSubstr("3 cases, 1 without words"));
  ClickTab(TForm1::kCrosstab);
  study->SetFilter({}, progress);
  form->Recount();
  Choose(*form, "CrossWith", "<variables>");  // each is a coder, who may have seen less
  Choose(*form, "DisplayStat", "Count");
  EXPECT_THAT(Info(), ::testing::EndsWith("4 cases, 2 without words in ANN, 3 in BEN" + hint));
  study->SetFilter({true, "NOT EMPTY(ANN)", "", ""}, progress);
  form->Recount();
  Choose(*form, "DisplayStat", "Percent of cases");
  EXPECT_THAT(Info(), ::testing::EndsWith("3 cases, 1 without words in ANN, 2 in BEN" + hint));
}

TEST_F(MainWindow, ListsFollowTheVariables) {
  const PeopleFolder folder(kTwenty);
  SaveFile(folder.InFolder("Study.OPT"), "[Quillbox]\r\nKWIC Sort=1\r\n");
  SaveFile(folder.InFolder("Study.WPJ"),
           "[Quillbox]\r\nKWIC Sort=4\r\nCrosstab with=Born\r\nCrosstab statistic=1\r\n");
  Open({folder.DataFileName(), {"TEXT", "SEX"}, {"AGE", "BORN"}});
  using Items = std::vector<std::string>;
  EXPECT_EQ(ItemsOf(Find<TComboBox>(*form, "CrossWith")),
            (Items{"<other keywords>", "<cases number>", "AGE", "BORN", "<variables>"}));
  EXPECT_EQ(ItemsOf(Find<TComboBox>(*form, "KWICSort")),
            (Items{"Case number", "Keyword & Before", "Keyword & After", "Keyword & AGE", "Keyword & BORN",
                   "Keyword & VARIABLE", "AGE & Keyword", "BORN & Keyword", "VARIABLE & Keyword"}));
  EXPECT_EQ(Grid(TForm1::kKwic).GetColCount(), 7);

  // The project file is the one that is read and written.
  EXPECT_EQ(Find<TComboBox>(*form, "CrossWith").GetText(), "BORN");
  ClickTab(TForm1::kCrosstab);
  EXPECT_EQ(Find<TComboBox>(*form, "StatType").GetText(), "Chi-square");
  EXPECT_EQ(Find<TComboBox>(*form, "KWICSort").GetText(), "Keyword & BORN");
  Choose(*form, "KWICSort", "AGE & Keyword");
  form->Close();
  EXPECT_NE(ReadFile(folder.InFolder("Study.WPJ")).find("KWIC Sort=6"), std::string::npos);
  EXPECT_EQ(ReadFile(folder.InFolder("Study.OPT")), "[Quillbox]\r\nKWIC Sort=1\r\n");

  // A session without the variable shows the first one that it has, and does not forget.
  Open({folder.DataFileName(), {"TEXT"}, {"AGE"}});
  EXPECT_EQ(Find<TComboBox>(*form, "CrossWith").GetText(), "AGE");
  form->Close();
  EXPECT_NE(ReadFile(folder.InFolder("Study.WPJ")).find("Crosstab with=Born"), std::string::npos);
}

TEST_F(MainWindow, LongKeywordsCanBeReadAndGoLeadsToTheirContexts) {
  const std::string category = "PUBLIC TRANSPORT BETWEEN THE SUBURBS AND THE CITY CENTRE";
  const TableFolder folder("TEXT,M,10,0;", {{"The bus is late"}});
  SaveFile(folder.InFolder("words.cat"), category + "\r\n\tBUS (1)\r\n");
  folder.WriteOptions("Category List=words.cat\r\n");
  Open(folder.Line());
  ClickTab(TForm1::kKwic);
  Press(Kwic(), "  Go");
  EXPECT_EQ(Info(), "Number of items: 1");
  EXPECT_TRUE(Grid(TForm1::kKwic).Focused());

  auto& keywords = Find<TOvcComboBox>(Kwic(), "KWICWord");
  keywords.SetDroppedDown(true);
  EXPECT_GT(keywords.GetDroppedWidth(), keywords.Font().Metrics().Width(category));
  keywords.SetDroppedDown(false);

  // A keyword that has another name now is not said to be missing under that one.
  SaveFile(folder.InFolder("words.cat"), "COACHES\r\n\tBUS (1)\r\n");
  Click(Find<TButton>(Kwic(), "PrintTable"));
  EXPECT_EQ(Info(), "Number of items: 0");
  EXPECT_EQ(keywords.GetItemIndex(), -1);
}

TEST_F(MainWindow, HandsResultsToTheHost) {
  std::vector<PeopleFolder::Case> cases = kTwenty;
  cases[0].text += " caf\xE9";
  const PeopleFolder folder(cases);
  ForceDirectories(ProgramFolder());
  SaveFile(JoinPath(ProgramFolder(), "Quillbox.ini"), "[OPTIONS]\r\nFrom Corvane=1\r\n");
  const std::string results = JoinPath(ProgramFolder(), "QUILLBOX.OUT");
  Open(folder.Line());
  form->GetStudy().ChangeOptions([](study::Options& options) { options.MinStat = 1; });
  CaseFilter all;
  all.FilterActive = true;
  all.FilterExpression = "AGE>0";
  TProgress progress;
  form->GetStudy().SetFilter(all, progress);
  form->Recount();

  WhenModal([](TForm& dialog) { Click(Find<TButton>(dialog, "Cancel")); });
  form->Close();
  EXPECT_TRUE(form->GetVisible());
  EXPECT_FALSE(FileExists(results));

  form->ShowKeyword("BUSY", KwicSource::Included);
  WhenModal([](TForm& dialog) {
    EXPECT_FALSE(Find<TCheckBox>(dialog, "Crosstab").GetEnabled());  // none was built
    Click(Find<TButton>(dialog, "OK"));
  });
  form->Close();
  EXPECT_FALSE(form->GetVisible());
  const std::string text = ReadFile(results);
  const std::string start = "\r\n Word statistics\r\nTotal words processed: 81\r\n";
  EXPECT_EQ(text.substr(0, start.size()), start);
  EXPECT_NE(text.find("\r\n Frequency table\r\n"), std::string::npos);
  EXPECT_NE(text.find("BUSY"), std::string::npos);
  EXPECT_NE(text.find("\r\nCAF\xC9 "), std::string::npos);
  EXPECT_NE(text.find("\r\n Key-Word-In-Context\r\nKeyword: BUSY\r\nOrder: Case number\r\n"), std::string::npos);
  EXPECT_NE(text.find("\r\n\r\n Dendrogram\r\n"), std::string::npos);
  EXPECT_NE(text.find("\t1.000\r\n", text.find(" Dendrogram")), std::string::npos) << text;
}
