#include <set>

#include "charting/engine/all_types.h"
#include "charting/engine/tests/chart_fixture.h"
#include "platform/base/files.h"
#include "platform/ui/testing.h"

namespace quillbox::chart {
namespace {

// Some values that differ from the one that the property has.
std::vector<PropertyValue> OtherValues(const PropertyInfo& property, const PropertyValue& now) {
  std::vector<PropertyValue> values;
  if (const bool* flag = std::get_if<bool>(&now)) values = {!*flag};
  if (std::holds_alternative<std::string>(now)) values = {std::string("0.00 x")};
  if (const double* number = std::get_if<double>(&now))
    values = {std::isnan(*number) ? 2 : *number + 17, *number / 2 + 0.3};
  if (const auto* number = std::get_if<std::int64_t>(&now))
    values = {*number + 23, *number / 2, std::int64_t{clRed}};
  if (property.kind == PropertyKind::Enumeration) values.clear();
  for (std::int64_t i = std::ssize(property.names) - 1; i >= 0; --i) values.emplace_back(i);
  return values;
}

// A part is tried by the one property that every editor of it offers.
std::string PathToTry(TPersistent& object, const PropertyInfo& property) {
  if (property.kind != PropertyKind::Object) return property.name;
  const TPersistent& part = PartAt(object, property.name);
  if (dynamic_cast<const TChartGradient*>(&part) && dynamic_cast<TCustomBarSeries*>(&object))
    return "Gradient.StartColor";
  for (const char* name : {"Visible", "Color", "Width"})
    if (part.Class().Find(name)) return property.name + "." + name;
  return {};
}

// The names of the properties, from `first` down its descendants, that leave the picture as it is.
std::set<std::string> Idle(TChart& chart, TPersistent& object, const ClassInfo& first) {
  std::set<std::string> idle;
  for (const PropertyInfo* property : object.Class().AllProperties()) {
    const std::string path = PathToTry(object, *property);
    if (dynamic_cast<TChartAxis*>(&object) && (path.find("Automatic") == 0 || path.ends_with("imum"))) continue;
    if (path.empty() || first.Parent()->Find(property->name)) continue;
    const auto before = PixelsOf(chart);
    const PropertyValue now = GetPropertyAt(object, path);
    const std::vector<PropertyValue> others = OtherValues(*property, now);
    const bool acts = std::any_of(others.begin(), others.end(), [&](const PropertyValue& value) {
      SetPropertyAt(object, path, value);
      return PixelsOf(chart) != before;
    });
    SetPropertyAt(object, path, now);
    if (!acts) idle.insert(property->name);
  }
  return idle;
}

void Intersect(std::optional<std::set<std::string>>& all, const std::set<std::string>& now) {
  if (!all) all = now;
  std::erase_if(*all, [&now](const std::string& name) { return now.count(name) == 0; });
}

std::string Joined(const std::set<std::string>& names) {
  std::string text;
  for (const std::string& name : names) text += (text.empty() ? "" : " ") + name;
  return text;
}

TEST(Picture, EveryTypeHasItsOwn) {
  for (const bool solid : {false, true}) {
    std::set<std::vector<std::uint32_t>> pictures;
    for (const TPlotSeriesType& type : PlotSeriesTypes()) {
      TChart chart(nullptr);
      chart.Legend().SetVisible(false);
      chart.SetView3D(solid);
      AddGallerySeries(chart, type);
      EXPECT_TRUE(pictures.insert(PixelsOf(chart)).second) << type.description;
      EXPECT_TRUE(!type.series_class || !chart.GetSeries(0)->GetEditorClassName().empty()) << type.description;
    }
  }
}

// Turns on what some properties need before they can be seen.
void Dress(TChartSeries& series) {
  if (auto* area = dynamic_cast<TAreaSeries*>(&series)) area->SetUseYOrigin(true);
  if (auto* bars = dynamic_cast<TCustomBarSeries*>(&series)) bars->SetYOrigin(20);
  if (auto* shape = dynamic_cast<TChartShape*>(&series)) shape->Text().Add("Text");
  if (auto* bars = dynamic_cast<TImageBarSeries*>(&series)) bars->Image().Assign(NamedGlyph("chart"));
  if (auto* contour = dynamic_cast<TContourSeries*>(&series)) contour->SetYPositionLevel(false);
  if (dynamic_cast<TFastLineSeries*>(&series)) series.FillSampleValues(1000, 1);
  if (dynamic_cast<TColorGridSeries*>(&series)) series.XValues().SetValue(0, -7);
  if (auto* funnel = dynamic_cast<TFunnelSeries*>(&series)) funnel->SetDifferenceLimit(20);
}

// Each type is tried with the properties that its own class adds, in every variant, flat and solid.
TEST(Picture, ThePropertiesOfEachTypeChangeIt) {
  const std::map<std::string, std::string> without_effect_here = {
      {"Line", "ClickableLine"},        // for the mouse
      {"Contour", "AutomaticLevels"}};  // the levels stay until one is changed
  std::set<const ClassInfo*> tried{&TChartSeries::Info()};
  for (const TPlotSeriesType& type : PlotSeriesTypes()) {
    const ClassInfo* first = nullptr;
    for (const ClassInfo* info = type.series_class; info && tried.insert(info).second; info = info->Parent())
      first = info;
    std::optional<std::set<std::string>> idle;
    for (int view = 0, views = 2; first && view < views && !(idle && idle->empty()); ++view) {
      TChart chart(nullptr);
      chart.SetBounds(0, 0, 260, 200);
      chart.SetView3D(view % 2 == 1);
      AddGallerySeries(chart, type);
      std::vector<std::string> variants;
      chart.GetSeries(0)->AddGallerySubTypes(variants);
      views = 2 * static_cast<int>(variants.size());
      for (TChartSeries* series : chart.SeriesList()) series->GalleryHook(view / 2);
      Dress(*chart.SeriesList().back());
      Intersect(idle, Idle(chart, *chart.SeriesList().back(), *first));
    }
    const auto expected = without_effect_here.find(type.description);
    EXPECT_EQ(idle ? Joined(*idle) : "", expected == without_effect_here.end() ? "" : expected->second)
        << type.description;
  }
}

TEST(Picture, InheritedPropertiesChangeItToo) {
  const std::map<std::string, std::string> paths = {{"Pie", "Depth"},
                                                    {"Calendar", "Depth"},
                                                    {"Pyramid", "Depth"},
                                                    {"Surface", "Depth"},
                                                    {"Polar", "Pointer.Draw3D"},
                                                    {"Smith", "Pointer.Dark3D"},
                                                    {"Radar", "Pointer.InflateMargins"},
                                                    {"Bar", "SideMargins"},
                                                    {"Box Plot", "Pointer.InflateMargins"}};
  for (const TPlotSeriesType& type : PlotSeriesTypes()) {
    const auto found = paths.find(type.description);
    if (found == paths.end()) continue;
    TChart chart(nullptr);
    chart.SetView3D(true);
    AddGallerySeries(chart, type);
    TChartSeries& series = *chart.GetSeries(0);
    // Room for pointers stays while any series asks for it.
    for (int i = 1; found->second.ends_with("InflateMargins") && i < chart.GetSeriesCount(); ++i)
      SetPropertyAt(*chart.GetSeries(i), found->second, false);
    if (series.Class().Find("Pointer")) SetPropertyAt(series, "Pointer.Style", std::int64_t{psRectangle});
    const auto before = PixelsOf(chart);
    SetPropertyAt(series, found->second, found->second == "Depth" ? PropertyValue(std::int64_t{5}) : false);
    EXPECT_TRUE(PixelsOf(chart) != before) << type.description;
  }
}

TEST(Picture, ATurnedBoxShrinksOnlyToStayInside) {
  TChart chart(nullptr);
  AddSeriesOf<TBarSeries>(chart, {1, 2});
  chart.SetView3D(true);
  chart.SetChart3DPercent(100);
  TView3DOptions& view = chart.View3DOptions();
  view.SetOrthogonal(false);
  view.SetRotation(310);
  view.SetElevation(310);
  const Rect box = BoundsOf(chart.View().Outline()), room = chart.View().Plot().Grown(1);
  EXPECT_TRUE(box.top >= room.top && box.bottom <= room.bottom);
  view.SetRotation(345);
  view.SetElevation(355);
  const double scale = chart.View().Scale();
  view.SetElevation(350);
  EXPECT_EQ(chart.View().Scale(), scale);
}

TEST(Picture, ThePropertiesOfTheChartsPartsChangeIt) {
  for (const std::string part : {"LeftAxis", "Legend", "Title", "LeftWall", "View3DOptions"}) {
    std::optional<std::set<std::string>> idle;
    for (const int round : {0, 1, 2}) {
      const bool orthogonal = round == 1;
      TChart chart(nullptr);
      chart.SetMaxPointsPerPage(5);
      if (round == 2) chart.Legend().SetAlignment(TLegendAlignment::Bottom);
      AddGallerySeries(chart, PlotSeriesTypes()[1]);
      chart.SetView3D(true);
      chart.View3DOptions().SetOrthogonal(orthogonal);
      chart.View3DOptions().SetZoom(90);
      chart.Title().SetText("Title");
      chart.Title().SetTransparent(false);
      chart.LeftWall().SetSize(5);
      chart.LeftAxis().SetMinMax(3, 1003);
      chart.LeftAxis().Title().SetCaption("Words");
      chart.LeftAxis().SetTickInnerLength(3);
      chart.LeftAxis().SetRoundFirstLabel(orthogonal);
      for (TPlotCustomShape* shape : std::initializer_list<TPlotCustomShape*>{&chart.Title(), &chart.Legend()}) {
        shape->SetShadowSize(2);
        shape->SetBevel(bvRaised);
        shape->SetCustomPosition(orthogonal);
      }
      if (orthogonal) chart.Legend().SetLegendStyle(TLegendStyle::Values);
      TPersistent& object = PartAt(chart, part);
      const ClassInfo* first = &object.Class();
      while (first->Parent()->Parent()) first = first->Parent();
      Intersect(idle, Idle(chart, object, *first));
    }
    // These need dates, blanks in labels, crowded labels or logarithms: the tests of axes have them.
    for (const char* name :
         {"DateTimeFormat", "ExactDateTime", "LabelsMultiLine", "LabelsSeparation", "LogarithmicBase"})
      idle->erase(name);
    EXPECT_EQ(Joined(*idle), "") << part;
  }
}

TEST(Picture, OddValuesAndSizesStillGiveOne) {
  constexpr double kNan = std::numeric_limits<double>::quiet_NaN(),
                   kInfinity = std::numeric_limits<double>::infinity();
  const std::vector<std::vector<double>> cases = {
      {}, {5}, {0, 0, 0}, {kNan, 1, kInfinity, 2}, {1e300, -1e300, 1.7e308, -1.7e308}, {1e-320, 0}};
  int turn = 0;
  for (const TPlotSeriesType& type : PlotSeriesTypes())
    for (const std::vector<double>& values : cases) {
      if (!type.series_class) continue;
      TChart chart(nullptr);
      TChartSeries* series = CreateNewSeries(&chart, &chart, type.series_class);
      series->Clear();
      series->Marks().SetVisible(true);
      for (const double value : values) {
        for (TChartValueList* list : series->ValueLists()) list->PendingValue = value;
        series->AddXY(value, value);
      }
      chart.SetView3D(++turn % 5 > 1);
      chart.View3DOptions().SetOrthogonal(turn % 5 == 2);
      chart.View3DOptions().SetRotation(turn * 1'000'003);
      chart.Title().SetText("Title");
      chart.SetBounds(0, 0, 0, 0);
      EXPECT_TRUE(chart.ChartRect().Empty());
      EXPECT_NO_THROW(chart.CreateBitmapImage({0, 0, 3, 2}));
      chart.SetBounds(0, 0, 200, 150);
      const auto pixels = PixelsOf(chart);
      EXPECT_GT(std::set(pixels.begin(), pixels.end()).size(), 1u) << type.description;
    }
}

TEST(Picture, MarksLeaveTheLabelsOfTheAxesReadableAndStandBesideTheLegend) {
  TChart chart(nullptr);
  chart.SetBounds(0, 0, 600, 400);
  for (const double first : {50, 42, 38, 34, 33, 28, 26, 19}) AddSeriesOf<TLineSeries>(chart, {first, 40, 0, 99});
  chart.LeftAxis().SetMinMax(0, 110);
  chart.BottomAxis().SetMinMax(-0.1, 3.1);
  const int end_of_labels = chart.ChartRect().left - 8;
  const std::vector<std::uint32_t> without = PixelsOf(chart);
  for (TChartSeries* line : chart.SeriesList()) {
    line->SetValueFormat("0.0%");
    line->Marks().SetVisible(true);
  }
  const std::vector<std::uint32_t> with = PixelsOf(chart);
  int covered = 0;
  for (size_t i = 0; i < without.size(); ++i)
    covered += static_cast<int>(i % 600) < end_of_labels && without[i] != without[0] && with[i] != without[i];
  EXPECT_EQ(covered, 0);
  for (const TChartSeries* line : chart.SeriesList())
    EXPECT_FALSE(line->Marks().Positions().GetPosition(3)->Bounds().Overlaps(chart.Legend().Bounds()));
}

TEST(Picture, TheTitleOfATurnedAxisStandsBehindItsNames) {
  TChart chart(nullptr);
  chart.SetBounds(0, 0, 800, 500);
  auto* bars = AddSeriesOf<TBarSeries>(chart);
  bars->SetSeriesColor(clSilver);
  for (int i = 0; i < 8; ++i) bars->Add(1, "Newcastle under Lyme and Stoke " + IntToStr(i));
  chart.Legend().SetVisible(false);
  chart.SetView3D(true);
  chart.View3DOptions().SetOrthogonal(false);
  chart.View3DOptions().SetRotation(341);
  chart.View3DOptions().SetElevation(344);
  chart.View3DOptions().SetZoom(73);
  chart.View3DOptions().SetZoomText(false);
  TChartAxis& axis = chart.BottomAxis();
  axis.LabelsFont().SetColor(clRed);
  axis.Title().SetCaption("TOWN AND COUNTY");
  axis.Title().Font().SetColor(clBlue);
  const std::vector<std::uint32_t> pixels = PixelsOf(chart);
  int left = 800, right = 0, top = 500, covered = 0;
  const auto redness = [&](int x, int y) {
    const std::uint32_t pixel = pixels[y * 800 + x];
    return static_cast<int>(pixel >> 16 & 0xFF) - static_cast<int>(pixel & 0xFF);
  };
  for (int y = 0; y < 500; ++y)
    for (int x = 0; x < 800; ++x)
      if (redness(x, y) < -100) left = std::min(left, x), right = std::max(right, x), top = std::min(top, y);
  ASSERT_LT(left, right);
  for (int y = top; y < 500; ++y)
    for (int x = left; x <= right; ++x) covered += redness(x, y) > 50;
  EXPECT_EQ(covered, 0);
}

TEST(Picture, ALongLineKeepsItsPeaks) {
  TChart chart(nullptr);
  auto* line = AddSeriesOf<TLineSeries>(chart);
  for (int i = 0; i < 100'000; ++i) line->Add(i == 54'321 ? 10 : i % 2);
  EXPECT_EQ(chart.SeriesAt(line->XValueToPixel(54'321), line->YValueToPixel(9)).series, line);
  EXPECT_EQ(chart.SeriesAt(line->XValueToPixel(20'000), line->YValueToPixel(9)).series, nullptr);
}

TEST(Picture, NearerBarsHideFartherOnesFromEitherSide) {
  TChart chart(nullptr);
  auto* front = AddSeriesOf<TBarSeries>(chart, {10});
  auto* back = AddSeriesOf<TBarSeries>(chart, {10});
  front->SetMultiBar(TMultiBar::None);
  chart.SetView3D(true);
  chart.View3DOptions().SetOrthogonal(false);
  for (const auto& [rotation, nearer] : {std::pair{350, front}, {370, front}, {170, back}, {-170, back}}) {
    chart.View3DOptions().SetRotation(rotation);
    const TPoint middle = ToPixel(chart.View().Plot().Centre());
    EXPECT_EQ(chart.SeriesAt(middle.x, middle.y).series, nearer) << rotation;
  }
}

TEST(Picture, WhatIsDrawnBeforeTheSeriesLiesBehindThem) {
  TChart chart(nullptr);
  auto* bars = AddSeriesOf<TBarSeries>(chart, {5, 1});
  const auto plain = PixelsOf(chart);
  chart.OnBeforeDrawSeries = [&chart](TObject*) {
    chart.Canvas().Brush().SetColor(clYellow);
    chart.Canvas().FillRect(chart.ChartRect());
  };
  const auto filled = PixelsOf(chart);
  const auto at = [&](double value, int bar) {
    return bars->YValueToPixel(value) * chart.GetWidth() + bars->XValueToPixel(bar);
  };
  EXPECT_EQ(filled[at(2, 0)], plain[at(2, 0)]);
  EXPECT_EQ(filled[at(3.3, 1)], 0xFFFFFF00u);
}

TEST(Picture, NoHistogramHidesAnother) {
  TChart chart(nullptr);
  chart.Legend().SetVisible(false);
  auto* low = AddSeriesOf<THistogramSeries>(chart, {5, 6});
  AddSeriesOf<THistogramSeries>(chart, {10, 12});
  const auto before = PixelsOf(chart);
  low->SetSeriesColor(clRed);
  EXPECT_NE(PixelsOf(chart), before);
}

TEST(Picture, ALegendStaysInsideAndCountsWhatDoesNotFit) {
  for (const TLegendAlignment side : {TLegendAlignment::Right, TLegendAlignment::Bottom}) {
    TChart chart(nullptr);
    for (int i = 0; i < 90; ++i) AddSeriesOf<TBarSeries>(chart, {1})->SetTitle("Keyword " + std::to_string(i));
    chart.Legend().SetAlignment(side);
    chart.EnsureLayout();
    const TRect bounds = ToPixels(chart.Legend().Bounds());
    EXPECT_EQ(bounds.Intersected(chart.ClientRect()), bounds);
    EXPECT_TRUE(bounds.Intersected(chart.ChartRect()).Empty());
    const auto& items = chart.Legend().Items();
    EXPECT_EQ(items.back().text, std::to_string(91 - items.size()) + " more");
  }
}

TEST(Picture, SeveralPiesOrPyramidsAreNamedAndShareALegendOfSlices) {
  for (const TSeriesClass type : {&TPieSeries::Info(), &TPyramidSeries::Info()}) {
    TChart chart(nullptr);
    for (int i = 0; i < 2; ++i) {
      TChartSeries* series = CreateNewSeries(&chart, &chart, type);
      for (const double value : {1, 2, 3}) series->Add(value);
    }
    const auto before = PixelsOf(chart);
    EXPECT_EQ(chart.Legend().Items().size(), 3u) << type->Name();
    chart.GetSeries(0)->SetTitle("Women");
    EXPECT_TRUE(PixelsOf(chart) != before) << type->Name();
  }
}

TEST(Picture, IsTheSameInBitmapAndRecordedFiles) {
  TChart chart(nullptr);
  auto* bars = AddSeriesOf<TBarSeries>(chart, {3, 8});
  const TPoint in_bar{bars->XValueToPixel(1), bars->YValueToPixel(4)};
  const std::string file = TempFileName("chart", ".bin");
  for (const int format : {0, 1, 2}) {
    format == 0 ? chart.SaveToBitmapFile(file) : chart.SaveToMetafile(file, format == 1);
    TPicture picture;
    picture.LoadFromFile(file);
    TBitmap shown(chart.GetWidth(), chart.GetHeight());
    shown.Canvas().StretchDraw(chart.ClientRect(), *picture.GetGraphic());
    EXPECT_EQ(shown.Canvas().GetPixel(in_bar.x, in_bar.y), bars->GetSeriesColor()) << format;
  }
}

// What lies behind a chart on the screen is white on paper, in files and on the clipboard,
// unless somebody chose it.
TEST(Picture, HasAWhiteGroundUnlessOneWasChosen) {
  TChart chart(nullptr);
  AddSeriesOf<TPointSeries>(chart, {3, 8, 5});
  chart.SetView3D(false);
  const TRect plot = ToPixels(chart.View().Plot());
  const TPoint places[] = {{2, 2}, {plot.left + 3, plot.top + 3}};
  const std::string file = TempFileName("ground", ".emf");
  const auto loaded = [&] {
    TPicture picture;
    picture.LoadFromFile(file);
    TBitmap shown(chart.GetWidth(), chart.GetHeight());
    shown.Fill(clBlack);
    shown.Canvas().StretchDraw(chart.ClientRect(), *picture.GetGraphic());
    return shown;
  };
  const auto expect = [&](const TBitmap& picture, TColor panel, TColor behind_points, const char* where) {
    TBitmap copy = picture;
    EXPECT_EQ(copy.Canvas().GetPixel(places[0].x, places[0].y), ColorToRGB(panel)) << where;
    EXPECT_EQ(copy.Canvas().GetPixel(places[1].x, places[1].y), ColorToRGB(behind_points)) << where;
  };
  for (const auto& [panel, behind_points, white] : {std::tuple(clBtnFace, kConceptMapGround, true),
                                                    {kCorrespondenceMapGround, kCorrespondenceMapGround, true},
                                                    {clYellow, clAqua, false}}) {
    chart.SetColor(panel);
    chart.SetBackColor(behind_points);
    const TColor around = white ? clWhite : panel, behind = white ? clWhite : behind_points;
    expect(*chart.CreateBitmapImage(chart.ClientRect()), around, behind, "bitmap");
    for (const bool enhanced : {true, false}) {
      chart.SaveToMetafile(file, enhanced);
      expect(loaded(), around, behind, enhanced ? "EMF" : "WMF");
    }
    expect(testing::GrabImage(chart), panel, behind_points, "screen");
  }
}

// On paper and in fine pictures a hatch is as wide as it is on the screen.
TEST(Picture, AHatchGrowsWithThePicture) {
  constexpr int kScale = 5, kSide = 80, kSpacing = 8;
  for (const auto& [hatch, lines] : {std::pair(bsVertical, kSide / kSpacing),
                                     {bsHorizontal, 0},
                                     {bsCross, kSide / kSpacing},
                                     {bsFDiagonal, kSide / kSpacing},
                                     {bsDiagCross, 2 * kSide / kSpacing}}) {
    Fill fill(clWhite);
    fill.hatch = hatch;
    fill.hatch_color = clBlack;
    TBitmap bitmap(kScale * kSide, kScale * kSide);
    bitmap.Canvas().SetScale(kScale, kScale);
    Painter(bitmap.Canvas()).Rectangle({0, 0, kSide, kSide}, fill, {});
    int found = 0, row = kScale * kSide / 2 - kScale * 2;
    for (int x = 1; x < bitmap.GetWidth(); ++x)
      found += (bitmap.ScanLine(row)[x] & 0xFF) < 128 && (bitmap.ScanLine(row)[x - 1] & 0xFF) >= 128;
    EXPECT_NEAR(found, lines, 1) << hatch;
  }
}

}  // namespace
}  // namespace quillbox::chart
