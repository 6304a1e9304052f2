#pragma once

#include "wordproc/engine/layout/lines.h"

// Walking laid-out text character by character. `index` counts in the line; the length of a
// paragraph's last line stands for its end.
namespace quillbox::wp {

// False at the ends of the text, where nothing moves.
bool WPNextCharPos(TextLine& line, int& index);
bool WPPrevCharPos(TextLine& line, int& index);

char16_t WPCharAtPos(TextLine line, int index);           // CR outside the line
TWPCharAttrRecord WPAttrAtPos(TextLine line, int index);  // outside it, that of the nearest character

}  // namespace quillbox::wp
