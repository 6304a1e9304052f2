#include "platform/ui/desktop.h"

#include "platform/base/files.h"
#include "platform/ui/dialogs.h"
#include "platform/ui/forms.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/dialogs/dialog_place.h"

namespace quillbox {

std::string ChooseFolder(const std::string& title) {
  if (TFileDialog::Answer) {
    TOpenDialog question;
    question.Title = title;
    return TFileDialog::Answer(question);
  }
  const QString folder = QFileDialog::getExistingDirectory(DialogOwner(), ToQString(title),
                                                           QString::fromStdString(NameToSystem(DocumentsFolder())));
  return NameFromSystem(folder.toStdString());
}

TRect WorkAreaAt(TPoint point) {
  const QScreen* screen = QGuiApplication::screenAt(ToQPoint(point));
  return FromQRect((screen ? screen : QGuiApplication::primaryScreen())->availableGeometry());
}

void ProcessMessagesUntil(const std::function<bool()>& done) {
  QEventLoop loop;  // what is to be deleted later waits for the loop around this one
  while (!done() && !Application().Terminated()) loop.processEvents(QEventLoop::WaitForMoreEvents);
}

}  // namespace quillbox
