#pragma once

#include "platform/ui/controls.h"

namespace quillbox {

// Gives it the focus as Tab or a label's letter does: what is typed next replaces the text of an edit.
bool EnterByKey(TWinControl& control);

// Buttons give commands; the keyboard stays where text is written or something is chosen.
bool IsButton(const TControl& control);

}  // namespace quillbox
