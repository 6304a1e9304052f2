#include "platform/ui/testing.h"

#include "platform/base/ansi.h"
#include "platform/base/files.h"
#include "platform/ui/menus.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/events/input_state.h"
#include "platform/ui/src/simulation/window_events.h"
#include "platform/ui/std_controls.h"

namespace quillbox::testing {
namespace {

Qt::MouseButton Button(TMouseButton button) {
  return button == mbRight ? Qt::RightButton : button == mbMiddle ? Qt::MiddleButton : Qt::LeftButton;
}

// The widget that the window system would give an event at this place of the screen.
QWidget* WidgetAt(QWidget* window, QPoint global) {
  QWidget* widget = window->childAt(window->mapFromGlobal(global));
  return widget ? widget : window;
}

struct Pointer {
  QPoint global;
  QWidget* pressed = nullptr;  // gets everything until the release
  QWidget* window;

  explicit Pointer(TControl& control, TPoint p) {
    TForm* form = control.ParentForm();
    if (!form || !form->HandleAllocated()) throw Exception("The control is not shown: " + control.GetText());
    window = ControlAccess::Widget(*form);
    global = ToQPoint(control.ClientToScreen(p));
  }

  void Send(QEvent::Type type, Qt::MouseButton button, Qt::MouseButtons held, TShiftState shift) {
    Input().simulated = FromQPoint(global);
    TShiftState state = shift;
    state.left = held & Qt::LeftButton;
    state.right = held & Qt::RightButton;
    state.middle = held & Qt::MiddleButton;
    Input().shift = state;
    QPointer<QWidget> target = pressed                   ? pressed
                               : QWidget::mouseGrabber() ? QWidget::mouseGrabber()
                                                         : WidgetAt(window, global);
    if (type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick) pressed = target;
    if (type == QEvent::MouseButtonRelease) pressed = nullptr;
    QMouseEvent event(type, target->mapFromGlobal(QPointF(global)), QPointF(global), button, held,
                      ToQtModifiers(shift));
    QCoreApplication::sendEvent(target, &event);
    Input().shift.reset();
  }
};

void PressAndRelease(Pointer& at, QEvent::Type press, Qt::MouseButton button, TShiftState shift) {
  const QPointer<QWidget> window = at.window;
  at.Send(press, button, button, shift);
  if (window && at.pressed) at.Send(QEvent::MouseButtonRelease, button, Qt::NoButton, shift);
}

void SendKey(QWidget* widget, int key, TShiftState shift, const std::string& text) {
  Qt::KeyboardModifiers modifiers = ToQtModifiers(shift);
  if (key >= vkNumpad0 && key <= vkDivide) modifiers |= Qt::KeypadModifier;
  const int code = key == vkTab && shift.shift ? static_cast<int>(Qt::Key_Backtab) : ToQtKey(key);
  Input().shift = shift;
  const QPointer<QWidget> alive(widget);
  QKeyEvent press(QEvent::KeyPress, code, modifiers, ToQString(text));
  QCoreApplication::sendEvent(widget, &press);
  Input().shift = shift;
  if (alive) {
    QKeyEvent release(QEvent::KeyRelease, code, modifiers, ToQString(text));
    QCoreApplication::sendEvent(widget, &release);
  }
  Input().shift.reset();
}

}  // namespace

std::string TypedBy(int key, TShiftState shift) {
  if (shift.ctrl && key >= 'A' && key <= 'Z') return {static_cast<char>(key - 64)};
  if (key >= 'A' && key <= 'Z') return {static_cast<char>(shift.shift ? key : key + 32)};
  if ((key >= '0' && key <= '9') || key == vkSpace) return {static_cast<char>(key)};
  if (key == vkReturn || key == vkBack || key == vkTab || key == vkEscape) return {static_cast<char>(key)};
  if (key >= vkNumpad0 && key <= vkNumpad0 + 9) return {static_cast<char>('0' + key - vkNumpad0)};
  return {};
}

void Click(TControl& control, int x, int y, TMouseButton button, TShiftState shift) {
  Pointer at(control, {x, y});
  PressAndRelease(at, QEvent::MouseButtonPress, Button(button), shift);
  ProcessEvents();
}

void Click(TControl& control) { Click(control, control.ClientWidth() / 2, control.ClientHeight() / 2); }

void DoubleClick(TControl& control, int x, int y, TShiftState shift) {
  Pointer at(control, {x, y});
  const auto life = control.Life();
  PressAndRelease(at, QEvent::MouseButtonPress, Qt::LeftButton, shift);
  if (!life.expired()) PressAndRelease(at, QEvent::MouseButtonDblClick, Qt::LeftButton, shift);
  ProcessEvents();
}

void Drag(TControl& control, TPoint from, TPoint to, TShiftState shift) {
  Pointer at(control, from);
  const QPoint start = at.global, end = start + ToQPoint(to - from);
  at.Send(QEvent::MouseButtonPress, Qt::LeftButton, Qt::LeftButton, shift);
  constexpr int steps = 4;
  for (int i = 1; i <= steps && at.pressed; ++i) {
    at.global = start + (end - start) * i / steps;
    at.Send(QEvent::MouseMove, Qt::NoButton, Qt::LeftButton, shift);
  }
  if (at.pressed) at.Send(QEvent::MouseButtonRelease, Qt::LeftButton, Qt::NoButton, shift);
  ProcessEvents();
}

void MoveMouse(TControl& control, int x, int y) {
  Pointer at(control, {x, y});
  at.Send(QEvent::MouseMove, Qt::NoButton, Qt::NoButton, {});
  ProcessEvents();
}

void Wheel(TControl& control, int x, int y, int delta, TShiftState shift) {
  const Pointer at(control, {x, y});
  QPointer<QWidget> target = WidgetAt(at.window, at.global);
  while (target) {  // what one widget leaves goes to the one around it
    QWheelEvent event(target->mapFromGlobal(QPointF(at.global)), at.global, {}, {0, delta}, Qt::NoButton,
                      ToQtModifiers(shift), Qt::NoScrollPhase, false);
    event.ignore();
    QCoreApplication::sendEvent(target, &event);
    if (event.isAccepted() || !target) break;
    target = target->parentWidget();
  }
  ProcessEvents();
}

void PressKey(TWinControl& control, int key, TShiftState shift) {
  if (!control.HandleAllocated()) throw Exception("The control is not shown: " + control.GetText());
  SendKey(ControlAccess::Widget(control), key, shift, TypedBy(key, shift));
  ProcessEvents();
}

void PressKey(int key, TShiftState shift) {
  TForm* form = Screen().ActiveForm();
  if (!form) throw Exception("No window has the focus");
  TWinControl* control = ControlAccess::Widget(*form)->focusWidget() ? Screen().ActiveControl() : nullptr;
  if (!control) control = form;
  PressKey(*control, key, shift);
}

void PressListKey(int key) {
  QWidget* const list = QApplication::activePopupWidget();
  QWidget* const target = list && list->focusWidget() ? list->focusWidget() : list;
  if (!target) throw Exception("No list is open");
  QKeyEvent before(QEvent::ShortcutOverride, ToQtKey(key), Qt::NoModifier,
                   QString::fromStdString(TypedBy(key, {})));
  QCoreApplication::sendEvent(target, &before);
  if (QApplication::activePopupWidget() == list) SendKey(target, key, {}, TypedBy(key, {}));
  ProcessEvents();
}

void TypeText(TWinControl& control, const std::string& text) {
  const auto life = control.Life();
  for (const char c : text) {
    if (life.expired()) return;
    TShiftState shift;
    shift.shift = IsCharUpper(c);
    const char upper = UpperCase(std::string(1, c))[0];
    const bool plain = (upper >= 'A' && upper <= 'Z') || IsDigit(upper);
    SendKey(ControlAccess::Widget(control), plain ? upper : 0, shift, std::string(1, c));
  }
  ProcessEvents();
}

bool DropFiles(TWinControl& control, const std::vector<std::string>& names, TPoint at) {
  QList<QUrl> urls;
  for (const std::string& name : names) urls << QUrl::fromLocalFile(QString::fromStdString(NameToSystem(name)));
  QMimeData data;
  data.setUrls(urls);
  QWindow* window = ControlAccess::Widget(*control.ParentForm())->windowHandle();
  const QPoint place = window->mapFromGlobal(ToQPoint(control.ClientToScreen(at)));
  QDragEnterEvent enter(place, Qt::CopyAction, &data, Qt::LeftButton, Qt::NoModifier);
  QCoreApplication::sendEvent(window, &enter);
  if (!enter.isAccepted()) return false;
  QDropEvent drop(place, Qt::CopyAction, &data, Qt::NoButton, Qt::NoModifier);
  QCoreApplication::sendEvent(window, &drop);
  ProcessEvents();
  return drop.isAccepted();
}

void ProcessEvents() {
  for (int i = 0; i < 3; ++i) {
    QCoreApplication::processEvents();
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
  }
}

void Wait(int milliseconds) {
  QElapsedTimer timer;
  timer.start();
  while (timer.elapsed() < milliseconds) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents, 5);
}

static TForm* ModalInFront() {
  const auto& forms = Screen().Forms();
  const auto found =
      std::find_if(forms.rbegin(), forms.rend(), [](TForm* form) { return form->IsModal() && form->GetVisible(); });
  return found == forms.rend() ? nullptr : *found;
}

// A long pass may come before the window, and lets events through meanwhile.
static void CallWithModal(const std::function<void(TForm&)>& call, const TRef<TForm>& opener, int tries_left) {
  constexpr int kPause = 10;
  if (TForm* modal = ModalInFront(); modal && modal != opener.Get()) return call(*modal);
  if (tries_left == 0) throw Exception("No modal window has opened");
  QTimer::singleShot(kPause,
                     [=] { Application().Post(nullptr, [=] { CallWithModal(call, opener, tries_left - 1); }); });
}

void WhenModal(std::function<void(TForm&)> call) {
  constexpr int kTries = 3000;
  Application().Post(nullptr, [call = std::move(call), opener = TRef<TForm>(ModalInFront())] {
    CallWithModal(call, opener, kTries);
  });
}

TBitmap GrabImage(TWinControl& control) {
  ProcessEvents();
  control.HandleNeeded();
  TBitmap bitmap;
  SetQImage(bitmap, ControlAccess::Widget(control)->grab().toImage().convertToFormat(QImage::Format_ARGB32));
  return bitmap;
}

TBitmap GrabImage(TForm& form) { return GrabImage(static_cast<TWinControl&>(form)); }

void SaveScreenshot(TForm& form, const std::string& png_name) {
  ProcessEvents();
  const QString path = QString::fromUtf8(NameToSystem(png_name).c_str());
  if (!ControlAccess::Widget(form)->grab().save(path, "PNG")) throw EFileError("Cannot write " + png_name);
}

static TControl* FirstThat(TWinControl& parent, const std::function<bool(TControl&)>& fits) {
  for (int i = 0; i < parent.ControlCount(); ++i) {
    TControl* control = parent.Controls(i);
    if (fits(*control)) return control;
    auto* holder = dynamic_cast<TWinControl*>(control);
    if (TControl* found = holder ? FirstThat(*holder, fits) : nullptr) return found;
  }
  return nullptr;
}

TControl* FindControl(TWinControl& parent, const std::string& wanted) {
  const auto plain = [](const std::string& caption) {
    std::string text;
    for (const char c : caption)
      if (c != '&') text += c;
    return text;
  };
  if (TControl* found = FirstThat(parent, [&](TControl& c) { return c.GetName() == wanted; })) return found;
  if (TControl* found = FirstThat(parent, [&](TControl& c) { return plain(c.GetText()) == wanted; })) return found;
  return FirstThat(parent, [&](TControl& c) { return c.GetHint() == wanted; });
}

StreamCheck StreamCheckOfControls() {
  StreamCheck check;
  check.change_part = [](TPersistent& part) {
    if (!dynamic_cast<TGraphic*>(&part) && !dynamic_cast<TPicture*>(&part)) return false;
    TBitmap bar(32, 3);  // an icon's file has any bytes behind shorter rows
    bar.Canvas().Brush().SetColor(clRed);
    bar.Canvas().FillRect({0, 0, 32, 3});
    part.Assign(bar);
    return true;
  };
  check.targets = {[](TComponent* owner) -> TPersistent* { return new TPopupMenu(owner); },
                   [](TComponent* owner) -> TPersistent* { return new TImageList(owner); },
                   [](TComponent* owner) -> TPersistent* { return new TImage(owner); },
                   [](TComponent* owner) -> TPersistent* { return new TForm(owner); }};
  return check;
}

}  // namespace quillbox::testing
