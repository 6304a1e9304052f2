#include "app/main_form/main_notebook.h"

#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

bool HasAccelerator(TWinControl& parent, char character) {
  for (int i = 0; i < parent.ControlCount(); ++i) {
    TControl* control = parent.Controls(i);
    if (!control->GetVisible() || !control->GetEnabled()) continue;
    const bool captioned = dynamic_cast<TButton*>(control) || dynamic_cast<TCheckBox*>(control) ||
                           dynamic_cast<TRadioButton*>(control) || dynamic_cast<TLabel*>(control);
    if (captioned && IsAccelerator(character, control->GetCaption())) return true;
    if (auto* inner = dynamic_cast<TWinControl*>(control); inner && HasAccelerator(*inner, character)) return true;
  }
  return false;
}

}  // namespace

bool MainNotebook::TurnByKey(int key, TShiftState shift) {
  if (key != vkTab || !shift.ctrl) return false;
  const int page = shift.shift ? PreviousSelectablePage(GetPageIndex()) : NextSelectablePage(GetPageIndex());
  if (page < 0) return true;
  SetPageIndex(page);
  if (GetPageIndex() != page) return true;
  TWinControl* first = FindNextControl(nullptr, true);
  if (!first || !first->FocusIfPossible()) FocusIfPossible();
  return true;
}

bool MainNotebook::CMDialogChar(char character) {
  TOvcTabPage* front = GetPage(GetPageIndex());
  if (front && HasAccelerator(*front, character)) return TOvcCustomControlEx::CMDialogChar(character);
  return TOvcNotebook::CMDialogChar(character);
}

}  // namespace quillbox
