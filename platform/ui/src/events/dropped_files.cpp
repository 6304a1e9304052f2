// Files that come from the desktop.
#include "platform/base/files.h"
#include "platform/ui/src/control_access.h"

namespace quillbox {

void TWinControl::SetAcceptFiles(bool on) {
  accept_files_ = on;
  if (QWidget* widget = ControlAccess::Widget(*this)) widget->setAcceptDrops(on);
}

void TWinControl::WMDropFiles(const std::vector<std::string>& names, TPoint at) {
  if (OnDropFiles) OnDropFiles(this, names, at);
}

bool ControlAccess::FilesDragged(TWinControl& control, QWidget& widget, QDropEvent& event) {
  if (!control.accept_files_) return false;
  std::vector<std::string> names;
  for (const QUrl& url : event.mimeData()->urls())
    if (url.isLocalFile()) names.push_back(NameFromSystem(url.toLocalFile().toStdString()));
  if (names.empty()) return false;
  event.setDropAction(Qt::CopyAction);  // the desktop must not take the files away
  event.accept();
  if (event.type() != QEvent::Drop) return true;
  // The desktop waits until the drop is over, and the control may ask questions.
  const TPoint at = control.ScreenToClient(FromQPoint(widget.mapToGlobal(event.position().toPoint())));
  Application().Post(&control, [&control, names, at] { control.WMDropFiles(names, at); });
  return true;
}

}  // namespace quillbox
