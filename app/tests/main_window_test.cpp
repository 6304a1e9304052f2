#include <gtest/gtest.h>

#include <filesystem>

#include "app/crosstab_page.h"
#include "app/frequency_page.h"
#include "app/kwic_page.h"
#include "app/main_form.h"
#include "app/phrase_page.h"
#include "app/tests/study.h"
#include "controls/entry/notebook.h"
#include "controls/entry/outline.h"
#include "controls/grid/adv_grid.h"
#include "platform/base/numbers.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/testing.h"

using namespace quillbox;
using namespace quillbox::testing;

namespace {

int RowOf(const TAdvStringGrid& grid, const std::string& text) {
  for (int row = 1; row < grid.GetRowCount(); ++row)
    if (grid.GetCellText(0, row) == text) return row;
  ADD_FAILURE() << "no row " << text;
  return 1;
}

std::vector<std::string> ItemsOf(TComboBox& list) {
  std::vector<std::string> items;
  for (int i = 0; i < list.Items().GetCount(); ++i) items.push_back(list.Items().Text(i));
  return items;
}

class MainWindow : public ::testing::Test {
 protected:
  MainWindow() {
    SetMessageHandler([this](const std::string& text, TMsgDlgType, unsigned) {
      messages.push_back(text);
      return mrYes;
    });
  }
  ~MainWindow() override {
    SetMessageHandler({});
    TFileDialog::Answer = {};
    Application().OnException = {};
  }

  void Open(const CommandLine& line) {
    form.reset();
    data.reset();
    data = std::make_unique<DataFile>(line);
    form = std::make_unique<TForm1>(*data);
    Application().OnException = [this](TObject*, const std::exception& error) { messages.push_back(error.what()); };
    form->Show();
    ProcessEvents();
  }
  // As the user does it.
  void ClickTab(TForm1::PageNumber page) {
    const TRect tab = form->Notebook().GetPage(page)->TabBounds;
    Click(form->Notebook(), (tab.left + tab.right) / 2, (tab.top + tab.bottom) / 2);
    ProcessEvents();
    ASSERT_EQ(form->Notebook().GetPageIndex(), page);
  }
  void Press(TWinControl& parent, const char* button) {
    Click(Find<TButton>(parent, button));
    ProcessEvents();
  }
  void Choose(TWinControl& parent, const char* name, const std::string& item) {
    auto& list = Find<TComboBox>(parent, name);
    list.SetText(item);
    ASSERT_EQ(list.GetText(), item);
    list.OnChange(&list);
  }
  double Frequency(const std::string& word) {
    const TAdvStringGrid& grid = form->Frequencies().WordGrid();
    return grid.GetCellFloat(1, RowOf(grid, word));
  }
  std::string Info() { return Find<TLabel>(*form, "Info").GetCaption(); }

  std::vector<std::string> messages;
  std::unique_ptr<DataFile> data;
  std::unique_ptr<TForm1> form;
};

// The sample study in a folder of its own, with the program's own dictionaries.
struct Sample {
  Sample() {
    namespace fs = std::filesystem;
    const fs::path built = fs::read_symlink("/proc/self/exe").parent_path() / "resources";
    fs::copy(built / "sample", folder);
    SetFolders({JoinPath(folder, "program"), built, JoinPath(folder, "settings")});
  }
  ~Sample() { SetFolders({}); }
  std::string In(const std::string& name) const { return JoinPath(folder, name); }
  const std::string folder = TempFileName("sample", "");
  const CommandLine line{
      In("Neighbourhood.DBF"), {"LIKES", "CHANGES"}, {"PLACE", "AGEGROUP", "SEX", "SATISF", "YEARS"}};
};

const std::vector<Study::Case> kTwenty(20, {"F", 30, "19991231", "Busy bees, lazy dogs"});

}  // namespace

TEST_F(MainWindow, FromTheTextsToTheTables) {
  const Sample sample;
  Open(sample.line);

  // Count, and look at the words in different orders.
  ClickTab(TForm1::kFrequencies);
  TAdvStringGrid& words = form->Frequencies().WordGrid();
  Choose(*form, "Show", "All");
  EXPECT_EQ(words.GetRowCount() - 1, form->TextEngine.CountedWords.GetCount());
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
  EXPECT_EQ(form->Kwic().Keyword(), "HOUSING");
  EXPECT_EQ(form->Kwic().Rows().size(), housing);

  // A phrase goes into a category, and the next count finds it there.
  ClickTab(TForm1::kPhrases);
  Press(form->Phrases(), "  Go");
  TAdvStringGrid& phrases = form->Phrases().PhraseGrid();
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
  phrases.PopupMenu->Items().Items(0)->Click();
  EXPECT_TRUE(form->RecountNeeded());
  ClickTab(TForm1::kFrequencies);
  EXPECT_FALSE(form->RecountNeeded());
  EXPECT_EQ(Frequency("SAFETY"), safety + found);

  // Only some of the cases.
  WhenModal([](TForm& dialog) {
    Find<TEdit>(dialog, "Condition1").SetText("SEX=\"F\"");
    Click(Find<TButton>(dialog, "Apply"));
  });
  Press(*form, "Filter");
  const int women = data->RecordCount();
  EXPECT_NE(Find<TPanel>(*form, "Panel5").GetCaption().find(IntToStr(women) + "  Filter: SEX=\"F\""),
            std::string::npos);
  Press(*form, "Recount");
  EXPECT_EQ(form->TextEngine.CasesProcessed, women);
  EXPECT_LT(women, 200);
  const double of_women = Frequency("HOUSING");
  EXPECT_LT(of_women, housing);

  // Compared by variables: the columns share the frequency of each keyword.
  ClickTab(TForm1::kCrosstab);
  Choose(*form, "DisplayStat", "Count");
  TAdvStringGrid& table = form->Crosstab().CrossGrid();
  const TS_StringList& keywords = form->TextEngine.IncludedList;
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
  const std::string counts = sample.In("Counts.dbf"), csv = sample.In("table.csv");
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
  form->SaveTableToDisk("Crosstab", table);
  EXPECT_EQ(ReadFile(csv).rfind("\"\",City centre,", 0), 0u) << ReadFile(csv).substr(0, 60);

  // Everything chosen is there again the next day.
  Press(*form, "Close");
  EXPECT_FALSE(form->GetVisible());
  Open(sample.line);
  EXPECT_EQ(data->RecordCount(), women);
  EXPECT_EQ(Find<TComboBox>(*form, "Show").GetText(), "All");
  EXPECT_EQ(Find<TComboBox>(*form, "SortWordList").GetText(), "Word");
  EXPECT_EQ(Find<TComboBox>(*form, "CrossWith").GetText(), "PLACE");
  ClickTab(TForm1::kFrequencies);
  EXPECT_EQ(Frequency("HOUSING"), of_women);
  EXPECT_TRUE(messages.empty()) << messages[0];
}

TEST_F(MainWindow, EndsSafelyInTheMidstOfAPass) {
  std::string long_text;
  while (long_text.size() < 100'000) long_text += "Busy bees, lazy dogs ";
  const Study study(std::vector<Study::Case>(200, {"F", 30, "19991231", long_text}));
  struct Way {
    const char* name;
    bool stop, close;
    int cases;  // counted before it happens
  };
  for (const Way& way :
       {Way{"stop", true, false, 1}, Way{"close", false, true, 1}, Way{"stop and close", true, true, 1},
        Way{"stop at once", true, false, 0}, Way{"close at once", false, true, 0}}) {
    Open(study.Line());
    TTimer timer(nullptr, 1);
    bool done = false;
    timer.OnTimer = [&](TObject*) {
      if (done || !RunningPass::Active() || form->TextEngine.CasesProcessed < way.cases) return;
      done = true;
      if (way.stop) form->StopButtonClick();
      if (way.close) form->Close();
      EXPECT_TRUE(form->GetVisible()) << way.name;  // what the pass works on stays until it ends
    };
    timer.SetEnabled(true);
    EXPECT_FALSE(form->CountWords()) << way.name;
    EXPECT_TRUE(done) << way.name;
    EXPECT_LT(form->TextEngine.CasesProcessed, 200) << way.name;
    ProcessEvents();
    EXPECT_EQ(form->GetVisible(), !way.close) << way.name;
  }
  EXPECT_TRUE(messages.empty());
}

TEST_F(MainWindow, SaysWhyATableIsEmpty) {
  const Study study(kTwenty);
  Open(study.Line());
  ClickTab(TForm1::kCrosstab);
  EXPECT_EQ(Info(), "No keyword reaches the minimum of 30 (Options: Add words with).");
  ClickTab(TForm1::kFrequencies);
  EXPECT_EQ(Frequency("BUSY"), 20);
}

TEST_F(MainWindow, ListsFollowTheVariables) {
  const Study study(kTwenty);
  SaveFile(study.InFolder("Study.OPT"), "[Quillbox]\r\nKWIC Sort=1\r\n");
  SaveFile(study.InFolder("Study.WPJ"), "[Quillbox]\r\nKWIC Sort=4\r\n");
  Open({study.DataFileName(), {"TEXT", "SEX"}, {"AGE", "BORN"}});
  using Items = std::vector<std::string>;
  EXPECT_EQ(ItemsOf(Find<TComboBox>(*form, "CrossWith")),
            (Items{"<other keywords>", "<cases number>", "AGE", "BORN", "<variables>"}));
  EXPECT_EQ(ItemsOf(Find<TComboBox>(*form, "KWICSort")),
            (Items{"Case number", "Keyword & Before", "Keyword & After", "Keyword & AGE", "Keyword & BORN",
                   "Keyword & VARIABLE", "AGE & Keyword", "BORN & Keyword", "VARIABLE & Keyword"}));
  EXPECT_EQ(form->Kwic().KwicGrid().GetColCount(), 7);

  // The project file is the one that is read and written.
  EXPECT_EQ(Find<TComboBox>(*form, "KWICSort").GetText(), "Keyword & BORN");
  Choose(*form, "KWICSort", "AGE & Keyword");
  form->Close();
  EXPECT_NE(ReadFile(study.InFolder("Study.WPJ")).find("KWIC Sort=6"), std::string::npos);
  EXPECT_EQ(ReadFile(study.InFolder("Study.OPT")), "[Quillbox]\r\nKWIC Sort=1\r\n");
}

TEST_F(MainWindow, HandsResultsToTheHost) {
  const Study study(kTwenty);
  ForceDirectories(ProgramFolder());
  SaveFile(JoinPath(ProgramFolder(), "Quillbox.ini"), "[OPTIONS]\r\nFrom Corvane=1\r\n");
  const std::string results = JoinPath(ProgramFolder(), "QUILLBOX.OUT");
  Open(study.Line());
  form->CountWords();

  WhenModal([](TForm& dialog) { Click(Find<TButton>(dialog, "Cancel")); });
  form->Close();
  EXPECT_TRUE(form->GetVisible());
  EXPECT_FALSE(FileExists(results));

  WhenModal([](TForm& dialog) {
    EXPECT_FALSE(Find<TCheckBox>(dialog, "Crosstab").GetEnabled());  // none was built
    Click(Find<TButton>(dialog, "OK"));
  });
  form->Close();
  EXPECT_FALSE(form->GetVisible());
  const std::string text = ReadFile(results);
  EXPECT_EQ(text.rfind("\r\n Word statistics\r\nTotal words processed: 80\r\n", 0), 0u) << text;
  EXPECT_NE(text.find("\r\n Frequency table\r\n"), std::string::npos);
  EXPECT_NE(text.find("BUSY"), std::string::npos);
}
