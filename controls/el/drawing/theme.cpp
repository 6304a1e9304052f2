#include "controls/el/drawing/theme.h"

#include "platform/ui/buttons.h"
#include "platform/ui/forms.h"

namespace quillbox::el {
namespace {

unsigned FrameState(ThemeState state) {
  switch (state) {
    case ThemeState::Hot: return fcHot;
    case ThemeState::Pressed: return fcPushed;
    case ThemeState::Disabled: return fcInactive;
    case ThemeState::Defaulted: return fcDefault;
    case ThemeState::Focused: return fcDefault | fcFocused;
    default: return 0;
  }
}

void DrawField(TCanvas& canvas, ThemeState state, const TRect& rect) {
  constexpr int kCorner = 6;
  canvas.Pen().SetColor(state >= ThemeState::Defaulted ? clHighlight : clBtnShadow);
  canvas.Brush().SetColor(state == ThemeState::Disabled ? clBtnFace : clWindow);
  canvas.RoundRect(rect, kCorner, kCorner);
}

}  // namespace

bool ThemeKnows(std::string_view class_name) {
  for (const char* known : {"BUTTON", "COMBOBOX", "EDIT", "STATUS", "GLOBALS", "WINDOW"})
    if (class_name == known) return true;
  return false;
}

ThemeResult DrawThemeBackgroundByClass(std::string_view class_name, TCanvas& canvas, ThemeState state,
                                       const TRect& rect) {
  if (!ThemeKnows(class_name)) return ThemeResult::NotImplemented;
  if (class_name == "BUTTON") {
    canvas.DrawFrameControl(rect, TFrameControl::PushButton, FrameState(state));
  } else if (class_name == "COMBOBOX") {
    canvas.DrawFrameControl(rect, TFrameControl::ComboArrow, FrameState(state));
  } else if (class_name == "STATUS") {
    canvas.DrawFrameControl(rect, TFrameControl::SizeGrip, 0);
  } else if (class_name == "EDIT") {
    DrawField(canvas, state, rect);
  } else {
    canvas.Brush().SetColor(clBtnFace);
    canvas.FillRect(rect);
  }
  return ThemeResult::Done;
}

ThemeResult DrawThemeTextByClass(std::string_view class_name, TCanvas& canvas, ThemeState state,
                                 std::string_view text, unsigned flags, TRect rect) {
  if (!ThemeKnows(class_name)) return ThemeResult::NotImplemented;
  const TColor own = canvas.Font().GetColor();
  if (state == ThemeState::Disabled) canvas.Font().SetColor(clGrayText);
  canvas.DrawText(text, rect, flags);
  canvas.Font().SetColor(own);
  return ThemeResult::Done;
}

ThemeResult GetThemePartSizeByClass(std::string_view class_name, TSize& size) {
  if (!ThemeKnows(class_name)) return ThemeResult::NotImplemented;
  size = {SystemMetrics::scroll_bar_width, SystemMetrics::scroll_bar_width};
  return ThemeResult::Done;
}

}  // namespace quillbox::el
