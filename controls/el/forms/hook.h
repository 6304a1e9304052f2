#pragma once

#include "platform/ui/controls.h"

namespace quillbox::el {

using TElHookEvent = TEvent<TControlEvent&, bool&>;  // the event, handled

// Watches the events of any control. Of several hooks the one switched on last runs first; one that
// handles an event beforehand keeps it from the others and from the control.
class TElHook : public TComponent {
 public:
  explicit TElHook(TComponent* owner = nullptr) : TComponent(owner) {}
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  bool GetActive() const { return active_; }
  void SetActive(bool on);
  TControl* GetControl() const { return control_.Get(); }
  void SetControl(TControl* control);  // null switches it off
  bool DesignActive = false;           // nothing is ever designed in the running program
  TElHookEvent OnBeforeProcess, OnAfterProcess;

 protected:
  virtual void RunBeforeHandler(TControlEvent& event, bool& handled);
  virtual void RunAfterHandler(TControlEvent& event, bool& handled);
  void Notification(TComponent* component, TOperation operation) override;

 private:
  TRef<TControl> control_;
  const TComponent* watched_ = nullptr;  // still known while it dies
  bool active_ = false;
};

}  // namespace quillbox::el
