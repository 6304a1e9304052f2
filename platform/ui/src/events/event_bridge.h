#pragma once

#include "platform/ui/src/control_access.h"

// The toolkit's events as those of controls. ControlAccess::Dispatch hands each to its function.
namespace quillbox::events {

// An event on its way through a control; the innermost one is current.
struct InFlight {
  TControl* control;
  QEvent* event;
  const NativeHandler* native;
  bool ran = false;
  bool used = false;
  InFlight* outer;
};
inline InFlight* g_current = nullptr;

class Flight {
 public:
  Flight(TControl* control, QEvent& event, const NativeHandler* native)
      : state_{control, &event, native, native == nullptr, false, g_current} {
    g_current = &state_;
  }
  ~Flight() { g_current = state_.outer; }
  bool used() const { return state_.used; }

 private:
  InFlight state_;
};

// mouse_events.cpp
void SetHot(TControl* now);
bool MousePressed(NativeLink& link, QWidget& widget, QMouseEvent& e, const NativeHandler& native);
bool MouseReleased(NativeLink& link, QMouseEvent& e, const NativeHandler& native);
bool MouseMoved(NativeLink& link, QWidget& widget, QMouseEvent& e, const NativeHandler& native);
bool WheelTurned(NativeLink& link, QWidget& widget, QWheelEvent& e, const NativeHandler& native);
bool HintAsked(NativeLink& link, QWidget& widget, QHelpEvent& e);

// key_events.cpp
bool KeyPressed(NativeLink& link, QKeyEvent& e, const NativeHandler& native);
bool KeyReleased(NativeLink& link, QKeyEvent& e, const NativeHandler& native);
bool TextComposed(NativeLink& link, QInputMethodEvent& e, const NativeHandler& native);

}  // namespace quillbox::events
