#pragma once

#include "platform/ui/src/qt_all.h"

namespace quillbox {

inline constexpr int kTitleBar = 30;  // about as high as one is

// A tool window stays in use while the modal one that it belongs to is open.
bool BelongsTo(const QWidget& window, const QWidget& owner);

// The window that a dialog of the toolkit belongs to; null when none is shown.
QWidget* DialogOwner();

// The nearest place at which a window is seen whole; of one that is too large, the title bar.
QPoint WithinScreen(QPoint corner, QSize size, const QRect& screen);
// Runs the dialog in the middle of that window.
int RunOverOwner(QDialog& dialog);

}  // namespace quillbox
