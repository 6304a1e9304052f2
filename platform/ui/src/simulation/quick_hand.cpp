#include "platform/ui/quick_hand.h"

#include <map>

#include "platform/ui/src/control_access.h"
#include "platform/ui/src/events/input_state.h"
#include "platform/ui/src/simulation/window_events.h"
#include "platform/ui/testing.h"

namespace quillbox {
int ToQtKey(int code);
}

namespace quillbox::testing {
namespace {

int g_time = 10000;

QWindow* WindowAt(QPoint screen) {
  const QWidget* popup = QApplication::activePopupWidget();
  const QWidget* window = popup ? popup : QApplication::topLevelAt(screen);
  return window ? window->windowHandle() : nullptr;
}

void SendKey(QEvent::Type type, int key, const QString& text, bool repeated, TShiftState shift = {}) {
  const QWidget* popup = QApplication::activePopupWidget();
  QWindow* window = popup ? popup->windowHandle() : QGuiApplication::focusWindow();
  // Where a question has been answered, a window manager would give the keyboard to who asked.
  if (!window && QApplication::activeModalWidget()) window = QApplication::activeModalWidget()->windowHandle();
  if (!window) return;
  Qt::KeyboardModifiers modifiers;
  modifiers.setFlag(Qt::ShiftModifier, shift.shift).setFlag(Qt::ControlModifier, shift.ctrl);
  modifiers.setFlag(Qt::AltModifier, shift.alt);
  Input().shift = shift;
  qt_handleKeyEvent(window, type, key, modifiers, text, repeated, g_time += 30);
  Input().shift.reset();
  ProcessEvents();
}

}  // namespace

void ClickFast(TControl& control, int times) {
  constexpr int kBetween = 120;
  const QPoint at = ToQPoint(control.ClientToScreen({control.GetWidth() / 2, control.GetHeight() / 2}));
  g_time += 10 * kBetween;
  for (int i = 0; i < 2 * times; ++i) {
    QWindow* window = WindowAt(at);
    if (!window) return;
    const bool press = i % 2 == 0;
    g_time += kBetween / 2;
    Input().simulated = FromQPoint(at);
    Input().shift = TShiftState{.left = press};
    qt_handleMouseEvent(window, window->mapFromGlobal(at), at, press ? Qt::LeftButton : Qt::NoButton,
                        Qt::LeftButton, press ? QEvent::MouseButtonPress : QEvent::MouseButtonRelease, {}, g_time);
    ProcessEvents();
  }
  Input().simulated.reset();
  Input().shift.reset();
}

void HoldKey(int key, int repeats, TShiftState shift) {
  static const std::map<int, QString> kTyped{{vkReturn, "\r"}, {vkSpace, " "}, {vkBack, "\b"}, {vkEscape, "\x1B"}};
  const auto known = kTyped.find(key);
  const QString text = known != kTyped.end()      ? known->second
                       : key >= 'A' && key <= 'Z' ? QString(QChar(key + 'a' - 'A'))
                                                  : QString();
  const int code = ToQtKey(key);
  SendKey(QEvent::KeyPress, code, text, false, shift);
  for (int i = 0; i < repeats; ++i) {
    SendKey(QEvent::KeyRelease, code, text, true, shift);
    SendKey(QEvent::KeyPress, code, text, true, shift);
  }
  SendKey(QEvent::KeyRelease, code, text, false, shift);
}

void TypeOn(const std::string& text) {
  for (const QChar c : ToQString(text)) {
    if (c == '\n') HoldKey(vkReturn, 0);
    if (c == '\n') continue;
    SendKey(QEvent::KeyPress, c.toUpper().unicode(), c, false);
    SendKey(QEvent::KeyRelease, c.toUpper().unicode(), c, false);
  }
}

}  // namespace quillbox::testing
