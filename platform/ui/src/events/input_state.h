#pragma once

#include <optional>
#include <set>

#include "platform/ui/input.h"
#include "platform/ui/src/qt_all.h"

namespace quillbox {

// What is held down and where the pointer is, followed through every event of the
// program; simulated input sets it too.
struct InputState {
  std::set<int> keys;                // our codes
  std::optional<TPoint> simulated;   // in place of the real pointer
  std::optional<TShiftState> shift;  // in place of the real keys and buttons
  std::optional<quint64> time;       // in place of the window system's clock
  void Follow(const QEvent& event);
};
InputState& Input();

}  // namespace quillbox
