#pragma once

#include "controls/entry/collections.h"
#include "controls/entry/command_processor.h"
#include "controls/entry/timer_pool.h"

namespace quillbox {

// Base of the components of this folder that are not seen.
class TOvcComponent : public TComponent, public TOvcCollectionStreamer {
 public:
  using TComponent::TComponent;
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();
  std::string About() const { return kEntryControlsVersion; }
  void Loaded() override;

 protected:
  void GetChildren(const std::function<void(TComponent*)>& visit) override;
};

enum TOvcEntryOption : unsigned {
  efoAutoAdvanceChar = 1,
  efoAutoAdvanceLeftRight = 2,
  efoAutoAdvanceUpDown = 4,
  efoAutoSelect = 8,
  efoBeepOnError = 16,
  efoInsertPushes = 32,
};

// What the entry controls of a form share: key tables and one timer. A form that
// has such controls makes one in its constructor: new TOvcController(this).
class TOvcController : public TOvcComponent {
 public:
  explicit TOvcController(TComponent* owner);
  const ClassInfo& Class() const override;
  static const ClassInfo& Info();

  TOvcCommandProcessor& EntryCommands() { return commands_; }
  TOvcTimerPool& TimerPool() { return timer_pool_; }
  unsigned EntryOptions = efoAutoSelect | efoBeepOnError | efoInsertPushes;

  // First year of the hundred that two-digit years fall into.
  int GetEpoch() const;
  void SetEpoch(int year);  // 1600 to 3999; others are ignored
  bool IsSpecialControl(TWinControl* control);

  TEvent<int, const std::string&> OnError;
  TEvent<int&> OnGetEpoch;
  TEvent<int> OnDelayNotify;
  TEvent<TWinControl*, bool&> OnIsSpecialControl;
  TEvent<TWinControl*> OnPostEdit;  // who gets the focus
  TEvent<TWinControl*> OnPreEdit;   // who had it
  TTriggerEvent OnTimerTrigger;     // every trigger of the pool, which is the sender

 private:
  TOvcCommandProcessor commands_;
  TOvcTimerPool timer_pool_;
  int epoch_;
};

TOvcController* LocateFormController(const TComponent* form);  // null when there is none
TForm* NearestParentForm(const TControl* control);
int CenturyOfToday();
// The base and the first number from 1 that names no component of the form.
std::string NextFreeComponentName(const TComponent& form, const std::string& base);
// The font turned by an angle in degrees.
void MakeAngledFont(const TFont& font, int angle, TFont& result);

}  // namespace quillbox
