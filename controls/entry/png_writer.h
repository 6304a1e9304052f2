#pragma once

#include <string>

#include "platform/ui/pictures.h"

namespace quillbox {

// Writes a picture as PNG with 8 bits for each colour, row by row. With a key colour
// its pixels become transparent. Raises "Error Opening File ...!" or "Error Writing
// PNG File!" and leaves an existing file as it was.
void SaveGraphicAsPNG(const std::string& name, const TBitmap& graphic, TColor key_color = clNone);

}  // namespace quillbox
