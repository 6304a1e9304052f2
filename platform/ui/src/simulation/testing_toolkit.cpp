#include "platform/ui/testing_toolkit.h"

#include "platform/ui/src/qt_all.h"

namespace quillbox::testing {

bool CancelToolkitWindow() {
  QWidget* window = QApplication::activePopupWidget();
  if (!window) window = qobject_cast<QDialog*>(QApplication::activeModalWidget());
  return window && window->close();
}

}  // namespace quillbox::testing
