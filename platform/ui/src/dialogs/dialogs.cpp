#include "platform/ui/dialogs.h"

#include "platform/ui/layout.h"
#include "platform/ui/message_box.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/dialogs/dialog_place.h"
#include "platform/ui/std_controls.h"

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
// Enter presses the first of these that a question has, wherever the desktop puts it.
constexpr ButtonCode kButtons[] = {
    {mbOK, QMessageBox::Ok, mrOk},          {mbYes, QMessageBox::Yes, mrYes},
    {mbRetry, QMessageBox::Retry, mrRetry}, {mbIgnore, QMessageBox::Ignore, mrIgnore},
    {mbNo, QMessageBox::No, mrNo},          {mbCancel, QMessageBox::Cancel, mrCancel},
    {mbAbort, QMessageBox::Abort, mrAbort}, {mbYesToAll, QMessageBox::YesToAll, mrAll},
};

// The buttons stay on the screen: of a long text that a message quotes, the beginning and the end show.
std::string WithoutLongMiddle(const std::string& text) {
  constexpr size_t kRoom = 1200, kLine = 60;  // characters; an empty line takes as much room as a full one
  const auto fitting = [](auto at, auto end) {
    size_t count = 0;
    for (size_t used = 0; at != end && used < kRoom; ++at, ++count) used += *at == '\n' ? kLine : 1;
    return count;
  };
  const size_t head = fitting(text.begin(), text.end()), tail = fitting(text.rbegin(), text.rend());
  if (head + tail >= text.size()) return text;
  return text.substr(0, head) + " ... " + text.substr(text.size() - tail);
}

int ShowBox(const std::string& text, const std::string& title, TMsgDlgType type, unsigned buttons) {
  static constexpr QMessageBox::Icon kIcons[] = {QMessageBox::Warning, QMessageBox::Critical,
                                                 QMessageBox::Information, QMessageBox::Question};
  QMessageBox box(kIcons[type], ToQString(title), ToQString(text), QMessageBox::NoButton, DialogOwner());
  box.setTextFormat(Qt::PlainText);
  for (const ButtonCode& code : kButtons) {
    if (!(buttons & code.bit)) continue;
    QPushButton* button = box.addButton(code.button);
    if (!box.defaultButton()) box.setDefaultButton(button);
  }
  if (buttons & mbNoIsDefault) box.setDefaultButton(QMessageBox::No);
  const int chosen = box.exec();
  for (const ButtonCode& code : kButtons) {
    if (chosen == code.button) return code.result;
  }
  return mrCancel;  // closed by its title bar
}

}  // namespace

void SetMessageHandler(MessageHandler handler) { Handler() = std::move(handler); }

int MessageBox(const std::string& text, const std::string& title, TMsgDlgType type, unsigned buttons) {
  const std::string shown = WithoutLongMiddle(text);
  return Handler() ? Handler()(shown, type, buttons) : ShowBox(shown, title, type, buttons);
}

int MessageDlg(const std::string& text, TMsgDlgType type, unsigned buttons) {
  return MessageBox(text, Application().Title, type, buttons);
}

void ShowMessage(const std::string& text) { MessageDlg(text, mtInformation, mbOK); }

void ShowErrorBox(const std::string& text) {
  Beep();
  MessageDlg(text, mtError, mbOK);
}

bool ConfirmYesNo(const std::string& question) { return MessageDlg(question, mtConfirmation, mbYesNo) == mrYes; }

bool ConfirmLoss(const std::string& question) {
  return MessageDlg(question, mtWarning, mbYesNo | mbNoIsDefault) == mrYes;
}

bool InputQuery(const std::string& caption, const std::string& prompt, std::string& value) {
  TForm form;
  form.SetCaption(caption);
  form.SetBorderStyle(bsDialog);
  form.SetPosition(poOwnerFormCenter);
  auto* column = Make<TColumn>(&form);
  column->Padding = 12;
  auto* label = Make<TLabel>(column, prompt);
  auto* edit = Make<TEdit>(column, value);
  edit->SetWidthInChars(44);
  edit->SelectAll();
  label->FocusControl = edit;
  column->AddSpace(6);
  auto* buttons = Make<TButtonRow>(column);
  buttons->AddButton("OK", mrOk);
  buttons->AddButton("Cancel", mrCancel);
  form.SetActiveControl(edit);
  if (form.ShowModal() != mrOk) return false;
  value = edit->GetText();
  return true;
}

namespace {

// Regular letters have many names: "Book", "Roman", ... The dialog finds them by name only.
QString StyleNameOf(const QFont& font) {
  for (const QString& style : QFontDatabase::styles(font.family())) {
    const QFont styled = QFontDatabase::font(font.family(), style, font.pointSize());  // oblique is italic there
    if (styled.bold() == font.bold() && styled.italic() == font.italic()) return style;
  }
  return {};
}

}  // namespace

std::function<bool(TFontDialog&)> TFontDialog::Answer;

bool TFontDialog::Execute() {
  if (Answer) return Answer(*this);
  QFont old = ToQFont(Font);
  old.setPointSize(std::max(1, std::abs(Font.GetSize())));
  old.setStyleName(StyleNameOf(old));
  QFontDialog dialog(old, DialogOwner());
  dialog.setWindowTitle("Font");
  if (RunOverOwner(dialog) != QDialog::Accepted) return false;
  const QFont chosen = dialog.selectedFont();
  // The name is kept when the same substitute stands for it.
  if (chosen.family() != old.family()) Font.SetName(FromQString(chosen.family()));
  Font.SetSize(chosen.pointSize());
  TFontStyles style = 0;
  if (chosen.bold()) style |= fsBold;
  if (chosen.italic()) style |= fsItalic;
  if (chosen.underline()) style |= fsUnderline;
  if (chosen.strikeOut()) style |= fsStrikeOut;
  Font.SetStyle(style);
  return true;
}

}  // namespace quillbox
