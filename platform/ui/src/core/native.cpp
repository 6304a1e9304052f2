// Making, dressing, placing and dropping the widgets behind controls.
#include "platform/ui/src/control_access.h"

namespace quillbox {
namespace {

int g_depth = 0;
std::vector<QPointer<QWidget>> g_dropped;

}  // namespace

EventScope::EventScope() { ++g_depth; }

EventScope::~EventScope() {
  if (--g_depth > 0) return;
  for (const QPointer<QWidget>& widget : std::exchange(g_dropped, {}))
    if (widget) widget->deleteLater();
}

void ControlAccess::DropNative(TWinControl& control) {
  QWidget* widget = Widget(control);
  if (!widget) return;
  if (auto* link = dynamic_cast<NativeLink*>(widget)) link->control = nullptr;
  control.native_ = nullptr;
  if (g_depth > 0) {
    widget->hide();
    // The toolkit may go on sending the keys to it.
    if (QWindow* window = widget->windowHandle(); window && window == QGuiApplication::focusWindow())
      window->destroy();
    g_dropped.push_back(widget);
  } else {
    delete widget;
  }
}

TWinControl* ControlAccess::ControlOf(QWidget* widget) {
  for (; widget; widget = widget->parentWidget())
    if (auto* link = dynamic_cast<NativeLink*>(widget)) return link->control;
  return nullptr;
}

QPoint ControlAccess::ClientOffset(const TWinControl& control) {
  const NativeLink* link = Link(control);
  return link ? link->ClientOffset() : QPoint();
}

void ControlAccess::PlaceNative(TWinControl& control) {
  QWidget* widget = Widget(control);
  if (!widget || widget->isWindow()) return;  // windows are placed by their forms
  const TWinControl* parent = control.GetParent();
  widget->setGeometry(ToQRect(control.bounds_).translated(parent ? ClientOffset(*parent) : QPoint()));
}

void ControlAccess::DressNative(TWinControl& control) {
  QWidget* widget = Widget(control);
  if (!widget) return;
  widget->setFont(ToQFont(control.font_));
  widget->setEnabled(control.enabled_);
  if (control.accept_files_) widget->setAcceptDrops(true);
  QRegion region;
  for (const TRect& part : control.region_) region += ToQRect(part);
  if (region != widget->mask()) widget->setMask(region);
  const bool host = widget->focusPolicy() == Qt::NoFocus && dynamic_cast<TCustomControl*>(&control);
  if (control.cursor_ != crDefault)
    widget->setCursor(ToQCursor(control.cursor_));
  else if (host)
    widget->unsetCursor();

  // Only what differs from the program's look is set; the rest follows the style.
  QPalette palette;
  if (!control.parent_color_ && control.color_ != clWindow && control.color_ != clBtnFace) {
    palette.setColor(QPalette::Active, QPalette::Base, ToQColor(control.color_));
    palette.setColor(QPalette::Inactive, QPalette::Base, ToQColor(control.color_));
    palette.setColor(QPalette::Window, ToQColor(control.color_));
  }
  if (control.font_.GetColor() != clWindowText)
    for (const auto group : {QPalette::Active, QPalette::Inactive})
      for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
        palette.setColor(group, role, ToQColor(control.font_.GetColor()));
  widget->setPalette(palette);
}

// The window system has moved or sized a window.
void ControlAccess::AdoptBounds(TWinControl& control, const TRect& bounds) {
  const bool sized = bounds.Width() != control.GetWidth() || bounds.Height() != control.GetHeight();
  const bool moved = bounds.TopLeft() != control.bounds_.TopLeft();
  control.bounds_ = bounds;
  const auto life = control.Life();
  if (sized) Sized(control);
  if (moved && !life.expired()) Hooked(control, {EventKind::Move}, [] {});
}

}  // namespace quillbox
