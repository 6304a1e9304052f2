#include "platform/ui/src/events/arrivals.h"

#include "platform/ui/buttons.h"
#include "platform/ui/src/events/focus.h"
#include "platform/ui/src/events/input_state.h"

namespace quillbox {
namespace {

// Everything by the clock of the events: the X server's or the Wayland compositor's.
struct Seen {
  quint64 last_event = 1;
  QElapsedTimer since_event;

  quint64 from = 0;  // when she can have seen what has come last
  QPointer<QWindow> opened;
  QPointer<QWindow> pointed;  // the window that the pointer is in, and where it has last moved there
  QPoint at;
  quint64 moved = 0;
  Qt::MouseButton withheld = Qt::NoButton;  // the rest of its click goes the same way

  int key = 0;         // the last one, unless the mouse was used since
  bool walks = false;  // it goes from one control to the next, and nothing has come since
  quint64 typed = 0;   // the last letter or blank, unless a command has followed
  int released = 0;
  quint64 released_time = 0;
  std::vector<std::unique_ptr<QEvent>> waiting;  // keys, for the next question
};
Seen g_seen;

constexpr char kReached[] = "reached";  // a button, by Tab or an arrow

bool IsArrow(int key) { return key >= Qt::Key_Left && key <= Qt::Key_Down; }
bool IsEnter(int key) { return key == Qt::Key_Return || key == Qt::Key_Enter; }

quint64 Glance() { return static_cast<quint64>(QApplication::doubleClickInterval()); }

const NativeLink* LinkOf(const QWidget* widget) { return dynamic_cast<const NativeLink*>(widget); }

bool IsButtonWidget(const QWidget* widget) {
  const NativeLink* link = LinkOf(widget);
  return link && link->control ? IsButton(*link->control) : qobject_cast<const QPushButton*>(widget) != nullptr;
}

// ---- Mouse ----

// Places are those in the window: Wayland tells no others.
void FollowPointer(QWindow& window, const QMouseEvent& e) {
  const QPoint at = e.position().toPoint();
  if (std::exchange(g_seen.pointed, &window) != &window) g_seen.at = at;
  if ((at - g_seen.at).manhattanLength() < QGuiApplication::styleHints()->mouseDoubleClickDistance()) return;
  g_seen.at = at;
  g_seen.moved = g_seen.last_event;
}

// A press is meant for what she has seen there, and not for what has just come under a resting pointer. A question
// must have been read, wherever she presses.
bool IsMeantPress(QWindow& window, const QMouseEvent& e) {
  const QWidget* widget = QWidget::find(window.winId());
  const QWidget* part = widget ? widget->childAt(e.position().toPoint()) : nullptr;
  const NativeLink* button = IsButtonWidget(part) ? LinkOf(part) : nullptr;
  const quint64 from = std::max(g_seen.from, button && button->came ? button->came + Glance() : 0);
  return g_seen.last_event >= from || (g_seen.moved + Glance() > from && !qobject_cast<const QMessageBox*>(widget));
}

bool IsMeantClick(QWindow& window, const QMouseEvent& e) {
  if (e.type() == QEvent::MouseButtonPress) {
    g_seen.key = 0;
    g_seen.typed = 0;
    g_seen.withheld = IsMeantPress(window, e) ? Qt::NoButton : e.button();
    const bool behind = g_seen.opened && g_seen.opened != &window && g_seen.opened->isVisible();
    if (g_seen.withheld && behind) g_seen.opened->requestActivate();  // the press has taken the keyboard from it
  }
  const bool meant = g_seen.withheld != e.button();
  if (e.type() == QEvent::MouseButtonRelease) g_seen.withheld = Qt::NoButton;
  return meant;
}

// ---- Keys ----

// Held down in a window of the toolkit, a key does not choose again and again. Our own controls judge for
// themselves.
bool IsMeantRepeat(const QKeyEvent& e) {
  const QWidget* popup = QApplication::activePopupWidget();
  const QWidget* window = popup ? popup : QApplication::activeWindow();
  if (!window || LinkOf(window)) return true;
  if (qobject_cast<const QMenu*>(popup) || qobject_cast<const QMessageBox*>(window))
    return IsMovingKey(ToKeyCode(e));
  return !IsEnter(e.key()) && e.key() != Qt::Key_Escape;
}

bool IsMeantKey(QWindow& window, const QKeyEvent& e) {
  if (e.key() >= Qt::Key_Shift && e.key() <= Qt::Key_ScrollLock) return true;
  if (IsHeldOn(e)) return IsMeantRepeat(e);
  constexpr quint64 kPause = 1500;  // longer than a slow typist's between two letters
  const QWidget* widget = QApplication::activePopupWidget() ? nullptr : QWidget::find(window.winId());
  const QWidget* focus = widget ? widget->focusWidget() : nullptr;
  const auto* question = qobject_cast<const QMessageBox*>(widget);
  const bool blind = g_seen.last_event < g_seen.from;
  if (blind && IsEnter(e.key()) && IsEnter(g_seen.key)) return false;  // like the second press of a double click
  if (blind && IsArrow(e.key()) && question) return false;             // it was for the list behind

  const bool command = e.modifiers() & (Qt::AltModifier | Qt::ControlModifier);
  const bool presses = e.key() == Qt::Key_Space && IsButtonWidget(focus) && focus->property(kReached).toBool();
  const bool text = !command && !presses && !e.text().isEmpty() && e.text()[0].isPrint();
  const bool writes = text || (g_seen.typed > 0 && g_seen.last_event < g_seen.typed + kPause);
  if (text) g_seen.typed = g_seen.last_event;
  g_seen.key = e.key();
  g_seen.walks = e.key() == Qt::Key_Tab || e.key() == Qt::Key_Backtab || IsArrow(e.key());
  if (question && writes) {
    // The arrows in front of a withheld letter were of the same sentence, and have chosen no other answer.
    if (text && question->defaultButton()) question->defaultButton()->setFocus();
    return false;
  }
  if (!text) g_seen.typed = 0;
  g_seen.from = 0;  // she answers what is there
  return !text || e.key() != Qt::Key_Space || !IsButtonWidget(focus);
}

// What is typed ahead arrives whole.
bool MustWait(QWindow& window, const QKeyEvent& e) {
  const NativeLink* link = LinkOf(QWidget::find(window.winId()));
  const auto* form = link ? dynamic_cast<const TForm*>(link->control) : nullptr;
  if (!form || form->IsAsking() || e.key() == Qt::Key_Escape) return false;
  g_seen.waiting.emplace_back(e.clone());
  return true;
}

// A window or menu gives the keyboard back to the button that had it; that is no new way there.
void FocusComes(QWidget& widget, const QFocusEvent& e) {
  const bool back = e.reason() == Qt::ActiveWindowFocusReason || e.reason() == Qt::PopupFocusReason;
  if (back || !IsButtonWidget(&widget)) return;
  widget.setProperty(kReached, g_seen.walks);
}

void WindowComes(QWindow& window, bool opened) {
  const bool popup = window.type() == Qt::Popup;
  if (!window.isTopLevel() || (!popup && window.type() != Qt::Window && window.type() != Qt::Dialog)) return;
  if (popup && !opened) return;  // a press beside a menu closes it, and is for what lies there
  g_seen.from = EventTime() + Glance();
  g_seen.walks = false;
  g_seen.waiting.clear();
  if (opened) g_seen.opened = &window;
}

}  // namespace

quint64 EventTime() {
  const qint64 since = g_seen.since_event.isValid() ? g_seen.since_event.elapsed() : 0;
  return Input().time.value_or(g_seen.last_event + static_cast<quint64>(since));
}

bool HasJustTyped() { return g_seen.typed == g_seen.last_event; }

bool IsMeant(QObject& receiver, const QEvent& event) {
  if (event.type() == QEvent::FocusIn && receiver.isWidgetType())
    FocusComes(static_cast<QWidget&>(receiver), static_cast<const QFocusEvent&>(event));
  if (!receiver.isWindowType()) return true;
  auto& window = static_cast<QWindow&>(receiver);
  const quint64 time = event.isInputEvent() ? static_cast<const QInputEvent&>(event).timestamp() : 0;
  constexpr quint64 kLongAgo = 60000;
  if (time > 0 && !Input().time && time + kLongAgo < g_seen.last_event) g_seen = {};  // the clock begins anew
  if (time > 0) {                                                                     // some bear none
    g_seen.last_event = Input().time.value_or(time);
    g_seen.since_event.start();
  }
  const bool key = event.type() == QEvent::KeyPress || event.type() == QEvent::KeyRelease;
  if (key && MustWait(window, static_cast<const QKeyEvent&>(event))) return false;
  switch (event.type()) {
    case QEvent::Show: WindowComes(window, true); break;
    case QEvent::Hide: WindowComes(window, false); break;
    case QEvent::Close: g_seen.typed = 0; break;  // by its title bar, which is a command too
    case QEvent::MouseMove: FollowPointer(window, static_cast<const QMouseEvent&>(event)); break;
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::MouseButtonRelease: return IsMeantClick(window, static_cast<const QMouseEvent&>(event));
    case QEvent::KeyPress: return IsMeantKey(window, static_cast<const QKeyEvent&>(event));
    case QEvent::KeyRelease:
      g_seen.released = static_cast<const QKeyEvent&>(event).key();
      g_seen.released_time = g_seen.last_event;
      break;
    default: break;
  }
  return true;
}

void QuestionComes(QWindow& window) {
  constexpr quint64 kBounce = 80;
  g_seen.from = std::max(g_seen.from, EventTime() + kBounce);
  for (auto& key : std::exchange(g_seen.waiting, {})) QCoreApplication::postEvent(&window, key.release());
}

// The X server repeats a key as a release and a press at the same time. The toolkit has not always seen
// both when it tells of the first, and then takes them for real ones.
bool IsHeldOn(const QKeyEvent& press) {
  static const bool x11 = QGuiApplication::platformName() == "xcb";
  return press.isAutoRepeat() || (x11 && press.spontaneous() && press.key() == g_seen.released &&
                                  press.timestamp() - g_seen.released_time <= 1);
}

bool IsMovingKey(int key) { return key == vkTab || (key >= vkPageUp && key <= vkDown); }

}  // namespace quillbox
