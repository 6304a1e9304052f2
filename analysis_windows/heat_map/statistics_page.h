#pragma once

#include <array>

#include "analysis/heat_map/two_way.h"
#include "analysis_windows/frame/analysis_form.h"
#include "controls/grid/adv_grid.h"

namespace quillbox::heat_map {

// The similarities of the keywords, those of the groups, and the table of merges.
class StatisticsPage {
 public:
  // The map must outlive it.
  StatisticsPage(TColumn* page, const HeatMap& map);
  StatisticsPage(const StatisticsPage&) = delete;
  StatisticsPage& operator=(const StatisticsPage&) = delete;

  void ShowGroups(bool shown);

 private:
  TOvcNotebook* notebook_;
  std::array<TAdvStringGrid*, 3> grids_;  // page by page
};

}  // namespace quillbox::heat_map
