#include "controls/entry/timer_pool.h"

#include <algorithm>
#include <climits>

#include "platform/base/properties.h"
#include "platform/ui/forms.h"

namespace quillbox {
namespace {
constexpr unsigned kShortest = 55;  // milliseconds
constexpr int kEarly = 27;          // a trigger may come this much too soon

// The tick count starts again after some weeks; the difference holds.
int Waited(unsigned since, unsigned now) { return static_cast<int>(now - since); }
}  // namespace

const ClassInfo& TOvcTimerPool::Info() {
  static const ClassInfo info =
      ClassTable<TOvcTimerPool>("TOvcTimerPool", TComponent::Info()).ReadOnlyText("About", kEntryControlsVersion);
  return info;
}
const ClassInfo& TOvcTimerPool::Class() const { return Info(); }

TOvcTimerPool::TOvcTimerPool(TComponent* owner) : TComponent(owner), timer_(nullptr) {
  timer_.OnTimer = [this](TObject*) { HandlePoolTimer(); };
}

unsigned TOvcTimerPool::Now() const { return GetTickCount(); }

int TOvcTimerPool::RegisterTrigger(unsigned interval, TTriggerEvent callback) {
  return Add(interval, std::move(callback), true);
}

int TOvcTimerPool::RegisterOneShotTrigger(unsigned interval, TTriggerEvent callback) {
  return Add(interval, std::move(callback), false);
}

int TOvcTimerPool::Add(unsigned interval, TTriggerEvent callback, bool repeating) {
  Trigger trigger;
  for (const Trigger& t : triggers_) trigger.handle = std::max(trigger.handle, t.handle + 1);
  trigger.interval = std::clamp<unsigned>(interval, kShortest, INT_MAX);
  trigger.last_tick = Now();
  trigger.callback = std::move(callback);
  trigger.repeating = repeating;
  const int handle = trigger.handle;
  const auto place = std::upper_bound(triggers_.begin(), triggers_.end(), trigger.interval,
                                      [](unsigned i, const Trigger& t) { return i < t.interval; });
  triggers_.insert(place, std::move(trigger));
  RestartPoolTimer();
  return handle;
}

void TOvcTimerPool::UnregisterTrigger(int handle) {
  if (std::erase_if(triggers_, [&](const Trigger& t) { return t.handle == handle; })) RestartPoolTimer();
}

unsigned TOvcTimerPool::ComputeTimerPeriod() const {
  if (triggers_.empty()) return 0;
  const unsigned now = Now();
  unsigned period = INT_MAX;
  for (const Trigger& t : triggers_) {
    const int left = static_cast<int>(t.interval) - Waited(t.last_tick, now);
    period = std::min({period, t.interval, static_cast<unsigned>(std::max(left, 0))});
  }
  period = std::max(period, kShortest);
  // Lowered until it divides every interval.
  for (size_t i = 0; i < triggers_.size() && period > kShortest;) {
    const unsigned rest = triggers_[i].interval % period;
    period -= rest;
    i = rest ? 0 : i + 1;
  }
  return std::max(period, kShortest);
}

void TOvcTimerPool::RestartPoolTimer() {
  resolution_ = ComputeTimerPeriod();
  timer_.SetInterval(static_cast<int>(resolution_));
  timer_.SetEnabled(resolution_ > 0);
}

void TOvcTimerPool::HandlePoolTimer() {
  const unsigned now = Now();
  const auto due = [&](const Trigger& t) {
    return Waited(t.last_tick, now) >= static_cast<int>(t.interval) - kEarly;
  };
  // Callbacks add and remove triggers, and a new one may take over a handle.
  std::vector<int> handles;
  for (const Trigger& t : triggers_) {
    if (due(t)) handles.push_back(t.handle);
  }
  const auto life = Life();
  for (const int handle : handles) {
    const auto t = std::find_if(triggers_.begin(), triggers_.end(),
                                [&](const Trigger& x) { return x.handle == handle && due(x); });
    if (t == triggers_.end()) continue;
    const unsigned interval = t->interval;
    const int elapsed = Waited(t->last_tick, now);
    const TTriggerEvent callback = t->callback;
    t->last_tick = now;
    if (!t->repeating) {
      triggers_.erase(t);
      RestartPoolTimer();
    }
    if (callback) callback(this, handle, interval, elapsed);
    if (life.expired()) return;
    if (OnAllTriggers) OnAllTriggers(this, handle, interval, elapsed);
    if (life.expired()) return;
  }
}

}  // namespace quillbox
