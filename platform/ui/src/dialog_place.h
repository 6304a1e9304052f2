#pragma once

#include "platform/ui/src/qt_all.h"

namespace quillbox {

// The window that a dialog of the toolkit belongs to; null when none is shown.
QWidget* DialogOwner();
// Runs the dialog in the middle of that window.
int RunOverOwner(QDialog& dialog);

}  // namespace quillbox
