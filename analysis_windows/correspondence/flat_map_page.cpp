#include "analysis_windows/correspondence/flat_map_page.h"

namespace quillbox::correspondence {
namespace {

chart::TPointSeries* AddLabelSeries(chart::TChart& chart, const char* name) {
  auto* series = new chart::TPointSeries(&chart);
  series->SetName(name);
  series->XValues().SetOrder(chart::TChartListOrder::None);
  chart.AddSeries(series);
  return series;
}

// Of the axis nothing is seen but its title, and the one line of its grid, through the origin.
void ShowTitleAndOrigin(chart::TChartAxis& axis) {
  constexpr double kBeyondAllPoints = 1e6;
  axis.SetLabelStyle(chart::TAxisLabelStyle::None);
  axis.SetIncrement(kBeyondAllPoints);
  axis.Grid().SetColor(clRed);
  for (chart::TChartPen* pen : {&axis.Axis(), &axis.Ticks(), &axis.MinorTicks()}) pen->SetVisible(false);
}

void ShowWithMargin(chart::TChartAxis& axis, const chart::Extent& extent) {
  constexpr double kMargin = 0.1;
  const double margin = extent.max > extent.min ? kMargin * (extent.max - extent.min) : 1;
  axis.SetMinMax(extent.min - margin, extent.max + margin);
}

// All points of a single axis lie on it: the line y = x, with a stroke across it at the origin.
void AddDiagonal(chart::TChart& chart) {
  auto* diagonal = new chart::TFastLineSeries(&chart);
  diagonal->SetName(kOrigin);
  diagonal->SetTitle("Origin");
  diagonal->SetSeriesColor(clRed);
  diagonal->LinePen().SetWidth(1);
  diagonal->XValues().SetOrder(chart::TChartListOrder::None);
  chart.AddSeries(diagonal);
  for (chart::TChartAxis* axis : {&chart.BottomAxis(), &chart.LeftAxis()}) axis->Grid().SetVisible(false);
}

void Stretch(chart::TChartSeries& diagonal, double low, double high) {
  constexpr int kStrokesAcross = 30;
  const double half = (high - low) / kStrokesAcross;
  const chart::TChartSeries::Update update(diagonal);
  diagonal.Clear();
  diagonal.AddXY(low, low);
  for (const double x : {0.0, -half, half, 0.0}) diagonal.AddXY(x, -x);
  diagonal.AddXY(high, high);
}

}  // namespace

FlatMapPage::FlatMapPage(TAnalysisForm& form, TColumn* page, const MapPoints& points)
    : points_(points), edits_(form, "the 2D map", kFileName) {
  auto* tools = Make<TRow>(page);
  BuildChart(page);
  BuildTools(tools);
  AddChartCommands(tools, form.GetWorkbench(), *chart_, edits_);
  NameAxes();
  Redraw2D();
  Rescale2D();
}

void FlatMapPage::BuildChart(TColumn* page) {
  chart_ = AddMapChart(page, "Chart1", "2D Correspondence Plot");
  chart_->SetView3D(false);
  chart_->SetEqualScales(true);
  chart_->SetColor(chart::kCorrespondenceMapGround);
  chart_->SetBackColor(chart::kCorrespondenceMapGround);
  chart_->SetBorderStyle(bsSingle);
  chart_->SetAxisVisible(true);
  ShowTitleAndOrigin(chart_->BottomAxis());
  ShowTitleAndOrigin(chart_->LeftAxis());
  DressAsKeywords(*AddLabelSeries(*chart_, kKeywords), points_);
  DressAsGroups(*AddLabelSeries(*chart_, kGroups), points_);
  if (points_.axes.size() == 1) AddDiagonal(*chart_);
}

void FlatMapPage::BuildTools(TRow* tools) {
  cat_2d_ = AddSeriesSwitch(tools, "Keywords", "Cat2D", [this] { SwitchSeries(); });
  group_2d_ = AddSeriesSwitch(tools, "Groups", "Group2D", [this] { SwitchSeries(); });
  auto* choice = Make<TRow>(tools);
  choice->SetVisible(points_.axes.size() == Correspondence::kMostAxes);
  which_axis_ = workbench::AddChoice(choice, "Plot:", {"Axis 1 vs Axis 2", "Axis 1 vs Axis 3", "Axis 2 vs Axis 3"});
  which_axis_->SetName("WhichAxis");
  which_axis_->OnChange = [this](TObject*) {
    NameAxes();
    Redraw2D();
    Rescale2D();
  };
  tools->AddSpring();
  zoom_ = AddToggle(tools, "zoomin", "Zoom In", 1, [this] {
    chart_->SetAllowZoom(zoom_->GetDown());
    chart_->SetCursor(zoom_->GetDown() ? crZoom : crDefault);
  });
  workbench::AddButton(tools, "", "zoomreset", "Zoom Reset", [this] { Rescale2D(); });
}

FlatMapPage::AxisPair FlatMapPage::ChosenAxes() const {
  constexpr AxisPair kPairs[] = {{0, 1}, {0, 2}, {1, 2}};
  return points_.axes.size() == 1 ? AxisPair{0, 0} : kPairs[which_axis_->GetItemIndex()];
}

// A title that the user has written stays as long as its axis does.
void FlatMapPage::NameAxes() {
  const AxisPair axes = ChosenAxes();
  if (axes.across != named_.across) chart_->BottomAxis().Title().SetCaption(points_.axes[axes.across]);
  if (axes.up != named_.up) chart_->LeftAxis().Title().SetCaption(points_.axes[axes.up]);
  named_ = axes;
}

void FlatMapPage::Redraw2D() {
  across_ = up_ = {0, 0};
  Place(FindSeries(*chart_, kKeywords), cat_2d_->GetChecked(), points_.keywords);
  Place(FindSeries(*chart_, kGroups), group_2d_->GetChecked(), points_.groups);
}

void FlatMapPage::Place(chart::TChartSeries* series, bool shown, const std::vector<MapPoint>& points) {
  if (!series) return;
  const AxisPair axes = ChosenAxes();
  const chart::TChartSeries::Update update(*series);
  series->Clear();
  if (!shown) return;
  for (const MapPoint& point : points) {
    across_.Include(point.place[axes.across]);
    up_.Include(point.place[axes.up]);
    series->AddXY(point.place[axes.across], point.place[axes.up], point.label, clRed);
  }
}

// A zoom stays, but no point may lie outside the whole map.
void FlatMapPage::SwitchSeries() {
  Redraw2D();
  const auto within = [](const chart::Extent& inner, const chart::Extent& outer) {
    return inner.min >= outer.min && inner.max <= outer.max;
  };
  if (!within(across_, fitted_across_) || !within(up_, fitted_up_)) Rescale2D();
}

void FlatMapPage::Rescale2D() {
  fitted_across_ = across_;
  fitted_up_ = up_;
  chart_->UndoZoom();
  ShowWithMargin(chart_->BottomAxis(), across_);
  ShowWithMargin(chart_->LeftAxis(), up_);
  if (chart::TChartSeries* diagonal = FindSeries(*chart_, kOrigin))
    Stretch(*diagonal, chart_->LeftAxis().GetMinimum(), chart_->LeftAxis().GetMaximum());
}

}  // namespace quillbox::correspondence
