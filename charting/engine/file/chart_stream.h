#pragma once

#include "charting/engine/file/chart_file.h"

// A chart as a component stream. Its children are the series and tools that it shows, whoever owns
// them, and nothing else can be made from a stream, whatever other classes the program knows.
namespace quillbox::chart {

void WriteChartComponents(TCustomChart& chart, TStream& stream);
void ReadChartComponents(TCustomChart& empty_chart, TStream& stream, const TChartReadError& on_error);

}  // namespace quillbox::chart
