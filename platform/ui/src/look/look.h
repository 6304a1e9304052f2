#pragma once

#include "platform/ui/graphics.h"

namespace quillbox {

// Style and palette of every window; call it once the toolkit's application stands.
void ApplyLook();

// Height of a line of entry: edits, buttons and lists that open.
int ControlHeight(const TFont& font);

}  // namespace quillbox
