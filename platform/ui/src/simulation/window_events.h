#pragma once

#include <string>

#include "platform/ui/input.h"
#include "platform/ui/src/qt_all.h"

// The toolkit's doors for its own test library: what comes in here is treated as if from the window system.
QT_BEGIN_NAMESPACE
Q_GUI_EXPORT void qt_handleMouseEvent(QWindow*, const QPointF& local, const QPointF& global, Qt::MouseButtons held,
                                      Qt::MouseButton, QEvent::Type, Qt::KeyboardModifiers, int timestamp);
Q_GUI_EXPORT void qt_handleKeyEvent(QWindow*, QEvent::Type, int key, Qt::KeyboardModifiers, const QString& text,
                                    bool repeated, ushort count);
QT_END_NAMESPACE

namespace quillbox::testing {

std::string TypedBy(int key, TShiftState shift);  // on the usual keyboard

}  // namespace quillbox::testing
