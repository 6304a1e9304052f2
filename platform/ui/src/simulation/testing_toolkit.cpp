#include "platform/ui/testing_toolkit.h"

#include "platform/base/files.h"
#include "platform/ui/src/control_access.h"

namespace quillbox::testing {
namespace {

void Press(QWidget& widget, int key, const QString& text = {}) {
  for (const QEvent::Type type : {QEvent::KeyPress, QEvent::KeyRelease}) {
    QKeyEvent event(type, key, Qt::NoModifier, text);
    QCoreApplication::sendEvent(&widget, &event);
  }
}

template <class T>
T* FindEither(const QWidget& window, const char* name, const char* other) {
  auto* found = window.findChild<T*>(name);
  return found ? found : window.findChild<T*>(other);
}

}  // namespace

bool CancelToolkitWindow() {
  QWidget* window = QApplication::activePopupWidget();
  if (!window) window = qobject_cast<QDialog*>(QApplication::activeModalWidget());
  return window && window->close();
}

bool AnswerFileWindow(const std::string& name, const std::string& type) {
  auto* window = qobject_cast<QDialog*>(QApplication::activeModalWidget());
  auto* edit = window ? FindEither<QLineEdit>(*window, "fileNameEdit", "filename") : nullptr;
  if (!edit) return false;
  if (!name.empty()) {
    edit->selectAll();
    for (const QChar c : QString::fromStdString(NameToSystem(name))) Press(*edit, 0, c);
    if (QWidget* offered_names = QApplication::activePopupWidget()) offered_names->close();
  }
  if (auto* types = window->findChild<QComboBox*>("fileTypeCombo"); types && !type.empty()) {
    Press(*types, Qt::Key_Home);
    while (!types->currentText().startsWith(QString::fromStdString(type)) &&
           types->currentIndex() + 1 < types->count())
      Press(*types, Qt::Key_Down);
  }
  window->findChild<QDialogButtonBox*>()->buttons().front()->click();
  return !window->isVisible();
}

void PressEnterInToolkitWindow() {
  QKeyEvent enter(QEvent::KeyPress, Qt::Key_Return, Qt::NoModifier);
  if (QWidget* window = QApplication::activeModalWidget()) QApplication::sendEvent(window, &enter);
}

void AskForHint(TWinControl& control) {
  QWidget* widget = ControlAccess::Widget(control);
  QHelpEvent event(QEvent::ToolTip, {}, widget->mapToGlobal(QPoint()));
  QCoreApplication::sendEvent(widget, &event);
}

void CloseByTitleBar(TForm& form) { ControlAccess::Widget(form)->windowHandle()->close(); }

void SendLetterLater(TWinControl& control, char letter) {
  auto* event = new QKeyEvent(QEvent::KeyPress, 0, Qt::NoModifier, QString(QLatin1Char(letter)));
  QCoreApplication::postEvent(ControlAccess::Widget(control), event);
}

void ComeBackTo(TForm& form) {
  Q_EMIT qApp->applicationStateChanged(Qt::ApplicationInactive);
  ControlAccess::Widget(form)->activateWindow();
  Q_EMIT qApp->applicationStateChanged(Qt::ApplicationActive);
}

GnomeButtonOrder::GnomeButtonOrder() { qApp->setStyleSheet("QDialogButtonBox { button-layout: 3 }"); }
GnomeButtonOrder::~GnomeButtonOrder() { qApp->setStyleSheet({}); }

}  // namespace quillbox::testing
