#pragma once

#include "charting/engine/chart.h"
#include "platform/base/counted.h"

namespace quillbox::maps {

// For the status line of a map, behind other text: how many of its labels found no room. Empty when all did.
inline std::string NoteOnLabels(const chart::TChart& map, const std::string& space = {}) {
  const int count = map.MarksLeftOut();
  if (count == 0) return "";
  return space + Counted(count, "label") +
         (count == 1 ? " has no room: zoom in to see it." : " have no room: zoom in to see them.");
}

}  // namespace quillbox::maps
