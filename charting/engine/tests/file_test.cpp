#include "charting/engine/all_types.h"
#include "charting/engine/file/series_data.h"
#include "charting/engine/tests/chart_fixture.h"

namespace quillbox::chart {
namespace {

using namespace std::string_literals;

std::string Saved(TChart& chart, bool with_data = true) {
  TMemoryStream stream;
  SaveChartToStream(chart, stream, with_data);
  return std::string(stream.Text());
}

void Load(TChart& chart, const std::string& file, const TChartReadError& on_error = {}) {
  TMemoryStream stream(file);
  LoadChartFromStream(chart, stream, on_error);
}

std::string ErrorOf(TChart& chart, const std::string& file) {
  try {
    Load(chart, file);
  } catch (const Exception& error) {
    return error.Message();
  }
  return {};
}

std::string Replaced(std::string text, const std::string& old, const std::string& now) {
  return text.replace(text.find(old), old.size(), now);
}

TEST(ChartFile, WritesItsBytesAsTheyAreLaidDown) {
  TChart chart(nullptr);
  auto* line = AddSeriesOf<TLineSeries>(chart);
  line->Add(1.5, "a");
  line->Add(2);
  EXPECT_TRUE(Saved(chart).starts_with("\x60\x30\x00\x01TPF0\x06TChart\x00"s));
  EXPECT_EQ(Saved(chart), Saved(chart, false) +
                              "\x04\x02\0\0\0"
                              "\0\0\0\0\0\0\xF8\x3F\x01"
                              "a"
                              "\0\0\0\0\0\0\0\x40\0"s);
  line->Marks().Positions().SetPosition(1, {{1, 2}, false, {3, 4}, true, 15, {5, 6}, 40});
  EXPECT_TRUE(Saved(chart).ends_with("\1\0\0\0\2\0\0\0\0\3\0\0\0\4\0\0\0\1\x0F\0\0\0\5\0\0\0\6\0\0\0\x28\0\0\0"s));
  EXPECT_EQ(EnsureChartFileExtension("dir.v1/map"), "dir.v1/map.qbx");
  EXPECT_EQ(EnsureChartFileExtension("map.QBX"), "map.QBX");
}

TEST(ChartFile, HasTheSameLettersInAStudyOfAnotherCodePage) {
  TChart chart(nullptr), opened(nullptr);
  AddSeriesOf<TLineSeries>(chart)->Add(1,
                                       "S\xFC"
                                       "d \x96 \xB5");
  chart.GetSeries(0)->SetTitle("\xB5\x97");
  const std::string file = Saved(chart);
  const ScopeExit back([] { SetProcessCodePage(CodePage::Windows1252); });
  SetProcessCodePage(CodePage::Windows1250);
  Load(opened, file);
  EXPECT_EQ(opened.GetSeries(0)->GetPointLabel(0), Utf8ToAnsi("Süd – µ"));
  EXPECT_EQ(opened.GetSeries(0)->GetTitle(), Utf8ToAnsi("µ—"));
  SetProcessCodePage(CodePage::Windows1251);  // which has neither an umlaut nor a place for it
  Load(opened, file);
  EXPECT_EQ(opened.GetSeries(0)->GetPointLabel(0), Utf8ToAnsi("Sud – µ"));
}

TEST(ChartFile, KeepsLevelBarsNullPointsAndWhatOnlyLatePointsHave) {
  TChart chart(nullptr), loaded(nullptr);
  auto* bars = AddSeriesOf<THorizBarSeries>(chart, {7, 9});
  EXPECT_EQ(GetSeriesDataFlags(*bars), 0u);
  for (int i = 2; i < 10'005; ++i) bars->Add(1);
  bars->AddNull(std::string(300, 'x'));
  Load(loaded, Saved(chart));
  TChartSeries& back = *loaded.GetSeries(0);
  EXPECT_EQ(back.XValues().Values(), bars->XValues().Values());
  EXPECT_EQ(back.YValues().Values(), bars->YValues().Values());
  EXPECT_TRUE(back.IsNullPoint(10'005));
  EXPECT_EQ(back.GetPointLabel(10'005), std::string(255, 'x'));
  back.SetSeriesColor(clRed);
  EXPECT_EQ(back.GetValueColor(0), clRed);
  Load(loaded, Saved(chart, false));
  EXPECT_EQ(loaded.GetSeries(0)->GetCount(), 0);
}

TEST(ChartFile, EveryTypeComesBackWithTheSamePixels) {
  TChart loaded(nullptr);  // used again and again: nothing of the last chart may stay
  bool solid = false;
  for (const TPlotSeriesType& type : PlotSeriesTypes()) {
    TChart chart(nullptr);
    AddGallerySeries(chart, type);
    chart.SetView3D(solid = !solid);
    chart.View3DOptions().SetOrthogonal(type.description.size() % 2 == 0);
    if (solid) chart.Title().SetText(type.description);
    std::vector<std::string> variants;
    chart.GetSeries(0)->AddGallerySubTypes(variants);
    for (int variant = 0; variant < std::ssize(variants); ++variant) chart.GetSeries(0)->GalleryHook(variant);
    Load(loaded, Saved(chart));
    EXPECT_TRUE(PixelsOf(loaded) == PixelsOf(chart)) << type.description;
  }
}

TEST(ChartFile, APenWithoutAColourHasThatOfItsSeries) {
  for (const TPlotSeriesType& type : PlotSeriesTypes()) {
    TChart chart(nullptr), loaded(nullptr);
    AddGallerySeries(chart, type);
    chart.GetSeries(0)->SetSeriesColor(clRed);
    std::string file = Saved(chart);
    for (const std::string& color : {"\x09Pen.Color"s, "\x0DLinePen.Color"s,
                                     "\x0E"
                                     "ErrorPen.Color"s})
      if (const size_t at = file.find(color); at != std::string::npos) file[at + color.size() - 1] = '?';
    Load(loaded, file, [](const std::string&) { return true; });
    EXPECT_TRUE(PixelsOf(loaded) == PixelsOf(chart)) << type.description;
  }
}

TEST(ChartFile, KeepsAxesToolsFunctionsAndSeriesOfOtherOwners) {
  TComponent window;
  TChart chart(nullptr), loaded(nullptr);
  TChartSeries* average = CreateNewSeries(&chart, &chart, &TLineSeries::Info(), &TAverageFunction::Info());
  TChartSeries* bars = CreateNewSeries(&window, &chart, &TBarSeries::Info());
  bars->FillSampleValues(6, 1);
  average->SetDataSource(bars);
  bars->SetCustomVertAxis(chart.CustomAxes().Add());
  chart.CustomAxes().Items(0)->SetOtherSide(true);
  chart.LeftAxis().SetMinMax(-20, -10);
  chart.SetMaxPointsPerPage(4);
  chart.SetPage(2);
  chart.PrintMargins = {1, 2, 3, 4};
  for (const TPlotToolType& type : PlotToolTypes()) {
    TPlotCustomTool* tool = CreateNewTool(&window, &chart, type.tool_class);
    if (auto* on_axis = dynamic_cast<TPlotCustomToolAxis*>(tool)) on_axis->SetAxis(chart.CustomAxes().Items(0));
    if (auto* on_series = dynamic_cast<TPlotCustomToolSeries*>(tool)) on_series->SetSeries(bars);
    if (auto* lines = dynamic_cast<TDrawLineTool*>(tool)) lines->AddLine({{4, 5}, {5, 30}});
  }
  const TRef<TPlotCustomTool> own = CreateNewTool(&loaded, &loaded, &TCursorTool::Info());
  TPlotCustomTool* foreign = CreateNewTool(&window, &loaded, &TCursorTool::Info());
  Load(loaded, Saved(chart));
  EXPECT_TRUE(PixelsOf(loaded) == PixelsOf(chart));
  EXPECT_TRUE(!own && !foreign->GetParentChart());
  EXPECT_EQ(loaded.PrintMargins, chart.PrintMargins);
  EXPECT_EQ(static_cast<TCursorTool*>(loaded.Tools().Items(0))->GetSeries(), loaded.GetSeries(1));
  loaded.GetSeries(1)->Clear();
  loaded.GetSeries(1)->Add(42);
  EXPECT_EQ(loaded.GetSeries(0)->YValues().Values(), std::vector<double>{42});
}

TEST(ChartFile, KeepsWhatIsSeeThroughInPictures) {
  TBitmap dots(8, 8);
  dots.Fill(clNone);
  dots.Canvas().Brush().SetColor(clRed);
  dots.Canvas().FillRect({2, 2, 5, 5});
  TChart chart(nullptr), loaded(nullptr);
  chart.SetColor(clAqua);
  chart.BackImage().Assign(dots);
  AddSeriesOf<TBarSeries>(chart, {3, 4})->Brush().Image().Assign(dots);
  Load(loaded, Saved(chart));
  EXPECT_TRUE(PixelsOf(loaded) == PixelsOf(chart));
}

TEST(ChartFile, ADamagedFileLeavesTheChartAsItWas) {
  TChart source(nullptr), chart(nullptr);
  AddSeriesOf<TPieSeries>(source, {1, 2, 3});
  AddSeriesOf<TBarSeries>(chart, {4, 5});
  const std::string file = Saved(source);
  const size_t data = Saved(source, false).size();
  const auto before = PixelsOf(chart);
  EXPECT_EQ(ErrorOf(chart, ""), "Empty *.qbx file");
  EXPECT_EQ(ErrorOf(chart, "\x61" + file.substr(1)), "Wrong *.qbx file format");
  for (const size_t length : {size_t{3}, size_t{9}, data / 2, data - 1, data + 2, file.size() - 1})
    EXPECT_NE(ErrorOf(chart, file.substr(0, length)), "") << length;
  for (const std::string& count : {"\xFF\xFF\xFF\x7F"s, "\xFF\xFF\xFF\xFF"s})
    EXPECT_NE(ErrorOf(chart, std::string(file).replace(data + 1, 4, count)), "");
  EXPECT_TRUE(PixelsOf(chart) == before && chart.AutoRepaint);
  EXPECT_EQ(ErrorOf(chart, std::string(file).replace(2, 2, "\x07\x09")), "");
}

TEST(ChartFile, PassesOverWhatItDoesNotKnowAndMakesOnlySeriesAndTools) {
  TChart source(nullptr), chart(nullptr);
  AddSeriesOf<TPieSeries>(source);
  const std::string file =
      Replaced(Replaced(Saved(source, false), "TPieSeries", "TODBCChart"), "ClipPoints", "ClipPaints");
  std::vector<std::string> errors;
  Load(chart, file, [&](const std::string& message) {
    errors.push_back(message);
    return true;
  });
  EXPECT_EQ(errors, (std::vector<std::string>{"Property ClipPaints does not exist", "Class TODBCChart not found"}));
  EXPECT_EQ(chart.GetSeriesCount() + chart.ComponentCount(), 0);
  EXPECT_THROW(Load(chart, file, [](const std::string&) { return false; }), EReadError);
}

}  // namespace
}  // namespace quillbox::chart
