#include "platform/ui/src/events/event_bridge.h"

#include "platform/ui/menus.h"
#include "platform/ui/src/core/host_widget.h"
#include "platform/ui/src/events/arrivals.h"

namespace quillbox {

TRef<TControl> ControlAccess::capture;
TRef<TControl> ControlAccess::hot;
TRef<TForm> ControlAccess::coming;
TRef<TForm> ControlAccess::last_active;
TRef<TWinControl> ControlAccess::clicked;

using namespace events;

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
  // A key may still be on its way to a dialog that is gone.
  if (!link.control) return event.isInputEvent() || event.type() == QEvent::InputMethod || native(event);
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
      case QEvent::Show:
      case QEvent::Move:
      case QEvent::EnabledChange:  // by her own letter it is no news
        if (event.type() != QEvent::EnabledChange || !HasJustTyped()) link.came = EventTime();
        result = native(event);
        break;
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
