#include "analysis_windows/dendrogram/tests/dendrogram_fixture.h"
#include "analysis_windows/tree/dendrogram_view.h"
#include "controls/grid/adv_grid.h"

namespace quillbox::dendrogram {
namespace {

using clustering::TDendrogramView;
using ::testing::ElementsAre;
using ::testing::HasSubstr;

// Of the labels that are seen, one to a line.
std::string ShownTexts(TWinControl& parent) {
  std::string texts;
  for (int i = 0; i < parent.ControlCount(); ++i) {
    TControl* child = parent.Controls(i);
    if (dynamic_cast<TLabel*>(child) && child->Showing()) texts += child->GetCaption() + '\n';
    if (auto* container = dynamic_cast<TWinControl*>(child)) texts += ShownTexts(*container);
  }
  return texts;
}

std::string RowText(TAdvStringGrid& grid, int row) {
  std::string text;
  for (int col = 0; col < grid.GetColCount(); ++col) text += grid.GetCellText(grid.RealColIndex(col), row) + '|';
  return text;
}

TEST_F(DendrogramWindow, CountsAndClustersAgainOnlyWhenSomethingHasChanged) {
  const clustering::Dendrogram& shown = The<TDendrogramView>("WTree").GetDendrogram();
  TurnTo(TDendrogram::kTree);
  EXPECT_EQ(shown.title, "AGGLOMERATION ORDER: JACCARD'S COEFFICIENT (OCCURRENCE)");
  EXPECT_NEAR(shown.tree.merges.back().level, 0.208, 0.001);
  const study::CountPtr first_count = bench.GetStudy().LastCount();
  const std::string by_product = JoinPath(ProgramFolder(), "DATA.CLU");
  EXPECT_TRUE(DeleteFile(by_product));

  The<TSpinEdit>("NbCluster3").SetValue(2);
  EXPECT_THAT(shown.cluster_numbers, ElementsAre(1, 1, 2, 2));
  TurnTo(TDendrogram::kProximity);
  EXPECT_FALSE(FileExists(by_product));

  TurnTo(TDendrogram::kOptions);
  Choose("OccIndicator", static_cast<int>(OccurrenceUnit::SameSentence));
  TurnTo(TDendrogram::kTree);
  EXPECT_NE(bench.GetStudy().LastCount(), first_count);
  EXPECT_EQ(shown.tree.merges.back().level, 0);
  EXPECT_EQ(shown.cluster_count, 2);

  window->Open();
  TurnTo(TDendrogram::kTree);
  EXPECT_EQ(shown.cluster_count, 1);
}

TEST_F(DendrogramWindow, SaysWhenTheStudyHasChangedUnderIt) {
  const TLabel& outdated = The<TLabel>("Outdated");
  TurnTo(TDendrogram::kMap2D);
  EXPECT_FALSE(outdated.Showing());
  bench.GetStudy().ChangeOptions([](study::Options& options) { options.MinStat = 2; });
  EXPECT_TRUE(outdated.Showing());
  The<TButton>("Shuffle2").Click();  // another map of the old clusters
  EXPECT_THAT(Status(), ::testing::StartsWith("Stress = "));
  EXPECT_TRUE(outdated.Showing());
  bench.Recount();
  EXPECT_TRUE(outdated.Showing());
  TurnTo(TDendrogram::kTree);
  EXPECT_FALSE(outdated.Showing());
}

TEST_F(DendrogramWindow, ClustersCasesUnderTheirLabels) {
  The<TRadioButton>("ClusterRecords").SetChecked(true);
  Choose("VarList", The<TComboBox>("VarList").Items().IndexOf("SEX"));
  TurnTo(TDendrogram::kTree);
  EXPECT_THAT(The<TDendrogramView>("WTree").GetDendrogram().labels,
              ElementsAre("Female #1", "Male", "Female #3", "Female #4"));
  TurnTo(TDendrogram::kProximity);
  EXPECT_EQ(RowText(The<TAdvStringGrid>("CoocGrid"), 0), "KEYWORD|Cosine||");
  TurnTo(TDendrogram::kStatistics);
  EXPECT_FALSE(The<TComboBox>("MatrixType").Showing());
}

TEST_F(DendrogramWindow, CasesThatWeightsSetAgainstEachOtherAreNeighboursToo) {
  study::Study& study = bench.GetStudy();
  SaveFile(folder.InFolder("Tone.CAT"), "TONE\r\n\tANTS (1)\r\n\tCARS (-2)\r\n");
  study.Words().Open(study.Dictionary(), folder.InFolder("Tone.CAT"));
  study.ChangeOptions([](study::Options& options) { options.SubstitutionActive = true; });
  The<TRadioButton>("ClusterRecords").SetChecked(true);
  TurnTo(TDendrogram::kProximity);
  auto& grid = The<TAdvStringGrid>("CoocGrid");
  EXPECT_EQ(RowText(grid, 1), "#4|1.000|" + std::string(50, '\225') + "|");
  EXPECT_EQ(RowText(grid, 2), "#2|-1.000||");
  EXPECT_EQ(RowText(grid, 3), "#3|-1.000||");
}

TEST_F(DendrogramWindow, ProximityFollowsADoubleClick) {
  TurnTo(TDendrogram::kProximity);
  auto& list = The<TListBox>("CoocMemo");
  EXPECT_EQ(list.Items()[0], " ANTS");
  EXPECT_EQ(list.Items()[1], std::string(42, ' ') + "BEES");
  testing::DoubleClick(list, 20, list.ItemRect(1).top + 3);
  EXPECT_EQ(The<TComboBox>("TheWordList").GetText(), "BEES");
  EXPECT_FALSE(The<TButton>("SaveBtn").Showing());

  The<TOvcNotebook>("Notebook2").SetPageIndex(1);
  auto& grid = The<TAdvStringGrid>("CoocGrid");
  EXPECT_EQ(RowText(grid, 1), "ANTS|2|1|0|0.667|" + std::string(33, '\225') + "|");
  EXPECT_TRUE(The<TButton>("SaveBtn").Showing());
  testing::DoubleClick(grid, 10, grid.CellRect(0, 2).top + 3);
  EXPECT_EQ(The<TComboBox>("TheWordList").GetText(), "CARS");
}

TEST_F(DendrogramWindow, StatisticsAreSavedWithWhatTheUserTyped) {
  TurnTo(TDendrogram::kStatistics);
  Choose("MatrixType", 1);
  auto& grid = The<TAdvStringGrid>("CGrid");
  testing::Click(grid, grid.CellRect(3, 7).left + 3, grid.CellRect(3, 7).top + 3);
  testing::TypeText(grid, "x");
  testing::PressKey(vkReturn);
  TFileDialog::Answer = [&](TFileDialog&) { return folder.InFolder("statistics.csv"); };
  The<TButton>("SaveStatistics").Click();
  const std::string saved = ReadFile(folder.InFolder("statistics.csv"));
  EXPECT_THAT(saved, ::testing::ContainsRegex("ANTS,1.000,[\",]*x"));
  EXPECT_THAT(saved, HasSubstr("BEES,0.667,1.000"));
  EXPECT_EQ(saved.find("CLUSTER ANALYSIS"), saved.rfind("CLUSTER ANALYSIS"));
  Choose("MatrixType", 0);
  EXPECT_EQ(RowText(grid, 7), "ANTS|3||||");
}

TEST_F(DendrogramWindow, MillionsOfCellsAreNotCopied) {
  TurnTo(TDendrogram::kStatistics);
  auto& grid = The<TAdvStringGrid>("CGrid");
  grid.SetColCount(2000);
  grid.SetRowCount(2000);
  grid.SetSelection({0, 7, 1999, 1999});
  grid.SetFocus();
  testing::PressKey(grid, 'C', {.ctrl = true});
  EXPECT_THAT(std::exchange(bench.messages, {}), ElementsAre(HasSubstr("Too many cells")));
}

TEST_F(DendrogramWindow, TooFewKeywordsAndAStopGetASentence) {
  bench.GetStudy().ChangeOptions([](study::Options& options) { options.MinStat = 3; });
  const int width = window->GetWidth();
  TurnTo(TDendrogram::kMap2D);
  EXPECT_THAT(ShownTexts(*window), HasSubstr("needs at least two keywords"));
  EXPECT_EQ(window->GetWidth(), width);

  bench.GetStudy().ChangeOptions([](study::Options& options) { options.MinStat = 1; });
  bench.Recount();
  const auto disable = window->StatusLine().OnRunning;
  window->StatusLine().OnRunning = [&](TObject* sender, bool running) {
    disable(sender, running);
    if (!running) return;
    window->Close();  // refused, as is another page
    TurnTo(TDendrogram::kOptions);
    testing::PressKey(*window, vkEscape);
  };
  TurnTo(TDendrogram::kTree);
  EXPECT_THAT(ShownTexts(*window), HasSubstr("The clustering was stopped"));
  EXPECT_FALSE(The<TButton>("PrintDendo").IsEnabledWithParents());

  window->StatusLine().OnRunning = disable;
  TurnTo(TDendrogram::kStatistics);
  EXPECT_TRUE(The<TAdvStringGrid>("CGrid").Showing());
  testing::PressKey(*window, vkEscape);
  EXPECT_FALSE(window->Showing()) << "when nothing runs";
}

TEST(LargeStudy, CasesChosenBeforeTheCountAreRefusedAndNotReplacedByKeywords) {
  study::PeopleFolder folder{
      std::vector<study::PeopleFolder::Case>(clustering::kMostItems + 1, {"F", 30, "", "Ants bees."})};
  workbench::TestWorkbench bench{folder};
  TDendrogram window(bench);
  window.Open();
  auto& cases = testing::Find<TRadioButton>(window, "ClusterRecords");
  auto& notebook = testing::Find<TOvcNotebook>(window, "OvcNotebook1");
  cases.SetChecked(true);
  notebook.SetPageIndex(TDendrogram::kTree);
  EXPECT_THAT(ShownTexts(window), HasSubstr("At most 5000 cases"));
  notebook.SetPageIndex(TDendrogram::kOptions);
  EXPECT_FALSE(cases.GetEnabled() || cases.GetChecked());
}

TEST(SampleStudy, ClustersAreNotSavedOverTheOpenDictionary) {
  study::SampleFolder folder;
  workbench::TestWorkbench bench{folder};
  TDendrogram window(bench);
  window.Open();
  testing::Find<TOvcNotebook>(window, "OvcNotebook1").SetPageIndex(TDendrogram::kTree);
  const std::string dictionary = bench.GetStudy().Dictionary().Name(), before = ReadFile(dictionary);
  TFileDialog::Answer = [&](TFileDialog&) { return dictionary; };
  testing::Click(testing::Find<TButton>(window, "SaveDictionary"));
  EXPECT_THAT(bench.messages, ElementsAre(HasSubstr("exists already"), HasSubstr("belongs to the open study")));
  EXPECT_EQ(ReadFile(dictionary), before);
}

TEST_F(DendrogramWindow, OptionsComeBackInTheNextSession) {
  Choose("OccIndicator", static_cast<int>(OccurrenceUnit::WindowOfWords));
  The<TSpinEdit>("WindowWord").SetValue(7);
  The<TSpinEdit>("ToleranceValue").SetValue(3);
  The<TRadioButton>("RandomLocation").SetChecked(true);
  bench.GetStudy().SaveOptions();
  Open();
  EXPECT_TRUE(The<TSpinEdit>("WindowWord").Showing());
  EXPECT_EQ(The<TSpinEdit>("WindowWord").GetValue(), 7);
  EXPECT_EQ(The<TEdit>("ToleranceV").GetText(), "0.001");
  EXPECT_TRUE(The<TEdit>("RandomSeed").GetEnabled());
}

TEST_F(DendrogramWindow, TheHostGetsKeywordsAlsoWhileCasesAreShown) {
  The<TRadioButton>("ClusterRecords").SetChecked(true);
  TurnTo(TDendrogram::kTree);
  TProgress progress;
  EXPECT_EQ(window->ListingForHost(progress), "ANTS\tBEES\t0.667\r\nCARS\tTRAMS\t0.333\r\nANTS\tCARS\t0.208\r\n");
}

}  // namespace
}  // namespace quillbox::dendrogram
