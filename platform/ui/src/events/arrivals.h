#pragma once

#include "platform/ui/src/control_access.h"

// What has come to the front or under the pointer, and when. A hand is faster than the eye: what it does
// then may have been meant for what was there before.
namespace quillbox {

// Asked once about each event, before a window gets it.
bool IsMeant(QObject& receiver, const QEvent& event);

// A window asks something new. Keys have waited for it.
void QuestionComes(QWindow& window);

// The key has been held down since an earlier press.
bool IsHeldOn(const QKeyEvent& press);

// Keys that move, in text, lists and dialogs.
bool IsMovingKey(int key);

// The last thing that she has done was to press the key of a letter.
bool HasJustTyped();

// The time of the last event and what has passed since, by the clock of the window system.
quint64 EventTime();

}  // namespace quillbox
