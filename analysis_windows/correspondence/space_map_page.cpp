#include "analysis_windows/correspondence/space_map_page.h"

namespace quillbox::correspondence {
namespace {

using Coordinates = Correspondence::Coordinates;

enum ButtonGroup { kMouseGroup = 1, kWallsGroup, kAnimateGroup };

chart::TPoint3DSeries* AddSeries(chart::TChart& chart, const char* name, bool joined) {
  auto* series = new chart::TPoint3DSeries(&chart);
  series->SetName(name);
  series->Pointer().SetVisible(false);
  series->LinePen().SetVisible(joined);
  series->XValues().SetOrder(chart::TChartListOrder::None);
  chart.AddSeries(series);
  return series;
}

// In whole hundredths. The series may have become one without depth.
void Fill(chart::TChartSeries* series, const std::vector<MapPoint>& points) {
  if (!series) return;
  const chart::TChartSeries::Update update(*series);
  series->Clear();
  for (const MapPoint& point : points) {
    const auto hundredths = [&point](int axis) { return std::nearbyint(100 * point.place[axis]); };
    if (series->HasZValues()) series->ValueLists().GetValueList(2).PendingValue = hundredths(2);
    series->AddXY(hundredths(0), hundredths(1), point.label, clRed);
  }
}

// The box around the origin and some points.
struct Bounds {
  void Add(const Coordinates& point) {
    for (size_t axis = 0; axis < point.size(); ++axis) {
      least[axis] = std::min(least[axis], point[axis]);
      most[axis] = std::max(most[axis], point[axis]);
    }
  }
  Coordinates least{}, most{};
};

// One line that runs along each axis in turn and comes back to the origin in between. The longer end has the name.
std::vector<MapPoint> AxisLines(const Bounds& bounds, const std::vector<std::string>& names) {
  std::vector<MapPoint> line;
  for (size_t axis = 0; axis < bounds.least.size(); ++axis) {
    if (axis > 0) line.push_back({{}, " "});
    const double least = bounds.least[axis], most = bounds.most[axis];
    const bool named_at_most = most >= -least;
    line.push_back({{}, named_at_most ? " " : names[axis]});
    line.back().place[axis] = least;
    line.push_back({{}, named_at_most ? names[axis] : " "});
    line.back().place[axis] = most;
  }
  return line;
}

}  // namespace

SpaceMapPage::SpaceMapPage(TAnalysisForm& form, TColumn* page, const MapPoints& points)
    : points_(points), edits_(form, "the 3D map", kFileName) {
  auto* tools = Make<TRow>(page);
  BuildChart(page);
  BuildTools(tools);
  AddChartCommands(tools, form.GetWorkbench(), *chart_, edits_);
  UseMouseAsChosen();
  turner_->ShowWalls(true);
  Redraw3D();
}

void SpaceMapPage::BuildChart(TColumn* page) {
  constexpr int kWallSize = 10, kElevation = 343, kRotation = 336, kPerspective = 10, kZoom = 73;
  chart_ = AddMapChart(page, "Chart2", "3D Correspondence Plot");
  chart_->SetView3D(true);
  chart_->SetColor(clBtnFace);
  chart_->SetEqualScales(true);
  chart_->SetChart3DPercent(100);
  chart::TView3DOptions& view = chart_->View3DOptions();
  view.SetOrthogonal(false);
  view.SetElevation(kElevation);
  view.SetRotation(kRotation);
  view.SetPerspective(kPerspective);
  view.SetZoom(kZoom);
  view.SetZoomText(false);
  for (chart::TChartWall* wall : {&chart_->BackWall(), &chart_->LeftWall(), &chart_->BottomWall()}) {
    wall->SetColor(clWhite);
    wall->SetSize(kWallSize);
    wall->SetTransparent(false);
  }
  DressAsKeywords(*AddSeries(*chart_, kKeywords, false), points_);
  DressAsGroups(*AddSeries(*chart_, kGroups, false), points_);
  chart::TPoint3DSeries* origin = AddSeries(*chart_, kOrigin, true);
  origin->SetTitle("Origin");
  origin->LinePen().SetColor(clRed);
  chart::TSeriesMarks& names = origin->Marks();
  names.SetVisible(true);
  names.SetTransparent(true);
  names.Frame().SetVisible(false);
  names.Arrow().SetVisible(false);
  names.Font().SetColor(clRed);
  turner_ = new maps::MapTurner(*chart_);
}

void SpaceMapPage::BuildTools(TRow* tools) {
  cat_3d_ = AddSeriesSwitch(tools, "Keywords", "Cat3D", [this] { Redraw3D(); });
  group_3d_ = AddSeriesSwitch(tools, "Groups", "Group3D", [this] { Redraw3D(); });
  tools->AddSpring();
  view_walls_ =
      AddToggle(tools, "walls", "Show walls", kWallsGroup, [this] { turner_->ShowWalls(view_walls_->GetDown()); });
  animate_ = AddToggle(tools, "run", "Animated rotation", kAnimateGroup,
                       [this] { turner_->SetRocking(animate_->GetDown()); });
  rotate_ = AddToggle(tools, "rotate", "Rotate", kMouseGroup, [this] { UseMouseAsChosen(); });
  zoom_ = AddToggle(tools, "zoomin", "Zoom In", kMouseGroup, [this] { UseMouseAsChosen(); });
  workbench::AddButton(tools, "", "zoomreset", "Zoom Reset", [this] { ResetZoom(); });
  view_walls_->SetDown(true);
  rotate_->SetDown(true);
}

// Without their labels the keywords still keep the box as large as it is.
void SpaceMapPage::Redraw3D() {
  std::vector<MapPoint> keywords = points_.keywords, groups;
  if (group_3d_->GetChecked()) groups = points_.groups;
  Bounds bounds;
  for (MapPoint& keyword : keywords) {
    bounds.Add(keyword.place);
    if (!cat_3d_->GetChecked()) keyword.label = " ";
  }
  for (const MapPoint& group : groups) bounds.Add(group.place);
  Fill(FindSeries(*chart_, kKeywords), keywords);
  Fill(FindSeries(*chart_, kGroups), groups);
  Fill(FindSeries(*chart_, kOrigin), AxisLines(bounds, points_.axes));
}

void SpaceMapPage::ResetZoom() {
  constexpr int kDepthSize = 3;
  if (auto* keywords = dynamic_cast<chart::TPoint3DSeries*>(FindSeries(*chart_, kKeywords)))
    keywords->SetDepthSize(kDepthSize);
  chart_->UndoZoom();
}

}  // namespace quillbox::correspondence
