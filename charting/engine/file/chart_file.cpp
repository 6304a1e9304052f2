#include "charting/engine/file/chart_file.h"

#include <cstring>

#include "charting/engine/core/formats.h"
#include "charting/engine/file/chart_stream.h"
#include "charting/engine/file/series_data.h"
#include "charting/engine/functions/function.h"
#include "platform/base/files.h"

namespace quillbox::chart {
namespace {

constexpr unsigned char kHeader[] = {0x60, 0x30, 0x00, 0x01};
constexpr size_t kSignatureSize = 2;  // the rest is the version, which no reader looks at

void ReadHeader(TStream& stream) {
  if (stream.GetPosition() >= stream.GetSize()) throw ChartException("Empty *.qbx file");
  unsigned char header[sizeof kHeader] = {};
  if (stream.Read(header, sizeof header) != sizeof header || std::memcmp(header, kHeader, kSignatureSize) != 0)
    throw ChartException("Wrong *.qbx file format");
}

void Adopt(TComponent& owner, TComponent& component) {
  const std::string name = component.GetName();
  component.SetName({});
  owner.InsertComponent(&component);
  component.SetName(owner.FindComponent(name) ? MakeUniqueComponentName(&owner, name) : name);
}

void EmptyChart(TCustomChart& chart) {
  while (chart.Tools().GetCount() > 0) {
    TPlotCustomTool* tool = chart.Tools().Items(0);
    chart.Tools().Remove(tool);
    if (tool->Owner() == &chart) tool->Free();
  }
  chart.FreeAllSeries();
  chart.ForgetZoom();
}

// Moves everything that was read aside into the chart.
void TakeOver(TCustomChart& chart, TCustomChart& loaded) {
  CopyProperties(loaded, chart);
  chart.PrintMargins = loaded.PrintMargins;
  chart.PrintProportional = loaded.PrintProportional;
  chart.PrintResolution = loaded.PrintResolution;
  const std::vector<TChartAxis*> old_axes = loaded.Axes(), new_axes = chart.Axes();
  const auto same_axis = [&](const TChartAxis* axis) {
    return axis ? new_axes.at(std::find(old_axes.begin(), old_axes.end(), axis) - old_axes.begin()) : nullptr;
  };
  // Tools first: a series that leaves a chart is forgotten by the tools that stay.
  for (TPlotCustomTool* tool : std::vector(loaded.Tools().begin(), loaded.Tools().end())) {
    auto* on_axis = dynamic_cast<TPlotCustomToolAxis*>(tool);
    TChartAxis* axis = on_axis ? same_axis(on_axis->GetAxis()) : nullptr;
    Adopt(chart, *tool);
    chart.Tools().Add(tool);
    if (on_axis) on_axis->SetAxis(axis);
  }
  for (TChartSeries* series : std::vector(loaded.SeriesList())) {
    TChartAxis* horizontal = same_axis(series->GetCustomHorizAxis());
    TChartAxis* vertical = same_axis(series->GetCustomVertAxis());
    Adopt(chart, *series);
    if (series->GetFunction()) Adopt(chart, *series->GetFunction());
    chart.AddSeries(series);
    if (horizontal) series->SetCustomHorizAxis(horizontal);
    if (vertical) series->SetCustomVertAxis(vertical);
  }
}

}  // namespace

CHART_TABLE(TChartChart, TChart)
CHART_TABLE(TODBCChart, TChartChart)

TChartReader::TChartReader(TStream& stream, TChartReadError on_error)
    : TReader(stream), OnReadError(std::move(on_error)) {
  OnError = [this](TReader&, const std::string& message) { return !OnReadError || OnReadError(message); };
}

std::string EnsureChartFileExtension(const std::string& name) {
  return ExtractFileExt(name).empty() ? name + ".qbx" : name;
}

void SaveChartToStream(TCustomChart& chart, TStream& stream, bool include_data) {
  stream.WriteBuffer(kHeader, sizeof kHeader);
  WriteChartComponents(chart, stream);
  if (!include_data) return;
  for (const TChartSeries* series : chart.SeriesList()) stream.WriteText(SeriesDataBlock(*series));
}

void SaveChartToFile(TCustomChart& chart, const std::string& name, bool include_data) {
  SaveFile(EnsureChartFileExtension(name),
           [&](TStream& stream) { SaveChartToStream(chart, stream, include_data); });
}

void LoadChartFromStream(TCustomChart& chart, TStream& stream, const TChartReadError& on_error) {
  ReadHeader(stream);
  TChart loaded(nullptr);
  const TCustomPlotPanel::LoadScope reading(loaded);
  const CodePage labels = ReadChartComponents(loaded, stream, on_error);
  const std::string data = stream.ReadToEnd();
  std::string_view rest = data;
  for (int i = 0; !data.empty() && i < loaded.GetSeriesCount(); ++i)
    ReadSeriesDataBlock(*loaded.GetSeries(i), rest, labels);
  {
    const ScopedValue quiet(chart.AutoRepaint, false);
    const TCustomPlotPanel::LoadScope taking(chart);
    EmptyChart(chart);
    TakeOver(chart, loaded);
  }
  chart.AutoRepaint = true;
  chart.Changed();
  chart.Invalidate();
  chart.Broadcast(TChartChangePage());
}

void LoadChartFromFileEx(TCustomChart& chart, const std::string& name, const TChartReadError& on_error) {
  TFileStream file(EnsureChartFileExtension(name), FileMode::Read);
  LoadChartFromStream(chart, file, on_error);
}

void LoadChartFromFile(TCustomChart& chart, const std::string& name) { LoadChartFromFileEx(chart, name, {}); }

}  // namespace quillbox::chart
