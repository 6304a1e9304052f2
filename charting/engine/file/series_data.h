#pragma once

#include "charting/engine/series/series.h"
#include "platform/base/ansi.h"

// The points of one series in a chart file: a byte of flags, their number, and a record for each.
namespace quillbox::chart {

enum SeriesDataFlag : unsigned { kSecondaryStored = 1, kColorsStored = 2, kLabelsStored = 4, kMarksStored = 8 };
unsigned GetSeriesDataFlags(const TChartSeries& series);  // from all its points

std::string SeriesDataBlock(const TChartSeries& series);
// Takes one block off `data`. Raises ChartException when it is not whole.
void ReadSeriesDataBlock(TChartSeries& series, std::string_view& data, CodePage labels);

}  // namespace quillbox::chart
