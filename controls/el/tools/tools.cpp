#include "controls/el/tools/tools.h"

#include "platform/ui/forms.h"
#include "platform/ui/sound.h"

namespace quillbox::el {

TRect CenterRect(int width, int area_width, int height, int area_height) {
  const int left = Max(area_width / 2 - width / 2, 0);
  const int top = Max(area_height / 2 - height / 2, 0);
  return {left, top, left + Min(width, area_width) - 1, top + Min(height, area_height) - 1};
}

void TElMessagePump::ProcessMessages() { Application().ProcessMessages(); }

bool PlaySoundFile(const std::string& file_name, bool asynchronous) { return PlaySound(file_name, !asynchronous); }

TShiftState GetShiftState() {
  const TShiftState now = CurrentShift();
  return {.shift = now.shift, .ctrl = now.ctrl, .alt = now.alt};
}

TForm* GetOwnerForm(TComponent* component) {
  for (; component; component = component->Owner())
    if (auto* form = dynamic_cast<TForm*>(component)) return form;
  return nullptr;
}

TWinControl* GetOwnerWinControl(TComponent* component) {
  if (TForm* form = GetOwnerForm(component)) return form;
  while (component && component->Owner()) component = component->Owner();
  auto* control = dynamic_cast<TWinControl*>(component);
  if (component && !control) throw EInvalidOperation("Invalid class typecast");
  return control;
}

}  // namespace quillbox::el
