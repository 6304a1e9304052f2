#pragma once

#include <functional>

#include "controls/grid/adv_grid.h"
#include "platform/base/progress.h"

namespace quillbox::workbench {

// Runs work that reads the cells of a grid, such as saving or printing it, with progress and
// Stop: the gauge follows the row that is read, and the user cannot change the grid meanwhile.
// A stop ends `work` as an error would, and makes this false.
bool ReadGridWithProgress(TAdvStringGrid& grid, TProgress& progress, const std::function<void()>& work);

}  // namespace quillbox::workbench
