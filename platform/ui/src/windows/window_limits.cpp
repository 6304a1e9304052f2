#include "platform/ui/window_limits.h"

#include "platform/ui/src/control_access.h"

namespace quillbox {

void SetWindowLimits(TForm& form, TSize least, TSize most) {
  QWidget* widget = ControlAccess::Widget(form);
  if (!widget) return;
  const QSize upper(most.cx > 0 ? most.cx : QWIDGETSIZE_MAX, most.cy > 0 ? most.cy : QWIDGETSIZE_MAX);
  const TSize content = form.MinimumSize();
  const QSize lower(least.cx > 0 ? least.cx : content.cx, least.cy > 0 ? least.cy : content.cy);
  widget->setMinimumSize(lower.boundedTo(upper));
  widget->setMaximumSize(upper);
}

}  // namespace quillbox
