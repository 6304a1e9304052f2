#pragma once

#include "platform/ui/graphics.h"

namespace quillbox {

// Whether the installed font that draws it is made of outlines, and so can be scaled and turned.
bool IsOutlineFont(const TFont& font);

}  // namespace quillbox
