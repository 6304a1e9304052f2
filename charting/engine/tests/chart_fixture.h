#pragma once

#include <gtest/gtest.h>

#include "charting/engine/chart.h"

namespace quillbox::chart {

inline std::vector<std::uint32_t> PixelsOf(TCustomPlotPanel& chart) {
  const auto bitmap = chart.CreateBitmapImage(chart.ClientRect());
  std::vector<std::uint32_t> pixels;
  for (int y = 0; y < bitmap->GetHeight(); ++y)
    pixels.insert(pixels.end(), bitmap->ScanLine(y), bitmap->ScanLine(y) + bitmap->GetWidth());
  return pixels;
}

template <class T>
T* AddSeriesOf(TCustomChart& chart, std::initializer_list<double> values = {}) {
  auto* series = new T(&chart);
  chart.AddSeries(series);
  for (const double value : values) series->Add(value);
  return series;
}

}  // namespace quillbox::chart
