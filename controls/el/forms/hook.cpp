#include "controls/el/forms/hook.h"

#include "controls/el/tools/change.h"
#include "platform/base/reference_property.h"

namespace quillbox::el {

const ClassInfo& TElHook::Info() {
  using T = TElHook;
  static const ClassInfo info = ClassTable<T>("TElHook", TComponent::Info())
                                    .Property("Active", &T::GetActive, &T::SetActive, false)
                                    .Field("DesignActive", &T::DesignActive, false)
                                    .Add(Reference<T, TControl>("Control", &T::GetControl, &T::SetControl));
  return info;
}
const ClassInfo& TElHook::Class() const { return Info(); }

void TElHook::SetActive(bool on) {
  if (!Changes(active_, on) || !control_) return;
  if (!on) return control_->RemoveHook(this);
  control_->AddHook(
      this, [this](TControlEvent& event) { RunBeforeHandler(event, event.handled); },
      [this](TControlEvent& event) { RunAfterHandler(event, event.handled); });
}

void TElHook::SetControl(TControl* control) {
  if (control == watched_) return;
  const bool was_active = active_;
  SetActive(false);
  control_ = control;
  watched_ = control;
  if (!control) return;
  FreeNotification(control);
  SetActive(was_active);
}

void TElHook::RunBeforeHandler(TControlEvent& event, bool& handled) {
  if (OnBeforeProcess) OnBeforeProcess(this, event, handled);
}

void TElHook::RunAfterHandler(TControlEvent& event, bool& handled) {
  if (OnAfterProcess) OnAfterProcess(this, event, handled);
}

void TElHook::Notification(TComponent* component, TOperation operation) {
  if (operation == TOperation::Removed && component == watched_) SetControl(nullptr);
  TComponent::Notification(component, operation);
}

}  // namespace quillbox::el
