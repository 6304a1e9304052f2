#pragma once

#include <string>
#include <vector>

// The names by which grids publish the values of their settings.
namespace quillbox {

inline std::vector<std::string> GridOptionNames() {  // in the order of TGridOptions
  return {"goFixedVertLine",     "goFixedHorzLine", "goVertLine",  "goHorzLine",         "goRangeSelect",
          "goDrawFocusSelected", "goRowSizing",     "goColSizing", "goRowMoving",        "goColMoving",
          "goEditing",           "goTabs",          "goRowSelect", "goAlwaysShowEditor", "goThumbTracking"};
}
inline std::vector<std::string> ScrollBarsNames() { return {"ssNone", "ssHorizontal", "ssVertical", "ssBoth"}; }

}  // namespace quillbox
