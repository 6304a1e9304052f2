#include "charting/engine/tools/tool.h"

#include "charting/engine/panel/chart.h"
#include "platform/base/filer.h"

namespace quillbox::chart {
namespace {

// A series or an axis is stored by its number in the chart.
template <class T, class Set>
void DefineLink(TFiler& filer, const char* name, const std::vector<T*>& all, const T* linked, const Set& set) {
  const auto found = std::find(all.begin(), all.end(), linked);
  const auto read = [&](TReader& reader) {
    const std::int64_t index = reader.ReadInteger();
    if (index >= 0 && index < std::ssize(all)) set(all[index]);
  };
  filer.DefineProperty(
      name, read, [&](TWriter& writer) { writer.WriteInteger(found - all.begin()); }, found != all.end());
}

}  // namespace

CHART_TABLE(TPlotCustomTool, TCustomChartElement, PUBLISH(Active))
CHART_TABLE(TPlotCustomToolSeries, TPlotCustomTool)
CHART_TABLE(TPlotCustomToolAxis, TPlotCustomTool)

TPlotCustomTool::~TPlotCustomTool() { Destroying(); }

void TPlotCustomTool::SetParentChart(TCustomChart* chart) {
  if (chart)
    chart->Tools().Add(this);
  else if (chart_)
    chart_->Tools().Remove(this);
}

void TPlotCustomTool::Changed() {
  if (chart_) chart_->Changed();
}

void TPlotCustomToolSeries::SetSeries(TChartSeries* series) {
  series_ = series;
  Changed();
}

void TPlotCustomToolSeries::Forget(const TObject& series_or_axis) {
  if (&series_or_axis == GetSeries()) SetSeries(nullptr);
}

void TPlotCustomToolSeries::DefineProperties(TFiler& filer) {
  if (GetParentChart())
    DefineLink(filer, "Series", GetParentChart()->SeriesList(), GetSeries(),
               [this](TChartSeries* s) { SetSeries(s); });
}

TChartAxis& TPlotCustomToolSeries::AxisFor(Direction direction) const {
  TCustomChart& chart = *GetParentChart();
  if (GetSeries() && GetSeries()->GetParentChart() == &chart) return GetSeries()->AxisFor(direction);
  return direction == Direction::X ? chart.BottomAxis() : chart.LeftAxis();
}

std::vector<TChartSeries*> TPlotCustomToolSeries::Targets() const {
  std::vector<TChartSeries*> targets = GetParentChart()->ActiveSeries();
  if (GetSeries()) std::erase_if(targets, [this](const TChartSeries* series) { return series != GetSeries(); });
  return targets;
}

void TPlotCustomToolAxis::SetAxis(TChartAxis* axis) {
  axis_ = axis;
  Changed();
}

void TPlotCustomToolAxis::Forget(const TObject& series_or_axis) {
  if (&series_or_axis == axis_) SetAxis(nullptr);
}

void TPlotCustomToolAxis::DefineProperties(TFiler& filer) {
  if (GetParentChart())
    DefineLink(filer, "Axis", GetParentChart()->Axes(), axis_, [this](TChartAxis* a) { SetAxis(a); });
}

TPlotCustomTool* TChartTools::Items(int index) const {
  if (index < 0 || index >= GetCount()) PointIndexError(index);
  return tools_[index];
}

void TChartTools::Add(TPlotCustomTool* tool) {
  if (tool->chart_ == chart_) return;
  tool->SetParentChart(nullptr);
  tools_.push_back(tool);
  tool->chart_ = chart_;
  chart_->Changed();
}

void TChartTools::Remove(TPlotCustomTool* tool) {
  if (std::erase(tools_, tool) == 0) return;
  for (const TChartAxis* axis : chart_->Axes()) tool->Forget(*axis);
  tool->chart_ = nullptr;
  chart_->Changed();
}

void TChartTools::Exchange(int a, int b) {
  TPlotCustomTool* first = Items(a);
  tools_[a] = Items(b);
  tools_[b] = first;
  chart_->Changed();
}

void TChartTools::Clear() {
  while (!tools_.empty()) Remove(tools_.back());
}

std::vector<TPlotCustomTool*> TChartTools::ActiveTools() const {
  std::vector<TPlotCustomTool*> active;
  std::copy_if(begin(), end(), std::back_inserter(active),
               [](const TPlotCustomTool* tool) { return tool->GetActive(); });
  return active;
}

}  // namespace quillbox::chart
