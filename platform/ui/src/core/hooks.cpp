// Those who watch the events of a control that is not theirs.
#include "platform/ui/src/control_access.h"

namespace quillbox {

void TControl::AddHook(TComponent* listener, THook before, THook after) {
  std::erase_if(hooks_, [](const Hook& hook) { return !hook.listener; });
  hooks_.insert(hooks_.begin(), {TRef<TComponent>(listener), std::move(before), std::move(after)});
}

void TControl::RemoveHook(TComponent* listener) {
  std::erase_if(hooks_, [&](const Hook& hook) { return !hook.listener || hook.listener == listener; });
}

void ControlAccess::RunHooks(TControl& control, TControlEvent& event, bool before) {
  const auto life = control.Life();
  const std::vector<TControl::Hook> hooks = control.hooks_;  // one may take itself or others out
  const auto still_there = [&](const TControl::Hook& hook) {
    return hook.listener && std::any_of(control.hooks_.begin(), control.hooks_.end(),
                                        [&](const auto& other) { return other.listener == hook.listener.Get(); });
  };
  event.handled = false;
  for (const TControl::Hook& hook : hooks) {
    if (life.expired() || event.handled) return;
    const TControl::THook& call = before ? hook.before : hook.after;
    if (call && still_there(hook)) call(event);
  }
}

}  // namespace quillbox
