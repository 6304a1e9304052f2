#pragma once

#include "wordproc/document/text/paragraph.h"

namespace quillbox::wp {

class TWPRTFText;

// Whether ProtectedProp and the switches forbid typing at `place` (in insert mode), or
// changing the character there. A refusal is reported through OnProtectedChange.
bool IsProtectedPos(TWPRTFText& text, TextPos place);
void DoProtectedChange(TWPRTFText& text, TextPos place, bool whole_paragraph);

}  // namespace quillbox::wp
