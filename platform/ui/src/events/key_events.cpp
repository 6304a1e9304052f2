#include "platform/base/ansi.h"
#include "platform/ui/src/events/arrivals.h"
#include "platform/ui/src/events/event_bridge.h"

namespace quillbox::events {
namespace {

// Keys that mean a command by themselves, whatever control has the focus.
void CommandKey(NativeLink& link, const QKeyEvent& e, int key) {
  TWinControl& control = *link.control;
  switch (e.key()) {
    case Qt::Key_Cut: return control.WMCut();
    case Qt::Key_Copy: return control.WMCopy();
    case Qt::Key_Paste: return control.WMPaste();
    case Qt::Key_Undo: return control.WMUndo();
    default: break;
  }
  if (key != vkMenu) return;
  const QWidget& widget = *ControlAccess::Widget(control);
  const bool writes = widget.testAttribute(Qt::WA_InputMethodEnabled);
  const QRect caret = writes ? widget.inputMethodQuery(Qt::ImCursorRectangle).toRect() : QRect();
  const QPoint at = widget.rect().intersects(caret) ? caret.bottomLeft() : widget.rect().center();
  ControlAccess::ContextMenu(control, FromQPoint(at - link.ClientOffset()));
}

// Whether the key types or deletes text there, and goes on with it while it is held down.
bool WritesText(TWinControl& control, const TKeyMessage& m) {
  const unsigned wanted = control.WantedKeys();
  if (!(wanted & kWantChars) || (m.key >= vkF1 && m.key < vkF1 + 24)) return false;
  if (m.key == vkBack || m.key == vkDelete) return !m.shift.alt;
  if (m.key == vkReturn) return (wanted & kWantAllKeys) || control.CMWantSpecialKey(m.key);
  return m.key != vkEscape && m.key != vkInsert && m.shift.ctrl == m.shift.alt;  // together they type signs
}

TRef<TWinControl> g_written_in;  // with the key that is held down

}  // namespace

// A held key moves, and types and deletes text where it was pressed. It gives no command again, and
// none to a window that has come meanwhile.
bool KeyPressed(NativeLink& link, QKeyEvent& e, const NativeHandler& native) {
  TWinControl* control = link.control;
  const TRef<TWinControl> alive(control);
  TKeyMessage m;
  m.key = ToKeyCode(e);
  m.keypad = e.modifiers() & Qt::KeypadModifier;
  m.repeated = IsHeldOn(e);
  m.shift = ToShiftState(e.modifiers(), QApplication::mouseButtons());
  if (m.key == vkF10 && m.shift.shift) m.key = vkMenu;  // of keyboards without one

  const TRef<TForm> form(control->ParentForm());
  const bool moves = IsMovingKey(m.key) && !m.shift.alt;
  const bool goes_on = m.repeated && g_written_in && g_written_in->ContainsControl(control);
  if (m.repeated && !moves && !goes_on) return true;
  if (!m.repeated) {
    g_written_in = nullptr;
    ControlAccess::KeyComes(*control);
    if (m.key == vkEscape && ControlAccess::DragEnded(false)) return true;
    if (form && m.key && ControlAccess::MenuKey(*form, m.key, m.shift)) return true;
    if (!alive) return true;
  }
  if (m.key && !goes_on && ControlAccess::DialogKey(*control, m.key, m.shift)) return true;
  if (!alive) return true;
  if (!m.repeated && WritesText(*control, m)) g_written_in = control;

  const std::u16string text = m.key == vkDelete ? std::u16string() : e.text().toStdU16String();
  const auto narrow = [](char16_t wide) { return (Utf16ToAnsi({&wide, 1}) + '?').front(); };
  const bool command = m.shift.alt && !m.shift.ctrl;  // Ctrl and Alt together type signs on many keyboards
  if (m.key) {
    Flight flight(control, e, text.empty() ? &native : nullptr);
    m.handled = true;  // when a hook holds it back
    ControlAccess::Hooked(*control, {.kind = EventKind::KeyDown, .key = &m}, [&] {
      m.handled = false;
      control->WMKeyDown(m);
    });
    if (!alive || m.handled) return true;
  }
  if (text.empty()) {
    if (link.control) CommandKey(link, e, m.key);
    return true;
  }
  if (command) {
    if (form) ControlAccess::DialogChar(*form, narrow(text[0]));
    return true;
  }
  for (const char16_t wide : text) {
    if (!alive) return true;
    const char typed = narrow(wide);
    TKeyMessage c = m;
    c.wide = wide;
    c.key = static_cast<unsigned char>(typed);
    // A handler may put another character in the typed one's place.
    const NativeHandler insert = [&](QEvent&) {
      const char now = static_cast<char>(c.key);
      if (now == typed && text.size() == 1) return native(e);
      QKeyEvent changed(QEvent::KeyPress, 0, Qt::NoModifier, ToQString(std::string(1, now)));
      return native(changed);
    };
    Flight flight(control, e, &insert);
    ControlAccess::Hooked(*control, {.kind = EventKind::Char, .key = &c}, [&] { control->WMChar(c); });
  }
  return true;
}

bool KeyReleased(NativeLink& link, QKeyEvent& e, const NativeHandler& native) {
  TKeyMessage m;
  m.key = ToKeyCode(e);
  m.shift = ToShiftState(e.modifiers(), QApplication::mouseButtons());
  if (!m.key || e.isAutoRepeat()) return true;
  Flight flight(link.control, e, &native);
  ControlAccess::Hooked(*link.control, {.kind = EventKind::KeyUp, .key = &m}, [&] { link.control->WMKeyUp(m); });
  return true;
}

// Text from an input method: single signs go the way of typed ones.
bool TextComposed(NativeLink& link, QInputMethodEvent& e, const NativeHandler& native) {
  if (e.commitString().isEmpty()) return native(e);
  link.control->SendWideText(e.commitString().toStdU16String());
  e.accept();
  return true;
}

}  // namespace quillbox::events
