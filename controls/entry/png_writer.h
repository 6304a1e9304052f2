#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "platform/ui/pictures.h"

namespace quillbox {

// Writes a picture as PNG with 8 bits for each colour, row by row. With a key colour
// its pixels become transparent. Raises "Error Opening File ...!" or "Error Writing
// PNG File!" and leaves an existing file as it was.
void SaveGraphicAsPNG(const std::string& name, const TBitmap& graphic, TColor key_color = clNone);

// The same for a picture that is never whole in memory. `rows` gives the pixels of one row
// after the other; what it raises ends the writing and goes on to the caller.
using PictureRows = std::function<const std::uint32_t*(int y)>;
void SaveRowsAsPNG(const std::string& name, TSize size, const PictureRows& rows, TColor key_color = clNone);

}  // namespace quillbox
