#include "analysis_windows/dendrogram/map_pages.h"

#include "analysis_windows/dendrogram/map_designs.h"
#include "platform/ui/printers.h"

namespace quillbox::dendrogram {

namespace {

enum ButtonGroup { kMouseGroup = 1, kWallsGroup, kAnimationGroup };

}  // namespace

// ---- In the plane ----

Map2DPage::Map2DPage(TAnalysisForm& form, TColumn* page, Clusters& clusters, ScalingChoices& choices)
    : MapPage(form, page, clusters, choices, 2, MakeMap2D, AddMapPoints2D) {
  AddToggle("Zoom2DBtn", "zoomin", "Zoom In", kMouseGroup, [this](bool down) {
    chart_->SetAllowZoom(down);
    chart_->SetCursor(down ? crZoom : crDefault);
  });
  AddCommonTools("Copy to clipboard", "Copy as Metafile");
}

void Map2DPage::AddPoint(const scaling::MapPoint& point, const std::string& label, TColor color) {
  Series().AddXY(point.x, point.y, label, color);
}

// The same square at every turn of the wheel.
void Map2DPage::ResetZoom() {
  constexpr double kRoomForLabels = 1.1;
  const double reach = kRoomForLabels * scaling::MaxRadius(configuration_);
  chart_->ForgetZoom();
  for (chart::TChartAxis* axis : {&chart_->BottomAxis(), &chart_->LeftAxis()}) {
    if (reach > 0)
      axis->SetMinMax(-reach, reach);
    else
      axis->SetAutomatic(true);
  }
}

void Map2DPage::Print() { workbench::PreviewChart(form_.GetWorkbench(), *chart_, MapName() + " map"); }

// ---- In space ----

Map3DPage::Map3DPage(TAnalysisForm& form, TColumn* page, Clusters& clusters, ScalingChoices& choices)
    : MapPage(form, page, clusters, choices, 3, MakeMap3D, AddMapPoints3D), turner_(new maps::MapTurner(*chart_)) {
  AddTool("FlipAxes", "axes", "Flip axes", [this] { FlipAxes(); });
  walls_ =
      AddToggle("ViewWalls", "walls", "Show walls", kWallsGroup, [this](bool down) { turner_->ShowWalls(down); });
  AddToggle("AnimateBtn", "run", "Animated rotation", kAnimationGroup,
            [this](bool down) { turner_->SetRocking(down); });
  rotate_ = AddToggle("RotateBtn", "rotate", "Rotate", kMouseGroup, [this](bool) { FollowModeButtons(); });
  zoom_ = AddToggle("Zoom3DBtn", "zoomin", "Zoom In", kMouseGroup, [this](bool) { FollowModeButtons(); });
  AddCommonTools("Copy 3D map to clipboard", "Copy as metafile");
  rotate_->SetDown(true);
  LookChanged();
}

// In hundredths; x and z in whole ones.
void Map3DPage::AddPoint(const scaling::MapPoint& point, const std::string& label, TColor color) {
  constexpr double kHundredths = 100;
  chart::TChartSeries& series = Series();
  if (series.HasZValues()) series.ValueLists().GetValueList(2).PendingValue = std::nearbyint(kHundredths * point.z);
  series.AddXY(std::nearbyint(kHundredths * point.x), kHundredths * point.y, label, color);
}

void Map3DPage::ResetZoom() {
  chart_->UndoZoom();
  for (chart::TChartAxis* axis : {&chart_->BottomAxis(), &chart_->LeftAxis(), &chart_->DepthAxis()})
    axis->SetAutomatic(true);
}

void Map3DPage::ComputationBegins() {
  rotate_->SetDown(false);
  FollowModeButtons();
}

void Map3DPage::FlipAxes() {
  scaling::FlipAxes(configuration_, wheel_->GetPosition());
  wheel_->SetPosition(kHalfTurn + 1);  // which shows the map
}

void Map3DPage::Print() {
  workbench::SetUpChartPrinting(*chart_);
  if (!Printer().Printers().empty()) {
    Printer().SetOutputFile("");  // never unasked over the PDF file that was printed last
    chart_->PrintChart();
  }
  workbench::PreviewChart(form_.GetWorkbench(), *chart_, MapName() + " map");
}

}  // namespace quillbox::dendrogram
