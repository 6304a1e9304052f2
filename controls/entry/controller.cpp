#include "controls/entry/controller.h"

#include "platform/base/dates.h"
#include "platform/base/numbers.h"
#include "platform/base/properties.h"
#include "platform/ui/forms.h"

namespace quillbox {

const ClassInfo& TOvcComponent::Info() {
  static const ClassInfo info =
      ClassTable<TOvcComponent>("TOvcComponent", TComponent::Info()).ReadOnlyText("About", kEntryControlsVersion);
  return info;
}
const ClassInfo& TOvcComponent::Class() const { return Info(); }

void TOvcComponent::Loaded() {
  TComponent::Loaded();
  CollectionsLoaded();
}

void TOvcComponent::GetChildren(const std::function<void(TComponent*)>& visit) {
  TComponent::GetChildren(visit);
  VisitStoredItems(visit);
}

// ---- The controller ----

const ClassInfo& TOvcController::Info() {
  static const ClassInfo info =
      ClassTable<TOvcController>("TOvcController", TOvcComponent::Info())
          .Object("EntryCommands", &TOvcController::EntryCommands)
          .Set("EntryOptions",
               {"efoAutoAdvanceChar", "efoAutoAdvanceLeftRight", "efoAutoAdvanceUpDown", "efoAutoSelect",
                "efoBeepOnError", "efoInsertPushes"},
               &TOvcController::EntryOptions, efoAutoSelect | efoBeepOnError | efoInsertPushes)
          .Property("Epoch", &TOvcController::GetEpoch, &TOvcController::SetEpoch);
  return info;
}
const ClassInfo& TOvcController::Class() const { return Info(); }

TOvcController::TOvcController(TComponent* owner)
    : TOvcComponent(owner), timer_pool_(nullptr), epoch_(CenturyOfToday()) {
  timer_pool_.OnAllTriggers = [this](TObject* sender, int handle, unsigned interval, int elapsed) {
    if (OnTimerTrigger) OnTimerTrigger(sender, handle, interval, elapsed);
  };
}

int TOvcController::GetEpoch() const {
  int epoch = epoch_;
  if (OnGetEpoch) OnGetEpoch(const_cast<TOvcController*>(this), epoch);
  return epoch;
}

void TOvcController::SetEpoch(int year) {
  if (year >= 1600 && year <= 3999) epoch_ = year;
}

bool TOvcController::IsSpecialControl(TWinControl* control) {
  bool special = false;
  if (OnIsSpecialControl) OnIsSpecialControl(this, control, special);
  return special;
}

// ---- What the entry controls look up ----

TOvcController* LocateFormController(const TComponent* form) {
  for (int i = 0; form && i < form->ComponentCount(); ++i) {
    if (auto* controller = dynamic_cast<TOvcController*>(form->Components(i))) return controller;
  }
  return nullptr;
}

TForm* NearestParentForm(const TControl* control) {
  TWinControl* parent = control->GetParent();
  while (parent && !dynamic_cast<TForm*>(parent)) parent = parent->GetParent();
  return dynamic_cast<TForm*>(parent);
}

int CenturyOfToday() {
  int year = 0, month = 0, day = 0;
  DecodeDate(Date(), year, month, day);
  return year / 100 * 100;
}

std::string NextFreeComponentName(const TComponent& form, const std::string& base) {
  TComponent(nullptr).SetName(base + "1");  // raises for a name that no component can have
  for (int i = 1;; ++i) {
    const std::string name = base + IntToStr(i);
    if (!form.FindComponent(name)) return name;
  }
}

void MakeAngledFont(const TFont& font, int angle, TFont& result) {
  result.Assign(font);
  result.SetCharset(1);
  result.SetOrientation(angle * 10);
}

}  // namespace quillbox
