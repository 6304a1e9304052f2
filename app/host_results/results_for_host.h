#pragma once

#include <functional>
#include <string>
#include <vector>

#include "controls/grid/adv_grid.h"
#include "workbench/workbench.h"

namespace quillbox {

struct HostTable {
  std::string caption;   // of its check box; without "&" it is the heading in the file
  TAdvStringGrid* grid;  // null: there is none to give
  std::string notes;     // lines below the heading, each behind a line end
};

struct HostText {
  std::function<std::string(TProgress&)> text;  // empty: there is none to give
  std::string notes;                            // as above
};

// When the host started the program and words were counted, asks at the end which
// results it gets back and writes them to QUILLBOX.OUT. False: the user wants to stay.
bool OfferResultsToHost(workbench::Workbench& workbench, const std::vector<HostTable>& tables,
                        const HostText& dendrogram);
// Removes what an earlier run left for the host.
void DeleteOldResults();

}  // namespace quillbox
