#include <gmock/gmock.h>

#include "analysis_windows/row_chart/chart_options_dialog.h"
#include "analysis_windows/row_chart/row_axes.h"
#include "analysis_windows/row_chart/row_chart_window.h"
#include "analysis_windows/tests/crosstab_fixture.h"
#include "charting/engine/all_types.h"
#include "charting/engine/file/chart_file.h"
#include "platform/ui/clipboard.h"
#include "platform/ui/menus.h"
#include "workbench/result_grid.h"

namespace quillbox::row_chart {
namespace {

using ::testing::ElementsAre;
using ::testing::EndsWith;
using testing::Find;

const RowChartData kData{{Tabulate::CaseOccurrence, "Row percent", "PLACE", true},
                         {"Town", "Coast", "Village"},
                         {{"ANTS", {10, 20, 70}}, {"CARS", {50, 0, 50}}}};

std::string SeriesIn(chart::TChart& plot) {
  std::string text;
  for (const chart::TChartSeries* series : plot.SeriesList()) {
    text += (dynamic_cast<const chart::TLineSeries*>(series) ? "line " : "bars ") + series->GetTitle() + ":";
    for (int i = 0; i < series->GetCount(); ++i)
      text += " " + series->GetPointLabel(i) + "=" + FloatToStr(series->YValues()[i]);
    text += "; ";
  }
  return text;
}

class RowChart : public CrosstabWindowTest {
 protected:
  RowChart() { bench.answer = mrNo; }  // an edited chart is not saved
  void WhileShown(const std::function<void()>& act) {
    testing::WhenModal([&](TForm& form) {
      act();
      form.Close();
    });
    window.Execute(data);
  }
  void Press(const std::string& hint) { testing::Click(*testing::FindControl(window, hint)); }
  chart::TChart& Plot() { return window.BarChart(); }

  TGraphDlg window{bench};
  RowChartData data = kData;
};

TEST_F(RowChart, TakesTheSelectedRowsAsTheGridShowsThem) {
  TForm form;
  TAdvStringGrid& grid = *workbench::MakeResultGrid(&form, {"", "Town", "Coast", "Chi2"}, 1);
  grid.SetRowCount(3);
  for (int col = 0; const char* text : {"CARS", " 12.5%", "", "none"}) grid.SetCellText(col++, 2, text);
  grid.ClearRowSelection();
  EXPECT_THAT([&] { ReadSelectedRows(grid, 2, {}); },
              ::testing::ThrowsMessage<Exception>(::testing::StrEq("Please select rows to chart")));
  grid.SetRowSelected(2, true);
  const RowChartData data = ReadSelectedRows(grid, 2, {});
  EXPECT_EQ(data.decimals, 1);
  ASSERT_EQ(data.rows.size(), 1u);
  EXPECT_THAT(data.rows[0].values, ElementsAre(12.5, 0));
  EXPECT_THROW(ReadSelectedRows(grid, 3, {}), EConvertError);
  {
    const ScopedValue comma(Formats().decimal_separator, ',');
    grid.SetCellText(1, 2, " 1,6%");
    EXPECT_EQ(ReadSelectedRows(grid, 2, {}).decimals, 1);
  }

  for (const auto& [largest, increment] :
       {std::pair{0.0, 0.1}, {1.9, 0.1}, {2, 0.5}, {4.99, 0.5}, {5, 1}, {100, 11}})
    EXPECT_EQ(ValueScale(0, largest).increment, increment) << largest;
}

TEST_F(RowChart, TheAxisBeginsAtTheSmallestValueBelowZero) {
  RowChartData data = kData;
  for (const auto& [value, minimum, increment] : {std::tuple{-30.0, -30.0, 11.0}, {5.0, 0.0, 8.0}}) {
    data.rows[0].values[1] = value;
    FillChart(Plot(), data);
    EXPECT_EQ(Plot().LeftAxis().GetMinimum(), minimum);
    EXPECT_DOUBLE_EQ(Plot().LeftAxis().GetMaximum(), 77);
    EXPECT_EQ(Plot().LeftAxis().GetIncrement(), increment);
  }
}

TEST_F(RowChart, WhatIsPutOnTheRightAxisIsShownAsOnTheLeft) {
  RowChartData counts = kData;
  counts.captions.percentages = false;
  const std::string plain = Plot().RightAxis().GetAxisValuesFormat();
  for (const auto& [data, sign] : {std::pair{kData, "%"}, {kData, "%"}, {counts, ""}}) {
    FillChart(Plot(), data);
    EXPECT_EQ(Plot().LeftAxis().GetAxisValuesFormat(), plain + sign);
    EXPECT_EQ(Plot().RightAxis().GetAxisValuesFormat(), plain + sign);
    EXPECT_FALSE(Plot().RightAxis().Title().GetVisible());
  }
}

TEST_F(RowChart, ValuesAreWrittenAsInTheTable) {
  RowChartData data = kData;
  data.decimals = 1;
  WhileShown([&] {
    FillChart(Plot(), data);
    EXPECT_EQ(Plot().GetSeries(1)->MarkText(0), "50.0%");
    ExchangeVariables(Plot());
    EXPECT_EQ(Plot().GetSeries(0)->MarkText(0), "10.0%");
  });
}

TEST_F(RowChart, ExchangesItsVariablesInEitherMode) {
  WhileShown([&] {
    EXPECT_EQ(Plot().Title().Text().Joined(), "Row percent of occurrence by PLACE");
    EXPECT_DOUBLE_EQ(Plot().LeftAxis().GetMaximum(), 77);
    const std::string first = SeriesIn(Plot());
    const TColor color = Plot().GetSeries(0)->GetSeriesColor();
    Find<TRadioButton>(window, "Line chart").SetChecked(true);
    Press("Exchange variables");
    EXPECT_EQ(SeriesIn(Plot()),
              "line Town: ANTS=10 CARS=50; line Coast: ANTS=20 CARS=0; line Village: ANTS=70 CARS=50; ");
    EXPECT_EQ(Plot().BottomAxis().Title().GetCaption(), "Categories");
    EXPECT_EQ(Plot().GetSeries(0)->GetSeriesColor(), color);
    Press("Exchange variables");
    Find<TRadioButton>(window, "Bar chart").SetChecked(true);
    EXPECT_EQ(SeriesIn(Plot()), first);
  });
  EXPECT_EQ(Plot().GetSeriesCount(), 0);
}

TEST_F(RowChart, LooksAsBeforeAfterATimeAsAnother) {
  WhileShown([&] {
    const auto look = [&] {
      auto& bars = dynamic_cast<chart::TBarSeries&>(*Plot().GetSeries(1));
      return std::tuple(bars.Brush().GetStyle(), bars.Brush().GetColor(), bars.GetBarWidthPercent(),
                        bars.GetSeriesColor(), bars.StoredColor(2), Plot().LeftAxis().GetMaximum());
    };
    auto& bars = dynamic_cast<chart::TBarSeries&>(*Plot().GetSeries(1));
    bars.Brush().SetStyle(bsDiagCross);
    bars.Brush().SetColor(clBlack);
    bars.SetBarWidthPercent(40);
    bars.SetSeriesColor(clWhite);
    bars.SetPointColor(2, clRed);
    Plot().LeftAxis().SetMinMax(0, 100);
    const auto before = look();
    Find<TRadioButton>(window, "Line chart").SetChecked(true);
    Find<TRadioButton>(window, "Bar chart").SetChecked(true);
    EXPECT_EQ(look(), before);
    Press("Exchange variables");
    Press("Exchange variables");
    EXPECT_EQ(look(), before);

    Find<TRadioButton>(window, "Line chart").SetChecked(true);
    Plot().GetSeries(1)->SetSeriesColor(clGreen);
    Find<TRadioButton>(window, "Bar chart").SetChecked(true);
    EXPECT_EQ(Plot().GetSeries(1)->GetSeriesColor(), clGreen);
  });
}

TEST_F(RowChart, KeepsItsModeForTheNextChartWithoutWideningAgain) {
  WhileShown([&] {
    Find<TRadioButton>(window, "Line chart").SetChecked(true);
    Press("3D View");
  });
  WhileShown([&] {
    const std::vector<chart::TLineSeries*> lines = SeriesOf<chart::TLineSeries>(Plot());
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_EQ(lines[1]->Pointer().GetStyle(), chart::psTriangle);
    EXPECT_FALSE(lines[1]->Pointer().GetVisible());
    EXPECT_DOUBLE_EQ(Plot().BottomAxis().GetMaximum(), 2.05);
  });
}

TEST_F(RowChart, ALineOfOnePointIsSeenIn3D) {
  FillChart(Plot(), {kData.captions, {"Town"}, {{"ANTS", {10}}}});
  ChangeMode(Plot(), ChartMode::Lines);
  ShowIn3D(Plot(), true);
  EXPECT_TRUE(SeriesOf<chart::TLineSeries>(Plot())[0]->Pointer().GetVisible());
}

TEST_F(RowChart, OpensWhatItSavedAndSurvivesADamagedFile) {
  const std::string file = folder.InFolder("first.QBX");
  TFileDialog::Answer = [&](TFileDialog&) { return file; };
  WhileShown([&] {
    const std::string saved = SeriesIn(Plot());
    Press("Save chart");
    EXPECT_TRUE(window.StatusLine().Showing());
    EXPECT_EQ(window.StatusLine().StatusText(), "Saved: " + file);
    Press("Exchange variables");
    Find<TRadioButton>(window, "Line chart").SetChecked(true);
    Press("Open chart");
    EXPECT_TRUE(Find<TRadioButton>(window, "Bar chart").GetChecked());
    EXPECT_EQ(SeriesIn(Plot()), saved);
    SaveFile(file, ReadFile(file).substr(0, 100));
    Press("Open chart");
    EXPECT_EQ(bench.messages.size(), 1u);
    EXPECT_EQ(SeriesIn(Plot()), saved);
  });
}

TEST_F(RowChart, IsCopiedOnTheGroundThatWasChosen) {
  WhileShown([&] {
    for (const auto& [ground, copied] : {std::pair(clBtnFace, clWhite), {clYellow, clYellow}}) {
      Plot().SetColor(ground);
      Plot().PopupMenu->Items().Items(0)->Click();
      EXPECT_EQ(Clipboard().GetBitmap().Canvas().GetPixel(1, 1), copied);
      EXPECT_EQ(Plot().GetColor(), ground);
    }
  });
}

TEST_F(RowChart, AnEditedChartIsNotLostUnasked) {
  std::string file = folder.InFolder("first.QBX"), offered;
  TFileDialog::Answer = [&](TFileDialog& dialog) {
    offered = dialog.Filter + ' ' + ExtractFileName(dialog.FileName);
    return file;
  };
  const auto edit = [&](const std::string& title) {
    testing::WhenModal([&](TForm& options) {
      if (!title.empty()) Plot().Title().Text().SetTextStr(title);
      options.SetModalResult(mrOk);
    });
    Press("Edit chart");
  };
  WhileShown([&] { edit(""); });
  EXPECT_THAT(bench.messages, ElementsAre());
  WhileShown([&] { edit("My title"); });
  EXPECT_EQ(bench.messages.size(), 1u);
  WhileShown([&] {
    edit("My title");
    Press("Save chart");
  });
  EXPECT_EQ(bench.messages.size(), 1u);
  WhileShown([&] { EXPECT_EQ(window.StatusLine().StatusText(), "") << "the new one is not saved"; });

  file = folder.InFolder("picture.PNG");
  bench.answer = mrYes;
  WhileShown([&] {
    edit("My title");
    Press("Save chart");
    EXPECT_TRUE(FileExists(file));
    file = folder.InFolder("second.QBX");
  });
  EXPECT_EQ(bench.messages.back(),
            "The picture is saved, but cannot be edited again. Save this chart so that you can go on editing it?");
  EXPECT_EQ(offered, "Quillbox Chart (*.QBX)|*.QBX picture");
  chart::TChart kept(nullptr);
  chart::LoadChartFromFile(kept, file);
  EXPECT_EQ(kept.Title().Text().Joined(), "My title");

  WhileShown([&] {
    Press("Open chart");
    edit("Another title");
    file = folder.InFolder("picture.PNG");
    Press("Save chart");
    EXPECT_THAT(offered, EndsWith(" second.QBX"));
    file = folder.InFolder("second.QBX");
  });
  EXPECT_THAT(offered, EndsWith("*.QBX second.QBX")) << "the changes go where the chart came from";
  WhileShown([&] { Press("Save chart"); });
  EXPECT_THAT(offered, EndsWith(" Chart")) << "of the next one";
}

TEST_F(RowChart, LeavesOutLabelsThatWouldHideOthersAndTellsHowMany) {
  RowChartData crowd = kData;
  crowd.rows.assign(60, kData.rows[0]);
  testing::WhenModal([&](TForm& form) {
    for (chart::TChartSeries* bars : Plot().SeriesList()) bars->Marks().SetVisible(true);
    for (int i = 0; i < 500 && window.StatusLine().StatusText().empty(); ++i) testing::Wait(20);
    EXPECT_THAT(window.StatusLine().StatusText(), ::testing::HasSubstr(" labels without room. A larger window"));
    form.Close();
  });
  window.Execute(crowd);
}

TEST_F(RowChart, LeavesAnOpenedMapAsItIsWhenVariablesAreExchanged) {
  const std::string file = folder.InFolder("map.QBX");
  TFileDialog::Answer = [&](TFileDialog&) { return file; };
  WhileShown([&] {
    chart::TChartSeries& places = *Plot().GetSeries(0);
    places.XValues().SetValue(0, -0.25);
    Press("Save chart");
    Press("Open chart");
    const std::string map = SeriesIn(Plot());
    Press("Exchange variables");
    EXPECT_EQ(SeriesIn(Plot()), map);
  });
}

TEST_F(RowChart, TheAxesFollowAChangeOfTypeWhileTheEditorIsOpen) {
  const auto lie = [&] {
    for (chart::TChartSeries* bars : SeriesOf<chart::TChartSeries>(Plot()))
      chart::ChangeSeriesType(bars, &chart::THorizBarSeries::Info());
    testing::ProcessEvents();
  };
  WhileShown([&] {
    testing::WhenModal([&](TForm& options) {
      testing::WhenModal([&](TForm& editor) {
        lie();
        EXPECT_EQ(Plot().LeftAxis().Title().GetCaption(), "PLACE");
        Plot().BottomAxis().Title().SetCaption("Share of people");
        Plot().BottomAxis().SetMinMax(0, 100);
        Plot().BottomAxis().SetIncrement(25);
        Plot().LeftAxis().SetInverted(true);  // the first group on top
        testing::ProcessEvents();
        Plot().GetSeries(0)->XValues().SetValue(0, 90);
        editor.Close();
      });
      options.SetModalResult(TChartOptions::kAdvancedEditing);
    });
    Press("Edit chart");
    EXPECT_EQ(Plot().BottomAxis().Title().GetCaption(), "Share of people");
    EXPECT_EQ(Plot().LeftAxis().Title().GetCaption(), "PLACE");
    EXPECT_EQ(Plot().BottomAxis().GetMaximum(), 100);
    EXPECT_EQ(Plot().BottomAxis().GetIncrement(), 25);
  });
  WhileShown([&] {
    for (chart::TChartAxis* axis : {&Plot().LeftAxis(), &Plot().BottomAxis()}) EXPECT_FALSE(axis->GetInverted());
    Plot().LeftAxis().SetInverted(true);
    ChangeSeries(Plot(), lie);
    EXPECT_TRUE(Plot().BottomAxis().GetInverted()) << "a direction of values stays one";
    EXPECT_FALSE(Plot().LeftAxis().GetInverted());
  });
}

// Through the options, as the user gets there.
TEST_F(RowChart, StaysRightWhateverTheEditorMakesOfItsSeries) {
  const auto in_editor = [&](const std::function<void()>& act) {
    testing::WhenModal([&](TForm& options) {
      testing::WhenModal([&](TForm& editor) {
        act();
        editor.Close();
      });
      options.SetModalResult(TChartOptions::kAdvancedEditing);
    });
    Press("Edit chart");
  };
  const auto ends_at = [&](chart::TChartAxis& axis, double end) {
    EXPECT_DOUBLE_EQ(axis.GetMinimum(), 0);
    EXPECT_DOUBLE_EQ(axis.GetMaximum(), end);
  };
  WhileShown([&] {
    const std::string first = SeriesIn(Plot());
    Find<TRadioButton>(window, "Line chart").SetChecked(true);
    in_editor([&] {
      chart::TChartSeries* bars = Plot().GetSeries(0);
      chart::ChangeSeriesType(bars, &chart::THorizBarSeries::Info());
    });
    EXPECT_TRUE(Plot().GetSeries(0)->IsHorizontal() && Plot().GetSeries(1)->IsHorizontal());
    EXPECT_TRUE(Find<TRadioButton>(window, "Bar chart").GetChecked());
    ends_at(Plot().BottomAxis(), 77);
    EXPECT_EQ(Plot().BottomAxis().Title().GetCaption(), "Row percent");
    EXPECT_EQ(Plot().LeftAxis().Title().GetCaption(), "PLACE");
    EXPECT_LT(Plot().LeftAxis().GetMaximum(), 3);
    Press("Exchange variables");
    Press("Exchange variables");
    EXPECT_EQ(SeriesIn(Plot()), first);
    ends_at(Plot().LeftAxis(), 77);
    EXPECT_EQ(Plot().BottomAxis().Title().GetCaption(), "PLACE");

    in_editor([&] { SeriesOf<chart::TBarSeries>(Plot())[0]->SetMultiBar(chart::TMultiBar::Stacked); });
    ends_at(Plot().LeftAxis(), 132);
    EXPECT_EQ(Plot().LeftAxis().GetIncrement(), 0) << "the usual steps";
    in_editor([&] { Plot().LeftAxis().SetMaximum(125); });
    ends_at(Plot().LeftAxis(), 125);
    const auto lay_all = [&] {
      for (chart::TChartSeries* bars : SeriesOf<chart::TChartSeries>(Plot()))
        chart::ChangeSeriesType(bars, &chart::THorizBarSeries::Info());
    };
    in_editor(lay_all);
    Press("Exchange variables");  // the bars stand again, side by side
    ends_at(Plot().LeftAxis(), 125);
    in_editor(lay_all);
  });
  WhileShown([&] {
    ends_at(Plot().LeftAxis(), 77);
    EXPECT_EQ(Plot().LeftAxis().Title().GetCaption(), "Row percent");
    EXPECT_TRUE(Plot().BottomAxis().GetAutomatic());
    EXPECT_TRUE(Plot().LeftAxis().Grid().GetVisible());
    in_editor([&] { chart::ChangeSeriesType<chart::TRadarSeries>(Plot().GetSeries(0)); });
    ends_at(Plot().LeftAxis(), 77);  // which its rings follow
  });
}

TEST_F(RowChart, BoxesStandAboveTheRowsThatTheyAreOf) {
  WhileShown([&] {
    const auto change = [&](const ClassInfo& type) {
      ChangeSeries(Plot(), [&] {
        for (chart::TChartSeries* series : SeriesOf<chart::TChartSeries>(Plot()))
          chart::ChangeSeriesType(series, &type);
      });
      return Plot().BottomAxis().Title().GetCaption();
    };
    EXPECT_EQ(change(chart::TBoxSeries::Info()), "Categories");
    EXPECT_EQ(change(chart::TBarSeries::Info()), "PLACE");
  });
}

TEST_F(RowChart, HasRightAxesAgainAfterPies) {
  const auto change = [&](const ClassInfo& type, size_t count = 2) {
    ChangeSeries(Plot(), [&] {
      std::vector<chart::TChartSeries*> first = Plot().SeriesList();
      first.resize(count);
      for (chart::TChartSeries* series : first) chart::ChangeSeriesType(series, &type);
    });
  };
  const auto expect_values_on = [&](chart::TChartAxis& axis) {
    EXPECT_EQ(axis.Title().GetCaption(), "Row percent");
    EXPECT_DOUBLE_EQ(axis.GetMaximum(), 77);
  };
  WhileShown([&] {
    change(chart::TPieSeries::Info());
    change(chart::THorizBarSeries::Info());
    expect_values_on(Plot().BottomAxis());
    change(chart::TPieSeries::Info(), 1);
    EXPECT_EQ(SeriesOf<chart::TPieSeries>(Plot()).size(), 2u) << "no bars below it";
    change(chart::TBarSeries::Info(), 1);
    EXPECT_EQ(SeriesOf<chart::TBarSeries>(Plot()).size(), 2u);
    expect_values_on(Plot().LeftAxis());
    ChangeSeries(Plot(), [&] {
      for (auto* bars : SeriesOf<chart::TBarSeries>(Plot())) bars->SetMultiBar(chart::TMultiBar::Stacked100);
    });
    change(chart::TPieSeries::Info());
    change(chart::TBarSeries::Info());
    expect_values_on(Plot().LeftAxis());
  });
}

TEST_F(RowChart, SaysThatStacksOfEqualHeightShowPercentages) {
  RowChartData counts = kData;
  counts.captions.percentages = false;
  testing::WhenModal([&](TForm& form) {
    const chart::TChartAxis& axis = Plot().LeftAxis();
    const std::string plain = axis.GetAxisValuesFormat(), title = axis.Title().GetCaption();
    ChangeSeries(Plot(), [&] {
      for (auto* bars : SeriesOf<chart::TBarSeries>(Plot())) bars->SetMultiBar(chart::TMultiBar::Stacked100);
    });
    EXPECT_EQ(axis.GetAxisValuesFormat(), plain + " %");
    EXPECT_EQ(axis.Title().GetCaption(), title + " (share of the stack)");
    EXPECT_EQ(std::pair(axis.GetMaximum(), axis.GetIncrement()), std::pair(100.0, 10.0));
    Press("Exchange variables");  // side by side again
    EXPECT_EQ(axis.GetAxisValuesFormat(), plain);
    EXPECT_EQ(axis.Title().GetCaption(), title);
    EXPECT_DOUBLE_EQ(axis.GetMaximum(), 77);
    form.Close();
  });
  window.Execute(counts);
}

TEST_F(RowChart, ItsLegendNamesWhatTheColoursStandFor) {
  const auto legend = [this] {
    Plot().CreateBitmapImage({0, 0, 600, 400});
    std::vector<std::string> texts;
    for (const auto& item : Plot().Legend().Items()) texts.push_back(item.text);
    return texts;
  };
  WhileShown([&] {
    EXPECT_THAT(legend(), ElementsAre("ANTS", "CARS"));
    for (chart::TChartSeries* bars : Plot().SeriesList()) bars->SetColorEachPoint(true);
    EXPECT_THAT(legend(), ElementsAre("Town", "Coast", "Village"));
    Plot().GetSeries(0)->SetColorEachPoint(false);
    Plot().GetSeries(1)->Free();
    EXPECT_THAT(legend(), ElementsAre("ANTS"));
    chart::ChangeSeriesType<chart::TPieSeries>(Plot().GetSeries(0));
    EXPECT_THAT(legend(), ElementsAre("Town", "Coast", "Village"));
  });
}

TEST_F(RowChart, HasItsOwnLookAgainAfterASavedMap) {
  const std::string file = folder.InFolder("map.QBX");
  TFileDialog::Answer = [&](TFileDialog&) { return file; };
  chart::TChart map(nullptr);
  map.SetAxisVisible(false);
  map.Legend().SetVisible(false);
  map.AddSeries(new chart::TPointSeries(&map));
  chart::SaveChartToFile(map, file);
  WhileShown([&] {
    Plot().Title().Font().SetHeight(-33);
    for (int times = 0; times < 2; ++times) Press("Open chart");
    EXPECT_FALSE(Plot().GetAxisVisible());
  });
  WhileShown([&] {
    EXPECT_TRUE(Plot().GetAxisVisible() && Plot().Legend().GetVisible());
    EXPECT_EQ(Plot().Title().Font().GetHeight(), -33);
    EXPECT_EQ(SeriesIn(Plot()).substr(0, 10), "bars ANTS:");
    chart::SaveChartToFile(Plot(), file);
    Press("Open chart");
    Plot().Title().Font().SetHeight(-22);
  });
  WhileShown([&] { EXPECT_EQ(Plot().Title().Font().GetHeight(), -22); });
}

TEST_F(RowChart, TheNextChartHasNoWordsOfTheLastOne) {
  const std::array titles{&Plot().SubTitle(), &Plot().SubFoot(), &Plot().Foot()};
  WhileShown([&] {
    for (chart::TChartTitle* title : titles) title->Text().SetTextStr("Women only");
    Plot().Foot().SetVisible(false);
  });
  WhileShown([&] {
    for (chart::TChartTitle* title : titles) EXPECT_EQ(title->Text().Joined(), "");
  });
  data.origin.filter = {true, "NOT EMPTY(TEXT)", "", ""};
  WhileShown([&] {
    EXPECT_EQ(Plot().Foot().Text().Joined(), "Filter: NOT EMPTY(TEXT)");
    EXPECT_TRUE(Plot().Foot().GetVisible());
  });
}

TEST_F(RowChart, LimitsAreTypedAndToldOnceWhenTheyAreLeftTheWrongWayRound) {
  FillChart(Plot(), kData);
  std::vector<std::string> told;
  Application().OnException = [&told](TObject*, const std::exception& error) {
    told.emplace_back(error.what());
    if (told.size() == 2) Application().Post(nullptr, [] { testing::PressKey(vkEscape); });
  };
  const ScopeExit done([] { Application().OnException = {}; });
  const auto limits = [this] { return std::pair(Plot().LeftAxis().GetMinimum(), Plot().LeftAxis().GetMaximum()); };
  const auto type = [](const std::string& text) {
    for (const char c : text) testing::TypeText(*Screen().ActiveControl(), std::string(1, c));
  };
  TChartOptions options(Plot(), ChartMode::Bars);
  auto& minimum = Find<TEdit>(options, "MinX");
  testing::WhenModal([&](TForm&) {
    minimum.SetFocus();
    minimum.SelectAll();
    type("2");
    testing::PressKey(vkTab);
    type("12");
    EXPECT_EQ(limits(), std::pair(2.0, 12.0));
    testing::PressKey(vkTab, {.shift = true});
    type("60");
    EXPECT_EQ(limits(), std::pair(2.0, 12.0));
    testing::PressKey(vkTab);
    EXPECT_THAT(told, ElementsAre());
    testing::PressKey(vkTab);
    EXPECT_THAT(told, ElementsAre("Axis Minimum Value must be <= Maximum"));
    testing::ProcessEvents();
    type("80");
    EXPECT_EQ(limits(), std::pair(60.0, 80.0));
    type("9");
    for (int i = 0; i < 3; ++i) testing::PressKey(vkBack);
    testing::PressKey(vkEscape);
  });
  options.ShowModal();
  EXPECT_EQ(told.size(), 2u) << "it stays open once, so that she can mend it";
  EXPECT_EQ(limits(), std::pair(2.0, 12.0)) << "as before the typing";
}

TEST_F(RowChart, OptionsReachTheChartAtOnce) {
  FillChart(Plot(), kData);
  Plot().LeftAxis().Title().SetCaption("Share\rof cases");
  TChartOptions options(Plot(), ChartMode::Bars);
  EXPECT_FALSE(Find<TOvcNotebook>(options, "Notebook").IsPageSelectable(3));
  EXPECT_EQ(Find<TMemo>(options, "LeftTitle").GetText(), "Share\r\nof cases");
  Find<TMemo>(options, "BottomTitle").SetText("Where\r\nthey live");
  EXPECT_EQ(Plot().BottomAxis().Title().GetCaption(), "Where\rthey live");

  Find<TEdit>(options, "MaxX").SetText("x");
  EXPECT_EQ(Plot().LeftAxis().GetMaximum(), 10000);
  Find<TEdit>(options, "MaxX").SetText("");
  EXPECT_EQ(Plot().LeftAxis().GetMaximum(), 0);

  Find<TRadioButton>(options, "Location_Left").SetChecked(true);
  EXPECT_EQ(Plot().Legend().GetAlignment(), chart::TLegendAlignment::Left);
  EXPECT_EQ(Plot().Legend().GetTopPos(), 10);
  Find<TSpinEdit>(options, "BarWidth").SetValue(33);
  EXPECT_EQ(SeriesOf<chart::TBarSeries>(Plot())[1]->GetBarWidthPercent(), 33);

  EmptyChart(Plot());
  TChartOptions without_series(Plot(), ChartMode::Bars);
  EXPECT_FALSE(Find<TSpinEdit>(without_series, "BarWidth").GetEnabled());
}

}  // namespace
}  // namespace quillbox::row_chart
