#include "platform/ui/input.h"

#include <map>

#include "platform/base/ansi.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/events/input_state.h"

namespace quillbox {
namespace {

const std::map<int, int>& SpecialKeys() {
  static const std::map<int, int> keys = {{Qt::Key_Backspace, vkBack},   {Qt::Key_Tab, vkTab},
                                          {Qt::Key_Backtab, vkTab},      {Qt::Key_Return, vkReturn},
                                          {Qt::Key_Enter, vkReturn},     {Qt::Key_Shift, vkShift},
                                          {Qt::Key_Control, vkControl},  {Qt::Key_Alt, vkAlt},
                                          {Qt::Key_Pause, vkPause},      {Qt::Key_CapsLock, vkCapsLock},
                                          {Qt::Key_Escape, vkEscape},    {Qt::Key_Space, vkSpace},
                                          {Qt::Key_PageUp, vkPageUp},    {Qt::Key_PageDown, vkPageDown},
                                          {Qt::Key_End, vkEnd},          {Qt::Key_Home, vkHome},
                                          {Qt::Key_Left, vkLeft},        {Qt::Key_Up, vkUp},
                                          {Qt::Key_Right, vkRight},      {Qt::Key_Down, vkDown},
                                          {Qt::Key_Insert, vkInsert},    {Qt::Key_Delete, vkDelete},
                                          {Qt::Key_Menu, vkMenu},        {Qt::Key_Minus, vkMinus},
                                          {Qt::Key_Underscore, vkMinus}, {Qt::Key_Semicolon, 186},
                                          {Qt::Key_Equal, 187},          {Qt::Key_Plus, 187},
                                          {Qt::Key_Comma, 188},          {Qt::Key_Period, 190},
                                          {Qt::Key_Slash, 191},          {Qt::Key_BracketLeft, 219},
                                          {Qt::Key_Backslash, 220},      {Qt::Key_BracketRight, 221},
                                          {Qt::Key_Apostrophe, 222}};
  return keys;
}

int KeypadCode(int key) {
  switch (key) {
    case Qt::Key_Asterisk: return vkMultiply;
    case Qt::Key_Plus: return vkAdd;
    case Qt::Key_Minus: return vkSubtract;
    case Qt::Key_Period:
    case Qt::Key_Comma: return vkDecimal;
    case Qt::Key_Slash: return vkDivide;
    default: return key >= Qt::Key_0 && key <= Qt::Key_9 ? vkNumpad0 + key - Qt::Key_0 : 0;
  }
}

}  // namespace

int ToKeyCode(const QKeyEvent& event) {
  const int key = event.key();
  if (key == 0) return 0;  // a character alone
  if (event.modifiers() & Qt::KeypadModifier)
    if (const int code = KeypadCode(key)) return code;
  if ((key >= Qt::Key_A && key <= Qt::Key_Z) || (key >= Qt::Key_0 && key <= Qt::Key_9)) return key;
  if (key >= Qt::Key_F1 && key <= Qt::Key_F24) return vkF1 + key - Qt::Key_F1;
  // The row of digits: with Shift, or on some keyboards without it, it types signs.
  const unsigned scan = event.nativeScanCode();
  if (scan >= 10 && scan <= 19 && !event.text().isEmpty()) return '0' + static_cast<int>(scan - 9) % 10;
  const auto it = SpecialKeys().find(key);
  if (it != SpecialKeys().end()) return it->second;
  const std::string text = FromQString(event.text());
  return text.empty() ? 0 : 255;  // a key without a code that still types something
}

int ToQtKey(int code) {
  if (code == vkTab) return Qt::Key_Tab;
  if (code == vkReturn) return Qt::Key_Return;
  if (code == vkMinus) return Qt::Key_Minus;
  if (code >= vkF1 && code < vkF1 + 24) return Qt::Key_F1 + code - vkF1;
  if (code >= vkNumpad0 && code < vkNumpad0 + 10) return Qt::Key_0 + code - vkNumpad0;
  if (code == vkAdd) return Qt::Key_Plus;
  if (code == vkSubtract) return Qt::Key_Minus;
  if (code == vkMultiply) return Qt::Key_Asterisk;
  if (code == vkDivide) return Qt::Key_Slash;
  for (const auto& [key, value] : SpecialKeys())
    if (value == code) return key;
  return code;
}

TShiftState ToShiftState(Qt::KeyboardModifiers modifiers, Qt::MouseButtons buttons) {
  TShiftState s;
  s.shift = modifiers & Qt::ShiftModifier;
  s.ctrl = modifiers & Qt::ControlModifier;
  s.alt = modifiers & Qt::AltModifier;
  s.left = buttons & Qt::LeftButton;
  s.right = buttons & Qt::RightButton;
  s.middle = buttons & Qt::MiddleButton;
  return s;
}

Qt::KeyboardModifiers ToQtModifiers(TShiftState shift) {
  Qt::KeyboardModifiers modifiers;
  return modifiers.setFlag(Qt::ShiftModifier, shift.shift)
      .setFlag(Qt::ControlModifier, shift.ctrl)
      .setFlag(Qt::AltModifier, shift.alt);
}

// ---- The present state ----

InputState& Input() {
  static InputState state;
  return state;
}

void InputState::Follow(const QEvent& event) {
  if (event.type() == QEvent::KeyPress)
    keys.insert(ToKeyCode(static_cast<const QKeyEvent&>(event)));
  else if (event.type() == QEvent::KeyRelease)
    keys.erase(ToKeyCode(static_cast<const QKeyEvent&>(event)));
  else if (event.type() == QEvent::ApplicationDeactivate)
    keys.clear();
}

TShiftState CurrentShift() {
  if (Input().shift) return *Input().shift;
  return ToShiftState(QGuiApplication::queryKeyboardModifiers(), QGuiApplication::mouseButtons());
}

TPoint GetCursorPos() { return Input().simulated.value_or(FromQPoint(QCursor::pos())); }

bool KeyIsDown(int key) {
  const TShiftState s = CurrentShift();
  switch (key) {
    case 1: return s.left;
    case 2: return s.right;
    case 4: return s.middle;
    case vkShift: return s.shift;
    case vkControl: return s.ctrl;
    case vkAlt: return s.alt;
    default: return Input().keys.count(key) > 0;
  }
}

// ---- Keys sent by the program ----

void TWinControl::SendKeyDown(int key, TShiftState shift) {
  QWidget* widget = ToWidget(native_);
  if (!widget) return;
  QKeyEvent event(QEvent::KeyPress, ToQtKey(key), ToQtModifiers(shift));
  QCoreApplication::sendEvent(widget, &event);
}

void TWinControl::SendChar(char character) { SendWideText(AnsiToUtf16({&character, 1})); }

void TWinControl::SendWideText(std::u16string_view text) {
  QWidget* widget = ToWidget(native_);
  if (!widget) return;
  QKeyEvent event(QEvent::KeyPress, 0, Qt::NoModifier, QStringView(text).toString());
  QCoreApplication::sendEvent(widget, &event);
}

}  // namespace quillbox
