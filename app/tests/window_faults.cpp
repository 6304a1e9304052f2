#include "app/tests/window_faults.h"

#include <map>

#include "controls/entry/notebook.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

template <class... Kinds>
bool IsA(const TControl& control) {
  return (dynamic_cast<const Kinds*>(&control) || ...);
}

bool ShowsCaption(const TControl& control) {
  return IsA<TLabel, TButton, TSpeedButton, TCheckBox, TRadioButton>(control);
}

// Those that answer to Alt and a letter. Tabs do so for pages that are not in front, too.
std::vector<std::string> CaptionsOf(TControl& control) {
  std::vector<std::string> captions;
  if (ShowsCaption(control)) captions.push_back(control.GetCaption());
  if (const auto* notebook = dynamic_cast<TOvcNotebook*>(&control))
    for (int i = 0; i < notebook->PageCount(); ++i) captions.push_back(notebook->GetPage(i)->GetCaption());
  if (const auto* pages = dynamic_cast<TPageControl*>(&control))
    for (int i = 0; i < pages->PageCount(); ++i)
      if (pages->Pages(i)->GetTabVisible()) captions.push_back(pages->Pages(i)->GetCaption());
  return captions;
}

std::string LettersOf(const std::string& caption) {
  std::string letters;
  for (const char letter : std::string("ABCDEFGHIJKLMNOPQRSTUVWXYZ0123456789"))
    if (IsAccelerator(letter, caption)) letters += letter;
  return letters;
}

bool IsCutOff(TControl& control) {
  const TWinControl& parent = *control.GetParent();
  if (!ShowsCaption(control) && !IsA<TComboBox, TEdit, TSpinEdit>(control)) return false;
  if (control.BoundsRect().right > parent.GetWidth() || control.BoundsRect().bottom > parent.GetHeight())
    return true;
  const auto* label = dynamic_cast<TLabel*>(&control);
  if (label && label->WordWrap) return control.GetHeight() < control.HeightFor(control.GetWidth());
  if (!ShowsCaption(control) || control.GetCaption().empty() || (label && label->EndEllipsis)) return false;
  return control.GetWidth() < control.Font().Metrics().Width(control.GetCaption()) -
                                  std::ssize(LettersOf(control.GetCaption())) * control.Font().Metrics().Width("&");
}

// A window scrolls only where the screen leaves it no room.
bool HasToBeScrolledTo(const TForm& form, const TControl& control) {
  const TRect screen = Screen().WorkArea();
  if (form.GetWidth() >= screen.Width() || form.GetHeight() >= screen.Height()) return false;
  const TPoint at = control.ClientOrigin() - form.ClientOrigin();
  return at.x + control.GetWidth() > form.ClientWidth() || at.y + control.GetHeight() > form.ClientHeight();
}

const char* FaultOf(TControl& control) {
  if (IsCutOff(control)) return "is cut off";
  const auto* label = dynamic_cast<TLabel*>(&control);
  if (label && !label->FocusControl && !LettersOf(label->GetCaption()).empty()) return "leads to no control";
  if (!IsA<TButton, TSpeedButton>(control)) return nullptr;
  const auto* button = dynamic_cast<TButton*>(&control);
  if (Called(control).empty()) return "is a button without a caption or a hint";
  const bool is_tab_stop = button ? button->GetTabStop() : control.GetParent()->GetTabStop();
  if (!is_tab_stop && LettersOf(control.GetCaption()).empty()) return "cannot be reached by the keyboard";
  if (!control.OnClick && (!button || button->ModalResult == mrNone)) return "does nothing";
  return nullptr;
}

}  // namespace

std::vector<TControl*> SeenControls(TWinControl& parent) {
  std::vector<TControl*> seen;
  for (int i = 0; i < parent.ControlCount(); ++i) {
    TControl* control = parent.Controls(i);
    if (!control->Showing()) continue;
    seen.push_back(control);
    if (auto* holder = dynamic_cast<TWinControl*>(control))
      for (TControl* inner : SeenControls(*holder)) seen.push_back(inner);
  }
  return seen;
}

std::string Called(const TControl& control) {
  if (!control.GetCaption().empty()) return control.GetCaption();
  return control.GetHint().empty() ? control.GetName() : control.GetHint();
}

std::vector<std::string> WindowFaults(TForm& form) {
  std::vector<std::string> faults;
  std::map<char, std::string> claimed;
  for (TControl* control : SeenControls(form)) {
    if (const char* fault = FaultOf(*control)) faults.push_back('"' + Called(*control) + "\" " + fault);
    if (IsA<TButton>(*control) && HasToBeScrolledTo(form, *control))
      faults.push_back('"' + Called(*control) + "\" lies beyond the window's edge");
    for (const std::string& caption : CaptionsOf(*control))
      for (const char letter : LettersOf(caption))
        if (const auto [first, is_new] = claimed.emplace(letter, caption); !is_new)
          faults.push_back('"' + first->second + "\" and \"" + caption + "\" share a letter");
  }
  return faults;
}

}  // namespace quillbox
