#pragma once

#include "platform/ui/controls.h"

// What the library's controls tell each other about backgrounds.
namespace quillbox::el {

enum TElMessageId {
  EL_BKGNDAREA = 2350,     // the host of an image form may change `area`, over which its picture is laid
  EL_BKGNDCHANGED = 7413,  // what lies behind the control has changed
  EL_OWNBKGND = 7415,      // true: the host paints its own background
  EL_REPAINTED = 7416,     // `sender` has changed `area` of the parent: transparent controls there follow
};

struct TElMessage {
  TElMessageId id;
  TRect* area = nullptr;
  const TControl* sender = nullptr;
};

class TElMessageReceiver {
 public:
  virtual bool Receive(const TElMessage& message) = 0;

 protected:
  ~TElMessageReceiver() = default;
};

bool Perform(TControl& control, const TElMessage& message);  // false when it is no receiver
void Broadcast(TWinControl& parent, const TElMessage& message);
// What most controls do with one.
bool RepaintForMessage(TWinControl& control, const TElMessage& message, bool transparent);

}  // namespace quillbox::el
