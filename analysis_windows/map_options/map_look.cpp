#include "analysis_windows/map_options/map_look.h"

#include <algorithm>

#include "analysis_windows/map_options/font_strings.h"
#include "charting/engine/chart.h"
#include "workbench/settings.h"

namespace quillbox::maps {

namespace {

using namespace chart;

// By name: the chart's own list has a star between the diagonal cross and the diamond.
constexpr std::array<TSeriesPointerStyle, kPointStyleNames.size()> kPointStyles = {
    psRectangle, psCircle, psTriangle, psDownTriangle, psCross, psDiagCross, psDiamond, psSmallDot};

void ApplyToPoints(const MapLook& look, TPointSeries& series) {
  constexpr double kDepthOfSize = 0.6;
  TSeriesMarks& marks = series.Marks();
  marks.SetTransparent(look.marks_transparent);
  marks.SetBackColor(look.marks_color);
  marks.Frame().SetVisible(look.marks_frame);
  StringToFont(look.marks_font, marks.Font());
  marks.SetArrowLength(look.marks_gap);
  marks.SetClip(look.walls_visible);

  TSeriesPointer& pointer = series.Pointer();
  pointer.SetVisible(look.points_visible);
  if (look.point_style >= 0) pointer.SetStyle(kPointStyles.at(look.point_style));
  pointer.SetHorizSize(look.point_size);
  pointer.SetVertSize(look.point_size);
  if (auto* in_space = dynamic_cast<TPoint3DSeries*>(&series)) {
    pointer.SetDark3D(look.points_shaded);
    in_space->SetDepthSize(static_cast<double>(Round(look.point_size * kDepthOfSize)));
  }
}

void ApplyToWalls(const MapLook& look, TChart& chart) {
  constexpr int kWallSize = 10;
  chart.SetColor(look.background);
  chart.SetView3DWalls(look.walls_visible);
  chart.BackWall().Pen().SetVisible(look.walls_visible);
  chart.SetClipPoints(look.walls_visible);
  for (TChartWall* wall : {&chart.BackWall(), &chart.LeftWall(), &chart.BottomWall()}) {
    wall->Brush().SetStyle(look.walls_transparent || !look.walls_visible ? bsClear : bsSolid);
    wall->SetSize(look.walls_transparent ? 0 : kWallSize);
    wall->SetDark3D(look.walls_shaded);
  }
}

}  // namespace

TPointSeries& PointsOf(TChart& chart) {
  auto* points = chart.GetSeriesCount() > 0 ? dynamic_cast<TPointSeries*>(chart.GetSeries(0)) : nullptr;
  if (!points) throw Exception("This map no longer has a series of points.");
  return *points;
}

std::string TitleOf(TChart& chart) {
  const std::string title = chart.Title().Text().GetTextStr();
  return title.substr(0, title.find_last_not_of("\r\n") + 1);
}

MapLook LookOf(TChart& chart) {
  TSeriesMarks& marks = PointsOf(chart).Marks();
  TSeriesPointer& pointer = PointsOf(chart).Pointer();
  const auto style = std::find(kPointStyles.begin(), kPointStyles.end(), pointer.GetStyle());
  return {.marks_transparent = marks.GetTransparent(),
          .marks_color = marks.GetBackColor(),
          .marks_frame = marks.Frame().GetVisible(),
          .marks_gap = marks.GetArrowLength(),
          .points_visible = pointer.GetVisible(),
          .point_style = style == kPointStyles.end() ? -1 : static_cast<int>(style - kPointStyles.begin()),
          .points_shaded = pointer.GetDark3D(),
          .point_size = pointer.GetHorizSize(),
          .background = chart.GetColor(),
          .walls_visible = chart.GetView3DWalls(),
          .walls_transparent = chart.BackWall().Brush().GetStyle() == bsClear,
          .walls_shaded = chart.BackWall().GetDark3D(),
          .title_visible = chart.Title().GetVisible(),
          .title = TitleOf(chart),
          .title_font = FontToString(chart.Title().Font()),
          .marks_font = FontToString(marks.Font())};
}

void ApplyLook(const MapLook& look, TChart& chart) {
  ApplyToPoints(look, PointsOf(chart));
  ApplyToWalls(look, chart);
  chart.Title().SetVisible(look.title_visible);
  StringToFont(look.title_font, chart.Title().Font());
  chart.Title().SetText(look.title);
}

void ApplyStoredChartSettings(TChart& chart) {
  const TIniFile file(workbench::ProgramIniPath());
  if (file.SectionExists(chart.GetName())) ApplyLook(ReadLook(file, chart.GetName(), LookOf(chart)), chart);
}

}  // namespace quillbox::maps
