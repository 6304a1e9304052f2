#pragma once

#include "charting/engine/registry/series_types.h"

// The types of series, functions and tools that galleries and editors offer.
namespace quillbox::chart {

// Makes all of them known to CreateByName; whatever needs that calls it.
void RegisterChartClasses();

}  // namespace quillbox::chart
