#include "charting/engine/registry/registry.h"

#include "charting/engine/all_types.h"
#include "charting/engine/core/formats.h"
#include "charting/engine/file/chart_file.h"

namespace quillbox::chart {
namespace {

constexpr char kFinancial[] = "Financial", kStats[] = "Stats", kExtended[] = "Extended", kThreeD[] = "3D",
               kOther[] = "Other";

template <class T>
TPlotSeriesType Series(const char* description, const char* page, int gallery_series = 1) {
  RegisterClass<T>();
  return {&T::Info(), nullptr, description, page, gallery_series};
}

template <class T>
TPlotSeriesType Function(const char* description) {
  RegisterClass<T>();
  return {nullptr, &T::Info(), description, PlotConst::kStandardPage, 2};
}

template <class T>
TPlotToolType Tool(const char* description, const char* glyph) {
  RegisterClass<T>();
  return {&T::Info(), description, glyph};
}

const TPlotSeriesType* FindType(const ClassInfo& wanted) {
  for (const ClassInfo* info = &wanted; info; info = info->Parent())
    for (const TPlotSeriesType& type : PlotSeriesTypes())
      if (type.series_class == info || type.function_class == info) return &type;
  return nullptr;
}

void DrawSeriesIcon(const TPlotSeriesType& type, TBitmap& bitmap) {
  constexpr int kSize = 24, kDrawnAt = 72;
  TChart chart(nullptr);
  chart.SetAxisVisible(false);
  chart.SetView3DWalls(false);
  chart.Legend().SetVisible(false);
  AddGallerySeries(chart, type);
  for (TChartSeries* series : chart.SeriesList()) {
    if (auto* polar = dynamic_cast<TCustomPolarSeries*>(series)) polar->SetCircleLabels(false);
    if (auto* smith = dynamic_cast<TSmithSeries*>(series)) smith->SetCLabels(false);
    if (auto* line = dynamic_cast<TLineSeries*>(series)) line->LinePen().SetWidth(5);
  }
  bitmap = TBitmap(kSize, kSize);
  bitmap.Fill(clNone);
  chart.SetColor(clNone);
  chart.DrawStretched(bitmap.Canvas(), {0, 0, kSize, kSize}, {kDrawnAt, kDrawnAt});
}

}  // namespace

const TPlotSeriesTypes& PlotSeriesTypes() {
  using PlotConst::kStandardPage;
  static const TPlotSeriesTypes types = {
      Series<TLineSeries>("Line", kStandardPage, 2),
      Series<TBarSeries>("Bar", kStandardPage, 2),
      Series<THorizBarSeries>("Horiz. Bar", kStandardPage, 2),
      Series<TAreaSeries>("Area", kStandardPage, 2),
      Series<TPointSeries>("Point", kStandardPage, 2),
      Series<TPieSeries>("Pie", kStandardPage),
      Series<TFastLineSeries>("Fast Line", kStandardPage, 2),
      Series<THorizLineSeries>("Horiz. Line", kStandardPage, 2),
      Series<TChartShape>("Shape", kStandardPage, 2),
      Series<TGanttSeries>("Gantt", kStandardPage),
      Series<TArrowSeries>("Arrow", kStandardPage),
      Series<TBubbleSeries>("Bubble", kStandardPage),
      Series<THistogramSeries>("Histogram", kStats),
      Series<TBoxSeries>("Box Plot", kStats, 3),
      Series<THorizBoxSeries>("Horiz. Box Plot", kStats, 2),
      Series<TErrorBarSeries>("Error Bar", kStats),
      Series<TErrorSeries>("Error", kStats),
      Series<THighLowSeries>("High-Low", kStats),
      Series<TColorGridSeries>("Color Grid", kStats),
      Series<TFunnelSeries>("Funnel", kStats),
      Series<TPoint3DSeries>("Point 3D", kThreeD),
      Series<TSurfaceSeries>("Surface", kThreeD),
      Series<TContourSeries>("Contour", kThreeD),
      Series<TWaterFallSeries>("Waterfall", kThreeD),
      Series<TTriSurfaceSeries>("Triangle Surface", kThreeD),
      Series<TDonutSeries>("Donut", kExtended),
      Series<TPolarSeries>("Polar", kExtended),
      Series<TRadarSeries>("Radar", kExtended, 2),
      Series<TBezierSeries>("Bezier", kExtended, 2),
      Series<TPyramidSeries>("Pyramid", kExtended),
      Series<TSmithSeries>("Smith", kExtended),
      Series<TCandleSeries>("Candle", kFinancial),
      Series<TBigCandleSeries>("Big Candle", kFinancial),
      Series<TOHLCSeries>("Price Range", kFinancial),
      Series<TVolumeSeries>("Volume", kFinancial),
      Series<TBar3DSeries>("Bar 3D", kOther),
      Series<TBarJoinSeries>("Bar Join", kOther),
      Series<TImageBarSeries>("Image Bar", kOther),
      Series<TImagePointSeries>("Image Point", kOther),
      Series<TDeltaPointSeries>("Delta Point", kOther),
      Series<TMyPointSeries>("Line Point", kOther),
      Series<TWindRoseSeries>("Wind Rose", kOther),
      Series<TClockSeries>("Clock", kOther),
      Series<TCalendarSeries>("Calendar", kOther),
      Function<TAddFunction>("Add"),
      Function<TSubtractFunction>("Subtract"),
      Function<TAverageFunction>("Average"),
      Function<TLowFunction>("Low"),
      Function<THighFunction>("High"),
      Function<TCountFunction>("Count"),
      Function<TMovingAverageFunction>("Moving Average"),
  };
  return types;
}

const TPlotToolTypes& PlotToolTypes() {
  static const TPlotToolTypes types({
      Tool<TCursorTool>("Cursor", "add"),
      Tool<TDragMarksTool>("Drag Marks", "words"),
      Tool<TAxisArrowTool>("Axis Arrows", "right"),
      Tool<TColorLineTool>("Color Line", "remove"),
      Tool<TColorBandTool>("Color Band", "columns"),
      Tool<TDrawLineTool>("Draw Line", "edit"),
      Tool<TChartImageTool>("Image", "chart"),
      Tool<TMarksTipTool>("Mark Tips", "info"),
      Tool<TNearestTool>("Nearest Point", "find"),
      Tool<TRotateTool>("Rotate", "refresh"),
      Tool<TAnnotationTool>("Annotation", "note"),
      Tool<TPageNumTool>("Page Number", "book"),
  });
  return types;
}

void RegisterChartClasses() {
  PlotSeriesTypes();
  PlotToolTypes();
  RegisterClass<TChart>();
  RegisterClass<TChartChart>();
  RegisterClass<TODBCChart>();
}

std::string GetSeriesTypeDescription(const TChartSeries& series) {
  const TPlotSeriesType* type = FindType(series.GetFunction() ? series.GetFunction()->Class() : series.Class());
  return type ? type->description : series.ClassName();
}

void AddGallerySeries(TCustomChart& chart, const TPlotSeriesType& type, bool enabled) {
  const TSeriesClass series_class = type.series_class ? type.series_class : &TLineSeries::Info();
  for (int i = 0; i < std::max(1, type.gallery_series); ++i)
    CreateNewSeries(&chart, &chart, series_class)->PrepareForGallery(enabled);
  if (!type.function_class) return;
  const std::vector<TChartSeries*> sources = chart.SeriesList();
  TChartSeries* result = CreateNewSeries(&chart, &chart, series_class, type.function_class);
  result->SetDataSources(sources);
  static_cast<TLineSeries*>(result)->LinePen().SetWidth(4);
}

const TPlotToolType* TPlotToolTypes::Find(const ClassInfo& tool_class) const {
  for (const ClassInfo* info = &tool_class; info; info = info->Parent())
    for (const TPlotToolType& type : types_)
      if (type.tool_class == info) return &type;
  return nullptr;
}

std::string TPlotCustomTool::Description() const {
  const TPlotToolType* type = PlotToolTypes().Find(Class());
  return type ? type->description : ClassName();
}

TPlotCustomTool* CreateNewTool(TComponent* owner, TCustomChart* chart, TToolClass tool_class) {
  RegisterChartClasses();
  auto* tool = static_cast<TPlotCustomTool*>(CreateByName(tool_class->Name(), TPlotCustomTool::Info(), owner));
  tool->SetName(MakeUniqueComponentName(owner, "ChartTool"));
  tool->SetParentChart(chart);
  return tool;
}

void LoadSeriesClassBitmap(const ClassInfo& series_or_tool_class, TBitmap& bitmap) {
  if (const TPlotToolType* tool = PlotToolTypes().Find(series_or_tool_class))
    bitmap = NamedGlyph(tool->glyph);
  else if (const TPlotSeriesType* type = FindType(series_or_tool_class))
    DrawSeriesIcon(*type, bitmap);
  else
    bitmap = NamedGlyph("chart");
}

}  // namespace quillbox::chart
