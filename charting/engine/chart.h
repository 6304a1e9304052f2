#pragma once

// All that a window needs to show a chart with the common types of series. See README.md.
#include "charting/engine/file/chart_file.h"
#include "charting/engine/panel/chart.h"
#include "charting/engine/registry/series_types.h"
#include "charting/engine/series/bar_series.h"
#include "charting/engine/series/line_series.h"
#include "charting/engine/series/point_series.h"
