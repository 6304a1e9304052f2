#include "analysis_windows/dendrogram/map_designs.h"
#include "analysis_windows/dendrogram/tests/dendrogram_fixture.h"
#include "analysis_windows/map_options/map_look.h"
#include "charting/engine/all_types.h"
#include "controls/entry/knob.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/menus.h"
#include "workbench/settings.h"

namespace quillbox::dendrogram {
namespace {

using chart::TChart;
using ::testing::StartsWith;

class ConceptMaps : public DendrogramWindow {
 protected:
  chart::TPointSeries& Points(const std::string& map) { return maps::PointsOf(The<TChart>(map)); }
  int IndexOf(const std::string& map, const std::string& label) {
    int index = 0;
    while (Points(map).GetPointLabel(index) != label) ++index;
    return index;
  }
  std::pair<double, double> PlaceOf(const std::string& label) {
    const int index = IndexOf("Chart1", label);
    return {Points("Chart1").XValues().GetValue(index), Points("Chart1").YValues().GetValue(index)};
  }
};

TEST_F(ConceptMaps, TheWheelTurnsAndTheClusterCountHoldsOnAllPages) {
  TurnTo(TDendrogram::kMap2D);
  EXPECT_THAT(Status(), ::testing::MatchesRegex("Stress = 0\\.[0-9]{5}    R\xB2 = 0\\.[0-9]{4}  Time: .*"));
  const auto [x, y] = PlaceOf("ANTS");
  The<TKnob>("Wheel1").SetPosition(270);
  EXPECT_NEAR(PlaceOf("ANTS").first, y, 1e-9);
  EXPECT_NEAR(PlaceOf("ANTS").second, -x, 1e-9);

  TurnTo(TDendrogram::kMap3D);
  The<TSpinEdit>("NbCluster2").SetValue(2);
  TurnTo(TDendrogram::kMap2D);
  EXPECT_EQ(Points("Chart1").GetValueColor(IndexOf("Chart1", "BEES")), clRed);
  EXPECT_EQ(Points("Chart1").GetValueColor(IndexOf("Chart1", "CARS")), clBlue);
  EXPECT_THAT(Status(), StartsWith("Stress = "));
}

TEST_F(ConceptMaps, AndPicturesNameTheCasesOfTheirClusters) {
  const auto foot = [this] { return The<TChart>("Chart1").Foot().Text().Joined(); };
  const auto height_of_picture = [this] {  // with room for the names of its cases
    const std::string name = folder.InFolder("tree.png");
    DeleteFile(name);
    TFileDialog::Answer = [&](TFileDialog&) { return name; };
    The<TButton>("SaveDendro").Click();
    TBitmap saved;
    saved.LoadFromFile(name);
    return saved.GetHeight();
  };
  TurnTo(TDendrogram::kMap2D);
  EXPECT_EQ(foot(), "");
  The<TChart>("Chart1").Foot().SetVisible(false);
  TurnTo(TDendrogram::kTree);
  const int height = height_of_picture();

  std::string condition = "AGE>30";
  for (int i = 0; i < 30; ++i) condition += " AND AGE>30";
  TProgress progress;
  ASSERT_TRUE(bench.GetStudy().SetFilter({true, condition, "", ""}, progress));
  EXPECT_EQ(height_of_picture(), height);  // it is still the tree of all cases
  TurnTo(TDendrogram::kMap2D);
  EXPECT_EQ(foot(), "Filter: " + condition);
  EXPECT_TRUE(The<TChart>("Chart1").Foot().GetVisible());
  TurnTo(TDendrogram::kTree);
  EXPECT_GT(height_of_picture(), height);
}

TEST_F(ConceptMaps, ASeedOfTheHistoryGivesItsMapAgain) {
  The<TRadioButton>("RandomLocation").SetChecked(true);
  TurnTo(TDendrogram::kMap2D);
  auto& history = The<TListBox>("SeedHistory");
  const std::string first_line = history.Items()[0];
  const std::pair first_place = PlaceOf("ANTS");
  The<TButton>("Shuffle2").Click();
  EXPECT_NE(PlaceOf("ANTS"), first_place);

  TurnTo(TDendrogram::kOptions);
  testing::DoubleClick(history, 10, history.ItemRect(history.Items().IndexOf(first_line)).top + 3);
  TurnTo(TDendrogram::kMap2D);
  EXPECT_EQ(PlaceOf("ANTS"), first_place);
  EXPECT_EQ(history.Items().GetCount(), 2);
}

TEST_F(ConceptMaps, TheFitButtonTakesTurnsAndBelongsToItsPage) {
  auto& button = The<TButton>("RSQ2D");
  EXPECT_FALSE(button.Showing());
  TurnTo(TDendrogram::kMap2D);
  EXPECT_THAT(Status(), StartsWith("Stress = "));
  testing::Click(button);
  EXPECT_EQ(button.GetCaption(), "MDS");
  EXPECT_THAT(Status(), StartsWith("R\xB2 = "));
  testing::Click(button);
  EXPECT_EQ(button.GetCaption(), "RSQ");
  EXPECT_THAT(Status(), StartsWith("Stress = "));
  TurnTo(TDendrogram::kMap3D);
  EXPECT_FALSE(button.Showing());
  EXPECT_TRUE(The<TButton>("RSQ3D").Showing());
}

TEST_F(ConceptMaps, TheMapInSpaceIsDraggedFlippedAndCopied) {
  TurnTo(TDendrogram::kMap3D);
  auto& map = The<TChart>("Chart2");
  testing::Click(The<ToggleButton>("RotateBtn"));
  testing::Drag(map, {10, 50}, {10 + map.GetWidth() / 2, 50});
  EXPECT_EQ(map.View3DOptions().GetRotation(), 336 + 50);

  auto& points = dynamic_cast<chart::TPoint3DSeries&>(Points("Chart2"));
  const double x = points.XValues().GetValue(IndexOf("Chart2", "ANTS"));
  The<TButton>("FlipAxes").Click();
  EXPECT_EQ(points.ZValues().GetValue(IndexOf("Chart2", "ANTS")), x);
  EXPECT_EQ(The<TKnob>("Wheel2").GetPosition(), 181);

  const TColor ground = map.GetColor();
  The<ToggleButton>("ViewWalls").Click();
  EXPECT_EQ(std::pair(map.GetView3DWalls(), map.GetColor()), std::pair(false, clWhite));
  testing::WhenModal([](TForm& options) { options.Close(); });
  The<TButton>("ChartOptions3").Click();
  The<ToggleButton>("ViewWalls").Click();
  EXPECT_EQ(map.GetColor(), ground);
  map.PopupMenu->Items().Items(0)->Click();
  EXPECT_EQ(Clipboard().GetBitmap().Canvas().GetPixel(3, 3), clWhite);
}

TEST_F(ConceptMaps, AreWholeAgainAfterTheEditorHasChangedOrDeletedTheirPoints) {
  SetMessageHandler([](const std::string&, TMsgDlgType, unsigned) { return mrYes; });
  for (const auto& [page, number] : {std::pair(TDendrogram::kMap2D, "2"), {TDendrogram::kMap3D, "3"}}) {
    TurnTo(page);
    auto& map = The<TChart>(page == TDendrogram::kMap2D ? "Chart1" : "Chart2");
    auto& wheel = The<TKnob>(page == TDendrogram::kMap2D ? "Wheel1" : "Wheel2");
    const int count = map.GetSeries(0)->GetCount();
    const auto in_editor = [](std::function<void(TForm&)> act) {
      testing::WhenModal([act = std::move(act)](TForm& editor) {
        act(editor);
        editor.Close();
      });
    };
    testing::WhenModal([&](TForm& options) {
      in_editor([&](TForm& editor) {
        EXPECT_TRUE(testing::Find<TButton>(editor, "Delete").GetEnabled());
        EXPECT_TRUE(testing::Find<TButton>(editor, "Change...").GetEnabled());
        chart::TChartSeries* series = map.GetSeries(0);
        chart::ChangeSeriesType(series, &chart::TBarSeries::Info());
      });
      testing::Find<TButton>(options, "AdvanceEditing").Click();
    });
    The<TButton>("ChartOptions" + std::string(number)).Click();
    wheel.SetPosition(200);
    EXPECT_EQ(map.GetSeries(0)->GetCount(), count);

    in_editor([&](TForm& editor) { testing::Find<TButton>(editor, "Delete").Click(); });
    The<TButton>("ChartOptions" + std::string(number)).Click();
    wheel.SetPosition(210);
    EXPECT_EQ(maps::PointsOf(map).GetCount(), count);
  }
}

TEST(CrowdedMap, ShowsOnlyLabelsThatHaveRoomUntilItIsZoomed) {
  TForm form;
  TChart& map = *MakeMap2D(&form);
  map.SetAlign(alClient);
  chart::TPointSeries& points = maps::PointsOf(map);
  points.Marks().SetSkipCrowded(true);
  constexpr int kSide = 60, kHalf = kSide / 2, kMiddle = kHalf * kSide + kHalf;
  for (int x = 0; x < kSide; ++x)
    for (int y = 0; y < kSide; ++y) points.AddXY(x, y, "Label");
  form.Show();
  testing::ProcessEvents();
  EXPECT_EQ(points.Marks().Positions().GetPosition(kMiddle), nullptr);
  map.BottomAxis().SetMinMax(kHalf - 1, kHalf + 1);
  map.LeftAxis().SetMinMax(kHalf - 1, kHalf + 1);
  map.Repaint();
  EXPECT_NE(points.Marks().Positions().GetPosition(kMiddle), nullptr);
}

TEST_F(ConceptMaps, OptionsShowAtOnceAndComeBackInTheNextSession) {
  TurnTo(TDendrogram::kMap3D);
  testing::WhenModal([&](TForm& dialog) {
    auto& style = testing::Find<TComboBox>(dialog, "PointStyle");
    style.SetItemIndex(style.Items().IndexOf("Diamond"));
    style.OnChange(&style);
    testing::Find<TCheckBox>(dialog, "WallTransparent").SetChecked(true);
    EXPECT_EQ(The<TChart>("Chart2").LeftWall().GetSize(), 0);
    testing::Find<TMemo>(dialog, "TitleText").SetText("Two\r\nlines");
    testing::Find<TButton>(dialog, "CloseDialog").Click();
  });
  The<TButton>("ChartOptions3").Click();
  TStringList keys;
  TIniFile(workbench::ProgramIniPath()).ReadSection("Chart2", keys);
  EXPECT_EQ(keys.GetCount(), 15);  // all but the title, which belongs to the study
  bench.GetStudy().SaveOptions();

  Open();
  EXPECT_EQ(Points("Chart2").Pointer().GetStyle(), chart::psDiamond);
  EXPECT_EQ(dynamic_cast<chart::TPoint3DSeries&>(Points("Chart2")).GetDepthSize(), 3);
  EXPECT_EQ(The<TChart>("Chart2").Title().Text().GetCount(), 2);
  EXPECT_EQ(Points("Chart1").Pointer().GetStyle(), chart::psDownTriangle);
}

}  // namespace
}  // namespace quillbox::dendrogram
