#pragma once

#include "charting/engine/panel/chart.h"
#include "platform/base/filer.h"

// The native chart file (.qbx): four bytes of header, the chart with its series and tools as a
// component stream, and, when asked for, the points of every series.
namespace quillbox::chart {

// Gets the text of an error inside the settings and answers whether reading goes on. Without one,
// what is not understood is passed over.
using TChartReadError = std::function<bool(const std::string& message)>;

std::string EnsureChartFileExtension(const std::string& name);
void SaveChartToFile(TCustomChart& chart, const std::string& name, bool include_data = true);
void SaveChartToStream(TCustomChart& chart, TStream& stream, bool include_data = true);

// The chart's series are freed; the loaded ones belong to it. Whatever fails leaves it as it was.
void LoadChartFromFile(TCustomChart& chart, const std::string& name);
void LoadChartFromFileEx(TCustomChart& chart, const std::string& name, const TChartReadError& on_error);
void LoadChartFromStream(TCustomChart& chart, TStream& stream, const TChartReadError& on_error = {});

class TChartReader : public TReader {
 public:
  TChartReader(TStream& stream, TChartReadError on_error);
  TChartReadError OnReadError;
};

// Names under which charts may stand in a stream.
class TChartChart : public TChart {
  CHART_CLASS
  using TChart::TChart;
};

class TODBCChart : public TChartChart {
  CHART_CLASS
  using TChartChart::TChartChart;
};

}  // namespace quillbox::chart
