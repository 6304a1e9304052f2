#include "platform/ui/dialogs.h"

#include "platform/ui/src/bridge.h"

namespace quillbox {
namespace {

MessageHandler& Handler() {
  static MessageHandler handler;
  return handler;
}

struct ButtonCode {
  unsigned bit;
  QMessageBox::StandardButton button;
  int result;
};
constexpr ButtonCode kButtons[] = {
    {mbOK, QMessageBox::Ok, mrOk},          {mbCancel, QMessageBox::Cancel, mrCancel},
    {mbYes, QMessageBox::Yes, mrYes},       {mbNo, QMessageBox::No, mrNo},
    {mbAbort, QMessageBox::Abort, mrAbort}, {mbRetry, QMessageBox::Retry, mrRetry},
    {mbIgnore, QMessageBox::Ignore, mrIgnore},
};

int ShowBox(const std::string& text, TMsgDlgType type, unsigned buttons) {
  static constexpr QMessageBox::Icon kIcons[] = {QMessageBox::Warning, QMessageBox::Critical,
                                                 QMessageBox::Information, QMessageBox::Question};
  QMessageBox box(kIcons[type], ToQString(Application().Title), ToQString(text), QMessageBox::NoButton,
                  QApplication::activeWindow());
  box.setTextFormat(Qt::PlainText);
  for (const ButtonCode& code : kButtons) {
    if (buttons & code.bit) box.addButton(code.button);
  }
  const int chosen = box.exec();
  for (const ButtonCode& code : kButtons) {
    if (chosen == code.button) return code.result;
  }
  return mrCancel;  // closed by its title bar
}

}  // namespace

void SetMessageHandler(MessageHandler handler) { Handler() = std::move(handler); }

int MessageDlg(const std::string& text, TMsgDlgType type, unsigned buttons) {
  return Handler() ? Handler()(text, type, buttons) : ShowBox(text, type, buttons);
}

void ShowMessage(const std::string& text) { MessageDlg(text, mtInformation, mbOK); }

void ShowErrorBox(const std::string& text) {
  Beep();
  MessageDlg(text, mtError, mbOK);
}

bool ConfirmYesNo(const std::string& question) { return MessageDlg(question, mtConfirmation, mbYesNo) == mrYes; }

bool InputQuery(const std::string& caption, const std::string& prompt, std::string& value) {
  QInputDialog dialog(QApplication::activeWindow());
  dialog.setWindowTitle(ToQString(caption));
  dialog.setLabelText(ToQString(prompt));
  dialog.setTextValue(ToQString(value));
  dialog.setMinimumWidth(360);
  if (dialog.exec() != QDialog::Accepted) return false;
  value = FromQString(dialog.textValue());
  return true;
}

bool TFontDialog::Execute() {
  QFontDialog dialog(ToQFont(Font), QApplication::activeWindow());
  dialog.setOption(QFontDialog::DontUseNativeDialog);
  if (dialog.exec() != QDialog::Accepted) return false;
  const QFont chosen = dialog.selectedFont();
  const QFontInfo info(chosen);
  // The name is kept when the same substitute stands for it.
  if (chosen.family() != ToQFont(Font).family()) Font.SetName(FromQString(chosen.family()));
  Font.SetHeight(-info.pixelSize());
  TFontStyles style = 0;
  if (chosen.bold()) style |= fsBold;
  if (chosen.italic()) style |= fsItalic;
  if (chosen.underline()) style |= fsUnderline;
  if (chosen.strikeOut()) style |= fsStrikeOut;
  Font.SetStyle(style);
  return true;
}

bool TColorDialog::Execute() {
  for (int i = 0; i < static_cast<int>(CustomColors.size()) && i < QColorDialog::customCount(); ++i) {
    QColorDialog::setCustomColor(i, ToQColor(CustomColors[i]));
  }
  QColorDialog dialog(ToQColor(Color), QApplication::activeWindow());
  dialog.setOption(QColorDialog::DontUseNativeDialog);
  const bool chosen = dialog.exec() == QDialog::Accepted;
  CustomColors.resize(std::min(16, QColorDialog::customCount()));
  for (size_t i = 0; i < CustomColors.size(); ++i) CustomColors[i] = FromQColor(QColorDialog::customColor(static_cast<int>(i)));
  if (chosen) Color = FromQColor(dialog.selectedColor());
  return chosen;
}

}  // namespace quillbox
