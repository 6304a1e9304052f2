#include "charting/engine/registry/registry.h"

#include "charting/engine/series/bar_series.h"
#include "charting/engine/series/point_series.h"

namespace quillbox::chart {

void RegisterChartClasses() {
  RegisterClass<TLineSeries>();
  RegisterClass<TBarSeries>();
  RegisterClass<THorizBarSeries>();
  RegisterClass<TPointSeries>();
  RegisterClass<TPoint3DSeries>();
}

}  // namespace quillbox::chart
