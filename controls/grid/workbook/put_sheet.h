#pragma once

#include <string>

namespace quillbox {

struct SheetExtent {
  int cols = 0, rows = 0;
};

// Gives `workbook` with the only sheet of `single`, which this program has written, as its last one.
// A sheet that has its name already is refilled instead: the cells of `extent`, from the top left, are
// replaced and the others stay. Raises EWorkbookError (package.h).
std::string WorkbookWithSheet(std::string workbook, std::string single, SheetExtent extent);

}  // namespace quillbox
