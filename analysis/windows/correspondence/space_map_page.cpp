#include "analysis/windows/correspondence/space_map_page.h"

namespace quillbox::correspondence {
namespace {

using Coordinates = Correspondence::Coordinates;

enum ButtonGroup { kMouseGroup = 1, kWallsGroup, kAnimateGroup };

chart::TPoint3DSeries* AddSeries(chart::TChart& chart, bool joined) {
  auto* series = new chart::TPoint3DSeries(&chart);
  series->Pointer().SetVisible(false);
  series->LinePen().SetVisible(joined);
  series->XValues().SetOrder(chart::TChartListOrder::None);
  chart.AddSeries(series);
  return series;
}

// In whole hundredths.
void AddPoint(chart::TPoint3DSeries& series, const Coordinates& point, const std::string& label) {
  series.AddXYZ(std::nearbyint(100 * point[0]), std::nearbyint(100 * point[1]), std::nearbyint(100 * point[2]),
                label, clRed);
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

// One line that runs along each axis in turn and comes back to the origin in between.
void AddAxisLines(chart::TPoint3DSeries& series, const Bounds& bounds) {
  for (size_t axis = 0; axis < bounds.least.size(); ++axis) {
    if (axis > 0) AddPoint(series, {}, "");
    for (const double end : {bounds.least[axis], bounds.most[axis]}) {
      Coordinates point{};
      point[axis] = end;
      AddPoint(series, point, "");
    }
  }
}

}  // namespace

SpaceMapPage::SpaceMapPage(TColumn* page, workbench::Workbench& workbench, const MapPoints& points)
    : points_(points) {
  auto* tools = Make<TRow>(page);
  BuildChart(page);
  BuildTools(tools);
  AddChartCommands(tools, workbench, *chart_);
  UseMouseAsChosen();
  ShowWalls();
  Redraw3D();
}

void SpaceMapPage::BuildChart(TColumn* page) {
  constexpr int kWallSize = 10, kElevation = 343, kRotation = 336, kPerspective = 10, kZoom = 73;
  chart_ = AddMapChart(page, "Chart2", "3D Correspondence Plot");
  chart_->SetView3D(true);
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
  keywords_ = AddSeries(*chart_, false);
  groups_ = AddSeries(*chart_, false);
  origin_ = AddSeries(*chart_, true);
  DressAsKeywords(*keywords_, points_);
  DressAsGroups(*groups_, points_);
  origin_->SetTitle("Origin");
  origin_->LinePen().SetColor(clRed);
  turner_ = new maps::MapTurner(*chart_);
}

void SpaceMapPage::BuildTools(TRow* tools) {
  cat_3d_ = AddSeriesSwitch(tools, "Keywords", "Cat3D", [this] { Redraw3D(); });
  group_3d_ = AddSeriesSwitch(tools, "Groups", "Group3D", [this] { Redraw3D(); });
  tools->AddSpring();
  view_walls_ = AddToggle(tools, "walls", "Show walls", kWallsGroup, [this] { ShowWalls(); });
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
  const chart::TChartSeries::Update of_keywords(*keywords_), of_groups(*groups_), of_origin(*origin_);
  for (chart::TChartSeries* series : {keywords_, groups_, origin_}) series->Clear();
  Bounds bounds;
  for (const MapPoint& keyword : points_.keywords) {
    bounds.Add(keyword.place);
    AddPoint(*keywords_, keyword.place, cat_3d_->GetChecked() ? keyword.label : " ");
  }
  if (group_3d_->GetChecked()) {
    for (const MapPoint& group : points_.groups) {
      bounds.Add(group.place);
      AddPoint(*groups_, group.place, group.label);
    }
  }
  AddAxisLines(*origin_, bounds);
}

void SpaceMapPage::UseMouseAsChosen() {
  turner_->SetRotateMode(rotate_->GetDown());
  chart_->SetAllowZoom(zoom_->GetDown());
  if (zoom_->GetDown()) chart_->SetCursor(crZoom);
}

void SpaceMapPage::ShowWalls() {
  const bool shown = view_walls_->GetDown();
  chart_->SetView3DWalls(shown);
  chart_->BackWall().Pen().SetVisible(shown);
  keywords_->Marks().SetClip(shown);
  chart_->SetClipPoints(shown);
  chart_->SetColor(shown ? clBtnFace : clWhite);
  chart_->SetBorderStyle(shown ? bsNone : bsSingle);
}

void SpaceMapPage::ResetZoom() {
  constexpr int kDepthSize = 3;
  keywords_->SetDepthSize(kDepthSize);
  chart_->UndoZoom();
}

}  // namespace quillbox::correspondence
