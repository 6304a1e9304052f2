#pragma once

#include <string>
#include <string_view>

#include "platform/ui/graphics.h"

// A font as one value of a settings file, with TABs between its fields: colour, height, face,
// pitch, pixels per inch, size, and "y" or "n" for bold, italic, underline and strikeout.
namespace quillbox::maps {

std::string FontToString(const TFont& font);
// Sets field after field; one that is no number, or none that a font can have, ends that quietly.
void StringToFont(std::string_view text, TFont& font);

}  // namespace quillbox::maps
