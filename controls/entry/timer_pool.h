#pragma once

#include <vector>

#include "platform/base/component.h"
#include "platform/ui/std_controls.h"

namespace quillbox {

inline constexpr const char* kEntryControlsVersion = "v3.07";

// Sender, handle, interval, time since the last call (both in milliseconds).
using TTriggerEvent = TEvent<int, unsigned, int>;

// Many clients share one timer, whose period suits all of their intervals. A
// trigger may come up to 27 milliseconds early.
class TOvcTimerPool : public TComponent {
 public:
  explicit TOvcTimerPool(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  // Calls every `interval` milliseconds (55 at least) until unregistered.
  int RegisterTrigger(unsigned interval, TTriggerEvent callback);
  int RegisterOneShotTrigger(unsigned interval, TTriggerEvent callback);
  void UnregisterTrigger(int handle);  // an unknown one is ignored

  unsigned Resolution() const { return resolution_; }  // the timer's period; 0: it is off
  TTriggerEvent OnAllTriggers;

 protected:
  virtual void HandlePoolTimer();  // one tick of the timer
  virtual unsigned Now() const;

 private:
  struct Trigger {
    int handle = 0;
    unsigned interval = 0;
    unsigned last_tick = 0;
    TTriggerEvent callback;
    bool repeating = true;
  };
  int Add(unsigned interval, TTriggerEvent callback, bool repeating);
  unsigned ComputeTimerPeriod() const;
  void RestartPoolTimer();
  std::vector<Trigger> triggers_;  // by interval
  unsigned resolution_ = 0;
  TTimer timer_;
};

}  // namespace quillbox
