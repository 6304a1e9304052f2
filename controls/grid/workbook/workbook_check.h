#pragma once

#include <cstdint>
#include <string_view>

namespace quillbox {

// The library that writes workbooks does not notice when the disk takes only a part of its
// work files. True when every part of `workbook` is whole and its sheets have `cells` cells.
bool WorkbookIsWhole(std::string_view workbook, std::int64_t cells);

}  // namespace quillbox
