#pragma once

#include "charting/engine/panel/axis_panel.h"

namespace quillbox::chart {

// A custom place is given in pixels of the screen. On paper or in a picture of another size, the shape
// has to move by this much to stay at the same spot of the chart.
inline Point CustomPlaceShift(const TPlotCustomShape& shape, const TCustomAxisPanel& chart) {
  const TRect screen = chart.ClientRect();
  if (!shape.GetCustomPosition() || screen.Empty()) return {};
  const Rect& whole = chart.Whole();
  const Point place(shape.GetLeft(), shape.GetTop());
  return Point(whole.left + std::round(place.x * whole.Width() / screen.Width()),
               whole.top + std::round(place.y * whole.Height() / screen.Height())) -
         place;
}

}  // namespace quillbox::chart
