#include "controls/el/buttons/button_control.h"

#include "platform/base/properties.h"

namespace quillbox::el {

const ClassInfo& TElButtonControl::Info() {
  using T = TElButtonControl;
  static const auto money_flat = [](const T& button) { return button.GetMoneyFlat(); };
  static const ClassInfo info =
      ClassTable<T>("TElButtonControl", TButton::Info())
          .Property("Transparent", &T::GetTransparent, &T::SetTransparent, false)
          .Enumeration("TextDrawType", {"tdtNormal", "tdtShadowed", "tdtRaised"}, &T::GetTextDrawType,
                       &T::SetTextDrawType, tdtNormal)
          .Property("MoneyFlat", &T::GetMoneyFlat, &T::SetMoneyFlat, false)
          .Property("MoneyFlatActiveColor", &T::GetMoneyFlatActiveColor, &T::SetMoneyFlatActiveColor)
          .StoredIf(money_flat)
          .Property("MoneyFlatInactiveColor", &T::GetMoneyFlatInactiveColor, &T::SetMoneyFlatInactiveColor)
          .StoredIf(money_flat)
          .Property("MoneyFlatDownColor", &T::GetMoneyFlatDownColor, &T::SetMoneyFlatDownColor)
          .StoredIf(money_flat)
          .Property("UseXPThemes", &T::GetUseXPThemes, &T::SetUseXPThemes, true);
  return info;
}
const ClassInfo& TElButtonControl::Class() const { return Info(); }

TElButtonControl::TElButtonControl(TComponent* owner, const std::string& caption) : Themed(owner, caption) {
  control_style_ = csCaptureMouse | csDoubleClicks | csTransparent;  // an opaque one paints its face over that
  SetColor(clBtnFace);
}

}  // namespace quillbox::el
