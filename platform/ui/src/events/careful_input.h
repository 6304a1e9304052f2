#pragma once

#include "platform/ui/src/control_access.h"

// Keeps from windows what a hand that is faster than the eye did not mean for them.
namespace quillbox {

// Asked before a window gets the event: the second press of a double click whose first one was for
// another window or has opened one, or a held key that would choose again and again in a menu or dialog of the
// toolkit.
bool IsStray(QObject& receiver, const QEvent& event);

// A press on a control, told in order; `second` as the toolkit has it. True: it gives no command of its own.
bool IsSecondPress(TControl& target, TPoint screen, bool second);

// The key has been held down since an earlier press.
bool IsHeldOn(const QKeyEvent& press);

// Keys that move, in text, lists and dialogs.
bool IsMovingKey(int key);

// Buttons give commands; the keyboard stays where text is written or something is chosen.
bool IsButton(const TControl& control);

}  // namespace quillbox
