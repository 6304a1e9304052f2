#pragma once

#include <functional>
#include <string>

#include "controls/grid/adv_grid.h"
#include "workbench/workbench.h"

namespace quillbox {

// What pages have to offer beside the count.
struct ExportSources {
  TAdvStringGrid& frequencies;
  std::string frequencies_title;
  // Empty when there is no list. It gives the list whole and current, or null when the user stops that.
  std::function<const study::Contexts*()> contexts;
};

// "Export": asks what to save of the last count and in which form, and writes it.
void ExportResults(workbench::Workbench& workbench, const ExportSources& sources);

}  // namespace quillbox
