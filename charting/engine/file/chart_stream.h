#pragma once

#include "charting/engine/file/chart_file.h"
#include "platform/base/ansi.h"

// A chart as a component stream. Its children are the series and tools that it shows, whoever owns
// them, and nothing else can be made from a stream, whatever other classes the program knows.
namespace quillbox::chart {

void WriteChartComponents(TCustomChart& chart, TStream& stream);
// Returns the code page of the labels that follow.
CodePage ReadChartComponents(TCustomChart& empty_chart, TStream& stream, const TChartReadError& on_error);

}  // namespace quillbox::chart
