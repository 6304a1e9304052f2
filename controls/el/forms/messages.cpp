#include "controls/el/forms/messages.h"

namespace quillbox::el {

bool Perform(TControl& control, const TElMessage& message) {
  auto* receiver = dynamic_cast<TElMessageReceiver*>(&control);
  return receiver && receiver->Receive(message);
}

void Broadcast(TWinControl& parent, const TElMessage& message) {
  for (int i = 0; i < parent.ControlCount(); ++i) {
    TControl* child = parent.Controls(i);
    auto* holder = dynamic_cast<TWinControl*>(child);
    // Rows and columns stand between a window and its controls.
    if (holder && !dynamic_cast<TElMessageReceiver*>(child) && message.id == EL_BKGNDCHANGED)
      Broadcast(*holder, message);
    else
      Perform(*child, message);
  }
}

bool RepaintForMessage(TWinControl& control, const TElMessage& message, bool transparent) {
  if (message.id == EL_BKGNDCHANGED) {
    control.Invalidate();
    Broadcast(control, message);
  } else if (message.id == EL_REPAINTED && transparent && message.area && message.sender != &control) {
    const TRect shared = message.area->Intersected(control.BoundsRect());
    if (shared.Empty()) return false;
    control.InvalidateRect(shared.Offset(-control.GetLeft(), -control.GetTop()));
    control.Update();
  }
  return false;
}

}  // namespace quillbox::el
