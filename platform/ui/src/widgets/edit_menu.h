#pragma once

#include "platform/ui/src/qt_all.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

// Copy, cut and paste by key and by menu go through the control's own functions, so
// that a descendant can replace them.
bool EditKey(TCustomEdit& edit, const QKeyEvent& event);  // true: it was one of the three
void ShowEditMenu(TCustomEdit& edit, QPoint screen);

}  // namespace quillbox
