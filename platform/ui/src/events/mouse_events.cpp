#include "platform/ui/src/core/host_widget.h"
#include "platform/ui/src/events/event_bridge.h"
#include "platform/ui/src/events/focus.h"
#include "platform/ui/src/windows/form_host.h"

namespace quillbox::events {
namespace {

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

void ShowCursorAt(QWidget& widget, TControl& target, TPoint p) {
  const TCursor cursor = target.CursorAt(p);
  if (cursor == crDefault) {
    if (dynamic_cast<TGraphicControl*>(&target) || dynamic_cast<TCustomControl*>(&target)) widget.unsetCursor();
  } else if (!widget.testAttribute(Qt::WA_SetCursor) || widget.cursor() != ToQCursor(cursor)) {
    widget.setCursor(ToQCursor(cursor));
  }
}

}  // namespace

void SetHot(TControl* now) {
  TControl* old = ControlAccess::hot.Get();
  if (old == now) return;
  ControlAccess::hot = now;
  const TRef<TControl> entered(now);
  if (old) ControlAccess::Hooked(*old, {EventKind::MouseLeave}, [old] { old->CMMouseLeave(); });
  if (entered) ControlAccess::Hooked(*now, {EventKind::MouseEnter}, [now] { now->CMMouseEnter(); });
}

namespace {

// Runs when the click is over, whatever it has done.
auto ThenKeyboardBack(const TRef<TControl>& clicked) {
  return QScopeGuard([clicked] {
    if (clicked && !ButtonHeld(CurrentShift())) Guarded([&] { ControlAccess::KeyboardBack(*clicked); });
  });
}

}  // namespace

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
  const bool second = e.type() == QEvent::MouseButtonDblClick;
  // A double click on a button is one command, unless that takes a step with each press.
  const bool twice = second && (ControlAccess::Style(*target) & csDoubleClicks);
  if (m.button == mbLeft && twice && IsButton(*target)) return true;
  auto* window = dynamic_cast<TWinControl*>(target);
  if (window && !ControlAccess::FocusByClick(*window)) return true;
  if (!alive) return true;
  const auto then = ThenKeyboardBack(alive);  // the release may have gone to a menu
  m.shift.double_click = twice;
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
  const auto then = ThenKeyboardBack(target);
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
  // Rolling over a form must not change the fields that it passes, nor the one that has the keyboard by itself.
  const bool scrolls = qobject_cast<QScrollBar*>(&widget) || ControlAccess::Widget(*link.control) != &widget;
  const bool own_part = scrolls || (link.control->Focused() && ControlAccess::clicked == link.control);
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
    if (auto* window = next || m.handled ? nullptr : dynamic_cast<FormHost*>(widget.window()))
      window->ScrollByWheel(m.delta);
    target = next.Get();
  }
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

}  // namespace quillbox::events
