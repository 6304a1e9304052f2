#include "platform/ui/src/events/careful_input.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/ui/captions.h"
#include "platform/ui/std_controls.h"

namespace quillbox {
namespace {

struct Press {
  Qt::MouseButton button = Qt::NoButton;
  quint64 time = 0;
  QPoint at;
  QPointer<QObject> window;
  QPointer<QWindow> opened;  // by it, or what followed it
};
Press g_last;
Qt::MouseButton g_withheld = Qt::NoButton;  // its release is to go the same way

bool IsStrayPress(QWindow& window, const QMouseEvent& e) {
  if (e.type() == QEvent::MouseButtonDblClick) return g_withheld == e.button();  // sent along with its press
  const QPoint at = e.globalPosition().toPoint();
  const QStyleHints& hints = *QGuiApplication::styleHints();
  const bool near = (at - g_last.at).manhattanLength() < hints.mouseDoubleClickDistance();
  const bool soon = e.timestamp() - g_last.time < static_cast<quint64>(hints.mouseDoubleClickInterval());
  const bool second = near && soon && e.button() == g_last.button;
  const bool popup = window.type() == Qt::Popup;
  const QPointer<QWindow> opened = g_last.opened;
  const bool behind = opened && opened != &window && opened->isVisible();
  const bool stray = second && !popup && (behind || g_last.window != &window);
  if (popup && !window.geometry().contains(at))
    g_last = {};  // it closes a menu, and comes again for the window behind
  else
    g_last = {e.button(), e.timestamp(), at, stray ? g_last.window : QPointer<QObject>(&window),
              stray ? opened : QPointer<QWindow>()};
  g_withheld = stray ? e.button() : Qt::NoButton;
  if (stray && behind) opened->requestActivate();  // the press has taken the keyboard from it
  return stray;
}

struct {
  int key = 0;
  quint64 time = 0;
} g_released;

struct {
  quint64 time = 0;
  bool changes_window = false;  // it has opened or closed one, or what followed it has
} g_enter;

// Enter twice is like a double click: the window that comes to the front by the first does not get the second.
bool IsSecondEnter(const QKeyEvent& e) {
  const bool enter = e.key() == Qt::Key_Return || e.key() == Qt::Key_Enter;
  if (!enter) g_enter = {};
  if (!enter) return false;
  const bool soon = e.timestamp() - g_enter.time < static_cast<quint64>(QApplication::doubleClickInterval());
  const bool stray = soon && g_enter.changes_window;
  g_enter = {e.timestamp(), stray};  // nor does a third, while she goes on
  return stray;
}

// Our own controls judge for themselves.
bool IsStrayKey(const QKeyEvent& e) {
  if (!IsHeldOn(e)) return IsSecondEnter(e);
  const QWidget* popup = QApplication::activePopupWidget();
  const QWidget* window = popup ? popup : QApplication::activeWindow();
  if (!window || dynamic_cast<const NativeLink*>(window)) return false;
  const bool chooses = e.key() == Qt::Key_Return || e.key() == Qt::Key_Enter || e.key() == Qt::Key_Escape;
  return chooses || (qobject_cast<const QMenu*>(popup) && !IsMovingKey(ToKeyCode(e)));
}

struct {
  TRef<TControl> control;
  TPoint at;
} g_pressed;

// Arrows, zoom and the like go one step further with each press. They bear a picture or a sign.
bool GivesCommand(const TControl& button) {
  return std::ranges::any_of(WithoutAccelerator(button.GetText()), IsCharAlpha);
}

}  // namespace

bool IsStray(QObject& receiver, const QEvent& event) {
  if (!receiver.isWindowType()) return false;
  switch (event.type()) {
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
      return IsStrayPress(static_cast<QWindow&>(receiver), static_cast<const QMouseEvent&>(event));
    case QEvent::Show:
    case QEvent::Hide: {
      auto& window = static_cast<QWindow&>(receiver);
      if (!window.isTopLevel() || (window.type() != Qt::Window && window.type() != Qt::Dialog)) return false;
      g_enter.changes_window = true;
      if (event.type() == QEvent::Show) g_last.opened = &window;
      return false;
    }
    case QEvent::MouseButtonRelease:
      if (static_cast<const QMouseEvent&>(event).button() != g_withheld) return false;
      g_withheld = Qt::NoButton;
      return true;
    case QEvent::KeyPress: return IsStrayKey(static_cast<const QKeyEvent&>(event));
    case QEvent::KeyRelease: {
      const auto& release = static_cast<const QKeyEvent&>(event);
      g_released = {release.key(), release.timestamp()};
      return false;
    }
    default: return false;
  }
}

bool IsSecondPress(TControl& target, TPoint screen, bool second) {
  if (!second) {
    g_pressed = {TRef<TControl>(&target), screen};
    return false;
  }
  if (!IsButton(target)) return false;
  const TControl* first = g_pressed.control.Get();
  if (first == &target) return GivesCommand(target);
  // Two buttons side by side are two commands; one that has come into the other's place is none.
  return !first || !first->Showing() || !first->ClientRect().Contains(first->ScreenToClient(g_pressed.at));
}

// The X server repeats a key as a release and a press at the same time. The toolkit has not always seen
// both when it tells of the first, and then takes them for real ones.
bool IsHeldOn(const QKeyEvent& press) {
  static const bool x11 = QGuiApplication::platformName() == "xcb";
  return press.isAutoRepeat() ||
         (x11 && press.spontaneous() && press.key() == g_released.key && press.timestamp() - g_released.time <= 1);
}

bool IsMovingKey(int key) { return key == vkTab || (key >= vkPageUp && key <= vkDown); }

bool IsButton(const TControl& control) {
  return dynamic_cast<const TButton*>(&control) || dynamic_cast<const TSpeedButton*>(&control);
}

}  // namespace quillbox
