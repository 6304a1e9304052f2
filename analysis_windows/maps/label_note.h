#pragma once

#include "charting/engine/chart.h"
#include "platform/base/counted.h"

namespace quillbox::maps {

// For the status line of a map, behind other text: how many of its labels found no room, groups first. Empty when
// all did.
inline std::string NoteOnLabels(const chart::TChart& map, const std::string& space) {
  int groups = 0, labels = 0;
  for (const chart::TChartSeries* series : map.SeriesList())
    (series->Marks().GetComeFirst() ? groups : labels) += map.MarksLeftOut(*series);
  if (groups + labels == 0) return "";
  return space + (groups > 0 ? Counted(groups, "group") : "") + (groups > 0 && labels > 0 ? " and " : "") +
         (labels > 0 ? Counted(labels, "label") : "") +
         (groups + labels == 1 ? " has no room: zoom in to see it." : " have no room: zoom in to see them.");
}

}  // namespace quillbox::maps
