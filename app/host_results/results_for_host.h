#pragma once

#include <functional>
#include <string>
#include <vector>

#include "controls/grid/adv_grid.h"
#include "workbench/workbench.h"

namespace quillbox {

// A result that the host may get.
struct HostResult {
  std::string caption;                          // of its check box; without "&" it is the heading in the file
  std::function<std::string(TProgress&)> text;  // empty: there is none to give
  std::string below = {};                       // the heading, each line behind a line end
};
std::function<std::string(TProgress&)> TextOfTable(TAdvStringGrid& grid);

// When the host started the program and words were counted, asks at the end which
// results it gets back and writes them to QUILLBOX.OUT. False: the user wants to stay.
bool OfferResultsToHost(workbench::Workbench& workbench, const std::vector<HostResult>& results);
// Removes what an earlier run left for the host.
void DeleteOldResults();

}  // namespace quillbox
