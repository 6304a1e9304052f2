#pragma once

#include "platform/ui/cursors.h"

// The grid's own shapes of the mouse pointer, drawn when the first is asked for.
namespace quillbox {

TCursor ColumnSelectCursor();
TCursor RowSelectCursor();
TCursor SelectAllCursor();
TCursor PanCursor(TPoint direction);  // each of x and y is -1, 0 or 1

}  // namespace quillbox
