#pragma once

#include <pugixml.hpp>

#include "controls/grid/workbook/put_sheet.h"

namespace quillbox {

pugi::xml_attribute AttributeOf(pugi::xml_node element, const char* name);  // made if need be

// Cells name their format by its place in their workbook's styles. This adds the formats of `sheet` to
// other styles, as far as these lack them, and gives its cells the places there.
void MoveFormats(pugi::xml_node sheet, pugi::xml_node own_styles, pugi::xml_node other_styles);

// The cells of `extent` in `sheet` become those of `filling`.
void RefillSheet(pugi::xml_node sheet, pugi::xml_node filling, SheetExtent extent);

void ForgetResults(pugi::xml_node sheet);  // of its formulas, so that no reader shows old ones

}  // namespace quillbox
