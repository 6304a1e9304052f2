#include "platform/base/ansi.h"
#include "platform/ui/src/control_access.h"
#include "platform/ui/src/fonts/fonts.h"

namespace quillbox {

TScreen& Screen() {
  static TScreen screen;
  return screen;
}

void TScreen::SetCursor(TCursor cursor) {
  if (cursor == cursor_) return;
  if (cursor_ != crDefault) QGuiApplication::restoreOverrideCursor();
  if (cursor != crDefault) QGuiApplication::setOverrideCursor(ToQCursor(cursor));
  cursor_ = cursor;
}

TRect TScreen::WorkArea() const {
  const QWidget* window = QApplication::activeWindow();
  const QScreen* screen = window ? window->screen() : QGuiApplication::primaryScreen();
  return FromQRect(screen->availableGeometry());
}

TForm* TScreen::ActiveForm() const {
  for (TForm* form : forms_)
    if (form->IsActive()) return form;
  return nullptr;
}

TWinControl* TScreen::ActiveControl() const {
  const TForm* form = ActiveForm();
  return form ? form->GetActiveControl() : nullptr;
}

TControl* TScreen::ControlAt(TPoint screen) const {
  TWinControl* window = ControlAccess::ControlOf(QApplication::widgetAt(ToQPoint(screen)));
  if (!window) return nullptr;
  TControl* child = window->ControlAt(window->ScreenToClient(screen));
  return child ? child : window;
}

std::vector<std::string> TScreen::Fonts() const {
  std::vector<std::string> names = FontsWithStandIns();
  for (const QString& family : QFontDatabase::families()) {
    // The toolkit tells two makes of a font apart as "Name [maker]", which no other program knows.
    if (!QFontDatabase::isPrivateFamily(family)) names.push_back(FromQString(family.section(" [", 0, 0)));
  }
  std::sort(names.begin(), names.end(), [](const auto& a, const auto& b) { return LowerCase(a) < LowerCase(b); });
  names.erase(std::unique(names.begin(), names.end()), names.end());
  return names;
}

}  // namespace quillbox
