#include "analysis_windows/correspondence/correspondence_window.h"

#include <gmock/gmock.h>

#include "analysis_windows/tests/crosstab_fixture.h"
#include "platform/ui/printers.h"
#include "workbench/chart_files.h"

namespace quillbox::correspondence {
namespace {

using chart::TChart;
using testing::Find;
using ::testing::HasSubstr;
using ::testing::StartsWith;

class CorrespondenceWindow : public CrosstabWindowTest {
 protected:
  // Two keywords and two groups at known places.
  void Open(int axes) {
    LabelledCorrespondence data{{}, {"ANTS", "CARS"}, {"Town", "Village"}};
    data.result.eigenvalues.assign(axes, 0.1);
    data.result.total_inertia = 0.4;
    data.result.keywords = {{1, 2, 0.504}, {-1, 1, 1}};
    data.result.groups = {{3, 0.5, -4}, {0.5, 0.5, 0.5}};
    window.emplace(bench, data, study::Origin{});
    window->Show();
    testing::ProcessEvents();
  }
  static std::string PointsOf(const chart::TChartSeries& series) {
    std::string text;
    for (int i = 0; i < series.GetCount(); ++i) {
      text += series.GetPointLabel(i);
      for (const chart::TChartValueList* list : series.ValueLists()) text += " " + FloatToStr((*list)[i]);
      text += ";";
    }
    return text;
  }

  std::optional<TPcoDLG> window;
};

TEST_F(CorrespondenceWindow, TheFlatMapShowsTheChosenAxesAroundTheOrigin) {
  Open(3);
  TChart& map = Find<TChart>(*window, "Chart1");
  Choose(*window, "WhichAxis", 2);
  EXPECT_EQ(PointsOf(*map.GetSeries(0)), "ANTS 2 0.504;CARS 1 1;");
  EXPECT_DOUBLE_EQ(map.BottomAxis().GetMinimum(), -0.2);
  EXPECT_DOUBLE_EQ(map.LeftAxis().GetMinimum(), -4.5);

  testing::Click(*testing::FindControl(*window, "Zoom In"));
  testing::Drag(map, {100, 100}, {300, 200});
  EXPECT_GT(map.LeftAxis().GetMinimum(), -4);
  Find<TCheckBox>(*window, "Group2D").SetChecked(false);
  testing::FindControl(*window, "Zoom Reset")->Click();
  EXPECT_EQ(map.GetSeries(1)->GetCount(), 0);
  EXPECT_DOUBLE_EQ(map.LeftAxis().GetMinimum(), -0.1);

  Find<TCheckBox>(*window, "Group2D").SetChecked(true);  // one of them lies further out than all keywords
  EXPECT_DOUBLE_EQ(map.LeftAxis().GetMinimum(), -4.5);
  testing::Drag(map, {100, 100}, {300, 200});
  const double zoomed = map.LeftAxis().GetMinimum();
  Find<TCheckBox>(*window, "Cat2D").SetChecked(false);
  Find<TCheckBox>(*window, "Cat2D").SetChecked(true);
  EXPECT_DOUBLE_EQ(map.LeftAxis().GetMinimum(), zoomed);
}

TEST_F(CorrespondenceWindow, TheFlatMapNamesItsAxes) {
  Open(3);
  chart::TChartAxis &across = Find<TChart>(*window, "Chart1").BottomAxis(), &up = across.ParentChart()->LeftAxis();
  EXPECT_TRUE(across.ParentChart()->GetAxisVisible());
  EXPECT_EQ(across.Title().GetCaption(), "Axis 1 (25.0%)");
  EXPECT_EQ(up.Title().GetCaption(), "Axis 2 (25.0%)");
  EXPECT_THAT(window->StatusLine().StatusText(), HasSubstr("A name without a dot is centred on its point."));
  across.Title().SetCaption("City or country");  // in the chart editor
  up.Title().SetCaption("Old or young");
  Choose(*window, "WhichAxis", 1);
  EXPECT_EQ(across.Title().GetCaption(), "City or country");
  EXPECT_EQ(up.Title().GetCaption(), "Axis 3 (25.0%)");
}

TEST_F(CorrespondenceWindow, OneAxisLiesOnTheDiagonal) {
  Open(1);
  EXPECT_EQ(PointsOf(*Find<TChart>(*window, "Chart1").GetSeries(1)), "Town 3 3;Village 0.5 0.5;");
  EXPECT_FALSE(Find<TComboBox>(*window, "WhichAxis").Showing());
  EXPECT_EQ(testing::FindControl(*window, "Chart2"), nullptr);
}

TEST_F(CorrespondenceWindow, ASavedMapComesBackAsTheSamePicture) {
  const auto picture_of = [](TChart& chart) {
    TMemoryStream bytes;
    chart.CreateBitmapImage({0, 0, 400, 300})->SaveToStream(bytes);
    return std::string(bytes.Memory(), bytes.GetSize());
  };
  for (const int axes : {1, 3}) {
    Open(axes);
    TChart &map = Find<TChart>(*window, "Chart1"), opened(nullptr);
    TMemoryStream file(StoredForm(map, true));
    chart::LoadChartFromStream(opened, file);
    EXPECT_TRUE(picture_of(opened) == picture_of(map)) << axes;
  }
}

TEST_F(CorrespondenceWindow, TheSpaceMapTurnsAndKeepsKeywordsWithoutTheirLabels) {
  Open(3);
  Find<TOvcNotebook>(*window, "OvcNotebook1").SetPageIndex(1);
  testing::ProcessEvents();
  TChart& map = Find<TChart>(*window, "Chart2");
  EXPECT_EQ(PointsOf(*map.GetSeries(2)),
            "  -100 0 0;Axis 1 (25.0%) 300 0 0;  0 0 0;  0 0 0;Axis 2 (25.0%) 0 200 0;  0 0 0;"
            "Axis 3 (25.0%) 0 0 -400;  0 0 100;");
  Find<TCheckBox>(*window, "Cat3D").SetChecked(false);
  EXPECT_EQ(PointsOf(*map.GetSeries(0)), "  100 200 50;  -100 100 100;");

  testing::Drag(map, {map.GetWidth() / 2, 100}, {map.GetWidth() / 4, 100});
  EXPECT_EQ(map.View3DOptions().GetRotation(), 336 - 25);

  for (const TColor ground : {clBtnFace, clYellow}) {
    map.SetColor(ground);  // in the chart editor
    for (const TColor seen : {clWhite, ground}) {
      testing::FindControl(*map.GetParent(), "Show walls")->Click();
      EXPECT_EQ(map.GetColor(), seen);
    }
  }
}

TEST_F(CorrespondenceWindow, AMapGoesOnWithWhatTheChartEditorHasLeftOfItsSeries) {
  Open(3);
  Find<TOvcNotebook>(*window, "OvcNotebook1").SetPageIndex(1);
  testing::ProcessEvents();
  TChart& map = Find<TChart>(*window, "Chart2");
  testing::WhenModal([&map](TForm& editor) {
    map.GetSeries(1)->Free();
    chart::ChangeSeriesType<chart::TPointSeries>(map.GetSeries(0));
    editor.Close();
  });
  workbench::OpenChartEditor(map);
  Find<TCheckBox>(*window, "Cat3D").SetChecked(false);
  EXPECT_EQ(PointsOf(*map.GetSeries(0)), "  100 200;  -100 100;");
}

TEST_F(CorrespondenceWindow, AnEditedMapIsNotLostUnasked) {
  Open(3);
  const auto edit = [&](const char* map, const std::string& title) {
    testing::WhenModal([&](TForm& editor) {
      if (!title.empty()) Find<TChart>(*window, map).Title().Text().SetTextStr(title);
      editor.Close();
    });
    testing::FindControl(*Find<TChart>(*window, map).GetParent(), "Edit chart")->Click();
  };
  const auto closes = [&](int answer) {
    bench.messages.clear();
    bench.answer = answer;
    window->Close();
    return !window->Showing();
  };
  edit("Chart1", "");
  Find<TOvcNotebook>(*window, "OvcNotebook1").SetPageIndex(1);
  edit("Chart2", "My title");
  EXPECT_FALSE(closes(mrCancel));
  EXPECT_THAT(bench.messages, ::testing::ElementsAre("Save the 3D map so that you can go on editing it?"));
  TFileDialog::Answer = [&](TFileDialog&) { return folder.InFolder("map.QBX"); };
  EXPECT_TRUE(closes(mrYes));
  EXPECT_TRUE(FileExists(folder.InFolder("map.QBX")));
}

TEST_F(CorrespondenceWindow, OpensOnTheCrosstabAndPrintsItsReport) {
  const std::string file = folder.InFolder("report.pdf");
  SetPrinterChoice([&](PrintRange&) {
    Printer().SetOutputFile(file);
    return true;
  });
  table.cells.PutRow(0, {});
  testing::WhenModal([](TForm& form) {
    EXPECT_THAT(Find<TMemo>(form, "Memo1").GetText(),
                AllOf(StartsWith("Text variable: TEXT\r\nNumber of cases: 8\r\n\r\n"),
                      HasSubstr("   AND                  0.000   0.000   0.000")));
    Find<TButton>(form, "PrintDendo").Click();
    form.Close();
  });
  ShowCorrespondence(bench, Input());
  SetPrinterChoice({});
  EXPECT_THAT(bench.messages, ::testing::ElementsAre(kEmptyRowNotice));
  EXPECT_TRUE(ReadFile(file).starts_with("%PDF"));
}

TEST(Listing, BeginsWithWhatItStandsOn) {
  using ::testing::ElementsAre;
  study::Origin origin;
  EXPECT_THAT(WithOrigin(origin, {"EIGENVALUES"}), ElementsAre("EIGENVALUES"));
  const std::string condition(40, '1'), word(100, 'w');
  origin.filter = {true, condition + " AND " + condition, "", ""};
  origin.stopped = word;
  EXPECT_THAT(WithOrigin(origin, {"X"}), ElementsAre("Filter: " + condition + " AND ", condition,
                                                     word.substr(0, 76), word.substr(76), "", "X"));
}

TEST(Listing, ThePaperCutsNoLine) {
  TBitmap page(10, 10);
  TCanvas& canvas = page.Canvas();
  canvas.Font().SetName("Courier New");
  canvas.Font().SetHeight(-60);
  FitListing(canvas, {"EIGENVALUES"}, 3000);
  EXPECT_EQ(canvas.Font().GetHeight(), -60);
  const std::string wide(150, '0');
  FitListing(canvas, {wide, "EIGENVALUES"}, 3000);
  EXPECT_LE(canvas.TextWidth(wide), 3000);
  EXPECT_GT(canvas.TextWidth(wide), 2700);
}

}  // namespace
}  // namespace quillbox::correspondence
