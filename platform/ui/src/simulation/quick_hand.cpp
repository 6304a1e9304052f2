#include "platform/ui/quick_hand.h"

#include <utility>

#include "platform/ui/src/control_access.h"
#include "platform/ui/src/events/arrivals.h"
#include "platform/ui/src/events/input_state.h"
#include "platform/ui/src/simulation/window_events.h"
#include "platform/ui/testing.h"

namespace quillbox::testing {
namespace {

constexpr int kUsualPace = 120;

void SendMouse(QPoint at, QEvent::Type type) {
  const QWidget* popup = QApplication::activePopupWidget();
  const QWidget* widget = popup ? popup : QApplication::topLevelAt(at);
  QWindow* window = widget ? widget->windowHandle() : nullptr;
  if (!window) return;
  const bool press = type == QEvent::MouseButtonPress, moves = type == QEvent::MouseMove;
  Input().simulated = FromQPoint(at);
  Input().shift = TShiftState{.left = press};
  qt_handleMouseEvent(window, window->mapFromGlobal(at), at, press ? Qt::LeftButton : Qt::NoButton,
                      moves ? Qt::NoButton : Qt::LeftButton, type, {}, static_cast<int>(EventTime()));
}

void SendKey(QEvent::Type type, int key, const QString& text, bool repeated, TShiftState shift) {
  const QWidget* popup = QApplication::activePopupWidget();
  QWindow* window = popup ? popup->windowHandle() : QGuiApplication::focusWindow();
  // Where a question has been answered, a window manager would give the keyboard to who asked.
  if (!window && QApplication::activeModalWidget()) window = QApplication::activeModalWidget()->windowHandle();
  if (!window) return;
  Input().shift = shift;
  qt_handleKeyEvent(window, type, key, ToQtModifiers(shift), text, repeated, 1);
  Input().shift.reset();
}

}  // namespace

void QuickHand::Then(int pause, std::function<void()> step) {
  steps_.emplace_back([pause, step = std::move(step)] {
    Input().time = EventTime() + static_cast<quint64>(pause);
    step();
  });
}

void QuickHand::Rest(int milliseconds) {
  Then(milliseconds, [] {});
}

void QuickHand::Click(TControl& control, int times) {
  Then(pace_, [this, control = TRef<TControl>(&control)] {
    if (!control) return;
    const TPoint middle = control->ClientToScreen({control->GetWidth() / 2, control->GetHeight() / 2});
    if (std::exchange(at_, middle) == middle) return;
    constexpr int kWay = 20;
    SendMouse(ToQPoint(at_) - QPoint(kWay, 0), QEvent::MouseMove);
    SendMouse(ToQPoint(at_), QEvent::MouseMove);
  });
  const auto here = [this](QEvent::Type type) { return [this, type] { SendMouse(ToQPoint(at_), type); }; };
  for (int i = 0; i < times; ++i) {
    Then(pace_ - pace_ / 2, here(QEvent::MouseButtonPress));
    Then(pace_ / 2, here(QEvent::MouseButtonRelease));
  }
}

void QuickHand::Hold(int key, int repeats, TShiftState shift) {
  const auto send = [=](QEvent::Type type, bool repeated) {
    return [=] { SendKey(type, ToQtKey(key), ToQString(TypedBy(key, shift)), repeated, shift); };
  };
  constexpr int kRepeat = 30;
  Then(pace_, send(QEvent::KeyPress, false));
  for (int i = 0; i < repeats; ++i) {
    Then(kRepeat, send(QEvent::KeyRelease, true));
    Then(0, send(QEvent::KeyPress, true));
  }
  Then(0, send(QEvent::KeyRelease, false));
}

void QuickHand::Type(const std::string& text) {
  for (const QChar c : ToQString(text)) {
    if (c == '\n') {
      Press(vkReturn);
      continue;
    }
    for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease})
      Then(type == QEvent::KeyPress ? pace_ : 0, [=] { SendKey(type, c.toUpper().unicode(), c, false, {}); });
  }
}

// The next step is under way before this one, which may open a window and not return for long.
void QuickHand::GoOn() {
  if (steps_.empty()) return;
  QTimer::singleShot(1, [this] {
    const std::function<void()> step = std::move(steps_.front());
    steps_.pop_front();
    GoOn();
    step();
  });
}

void QuickHand::Play() {
  GoOn();
  while (!steps_.empty()) ProcessEvents();
  ProcessEvents();
  Input().simulated.reset();
  Input().shift.reset();
}

void ClickFast(TControl& control, int times) {
  QuickHand hand(kUsualPace);
  hand.Rest(1000);
  hand.Click(control, times);
  hand.Play();
}

void HoldKey(int key, int repeats, TShiftState shift) {
  QuickHand hand(kUsualPace);
  hand.Hold(key, repeats, shift);
  hand.Play();
}

void TypeOn(const std::string& text) {
  QuickHand hand(kUsualPace);
  hand.Type(text);
  hand.Play();
}

}  // namespace quillbox::testing
