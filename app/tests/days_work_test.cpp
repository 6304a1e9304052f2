// A researcher's day with the sample, through the real windows, from the start to the host's results.
// She follows one category, NOISE, and every window must tell her the same about it.
#include <numeric>
#include <regex>
#include <set>

#include "analysis_windows/dendrogram/dendrogram_window.h"
#include "analysis_windows/heat_map/heat_map_window.h"
#include "analysis_windows/heat_map/heat_view.h"
#include "analysis_windows/tree/dendrogram_view.h"
#include "app/report/report_window.h"
#include "app/tests/main_window_fixture.h"
#include "charting/editors/chart_edit_form.h"
#include "charting/engine/chart.h"
#include "charting/engine/file/chart_file.h"
#include "controls/entry/outline.h"
#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "study/words/category_tree.h"
#include "workbench/case_memo.h"
#include "workbench/result_grid.h"
#include "workbench/settings.h"

namespace quillbox {
namespace {

using chart::TChart;
using dendrogram::TDendrogram;
using ::testing::ContainsRegex;
using testing::Find;
using ::testing::IsEmpty;
using testing::WhenModal;

constexpr int kCases = 200, kPlaces = 4, kCategories = 17, kClusters = 3;
const std::string kNoiseWords = "BEEP|DRILLING|LOUD|NOISE|NOISY|SHOUT[A-Z]*|SIRENS|BELLS?";

int Matches(const std::string& text, const std::string& pattern) {
  const std::regex expression(pattern);
  return static_cast<int>(std::distance(std::sregex_iterator(text.begin(), text.end(), expression), {}));
}

// Case number and text variable of each row: the first and the last column.
using Texts = std::set<std::pair<std::string, std::string>>;
Texts TextsOf(const TAdvStringGrid& grid) {
  Texts texts;
  for (int row = 1; row < grid.GetRowCount(); ++row)
    texts.emplace(grid.GetCellText(0, row), grid.GetCellText(grid.GetColCount() - 1, row));
  return texts;
}

class DaysWork : public MainWindowTest {
 protected:
  ~DaysWork() override {
    form.reset();
    study.reset();
  }

  // Counted without the engine.
  int NoiseInTheTexts() const {
    int found = 0;
    for (int record = 1; record <= kCases; ++record)
      for (const int variable : {0, 1})
        found += Matches(UpperCase(study->CaseText(record, variable)), "\\b(" + kNoiseWords + ")\\b");
    return found;
  }
  std::string AnswerWith(const std::string& file) const {
    const std::string name = sample.InFolder(file);
    TFileDialog::Answer = [name](TFileDialog&) { return name; };
    return name;
  }
  // The next dialog is worked in and closed, whatever goes wrong.
  static void InNextDialog(const std::function<void(TForm&)>& work) {
    WhenModal([work](TForm& window) {
      EXPECT_NO_THROW(work(window)) << window.GetCaption();
      if (window.GetModalResult() == mrNone) window.Close();
    });
  }
  static void Visit(TWinControl& parent, const char* button, const std::function<void(TForm&)>& work) {
    bool opened = false;
    InNextDialog([&](TForm& window) {
      opened = true;
      work(window);
    });
    Press(parent, button);
    EXPECT_TRUE(opened) << button;
  }

  void EditTheDictionary() {
    auto& tree = Find<TOutlineCPlus>(*form, "ListBox");
    int item = 1;
    while (tree.GetItem(item)->GetText() != "NOISE") ++item;
    tree.SetSelectedItem(item);
    Visit(form->Page(TForm1::kDictionaries), "Add...", [](TForm& dialog) {
      testing::TypeText(Find<TEdit>(dialog, "FromStr"), "bell bells");
      Press(dialog, "OK");
    });
    EXPECT_THAT(ReadFile(sample.InFolder("Neighbourhood.CAT")), HasSubstr("\t\tBELLS (1)\r\n"));
  }

  void Count() {
    ClickTab(TForm1::kFrequencies);
    const TAdvStringGrid& grid = Grid(TForm1::kFrequencies);
    EXPECT_EQ(grid.GetRowCount(), 1 + kCategories);
    EXPECT_EQ(Frequency("NOISE"), noise);
    all_keywords = 0;
    for (int row = 1; row < grid.GetRowCount(); ++row) all_keywords += grid.GetCellFloat(1, row);
  }

  void Tabulate() {
    ClickTab(TForm1::kCrosstab);
    Choose(*form, "CrossWith", "PLACE");
    Choose(*form, "DisplayStat", "Count");
    ReadTheCrosstab();
  }

  void ReadTheCrosstab() {
    ClickTab(TForm1::kCrosstab);
    noise_by_place.clear();
    TAdvStringGrid& grid = Grid(TForm1::kCrosstab);
    ASSERT_EQ(grid.GetColCount(), 1 + kPlaces);
    const int row = RowOf(grid, "NOISE");
    for (int col = 1; col <= kPlaces; ++col) noise_by_place.push_back(grid.GetCellFloat(col, row));
    EXPECT_EQ(std::accumulate(noise_by_place.begin(), noise_by_place.end(), 0.0), noise);
    workbench::ChooseRow(grid, row);
  }

  void ChartTheRow() {
    Visit(*form, "ChartRow", [this](TForm& window) {
      InNextDialog([](TForm& options) {
        Find<TMemo>(options, "BottomTitle").SetText("Where they live");
        Press(options, "Advanced chart editing");
        InNextDialog([](TForm& editor) {
          EXPECT_EQ(editor.GetCaption(), "Edit descriptive chart");
          auto& pages = dynamic_cast<chart::TChartEditForm&>(editor);
          pages.ShowTab(&Find<TTabSheet>(*pages.SubPage, "3D"));
          Find<TCheckBox>(editor, "CBView3d").SetChecked(true);
          Press(editor, "Close");
        });
      });
      Press(window, "Edit chart");
      for (const char* file : {"noise.qbx", "noise.png", "noise.emf"}) {
        const std::string name = AnswerWith(file);
        Press(window, "Save chart");
        EXPECT_GT(ReadFile(name).size(), 1000u) << file;
      }
    });
    TChart saved(nullptr);
    chart::LoadChartFromFile(saved, sample.InFolder("noise.qbx"));
    EXPECT_EQ(saved.BottomAxis().Title().GetCaption(), "Where they live");
    EXPECT_TRUE(saved.GetView3D());
    ASSERT_EQ(saved.GetSeriesCount(), 1);
    for (int place = 0; place < kPlaces; ++place)
      EXPECT_EQ(saved.GetSeries(0)->YValues()[place], noise_by_place[place]);
  }

  void ListTheHitsOfTheHeatMap() {
    Visit(*form, "HeatBtn", [this](TForm& window) {
      const heat_map::HeatAxis& rows = dynamic_cast<heat_map::THeatMapDlg&>(window).Drawing().Rows;
      ASSERT_EQ(rows.Count(), kCategories);
      int place = 0;
      while (rows.LabelAt(place) != "NOISE") ++place;
      Find<heat_map::THeatGrid>(window, "HeatGrid").SetSelection({1, place + 1, kPlaces, place + 1});
      Visit(window, "GetKwic", [this](TForm& list) {
        const auto& hits = Find<TAdvStringGrid>(list, "HitGrid");
        texts_of_hits = TextsOf(hits);
        EXPECT_EQ(std::ssize(texts_of_hits), hits.GetRowCount() - 1)
            << "one hit for each text that has the keyword";
      });
    });
  }

  void PlotAndClassify() {
    Visit(*form, "PCOChart", [](TForm& window) {
      auto& map = Find<TChart>(window, "Chart1");
      EXPECT_EQ(map.GetSeries(0)->GetCount(), kCategories);
      EXPECT_EQ(map.GetSeries(1)->GetCount(), kPlaces);
    });
    Visit(*form, "DiscriminantBtn", [](TForm& window) {
      Find<TOvcNotebook>(window, "Result").SetPageIndex(1);
      Find<TOvcNotebook>(window, "Result").SetPageIndex(0);
      const std::string listing = Find<TMemo>(window, "ClassificationEdit").GetText();
      std::smatch total;
      ASSERT_TRUE(std::regex_search(listing, total, std::regex(R"(TOTAL +([0-9.]+)%)"))) << listing;
      EXPECT_GT(StrToFloat(total.str(1)), 2 * 100.0 / kPlaces) << "what people speak of tells where they live";
    });
  }

  // Returns the dictionary of the clusters.
  std::string Cluster() {
    Press(*form, "TreeButton");
    auto& window = dynamic_cast<TDendrogram&>(*Screen().Forms().back());
    auto& notebook = Find<TOvcNotebook>(window, "OvcNotebook1");
    for (const auto& [page, map] : {std::pair(TDendrogram::kMap2D, "Chart1"), {TDendrogram::kMap3D, "Chart2"}}) {
      notebook.SetPageIndex(page);
      EXPECT_EQ(Find<TChart>(window, map).GetSeries(0)->GetCount(), kCategories) << map;
      EXPECT_THAT(window.StatusLine().StatusText(), ContainsRegex("^Stress = 0\\.[1-3]")) << map;
    }
    notebook.SetPageIndex(TDendrogram::kTree);
    testing::ProcessEvents();
    EXPECT_THAT(Find<clustering::TDendrogramView>(window, "WTree").GetDendrogram().labels,
                ::testing::Contains("NOISE"));
    Find<TSpinEdit>(window, "NbCluster3").SetValue(kClusters);
    const std::string name = AnswerWith("Clusters.CAT");
    Press(window, "SaveDictionary");
    return name;  // the window stays open
  }

  void UseDictionary(const std::string& name, int level) {
    form->Show();
    ClickTab(TForm1::kDictionaries);
    AnswerWith(ExtractFileName(name));
    Press(form->Page(TForm1::kDictionaries), "Open...");
    Find<TSpinEdit>(*form, "IncludeLevel").SetValue(level);
    ClickTab(TForm1::kFrequencies);
  }

  void CountTheClusters(const std::string& dictionary) {
    UseDictionary(dictionary, 1);
    const TAdvStringGrid& grid = Grid(TForm1::kFrequencies);
    ASSERT_EQ(grid.GetRowCount(), 1 + kClusters);
    double sum = 0;
    for (int row = 1; row <= kClusters; ++row) sum += grid.GetCellFloat(1, row);
    EXPECT_EQ(sum, all_keywords) << "every word of the categories is in one cluster";
    UseDictionary("Neighbourhood.CAT", 2);
  }

  void ReadTheContexts() {
    TAdvStringGrid& words = Grid(TForm1::kFrequencies);
    workbench::ChooseRow(words, RowOf(words, "NOISE"));
    testing::PressKey(words, vkReturn);
    const TAdvStringGrid& grid = Grid(TForm1::kKwic);
    EXPECT_EQ(grid.GetRowCount() - 1, noise);
    EXPECT_EQ(TextsOf(grid), texts_of_hits);

    Visit(Kwic(), "ReportBTN", [this](TForm& window) {
      const std::string report = dynamic_cast<TReportDlg&>(window).RtfMemo().GetText();
      for (const auto& text : texts_of_hits) EXPECT_THAT(report, HasSubstr("[Case #" + text.first + " "));
    });
  }

  // She types one more noise, with a slip that the spell checker mends.
  void CorrectACase() {
    Visit(Kwic(), "EditBtn", [](TForm& editor) {
      auto& text = Find<workbench::CaseMemo>(editor, "Text");
      EXPECT_EQ(Matches(UpperCase(text.GetSelText()), "^(" + kNoiseWords + ")$"), 1);
      Find<TCheckBox>(editor, "Edit text").SetChecked(true);
      text.SetFocus();
      testing::PressKey(vkHome, {.ctrl = true});
      testing::TypeText(text, "Always sirnes. ");
      testing::PressKey(vkHome, {.ctrl = true});
      bool mended = false;
      TTimer user(nullptr);
      user.OnTimer = [&](TObject*) {
        for (TForm* dialog : Screen().Forms())
          if (dialog->GetVisible() && testing::FindControl(*dialog, "ChangeButton"))
            return std::exchange(mended, true) ? dialog->Close() : Press(*dialog, "ChangeButton");
      };
      user.SetInterval(1);
      user.SetEnabled(true);
      Press(editor, "Check spelling");
    });
    EXPECT_EQ(NoiseInTheTexts(), ++noise);
    EXPECT_THAT(std::exchange(messages, {}), ::testing::ElementsAre(HasSubstr("Save")));
  }

  void Recount() {
    EXPECT_TRUE(study->RecountNeeded());
    Press(*form, "Recount");
    EXPECT_FALSE(study->RecountNeeded());
    ClickTab(TForm1::kFrequencies);
    EXPECT_EQ(Frequency("NOISE"), noise);
    ReadTheCrosstab();
    ClickTab(TForm1::kKwic);
    Press(Kwic(), "  Go");
    EXPECT_EQ(Grid(TForm1::kKwic).GetRowCount() - 1, noise);
  }

  void HandBackTheResults() {
    TIniFile(workbench::ProgramIniPath()).WriteBool("OPTIONS", "From Corvane", true);
    InNextDialog([](TForm& dialog) { Press(dialog, "OK"); });
    form->Close();
    EXPECT_FALSE(form->GetVisible());
    const std::string results = ReadFile(JoinPath(ProgramFolder(), "QUILLBOX.OUT"));
    for (const char* heading :
         {"Word statistics", "Frequency table", "Crosstab", "Key-Word-In-Context", "Dendrogram"})
      EXPECT_THAT(results, HasSubstr(std::string("\r\n ") + heading + "\r\n"));
    EXPECT_THAT(results, ContainsRegex("NOISE +" + IntToStr(noise) + " "));
  }

  const study::SampleFolder sample;
  int noise = 0;
  double all_keywords = 0;
  std::vector<double> noise_by_place;
  Texts texts_of_hits;
};

TEST_F(DaysWork, FromTheSampleToTheResultsAndBack) {
  Open(sample.Line());
  noise = NoiseInTheTexts();
  ASSERT_GT(noise, 10);
  EditTheDictionary();
  Count();
  ASSERT_NO_FATAL_FAILURE(Tabulate());
  ChartTheRow();
  ListTheHitsOfTheHeatMap();
  PlotAndClassify();
  CountTheClusters(Cluster());
  ReadTheContexts();
  EXPECT_THAT(messages, IsEmpty());
  CorrectACase();
  Recount();
  HandBackTheResults();

  Open(sample.Line());
  Count();
  ReadTheCrosstab();  // with her choices
  EXPECT_THAT(messages, IsEmpty());
}

}  // namespace
}  // namespace quillbox
