#include "platform/ui/src/dialogs/dialog_place.h"

#include "platform/ui/src/control_access.h"

namespace quillbox {

bool BelongsTo(const QWidget& window, const QWidget& owner) {
  const QWindow* handle = window.windowHandle();
  while (handle && handle != owner.windowHandle()) handle = handle->transientParent();
  return handle;
}

// No window is active while a menu or a message closes, or while the user works in another program.
QWidget* DialogOwner() {
  QWidget* modal = QApplication::activeModalWidget();
  const auto in_use = [modal](const QWidget& window) {
    return window.isVisible() && (!modal || BelongsTo(window, *modal));
  };
  const TForm* coming = ControlAccess::coming.Get();
  QWidget* active = coming && coming->GetVisible() ? ControlAccess::Widget(*coming) : QApplication::activeWindow();
  if (active && in_use(*active)) return active;
  const std::vector<TForm*>& forms = Screen().Forms();
  const auto shown = [](const TForm* form) { return form && !form->GetParent() && form->Showing(); };
  if (const TForm* last = ControlAccess::last_active.Get(); shown(last) && in_use(*ControlAccess::Widget(*last)))
    return ControlAccess::Widget(*last);
  if (modal) return modal;
  const auto newest = std::find_if(forms.rbegin(), forms.rend(), shown);
  return newest == forms.rend() ? nullptr : ControlAccess::Widget(**newest);
}

QPoint WithinScreen(QPoint corner, QSize size, const QRect& screen) {
  return {std::max(screen.left(), std::min(corner.x(), screen.right() - size.width())),
          std::max(screen.top(), std::min(corner.y(), screen.bottom() - size.height() - kTitleBar))};
}

// Left to itself, the toolkit lets the window system choose the place.
int RunOverOwner(QDialog& dialog) {
  const QPointer<QWidget> owner = dialog.parentWidget();
  if (owner) {
    if (!dialog.testAttribute(Qt::WA_Resized)) dialog.adjustSize();
    const QRect screen = owner->screen()->availableGeometry();
    const QPoint corner = owner->frameGeometry().center() - dialog.rect().center();
    dialog.move(WithinScreen(corner, dialog.size(), screen));
  }
  const int result = dialog.exec();
  // Where a question and its dialog close in one go, some window managers give the keyboard to neither.
  if (owner && owner->isVisible()) owner->activateWindow();
  return result;
}

}  // namespace quillbox
