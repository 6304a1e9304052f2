#include "platform/base/files.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/dialogs/dialog_place.h"
#include "platform/ui/src/dialogs/file_types.h"
#include "platform/ui/src/printing/printer_impl.h"

namespace quillbox {
namespace {

// A file gets its ending before the toolkit asks whether it may replace it: that is as soon as the button is
// pressed.
class PrintWindow : public QPrintDialog {
 public:
  PrintWindow(QPrinter* device, QWidget* owner) : QPrintDialog(device, owner) {
    const QPushButton* print = findChild<QDialogButtonBox*>()->button(QDialogButtonBox::Ok);
    connect(print, &QPushButton::pressed, this, [this] { Guarded([this] { CompleteFileName(); }); });
  }

 private:
  void CompleteFileName() {
    auto* file = findChild<QLineEdit*>("filename");
    if (!file || !file->isEnabled()) return;
    const std::string typed = NameFromSystem(file->text().toStdString());
    const std::string name = FileToSave(typed, FilterEntries("PDF files|*.pdf"), 0, {}).name;
    file->setText(QString::fromStdString(NameToSystem(name)));
  }
};

}  // namespace

bool TPrinter::Choose(PrintRange& range, int min_page, int max_page) {
  QPrinter& device = impl_->Device();
  std::string output = impl_->output;
  if (output.empty() && Printers().empty()) output = JoinPath(DocumentsFolder(), Application().Title + ".pdf");
  if (!output.empty()) device.setOutputFileName(QString::fromStdString(NameToSystem(output)));
  PrintWindow dialog(&device, DialogOwner());
  dialog.setWindowTitle("Print");
  dialog.setOption(QAbstractPrintDialog::PrintPageRange);
  dialog.setOption(QAbstractPrintDialog::PrintToFile);
  dialog.setMinMax(min_page, max_page);
  dialog.setFromTo(range.all ? min_page : range.from, range.all ? max_page : range.to);
  dialog.setPrintRange(range.all ? QAbstractPrintDialog::AllPages : QAbstractPrintDialog::PageRange);
  // Pages and copies lie in a part that is folded away at first.
  for (QPushButton* button : dialog.findChildren<QPushButton*>()) {
    if (button->text().endsWith(">>")) button->click();
  }
  if (QWidget* backwards = dialog.findChild<QWidget*>("reverse")) backwards->hide();  // no job does that
  if (RunOverOwner(dialog) != QDialog::Accepted) return false;

  const QString file = device.outputFileName();
  impl_->output = file.isEmpty() ? std::string() : NameFromSystem(file.toStdString());
  range.all = dialog.printRange() != QAbstractPrintDialog::PageRange;
  range.from = range.all ? min_page : std::max(min_page, dialog.fromPage());
  range.to = range.all ? max_page : std::min(max_page, dialog.toPage());
  range.copies = device.copyCount();
  return true;
}

namespace {
std::function<bool(PrintRange&)> g_answer;
}  // namespace

void SetPrinterChoice(std::function<bool(PrintRange&)> answer) { g_answer = std::move(answer); }

bool ChoosePrinter(PrintRange& range, int min_page, int max_page) {
  return g_answer ? g_answer(range) : Printer().Choose(range, min_page, max_page);
}

}  // namespace quillbox
