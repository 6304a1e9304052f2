#pragma once

#include "wordproc/document/text/char_attr.h"

namespace quillbox::wp {

class TWPRTFTextInput;

// The look that text typed at the cursor should have: that of its neighbour, or of the selection's
// first character, without what must not spread to new text.
TWPCharAttrRecord WritingAttrAtCursor(const TWPRTFTextInput& engine);

}  // namespace quillbox::wp
