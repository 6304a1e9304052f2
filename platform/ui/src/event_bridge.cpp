#include "platform/base/ansi.h"
#include "platform/ui/menus.h"
#include "platform/ui/src/host_widget.h"
#include "platform/ui/src/input_state.h"

namespace quillbox {

TRef<TControl> ControlAccess::capture;
TRef<TControl> ControlAccess::hot;
TRef<TForm> ControlAccess::coming;
TRef<TForm> ControlAccess::last_active;

namespace {

// An event on its way through a control; the innermost one is current.
struct InFlight {
  TControl* control;
  QEvent* event;
  const NativeHandler* native;
  bool ran = false;
  bool used = false;
  InFlight* outer;
};
InFlight* g_current = nullptr;

class Flight {
 public:
  Flight(TControl* control, QEvent& event, const NativeHandler* native)
      : state_{control, &event, native, native == nullptr, false, g_current} {
    g_current = &state_;
  }
  ~Flight() { g_current = state_.outer; }
  bool used() const { return state_.used; }

 private:
  InFlight state_;
};

TMouseButton ToButton(Qt::MouseButton button) {
  return button == Qt::RightButton ? mbRight : button == Qt::MiddleButton ? mbMiddle : mbLeft;
}

// Which control a mouse event at `p` of `window` is for: who has the capture, else
// the graphic child there, else the first one behind that does not let it through.
// `p` becomes a place in that control.
TControl* MouseTarget(TWinControl* window, TPoint& p) {
  if (TControl* holder = ControlAccess::capture.Get()) {
    const bool here = holder == window || holder->GetParent() == window;
    if (here || ButtonHeld(CurrentShift())) {
      p = holder->ScreenToClient(window->ClientToScreen(p));
      return holder;
    }
  }
  while (!window->HitTest(p) && window->GetParent()) {
    p = p + window->BoundsRect().TopLeft();
    window = window->GetParent();
  }
  for (int i = window->ControlCount() - 1; i >= 0; --i) {
    TControl* child = window->Controls(i);
    if (!dynamic_cast<TGraphicControl*>(child) || !child->GetVisible() || !child->GetEnabled()) continue;
    const TPoint inside = p - child->BoundsRect().TopLeft();
    if (!child->BoundsRect().Contains(p) || !child->HitTest(inside)) continue;
    p = inside;
    return child;
  }
  return window;
}

void SetHot(TControl* now) {
  TControl* old = ControlAccess::hot.Get();
  if (old == now) return;
  ControlAccess::hot = now;
  const TRef<TControl> entered(now);
  if (old) ControlAccess::Hooked(*old, {EventKind::MouseLeave}, [old] { old->CMMouseLeave(); });
  if (entered) ControlAccess::Hooked(*now, {EventKind::MouseEnter}, [now] { now->CMMouseEnter(); });
  if (entered) ControlAccess::SetHint(entered->GetHint());
}

void ShowCursorAt(QWidget& widget, TControl& target, TPoint p) {
  const TCursor cursor = target.CursorAt(p);
  if (cursor == crDefault) {
    if (dynamic_cast<TGraphicControl*>(&target) || dynamic_cast<TCustomControl*>(&target)) widget.unsetCursor();
  } else if (!widget.testAttribute(Qt::WA_SetCursor) || widget.cursor() != ToQCursor(cursor)) {
    widget.setCursor(ToQCursor(cursor));
  }
}

bool MousePressed(NativeLink& link, QWidget& widget, QMouseEvent& e, const NativeHandler& native) {
  // A capture whose release went to another window, say a message box, is over.
  const QWidget* grabber = QWidget::mouseGrabber();
  if (ControlAccess::capture && e.buttons() == e.button() && !grabber) ControlAccess::capture = nullptr;
  TMouseMessage m;
  m.button = ToButton(e.button());
  m.shift = ToShiftState(e.modifiers(), e.buttons());
  TPoint p = FromQPoint(e.position().toPoint() - link.ClientOffset());
  TControl* target = MouseTarget(link.control, p);
  const TRef<TControl> alive(target);
  auto* window = dynamic_cast<TWinControl*>(target);
  if (window && !ControlAccess::FocusByClick(*window)) return true;
  if (!alive) return true;
  const bool second = e.type() == QEvent::MouseButtonDblClick;
  m.shift.double_click = second && (ControlAccess::Style(*target) & csDoubleClicks);
  m.x = p.x;
  m.y = p.y;
  Flight flight(target, e, target == link.control ? &native : nullptr);
  ControlAccess::Hooked(*target, {.kind = EventKind::MouseDown, .mouse = &m}, [&] {
    if (m.button == mbRight)
      target->WMRButtonDown(m);
    else if (m.button == mbMiddle)
      target->WMMButtonDown(m);
    else if (m.shift.double_click)
      target->WMLButtonDblClk(m);
    else
      target->WMLButtonDown(m);
  });
  return true;
}

bool MouseReleased(NativeLink& link, QMouseEvent& e, const NativeHandler& native) {
  if (e.button() == Qt::LeftButton && ControlAccess::DragEnded(true)) return true;
  TMouseMessage m;
  m.button = ToButton(e.button());
  m.shift = ToShiftState(e.modifiers(), e.buttons());
  TPoint p = FromQPoint(e.position().toPoint() - link.ClientOffset());
  TControl* target = MouseTarget(link.control, p);
  m.x = p.x;
  m.y = p.y;
  Flight flight(target, e, target == link.control ? &native : nullptr);
  ControlAccess::Hooked(*target, {.kind = EventKind::MouseUp, .mouse = &m}, [&] {
    if (m.button == mbRight)
      target->WMRButtonUp(m);
    else if (m.button == mbMiddle)
      target->WMMButtonUp(m);
    else
      target->WMLButtonUp(m);
  });
  return true;
}

bool MouseMoved(NativeLink& link, QWidget& widget, QMouseEvent& e, const NativeHandler& native) {
  if (ControlAccess::DragMoved()) return true;
  TMouseMessage m;
  m.shift = ToShiftState(e.modifiers(), e.buttons());
  TPoint p = FromQPoint(e.position().toPoint() - link.ClientOffset());
  TControl* target = MouseTarget(link.control, p);
  const TRef<TControl> alive(target);
  if (!ControlAccess::capture) SetHot(target);
  if (!alive) return true;
  m.x = p.x;
  m.y = p.y;
  QPointer<QWidget> shown(&widget);
  {
    Flight flight(target, e, target == link.control ? &native : nullptr);
    ControlAccess::Hooked(*target, {.kind = EventKind::MouseMove, .mouse = &m}, [&] { target->WMMouseMove(m); });
  }
  if (alive && shown) ShowCursorAt(widget, *target, p);
  return true;
}

bool WheelTurned(NativeLink& link, QWidget& widget, QWheelEvent& e, const NativeHandler& native) {
  TWheelMessage m;
  m.delta = e.angleDelta().y() ? e.angleDelta().y() : e.angleDelta().x();
  if (dynamic_cast<HostWidget*>(&widget)) {
    // Fine wheels and touch pads send small steps; our own controls get whole lines.
    static int rest = 0;
    if ((rest > 0) != (m.delta > 0)) rest = 0;
    rest += m.delta;
    constexpr int line = 120 / SystemMetrics::wheel_lines;
    m.delta = rest / line * line;
    rest -= m.delta;
    if (m.delta == 0) return true;
  }
  // Rolling over a form must not change the fields that it passes.
  const bool scrolls = qobject_cast<QScrollBar*>(&widget) || ControlAccess::Widget(*link.control) != &widget;
  const bool own_part = scrolls || link.control->Focused();
  m.shift = ToShiftState(e.modifiers(), e.buttons());
  m.screen = FromQPoint(e.globalPosition().toPoint());
  TPoint p = FromQPoint(e.position().toPoint() - link.ClientOffset());
  TControl* target = MouseTarget(link.control, p);
  while (target && !m.handled) {
    const TRef<TControl> next(target->GetParent());
    const auto life = target->Life();
    Flight flight(target, e, target == link.control && own_part ? &native : nullptr);
    m.handled = true;  // when a hook holds it back
    ControlAccess::Hooked(*target, {.kind = EventKind::MouseWheel, .wheel = &m}, [&] {
      m.handled = false;
      target->WMMouseWheel(m);
    });
    if (life.expired()) return true;
    target = next.Get();
  }
  e.accept();
  return true;
}

// Keys that mean a command by themselves, whatever control has the focus.
void CommandKey(NativeLink& link, const QKeyEvent& e) {
  TWinControl& control = *link.control;
  switch (e.key()) {
    case Qt::Key_Cut: return control.WMCut();
    case Qt::Key_Copy: return control.WMCopy();
    case Qt::Key_Paste: return control.WMPaste();
    case Qt::Key_Undo: return control.WMUndo();
    default: break;
  }
  if (e.key() != Qt::Key_Menu && !(e.key() == Qt::Key_F10 && e.modifiers() == Qt::ShiftModifier)) return;
  const QWidget& widget = *ControlAccess::Widget(control);
  const bool writes = widget.testAttribute(Qt::WA_InputMethodEnabled);
  const QRect caret = writes ? widget.inputMethodQuery(Qt::ImCursorRectangle).toRect() : QRect();
  const QPoint at = widget.rect().intersects(caret) ? caret.bottomLeft() : widget.rect().center();
  ControlAccess::ContextMenu(control, FromQPoint(at - link.ClientOffset()));
}

bool KeyPressed(NativeLink& link, QKeyEvent& e, const NativeHandler& native) {
  TWinControl* control = link.control;
  const TRef<TWinControl> alive(control);
  TKeyMessage m;
  m.key = ToKeyCode(e);
  m.keypad = e.modifiers() & Qt::KeypadModifier;
  m.repeated = e.isAutoRepeat();
  m.shift = ToShiftState(e.modifiers(), QApplication::mouseButtons());

  const TRef<TForm> form(control->ParentForm());
  if (m.key == vkEscape && ControlAccess::DragEnded(false)) return true;
  if (form && m.key && ControlAccess::MenuKey(*form, m.key, m.shift)) return true;
  if (!alive) return true;
  if (m.key && ControlAccess::DialogKey(*control, m.key, m.shift)) return true;
  if (!alive) return true;
  if (m.key == vkF10 && m.shift.shift) {  // the menu key of keyboards without one
    ControlAccess::ContextMenu(*control, {control->GetWidth() / 2, control->GetHeight() / 2});
    return true;
  }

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
    if (link.control) CommandKey(link, e);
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

bool HintAsked(NativeLink& link, QWidget& widget, QHelpEvent& e) {
  TPoint p = FromQPoint(e.pos() - link.ClientOffset());
  TControl* target = MouseTarget(link.control, p);
  THintInfo info;
  info.control = target;
  info.text = target->GetHint();
  for (TControl* c = target; info.text.empty() && c->GetParent();) {
    c = c->GetParent();
    info.text = c->GetHint();
  }
  info.can_show = target->ShowHint;
  info.cursor_rect = target->ClientRect();
  info.pos = FromQPoint(e.globalPos());
  target->CMHintShow(info);
  ControlAccess::ShowHint(info, widget, *target);
  return true;
}

}  // namespace

bool ControlAccess::RunNative(TControl& control) {
  InFlight* now = g_current;
  if (!now || now->control != &control || now->ran) return false;
  now->ran = true;
  const NativeHandler* native = now->native;
  QEvent* event = now->event;
  event->accept();
  (*native)(*event);
  return event->isAccepted();
}

bool ControlAccess::Dispatch(NativeLink& link, QWidget& widget, QEvent& event, const NativeHandler& native) {
  if (!link.control) return native(event);
  if (event.isInputEvent() && !widget.isEnabled()) return native(event);  // it goes to the parent
  const bool worked = event.type() == QEvent::MouseButtonPress || event.type() == QEvent::KeyPress;
  if (worked && coming && coming != link.control->ParentForm()) coming = nullptr;  // another window has the focus
  bool result = true;
  Guarded([&] {
    switch (event.type()) {
      case QEvent::MouseButtonPress:
      case QEvent::MouseButtonDblClick:
        result = MousePressed(link, widget, static_cast<QMouseEvent&>(event), native);
        event.accept();  // not offered to the parents as well
        break;
      case QEvent::MouseButtonRelease:
        result = MouseReleased(link, static_cast<QMouseEvent&>(event), native);
        event.accept();
        break;
      case QEvent::MouseMove:
        result = MouseMoved(link, widget, static_cast<QMouseEvent&>(event), native);
        event.accept();
        break;
      case QEvent::Wheel: result = WheelTurned(link, widget, static_cast<QWheelEvent&>(event), native); break;
      case QEvent::KeyPress:
        result = KeyPressed(link, static_cast<QKeyEvent&>(event), native);
        event.accept();  // what nobody wants ends here; the toolkit would ask the parents again
        break;
      case QEvent::KeyRelease:
        result = KeyReleased(link, static_cast<QKeyEvent&>(event), native);
        event.accept();
        break;
      case QEvent::InputMethod: result = TextComposed(link, static_cast<QInputMethodEvent&>(event), native); break;
      case QEvent::Enter:
        result = native(event);
        if (link.control && !dynamic_cast<HostWidget*>(&widget)) SetHot(link.control);
        break;
      case QEvent::Leave:
        result = native(event);
        if (link.control && hot && !capture && (hot == link.control || hot->GetParent() == link.control))
          SetHot(nullptr);
        break;
      case QEvent::FocusIn: {
        result = native(event);
        if (!link.control) break;
        const TRef<TWinControl> alive(link.control);
        FocusArrived(*link.control);
        break;
      }
      case QEvent::FocusOut:
        result = native(event);
        if (link.control) link.control->WMKillFocus(ControlOf(QApplication::focusWidget()));
        break;
      case QEvent::ContextMenu:
        event.accept();
        break;  // it comes with the right button's release and with its keys
      case QEvent::DragEnter:
      case QEvent::DragMove:
      case QEvent::Drop:
        result = FilesDragged(*link.control, widget, static_cast<QDropEvent&>(event)) || native(event);
        break;
      case QEvent::ToolTip: result = HintAsked(link, widget, static_cast<QHelpEvent&>(event)); break;
      default: result = native(event);
    }
  });
  return result;
}

namespace {

// Mouse presses in the edit of a spin box or an editable list go to that edit, not to
// the widget around it. They still are presses on the control.
class InnerWatcher : public QObject {
 public:
  InnerWatcher(TWinControl& control, QWidget& inner) : QObject(&inner), control_(&control) {}
  bool eventFilter(QObject* object, QEvent* event) override {
    const bool press = event->type() == QEvent::MouseButtonPress;
    if (!control_ || (!press && event->type() != QEvent::MouseButtonRelease)) return false;
    const auto& e = static_cast<const QMouseEvent&>(*event);
    const TPoint p = control_->ScreenToClient(FromQPoint(e.globalPosition().toPoint()));
    const bool right = e.button() == Qt::RightButton;
    bool stop = false;
    Guarded([&] {
      if (press) stop = !ControlAccess::FocusByClick(*control_);
      if (press && !stop && control_ && control_->OnMouseDown)
        control_->OnMouseDown(control_.Get(), right ? mbRight : mbLeft, ToShiftState(e.modifiers(), e.buttons()),
                              p.x, p.y);
      if (!press && right) ControlAccess::ContextMenu(*control_, p);
    });
    return stop || !control_;
  }

 private:
  TRef<TWinControl> control_;
};

}  // namespace

void ControlAccess::WatchInner(TWinControl& control, QWidget& inner) {
  inner.setContextMenuPolicy(Qt::NoContextMenu);
  inner.installEventFilter(new InnerWatcher(control, inner));
}

void ControlAccess::ContextMenu(TControl& control, TPoint client) {
  const TPoint screen = control.ClientToScreen(client);
  for (TControl* c = &control; c; c = c->GetParent()) {
    const auto life = c->Life();
    bool handled = false;
    if (c->OnContextPopup) c->OnContextPopup(c, c->ScreenToClient(screen), handled);
    if (handled || life.expired()) return;
    if (!c->PopupMenu || !c->PopupMenu->AutoPopup) continue;
    c->PopupMenu->PopupComponent = &control;
    c->PopupMenu->Popup(screen);
    return;
  }
  // What can be written in has a menu of its own.
  auto* window = dynamic_cast<TWinControl*>(&control);
  QWidget* widget = window ? Widget(*window) : nullptr;
  if (!widget) return;
  const bool host = dynamic_cast<HostWidget*>(widget);
  auto* inner = host ? nullptr : widget->findChild<QLineEdit*>();
  if (!inner) return Link(*window)->NativeContextMenu(ToQPoint(screen));
  const std::unique_ptr<QMenu> menu(inner->createStandardContextMenu());
  menu->exec(ToQPoint(screen));
}

}  // namespace quillbox
