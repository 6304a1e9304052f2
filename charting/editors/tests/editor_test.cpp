#include "charting/editors/attributes/attribute_dialogs.h"
#include "charting/editors/dialogs/axis_dialogs.h"
#include "charting/editors/gallery/series_gallery.h"
#include "charting/editors/pages/chart_list_box.h"
#include "charting/editors/pages/series_page.h"
#include "charting/editors/sources/function_editor.h"
#include "charting/editors/tests/editor_fixture.h"
#include "charting/editors/tools/tools_page.h"
#include "platform/base/files.h"

namespace quillbox::chart {
namespace {

using Editor = EditorFixture;
using testing::WhenModal;

void Shoot(TForm& form, const std::string& name) {
  testing::ProcessEvents();
  if (const char* folder = std::getenv("QUILLBOX_SCREENSHOTS"))
    testing::SaveScreenshot(form, folder + ("/dialog-" + name) + ".png");
}

TEST_F(Editor, OpensOnTheNextPageThatIsThereAndObeysItsOptions) {
  AddSeries("A", {1});
  TChartEditor component;
  component.SetChart(chart);
  component.DefaultTab = cetPaging;
  component.HideTabs = {cetPaging, cetExport, cetAllSeries};
  component.Options = {ceTitle};
  component.AutoRepaint = false;
  bool closed = false;
  component.OnClose = [&](TObject*) { closed = true; };
  WhenModal([&](TForm& shown) {
    auto& form = dynamic_cast<TChartEditForm&>(shown);
    EXPECT_EQ(form.GetCaption(), "Editing Chart1");
    EXPECT_EQ(form.SubPage->GetActivePageIndex(), cetWalls);
    EXPECT_FALSE(chart->AutoRepaint || form.MainPage->Showing() || form.BDeleteSeries->GetEnabled());
    EXPECT_FALSE(form.LBSeries->DeleteSeries());
    Shoot(form, "only-chart");
    form.BClose->Click();
  });
  component.Execute();
  EXPECT_TRUE(closed && chart->AutoRepaint && chart->CancelMouse);
}

TEST_F(Editor, SurvivesTheDeathOfSeriesAndChart) {
  AddSeries("A", {1});
  AddSeries("B", {2});
  AddSeries("C", {3});
  OpenEditor();
  for (TTabSheet* tab : {editor->TabSeries, editor->TabData, editor->TabExport, editor->TabPrint, editor->TabChart})
    OpenTab(tab);
  editor->LBSeries->MoveSeries(0, 2);
  EXPECT_EQ(chart->GetSeries(0)->GetTitle() + chart->GetSeries(2)->GetTitle(), "BA");
  editor->LBSeries->SetSelected(1, true);
  editor->BDeleteSeries->Click();
  EXPECT_EQ(messages, std::vector<std::string>{"Delete (Selected Series) ?"});
  EXPECT_TRUE(buttons & mbNoIsDefault);
  OpenTab(editor->TabSeries);
  EXPECT_EQ(editor->SeriesPage->EditedSeries()->GetTitle(), "B");
  EXPECT_EQ(editor->SeriesPage->CBSeries->Items().GetCount(), 1);
  chart->Free();
  testing::ProcessEvents();
  EXPECT_FALSE(editor->MainPage->GetEnabled());
}

TEST_F(Editor, TheGalleryChangesTheTypeAndKeepsThePoints) {
  const TChartSeries* first = &AddSeries("A", {1, 2, 3});
  AddSeries("B", {3, 2, 1});
  OpenEditor();
  editor->LBSeries->SetSelected(1, true);
  WhenModal([](TForm& form) { form.SetModalResult(mrOk); });
  editor->BChangeTypeSeries->Click();
  EXPECT_EQ(chart->GetSeries(0), first);

  WhenModal([](TForm& form) {
    Shoot(form, "gallery-change");
    testing::PressKey(vkLeft);
    testing::PressKey(vkReturn);
  });
  editor->BChangeTypeSeries->Click();
  EXPECT_EQ(chart->GetSeries(0)->ClassName(), "TLineSeries");
  EXPECT_EQ(chart->GetSeries(0)->GetCount(), 3);

  WhenModal([](TForm& form) {
    TChartGalleryPanel& panel = *dynamic_cast<TPlotGallery&>(form).ChartGalleryPanel1;
    WhenModal([](TForm& variants) {
      Shoot(variants, "gallery-variants");
      testing::PressKey(vkRight);
      testing::PressKey(vkReturn);
    });
    testing::Click(*panel.SelectedChart(), 5, panel.SelectedChart()->GetHeight() - 5);
    EXPECT_EQ(panel.SelectedChart()->Tag, 1);
    form.SetModalResult(mrOk);
  });
  editor->BChangeTypeSeries->Click();
  EXPECT_TRUE(chart->GetSeries(0)->Marks().GetVisible() && chart->GetSeries(1)->Marks().GetVisible());
}

TEST_F(Editor, AFunctionFromTheGalleryAsksForItsSourcesAndRefusesACircle) {
  TChartSeries& a = AddSeries("A", {1, 2, 6});
  OpenEditor();
  WhenModal([](TForm& form) {
    auto& gallery = dynamic_cast<TPlotGallery&>(form);
    gallery.CB3D->SetChecked(true);
    for (int page = 0; page < gallery.TabPages->PageCount(); ++page) {
      gallery.TabPages->SetActivePageIndex(page);
      gallery.TabPages->OnChange(nullptr);
      Shoot(form, "gallery-" + IntToStr(page));
    }
    gallery.TabTypes->SetActivePageIndex(1);
    gallery.TabTypes->OnChange(nullptr);
    Shoot(form, "gallery-functions");
    form.SetModalResult(mrOk);
  });
  editor->BAddSeries->Click();
  TChartSeries& sum = *chart->GetSeries(1);
  auto* source = dynamic_cast<TPlotFuncEditor*>(editor->SeriesPage->SourceEditor());
  ASSERT_TRUE(source);
  Shoot(*editor, "function");
  const TPlotFunction* function = sum.GetFunction();
  source->Sources->BRightAll->Click();
  source->PageControl1->SetActivePageIndex(1);
  source->PageControl1->OnChange(nullptr);
  EXPECT_EQ(sum.GetFunction(), function);
  EXPECT_EQ(sum.YValues()[0], 9);
  EXPECT_TRUE(source->Period->CBAll->GetChecked() && !source->Period->CBAll->GetEnabled());
  source->Period->ENum->SetText("2");
  Shoot(*editor, "period");
  source->BApply->Click();
  EXPECT_EQ(sum.YValues().Values(), (std::vector<double>{3, 6}));

  Choose(*editor->SeriesPage->CBSeries, 0);
  Choose(Find<TComboBox>("CBDataSourcestyle"), 2);
  source = dynamic_cast<TPlotFuncEditor*>(editor->SeriesPage->SourceEditor());
  source->Sources->BRightAll->Click();
  EXPECT_FALSE(editor->SeriesPage->CloseQuery());
  EXPECT_EQ(std::exchange(errors, {}), std::vector<std::string>{PlotConst::kCircularSeries});
  EXPECT_TRUE(a.DataSources().empty() && source->BApply->GetEnabled());
  answer = mrNo;
  Choose(Find<TComboBox>("CBDataSourcestyle"), 1);
  EXPECT_EQ(a.GetCount(), 3);
}

TEST_F(Editor, TheAxisPageRefusesWhatCannotBeAndKeepsCustomAxes) {
  TChartSeries& series = AddSeries("A", {-1, 5});
  OpenEditor();
  OpenTab(editor->SubPage->Pages(cetAxis));
  EXPECT_THROW(Find<TCheckBox>("CBLogarithmic").Toggle(), AxisException);
  EXPECT_FALSE(Find<TCheckBox>("CBLogarithmic").GetChecked());
  Find<TSpinEdit>("EEnd").SetValue(50);
  Type("EStart", "70");
  EXPECT_EQ(Find<TSpinEdit>("EStart").GetValue(), 0);
  EXPECT_EQ(chart->LeftAxis().GetEndPosition(), 50);
  Find<TCheckBox>("CBAutomatic").Toggle();
  WhenModal([&](TForm& form) {
    auto& dialog = dynamic_cast<TAxisMaxMin&>(form);
    Shoot(form, "maximum");
    dialog.EMaximum->SetText("x");
    dialog.BOk->Click();
    EXPECT_EQ(form.GetModalResult(), mrNone);
    dialog.EMaximum->SetText("40");
    dialog.BOk->Click();
  });
  Find("BAxisMax").Click();
  EXPECT_EQ(Find("LAxisMax").GetCaption(), "40");
  EXPECT_TRUE(messages.at(0).starts_with("Incorrect value. Reason: "));

  Find("BAdd").Click();
  OpenTab(editor->TabSeries);
  Choose(Find<TComboBox>("CBVertAxis"), 3);
  EXPECT_EQ(series.GetCustomVertAxis(), chart->CustomAxes().Items(0));
  OpenTab(editor->TabChart);
  Find("BDelete").Click();
  EXPECT_EQ(series.GetVertAxis(), TVertAxis::Left);
  EXPECT_FALSE(Find("BDelete").GetEnabled() || Find("CBLogarithmic").GetEnabled());
}

TEST_F(Editor, ControlsThatAreNoPlainProperty) {
  TChartSeries& series = AddSeries("A", {3, 1, 2});
  TChartSeries& other = AddSeries("B", {1});
  OpenEditor();
  for (const int page : {cetGeneral, cetTitles, cetLegend, cetPaging}) OpenTab(editor->SubPage->Pages(page));
  Find<TSpinEdit>("SETopMa").SetValue(60);
  Type("SEBotMa", "45");
  EXPECT_EQ(chart->GetMarginBottom(), 3);
  Choose(Find<TComboBox>("CBTitles"), 3);
  Find<TMemo>("MText").SetText("one\r\ntwo");
  Find<TRadioGroup>("RGAlign").SetItemIndex(2);
  EXPECT_EQ(chart->Foot().Text().Joined(), "one\rtwo");
  EXPECT_EQ(chart->Foot().GetAlignment(), taRightJustify);
  Find<TRadioGroup>("RGPosition").SetItemIndex(2);
  Find<TSpinEdit>("SEMargin").SetValue(9);
  EXPECT_EQ(chart->Legend().GetVertMargin(), 9);
  Find<TSpinEdit>("SEPointsPerPage").SetValue(2);
  EXPECT_EQ(Find("LabelPages").GetCaption(), "Page 1 of 2");
  Type("SEPointsPerPage", "");
  testing::PressKey(Find<TSpinEdit>("SEPointsPerPage"), vkBack);
  EXPECT_EQ(chart->GetMaxPointsPerPage(), 0);
  Find<TCheckBox>("CBPageNum").Toggle();
  EXPECT_EQ(chart->Tools().Items(0)->GetName(), "ChartTool1");

  OpenTab(editor->TabSeries);
  Find<TSpinEdit>("EDepth").SetValue(30);
  EXPECT_FALSE(Find<TCheckBox>("CBDepth").GetChecked());
  Find<TCheckBox>("CBDepth").Toggle();
  EXPECT_EQ(series.GetDepth(), -1);
  Choose(Find<TComboBox>("CBSort"), 1);
  EXPECT_EQ(series.YValues().Values(), (std::vector<double>{3, 2, 1}));
  Find<TCheckBox>("CBAllVisible").Toggle();
  EXPECT_TRUE(other.Marks().GetVisible() && Find<TCheckBox>("CBMarksVisible").GetChecked());
}

TEST_F(Editor, ToolsAreAddedMovedAndDeleted) {
  OpenEditor();
  OpenTab(editor->TabTools);
  TFormPlotTools& page = *editor->ToolsPage;
  EXPECT_FALSE(page.BDelete->GetEnabled());
  Shoot(*editor, "no-tools");
  for (int item = 0; item < 4; ++item) {
    WhenModal([item](TForm& form) {
      dynamic_cast<TPlotToolsGallery&>(form).LBTool->SetItemIndex(item);
      Shoot(form, "tools");
      form.SetModalResult(mrOk);
    });
    page.BAdd->Click();
  }
  page.BMoveUp->Click();
  EXPECT_EQ(chart->Tools().Items(2)->GetName(), "ChartTool4");
  page.BDelete->Click();
  EXPECT_EQ(page.LBTools->GetItemIndex(), 1);
  page.BDelete->Click();
  EXPECT_EQ(chart->Tools().Items(page.LBTools->GetItemIndex())->GetName(), "ChartTool3");
}

TEST_F(Editor, IncrementsOfDatesAreReadAndNamed) {
  EXPECT_EQ(GetIncrementText(true, true, "", 7), "One Week");
  EXPECT_EQ(GetIncrementText(true, false, "", 1.5), "1 12:00:00");
  for (const auto& [text, days] : {std::pair{"2 06:00:00", 2.25}, {"3", 3.0}, {"12:00:00", 0.5}}) {
    const Scoped<TAxisIncrement> dialog(new TAxisIncrement(nullptr));
    dialog->IsDateTime = dialog->IsExact = true;
    dialog->Step = FindDateTimeStep(dialog->Increment = 7);
    dialog->Show();
    EXPECT_EQ(dialog->CBSteps->GetText(), "One Week");
    Shoot(*dialog, "increment");
    dialog->CBExact->Toggle();
    dialog->ECustom->SetText(text);
    dialog->BitBtn1->Click();
    EXPECT_EQ(dialog->Increment, days);
    EXPECT_FALSE(dialog->IsExact);
  }
}

TEST_F(Editor, DialogsChangeAtOnceAndCancelTakesItBack) {
  TChartBrush brush(nullptr, bsCross);
  WhenModal([&](TForm& form) {
    auto& list = testing::Find<TListBox>(form, "LStyle");
    list.SetItemIndex(list.Items().IndexOf("Fill 10%"));
    list.Click();
    EXPECT_EQ(brush.GetStyle(), bsCross);
    const std::uint32_t* row = brush.Image().Bitmap().ScanLine(0);
    EXPECT_EQ(std::pair(row[0], row[1]), std::pair(0xFF000000u, 0u));  // black, and see-through
    Shoot(form, "brush");
    form.Close();
  });
  EXPECT_FALSE(EditChartBrush(nullptr, brush));
  EXPECT_TRUE(brush.Image().Empty());

  TChartGradient gradient;
  WhenModal([&](TForm& form) {
    testing::Find<TCheckBox>(form, "CBVisible").Toggle();
    testing::Find<TButton>(form, "BSwap").Click();
    EXPECT_EQ(gradient.GetEndColor(), clWhite);
    Shoot(form, "gradient");
    Choose(testing::Find<TComboBox>(form, "CBDirection"), gdFromCenter);
    EXPECT_FALSE(testing::Find<TControl>(form, "BMid").GetEnabled());
    testing::Find<TButton>(form, "BCancel").Click();
  });
  EXPECT_FALSE(EditPlotGradient(nullptr, gradient));
  EXPECT_TRUE(!gradient.GetVisible() && gradient.GetStartColor() == clWhite);

  const std::string damaged = TempFileName("picture", ".bmp");
  SaveFile(damaged, "BM and nothing more");
  TFileDialog::Answer = [&](TFileDialog&) { return damaged; };
  EXPECT_THROW(LoadOrClearPicture(nullptr, brush.Image()), Exception);
  EXPECT_EQ(brush.Image().GetGraphic(), nullptr);
}

TEST_F(Editor, ArrowKeysMoveTheViewInUsefulSteps) {
  chart->SetView3D(true);
  OpenEditor();
  OpenTab(editor->TabChart);
  OpenTab(editor->SubPage->Pages(cet3D));
  testing::PressKey(Find<TTrackBar>("SBZoom"), vkRight);
  testing::PressKey(Find<TTrackBar>("SBHOffset"), vkLeft);
  EXPECT_EQ(chart->View3DOptions().GetZoom(), 105);
  EXPECT_EQ(chart->View3DOptions().GetHorizOffset(), -10);
}

}  // namespace
}  // namespace quillbox::chart
