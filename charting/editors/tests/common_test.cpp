#include "charting/editors/attributes/attribute_dialogs.h"
#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/navigator.h"
#include "charting/editors/common/pen_dialog.h"
#include "charting/editors/common/translate.h"
#include "charting/editors/gallery/gallery_panel.h"
#include "charting/engine/tests/chart_fixture.h"
#include "platform/ui/menus.h"
#include "platform/ui/testing.h"

namespace quillbox::chart {
namespace {

std::vector<int> ButtonWidths(TCustomChartNavigator& bar, int width) {
  bar.SetBounds(0, 0, width, 25);
  std::vector<int> widths;
  for (int i = 0; i < kNavigatorButtonCount; ++i)
    if (const TControl& button = bar.Button(static_cast<TChartNavigateBtn>(i)); button.GetVisible())
      widths.push_back(button.GetWidth());
  return widths;
}

TEST(Navigator, SpreadsItsWidthOverItsButtons) {
  TCustomChartNavigator nine(nullptr);
  nine.SetAlign(alBottom);
  EXPECT_EQ(ButtonWidths(nine, 185), (std::vector{21, 20, 21, 20, 21, 20, 21, 20, 21}));
  EXPECT_EQ(ButtonWidths(nine, 241), (std::vector{27, 27, 26, 27, 27, 27, 26, 27, 27}));
  TChartPageNavigator four(nullptr);
  EXPECT_EQ(four.GetWidth(), 240);
  four.SetBounds(0, 0, 50, 5);
  EXPECT_EQ(four.BoundsRect(), (TRect{0, 0, 80, 18}));
  four.SetAlign(alBottom);
  EXPECT_EQ(ButtonWidths(four, 83), (std::vector{21, 20, 21, 21}));
  four.Hints().SetTextStr("\nBack");
  EXPECT_EQ(four.Button(nbFirst).GetHint() + four.Button(nbPrior).GetHint(), "FirstBack");
}

TEST(Navigator, TurnsPagesByMouseAndKeysAndOutlivesItsChart) {
  TForm form;
  auto* bar = Make<TChartPageNavigator>(&form);
  bar->SetTabStop(true);
  form.SetClientSize(300, 40);
  form.Show();
  auto* chart = new TChart(nullptr);
  auto* series = AddSeriesOf<TLineSeries>(*chart);
  chart->SetMaxPointsPerPage(2);
  bar->SetChart(chart);
  EXPECT_FALSE(bar->Button(nbNext).GetEnabled());
  series->FillSampleValues(6);
  testing::Click(bar->Button(nbLast));
  EXPECT_EQ(chart->GetPage(), 3);
  EXPECT_TRUE(bar->Button(nbPrior).GetEnabled() && !bar->Button(nbNext).GetEnabled());
  for (const int key : {vkLeft, vkLeft, vkSpace}) testing::PressKey(*bar, key);
  EXPECT_EQ(chart->GetPage(), 2);
  chart->Free();
  testing::Click(bar->Button(nbFirst));
  EXPECT_EQ(bar->GetChart(), nullptr);
}

TEST(Translation, KeepsHotKeysApartAndEndsInPlace) {
  TForm form;
  auto* first = Make<TButton>(&form, "&Font...");
  auto* second = Make<TLabel>(&form, " F&ont...:");
  auto* question = Make<TLabel>(&form, "?");
  auto* combo = Make<TComboBox>(&form);
  combo->Items().SetTextStr("Solid\nDash\nDot");
  combo->SetItemIndex(2);
  TPopupMenu menu(&form);
  const TMenuItem* item = menu.Add("More")->Add("F&irst");
  PlotTranslateControl(form);
  EXPECT_EQ(first->GetCaption(), "&Font...");

  TStringList table;
  table.SetTextStr("FONT=Police\nDOT=Point\n?=Aide\nFIRST=Premier");
  SetPlotTranslationTable(&table);
  PlotTranslateControl(form);
  EXPECT_EQ(TCustomChartNavigator(nullptr).Button(nbFirst).GetHint(), "Premier");
  SetPlotTranslationTable(nullptr);
  EXPECT_EQ(first->GetCaption(), "&Police...");
  EXPECT_EQ(second->GetCaption(), "P&olice...:");
  EXPECT_EQ(question->GetCaption(), "?");
  EXPECT_EQ(combo->GetText(), "Point");
  EXPECT_EQ(item->Caption, "P&remier");
  EXPECT_EQ(PlotStripAmpersand("&a && b"), "a & b");
  const char* language = std::getenv("LANG");
  const std::string before = language ? language : "";
  setenv("LANG", "ja_JP.UTF-8", 1);
  EXPECT_EQ(PlotStripAmpersand("Font(&F)..."), "Font...");
  setenv("LANG", before.c_str(), 1);
}

TEST(PenDialog, ChangesThePenAtOnceAndCancelGivesItBackWithOneNotification) {
  for (const bool by_title_bar : {false, true}) {
    TChartPen pen(nullptr, clRed);
    int notifications = 0;
    pen.OnChange = [&](TObject*) { ++notifications; };
    testing::WhenModal([&](TForm& form) {
      auto& dialog = dynamic_cast<TPenDialog&>(form);
      dialog.SEWidth->SetValue(4);
      testing::Click(*dialog.CBVisible, 6, dialog.CBVisible->GetHeight() / 2);
      testing::PressKey(*dialog.CBStyle, vkEnd);
      EXPECT_TRUE(pen.GetWidth() == 4 && !pen.GetVisible() && pen.GetSmallDots() && !dialog.SEWidth->GetEnabled());
      notifications = 0;
      if (by_title_bar)
        dialog.Close();
      else
        testing::Click(*dialog.BCancel);
    });
    EXPECT_FALSE(EditChartPen(nullptr, pen));
    EXPECT_TRUE(pen.GetWidth() == 1 && pen.GetVisible() && !pen.GetSmallDots());
    EXPECT_EQ(notifications, 1);
  }
}

TEST(BrushPattern, ShowsTheColorBelowItInASavedChartToo) {
  TChart chart(nullptr), loaded(nullptr);
  auto* bars = AddSeriesOf<TBarSeries>(chart, {5});
  const auto plain = PixelsOf(chart);
  const int in_bar = bars->YValueToPixel(2) * chart.GetWidth() + bars->XValueToPixel(0);
  bars->Brush().Image().Assign(LoadBrushPattern(5));
  const auto dotted = PixelsOf(chart);
  const auto of_bar = [&](const std::vector<std::uint32_t>& pixels) {
    return std::count(pixels.begin(), pixels.end(), plain[in_bar]);
  };
  EXPECT_GT(of_bar(dotted), of_bar(plain) / 2);
  EXPECT_LT(of_bar(dotted), of_bar(plain));
  TMemoryStream file;
  SaveChartToStream(chart, file, true);
  file.SetPosition(0);
  LoadChartFromStream(loaded, file);
  EXPECT_TRUE(PixelsOf(loaded) == dotted);
}

TEST(Gallery, WithoutVariantsAClickStillSelectsAndADoubleClickTells) {
  TForm form;
  auto* gallery = Make<TChartGalleryPanel>(&form);
  gallery->SetBounds(0, 0, 600, 400);
  gallery->DisplaySub = false;
  int told = 0;
  gallery->OnSelectedChart = [&told](TObject*) { ++told; };
  gallery->CreatePage(PlotConst::kStandardPage);
  form.Show();
  TGalleryChart& second = *gallery->Charts().at(1);
  const TPoint corner{5, second.GetHeight() - 5};
  for (int i = 0; i < 2; ++i) testing::Click(second, corner.x, corner.y);
  EXPECT_EQ(gallery->SelectedChart(), &second);
  EXPECT_EQ(told, 0);
  testing::DoubleClick(second, corner.x, corner.y);
  EXPECT_EQ(told, 1);
}

TEST(EditorUtilities, MovesSelectedItemsAndEmbedsForms) {
  TForm form;
  auto* from = Make<TListBox>(&form);
  auto* to = Make<TListBox>(&form);
  from->MultiSelect = true;
  from->Items().SetCommaText("1,2,3,4");
  from->SetSelected(0, true);
  from->SetSelected(2, true);
  MoveSelectedListItems(*from, *to);
  EXPECT_EQ(from->Items().GetCommaText() + " " + to->Items().GetCommaText(), "2,4 1,3");

  auto* place = Make<TPanel>(&form);
  place->Hide();
  form.Show();
  auto* inner = new TForm(&form);
  TObject* seen = nullptr;
  inner->OnShow = [&](TObject*) { seen = inner->TagObject; };
  AddFormTo(*inner, *place, from);
  EXPECT_EQ(seen, from);
  EXPECT_FALSE(place->GetVisible());
}

}  // namespace
}  // namespace quillbox::chart
