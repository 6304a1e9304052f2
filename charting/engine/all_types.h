#pragma once

// Every type of series and tool, for galleries and editors.
#include "charting/engine/chart.h"
#include "charting/engine/registry/registry.h"
#include "charting/engine/series/bar_kinds.h"
#include "charting/engine/series/grid_series.h"
#include "charting/engine/series/pie_series.h"
#include "charting/engine/series/point_kinds.h"
#include "charting/engine/series/polar_series.h"
#include "charting/engine/series/range_series.h"
#include "charting/engine/series/shape_series.h"
#include "charting/engine/series/tier_series.h"
#include "charting/engine/tools/axis_tools.h"
#include "charting/engine/tools/series_tools.h"
