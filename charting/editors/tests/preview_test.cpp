#include "charting/editors/preview/chart_preview.h"
#include "charting/engine/tests/chart_fixture.h"
#include "platform/base/files.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/printers.h"
#include "platform/ui/testing.h"

namespace quillbox::chart {
namespace {

TEST(PreviewGeometry, PlacesPaperAndFollowsTheMouse) {
  const TRect paper = PaperRectIn({432, 312}, {3508, 2480});
  EXPECT_EQ(paper, (TRect{43, 33, 389, 278}));
  const TRect area = AreaWithin(paper, {15, 15, 15, 15});
  EXPECT_EQ(area, (TRect{95, 70, 337, 241}));
  EXPECT_EQ(PaperRectIn({1000, 300}, {200, 100}), (TRect{260, 30, 740, 270}));
  EXPECT_EQ(PreviewPartAt(area, {99, 150}), TPreviewPart::Left);
  EXPECT_EQ(PreviewPartAt(area, {100, 150}), TPreviewPart::Inside);
  EXPECT_EQ(PreviewPartAt(area, {338, 68}), TPreviewPart::TopRight);
  EXPECT_EQ(MarginsOf(paper, WithEdgeDragged(paper, area, TPreviewPart::Left, {112, 150})),
            (TRect{20, 15, 15, 15}));
  EXPECT_EQ(WithEdgeDragged(paper, area, TPreviewPart::TopLeft, {100, 250}),
            area);  // the top would cross the bottom
  EXPECT_EQ(WithAreaMoved(paper, area, area, {10, 5}), area.Offset(10, 5));
  EXPECT_EQ(WithAreaMoved(paper, area, area, {60, 0}), area);
  EXPECT_EQ(MarginsOf({}, {}), TRect());
}

class Preview : public ::testing::Test {
 protected:
  Preview() {
    AddSeriesOf<TBarSeries>(chart_, {3, 5, 4, 6, 2});
    chart_.Title().SetText("Humour by age");
  }
  void Open(const std::function<void(TChartPreview&)>& use) {
    testing::WhenModal([&](TForm& form) {
      testing::ProcessEvents();
      use(dynamic_cast<TChartPreview&>(form));
      form.Close();
    });
    ShowChartPreview(nullptr, &chart_, "/study/Map");
  }
  TChart chart_{nullptr};
};

TEST_F(Preview, DraggingAMarginEndsProportionalAndCanBeReset) {
  Printer().SetOrientation(poPortrait);
  chart_.PrintResolution = -30;
  Open([&](TChartPreview& dialog) {
    EXPECT_EQ(Printer().GetOrientation(), poLandscape);
    EXPECT_EQ(dialog.Resolution->GetPosition(), 70);
    const TRect opening = chart_.PrintMargins;
    TPlotPreviewPanel& sheet = *dialog.PlotPreviewPanel1;
    const TRect area = sheet.ChartArea();
    const TPoint from{area.left + 3, area.top + 40};
    testing::Drag(sheet, from, {area.left + sheet.PaperRect().Width() / 10, from.y});
    EXPECT_EQ(chart_.PrintMargins.left, opening.left + 10);
    EXPECT_EQ(dialog.SELeftMa->GetValue(), opening.left + 10);
    EXPECT_FALSE(chart_.PrintProportional || dialog.CBProp->GetChecked());
    testing::Click(*dialog.BReset);
    EXPECT_EQ(chart_.PrintMargins, opening);
    EXPECT_FALSE(dialog.BReset->GetEnabled());
  });
}

TEST_F(Preview, OutlivesItsChart) {
  auto* chart = new TChart(nullptr);
  testing::WhenModal([chart](TForm& form) {
    auto& dialog = dynamic_cast<TChartPreview&>(form);
    dialog.SETopMa->SetValue(40);
    chart->Free();
    testing::Click(*dialog.BReset);
    EXPECT_EQ(dialog.PlotPreviewPanel1->GetPanel(), nullptr);
    form.Close();
  });
  ShowChartPreview(nullptr, chart);
}

TEST_F(Preview, ShowsTheGroundThatIsPrinted) {
  for (const auto& [on_screen, printed] : {std::pair(kCorrespondenceMapGround, clWhite), {clYellow, clYellow}}) {
    chart_.SetColor(on_screen);
    Open([&](TChartPreview& dialog) {
      TPlotPreviewPanel& sheet = *dialog.PlotPreviewPanel1;
      const TRect area = sheet.ChartArea();
      EXPECT_EQ(testing::GrabImage(sheet).Canvas().GetPixel(area.left + 4, area.top + 4), printed);
    });
  }
}

TEST_F(Preview, RefusesMarginsThatLeaveNoRoom) {
  Open([&](TChartPreview& dialog) {
    const int bottom = dialog.SEBotMa->GetValue();
    dialog.SETopMa->SetValue(60);
    const auto type = [&](const char* margin) {
      dialog.SETopMa->SetFocus();
      testing::PressKey(*dialog.SEBotMa, 'A', {.ctrl = true});
      testing::TypeText(*dialog.SEBotMa, margin);
      return dialog.SEBotMa->GetValue();
    };
    EXPECT_EQ(type("40"), bottom);
    EXPECT_EQ(type("39"), 39);
    testing::PressKey(*dialog.SEBotMa, vkUp);
  });
  EXPECT_EQ(chart_.PrintMargins.top, 60);
  EXPECT_EQ(chart_.PrintMargins.bottom, 39);
  EXPECT_FALSE(chart_.PrintProportional);
}

TEST_F(Preview, PrintsOnePageAtOnceAndSeveralByTheirRange) {
  const std::string file = TempFileName("chart", ".pdf");
  TFileDialog::Answer = [&](TFileDialog& dialog) {
    EXPECT_EQ(dialog.FileName, "/study/Map");
    return file;
  };
  Open([&](TChartPreview& dialog) {
    dialog.CBPrinters->SetItemIndex(dialog.CBPrinters->Items().GetCount() - 1);
    testing::Click(*dialog.BPrint);
    EXPECT_EQ(dialog.Outcome->GetCaption(), "Printed: " + file);
  });
  TFileDialog::Answer = {};
  const std::string page = ReadFile(file);
  EXPECT_NE(page.find("/Font"), std::string::npos);
  EXPECT_EQ(page.find("/Subtype /Image"), std::string::npos);

  chart_.SetMaxPointsPerPage(2);
  SetPrinterChoice([&](PrintRange& range) {
    EXPECT_EQ(range.to, 3);
    Printer().SetOutputFile(file);
    range.from = 2;
    return true;
  });
  Open([](TChartPreview& dialog) { testing::Click(*dialog.BPrint); });
  SetPrinterChoice({});
  Printer().SetOutputFile({});
  EXPECT_NE(ReadFile(file).find("/Count 2"), std::string::npos);
  EXPECT_EQ(chart_.GetPage(), 1);
}

TEST(PreviewPanel, ForgetsAChartThatDies) {
  TPlotPreviewPanel sheet(nullptr);
  auto* first = new TChart(nullptr);
  TChart second(nullptr);
  sheet.SetPanel(first);
  sheet.SetPanel(&second);
  sheet.SetPanel(&sheet);
  first->Free();
  EXPECT_EQ(sheet.Panels(), TPlotPanelsList{&second});
}

}  // namespace
}  // namespace quillbox::chart
