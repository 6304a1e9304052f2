#pragma once

#include "charting/engine/chart.h"

// The charts of the two concept maps as they look before the user changes anything. Each has
// one series of points, and is named after its section of the program's ini file.
namespace quillbox::dendrogram {

chart::TChart* MakeMap2D(TWinControl* parent);
chart::TChart* MakeMap3D(TWinControl* parent);

// Its series, again.
void AddMapPoints2D(chart::TChart& map);
void AddMapPoints3D(chart::TChart& map);

}  // namespace quillbox::dendrogram
