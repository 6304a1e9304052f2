#include "analysis_windows/heat_map/heat_map_window.h"

#include <gmock/gmock.h>

#include "analysis_windows/heat_map/hits_window.h"
#include "analysis_windows/tests/crosstab_fixture.h"
#include "controls/grid/adv_grid.h"
#include "workbench/settings.h"

namespace quillbox::heat_map {
namespace {

using ::testing::ElementsAre;
using testing::Find;

std::string Labels(const HeatAxis& axis) {
  std::string text;
  for (int place = 0; place < axis.Count(); ++place)
    text += (place == 0 ? "" : axis.ClusterBeginsAt(place) ? "|" : " ") + axis.LabelAt(place);
  return text;
}

class HeatMapWindow : public CrosstabWindowTest {
 protected:
  HeatMapWindow() { Open(); }
  void Open() {
    TProgress progress;
    window.emplace(bench, Input(), *ClusterHeatMap(MakeHeatTable(table, keywords), progress));
    window->Show();
    testing::ProcessEvents();
  }
  THeatGrid& Grid() { return Find<THeatGrid>(*window, "HeatGrid"); }
  TPoint MiddleOf(int col, int row) { return Grid().CellRect(col, row).TopLeft() + TPoint{6, 6}; }
  void Press(const std::string& button) { Find<TButton>(*window, button).Click(); }

  std::optional<THeatMapDlg> window;
};

TEST_F(HeatMapWindow, OrdersAndSeparatesAsTheOptionsSay) {
  const HeatDrawing& drawing = window->Drawing();
  Find<TSpinEdit>(*window, "NbW").SetValue(2);
  Find<TSpinEdit>(*window, "GNbCluster").SetValue(2);
  EXPECT_EQ(Labels(drawing.Rows), "AND MORE ANTS BEES|CARS TRAMS");
  EXPECT_EQ(Labels(drawing.Columns), "1 3|2 4");
  EXPECT_EQ(Find<TSpinEdit>(*window, "WNbCluster").GetValue(), 2);
  EXPECT_EQ(Find<TSpinEdit>(*window, "NbG").GetValue(), 2);

  Find<TCheckBox>(*window, "Clustering of rows").SetChecked(false);
  Choose(*window, "SortOrder", 1);
  EXPECT_EQ(Labels(drawing.Rows), "BEES CARS TRAMS AND ANTS MORE");
  Find<TCheckBox>(*window, "Clustering of rows").SetChecked(true);
  EXPECT_EQ(Labels(drawing.Rows), "AND MORE ANTS BEES|CARS TRAMS");
  Find<TCheckBox>(*window, "Clustering of columns").SetChecked(false);
  EXPECT_EQ(Labels(drawing.Columns), "1 2 3 4");
  EXPECT_FALSE(Find<TOvcNotebook>(*window, "OvcNotebook1").IsPageSelectable(2));
  EXPECT_FALSE(Find<TOvcNotebook>(*window, "OvcNotebook2").IsPageSelectable(1));
}

TEST_F(HeatMapWindow, SlidersPushEachOtherAndLimitsAreChecked) {
  const HeatScale& scale = window->Drawing().Scale;
  Find<TTrackBar>(*window, "MaxVal").SetPosition(50);
  Find<TTrackBar>(*window, "MinVal").SetPosition(60);
  EXPECT_EQ(std::pair(scale.from, scale.to), std::pair(60, 61));
  Find<TTrackBar>(*window, "MaxVal").SetPosition(50);
  EXPECT_EQ(std::pair(scale.from, scale.to), std::pair(49, 50));

  testing::WhenModal([](TForm& dialog) {
    testing::TypeText(Find<TEdit>(dialog, "FromXEdit"), "5");  // in place of what stood there
    for (const char* maximum : {"4", "5"}) {
      Find<TEdit>(dialog, "ToXEdit").SetText(maximum);
      testing::Click(Find<TButton>(dialog, "Ok"));
    }
  });
  Press("Set limits...");
  EXPECT_THAT(bench.messages, ElementsAre("The minimum value must be lower than the maximum value"));
  EXPECT_EQ(std::pair(scale.minimum, scale.maximum), std::pair(5.0, 5.0));
}

TEST_F(HeatMapWindow, TheScaleBeginsAtTheSmallestValueBelowZero) {
  EXPECT_EQ(window->Drawing().Scale.minimum, 0);
  table.cells.PutRow(0, {{0, -2}, {1, 1}});  // group 1 has 9 words
  Open();
  const HeatScale& scale = window->Drawing().Scale;
  EXPECT_DOUBLE_EQ(scale.minimum, -200.0 / 9);
  EXPECT_NE(scale.ColorOf(-5), scale.ColorOf(0));
  testing::WhenModal([](TForm& dialog) {
    EXPECT_EQ(Find<TEdit>(dialog, "FromXEdit").GetText(), "-22.22");
    testing::TypeText(Find<TEdit>(dialog, "FromXEdit"), "-5");
    testing::Click(Find<TButton>(dialog, "Ok"));
  });
  Press("Set limits...");
  EXPECT_EQ(scale.minimum, -5);
}

TEST_F(HeatMapWindow, ThePictureHasTheCellsOfTheScreen) {
  Choose(*window, "ColorScheme", 2);
  Find<TSpinEdit>(*window, "NbW").SetValue(2);
  Grid().SetSelection({4, 6, 4, 6});
  TBitmap screen = testing::GrabImage(Grid());
  const DrawnPicture picture = dynamic_cast<THeatMapView&>(*Grid().GetParent()).Picture();
  const TRect cells = Grid().CellRect(1, 1).United(Grid().CellRect(4, 5));
  TBitmap saved =
      PictureBitmap(picture, TRect::Sized(picture.first_cut.x, picture.first_cut.y, cells.Width(), cells.Height()));
  std::set<TColor> colors;
  for (int y = 0; y < cells.Height(); ++y) {
    for (int x = 0; x < cells.Width(); ++x) {
      ASSERT_EQ(saved.Canvas().GetPixel(x, y), screen.Canvas().GetPixel(cells.left + x, cells.top + y))
          << x << ", " << y;
      colors.insert(saved.Canvas().GetPixel(x, y));
    }
  }
  EXPECT_TRUE(colors.contains(clRed) && colors.contains(clBlack) &&
              colors.contains(window->Drawing().CellColor(3, 0)));
}

TEST_F(HeatMapWindow, ShowsLongNamesWholeWhereThereIsRoom) {
  const std::string name = "WAITING TIMES IN ACCIDENT AND EMERGENCY";
  keywords.Clear();
  for (const char* other : {"", "1", "2", "3", "4", "5"}) keywords.Add(name + other);
  Open();
  const int needed = TFont("Arial", 9).Metrics().Width(name);
  EXPECT_GT(Grid().GetColWidth(0), needed);
  window->SetWidth(window->GetWidth() - Grid().ClientWidth() + needed);
  testing::ProcessEvents();
  EXPECT_LT(Grid().GetColWidth(0), needed);
}

TEST_F(HeatMapWindow, WhiteCellsAtTheBorderAreSeen) {
  HeatDrawing drawing = window->Drawing();
  drawing.Scale.scheme = HeatScheme::GrayScale;
  drawing.Scale.maximum = 0.01;
  const auto is_edged = [&](int row, int col, TPoint at) {
    TBitmap cell(10, 10);
    drawing.DrawCell(cell.Canvas(), {0, 0, 10, 10}, row, col);
    return cell.Canvas().GetPixel(at.x, at.y) != clWhite;
  };
  const int last_row = drawing.Rows.Count() - 1, last_col = drawing.Columns.Count() - 1;
  for (int row = 0; row <= last_row; ++row) EXPECT_TRUE(is_edged(row, last_col, {9, 5})) << row;
  for (int col = 0; col <= last_col; ++col) EXPECT_TRUE(is_edged(last_row, col, {5, 9})) << col;
}

// Both are too long for the room that labels get.
TEST_F(HeatMapWindow, LongLabelsThatDifferInTheirEndsLookDifferent) {
  const std::string same(150, 'm');
  HeatDrawing drawing = window->Drawing();
  drawing.Rows.dendrogram.labels[drawing.Rows.order[0]] = same + "ONE";
  drawing.Rows.dendrogram.labels[drawing.Rows.order[1]] = same + "TWO";
  drawing.Columns.dendrogram.labels[drawing.Columns.order[0]] = same + "ONE";
  drawing.Columns.dendrogram.labels[drawing.Columns.order[1]] = same + "TWO";
  drawing.SetFontSize(9);
  const auto pixels_of = [&](int place, bool row) {
    const TSize size = row ? TSize{drawing.LabelSize().cx, 20} : TSize{20, drawing.LabelSize().cy};
    TBitmap label(size.cx, size.cy);
    row ? drawing.DrawRowLabel(label.Canvas(), {0, 0, size.cx, size.cy}, place)
        : drawing.DrawColumnLabel(label.Canvas(), {0, 0, size.cx, size.cy}, place);
    std::vector<std::uint32_t> pixels;
    for (int y = 0; y < size.cy; ++y) pixels.insert(pixels.end(), label.ScanLine(y), label.ScanLine(y) + size.cx);
    return pixels;
  };
  drawing.Rows.clustered = drawing.Columns.clustered = false;  // no line of a cluster tells them apart
  for (const bool row : {true, false}) EXPECT_FALSE(pixels_of(0, row) == pixels_of(1, row));
}

TEST_F(HeatMapWindow, TheTreeAboveGrowsWithItsSplitter) {
  auto& view = dynamic_cast<THeatMapView&>(*Grid().GetParent());
  const int before = view.Picture().first_cut.y;
  testing::Drag(*view.ControlAt({200, Grid().GetTop() - 1}), {200, 1}, {200, 9});
  EXPECT_GT(view.Picture().first_cut.y, before);
}

TEST_F(HeatMapWindow, ADoubleClickAsksForTheHitsOfACellButNotOfALabel) {
  for (const int col : {2, 0}) {
    testing::DoubleClick(Grid(), MiddleOf(col, 6).x, MiddleOf(col, 6).y);
    EXPECT_THAT(bench.messages, ElementsAre("No hit!")) << col;
  }
}

TEST_F(HeatMapWindow, ListsTheHitsOfTheSelectedCells) {
  testing::Click(Grid(), MiddleOf(2, 6).x, MiddleOf(2, 6).y);
  Press("GetKwic");
  EXPECT_THAT(bench.messages, ElementsAre("No hit!"));

  testing::Drag(Grid(), MiddleOf(1, 4), MiddleOf(2, 5));  // BEES and CARS in the groups 1 and 3
  testing::WhenModal([](TForm& dialog) {
    EXPECT_EQ(dialog.GetCaption(), "List of hits - (5 hits)");
    auto& hits = Find<TAdvStringGrid>(dialog, "HitGrid");
    Choose(dialog, "AddVar", 1);
    std::string last;
    for (int col = 0; col < hits.GetColCount(); ++col)
      last += hits.GetCellText(col, 0) + "=" + hits.GetCellText(col, 5) + " ";
    EXPECT_EQ(last, "RECNO=5 KEYWORD=CARS GROUP=1 VARIABLE=TEXT AGE=35 ");
    hits.SetRow(2);
    EXPECT_EQ(Find<TWinControl>(dialog, "FMemo2").GetText(), "Bees and ants and ants");
    Choose(dialog, "AddVar", 0);
    EXPECT_EQ(hits.GetColCount(), 4);
    Choose(dialog, "AddVar", 2);
    dialog.Close();
  });
  Press("GetKwic");
  EXPECT_EQ(TIniFile(workbench::ProgramIniPath()).ReadString("OPTIONS", "Hit var", ""), "TEXT");
}

TEST(HitsWindow, ShowsTheKeywordOfALongText) {
  std::string text;
  for (int line = 0; line < 200; ++line) text += "Beeswax and frisbees\r\n";
  const study::TableFolder folder("TEXT,M,10,0;", {{text + "Two bees\r\n" + text}});
  workbench::TestWorkbench bench(folder);
  bench.Recount();
  HeatHit hit{};
  hit.record_number = 1;
  THitDlg dialog(bench, {bench.GetStudy().LastCount(), "GROUP", {"BEES"}, {"1"}, {hit}});
  dialog.Show();
  testing::ProcessEvents();
  auto& memo = Find<memo::TKeywordMemo>(dialog, "FMemo2");
  EXPECT_LE(memo.View().TopLine(), 200);
  EXPECT_GT(memo.View().TopLine() + memo.View().VisibleLines(), 200);
}

TEST_F(HeatMapWindow, SlidersStandBesideTheirLabels) {
  const TControl &label = Find<TLabel>(*window, "Minimum:"), &slider = Find<TTrackBar>(*window, "MinVal");
  EXPECT_LE(label.GetLeft() + label.GetWidth(), slider.GetLeft());
}

TEST_F(HeatMapWindow, SavesTheSimilaritiesAndRemembersItsSettings) {
  TFileDialog::Answer = [this](TFileDialog&) { return folder.InFolder("groups.csv"); };
  Find<TOvcNotebook>(*window, "OvcNotebook2").SetPageIndex(1);
  testing::FindControl(*window, "Save table to disk")->Click();
  EXPECT_THAT(ReadFile(folder.InFolder("groups.csv")), ::testing::HasSubstr("1,1.00,0.27,0.84,0.18"));

  Choose(*window, "ColorScheme", 4);
  Choose(*window, "GLeaves", 1);
  Press("ZoomIn");
  Press("WZoomOut");
  Find<TCheckBox>(*window, "Clustering of columns").SetChecked(false);
  window->Close();
  Open();
  const HeatDrawing& drawing = window->Drawing();
  EXPECT_EQ(drawing.Scale.scheme, HeatScheme::Multicolor3);
  EXPECT_EQ(drawing.GetFontSize(), 10);
  EXPECT_EQ(drawing.Rows.dendrogram.font_size, 8);
  EXPECT_EQ(drawing.Columns.dendrogram.title, "SIMILARITY INDEX");
  EXPECT_FALSE(drawing.Columns.clustered);
}

}  // namespace
}  // namespace quillbox::heat_map
