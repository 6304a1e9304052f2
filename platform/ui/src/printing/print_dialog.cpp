#include "platform/base/files.h"
#include "platform/base/numbers.h"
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

int PrintRange::LastOf(int pages) const {
  if (from > pages) throw EPrinter(Format("There is no page %d: the last one is page %d.", {from, pages}));
  return std::min(to, pages);
}

bool TPrinter::Choose(const std::string& title, PrintRange& range) {
  constexpr int kMostPages = 9999;
  const int pages = std::min(range.to, kMostPages);
  const std::string folder = impl_->output.empty() ? DocumentsFolder() : ExtractFileDir(impl_->output);
  const QString proposed = QString::fromStdString(
      NameToSystem(JoinPath(folder, FileNameFor(title.empty() ? Application().Title : title) + ".pdf")));
  impl_->Renew();
  QPrinter& device = impl_->Device();
  if (!impl_->output.empty() || Printers().empty()) device.setOutputFileName(proposed);
  PrintWindow dialog(&device, DialogOwner());
  if (auto* file = dialog.findChild<QLineEdit*>("filename")) file->setText(proposed);
  dialog.setWindowTitle("Print");
  dialog.setOption(QAbstractPrintDialog::PrintPageRange);
  dialog.setOption(QAbstractPrintDialog::PrintToFile);
  dialog.setMinMax(1, pages);
  dialog.setFromTo(1, pages);
  dialog.setPrintRange(QAbstractPrintDialog::AllPages);
  // Pages and copies lie in a part that is folded away at first.
  for (QPushButton* button : dialog.findChildren<QPushButton*>()) {
    if (button->text().endsWith(">>")) button->click();
  }
  // No job goes backwards. The others would choose once more among the pages chosen here.
  for (const char* name : {"reverse", "pagesRadioButton", "pagesLineEdit", "pageSetLabel", "pageSetCombo"}) {
    QWidget* widget = dialog.findChild<QWidget*>(name);
    if (!widget) continue;
    widget->hide();
    widget->setFixedSize(0, 0);  // the dialog shows some of them again
    widget->setFocusPolicy(Qt::NoFocus);
  }
  if (RunOverOwner(dialog) != QDialog::Accepted) return false;

  const QString file = device.outputFileName();
  impl_->output = file.isEmpty() ? std::string() : NameFromSystem(file.toStdString());
  range = {.copies = device.copyCount()};
  if (dialog.printRange() == QAbstractPrintDialog::PageRange) {
    range.from = std::max(1, dialog.fromPage());
    range.to = dialog.toPage();
  }
  return true;
}

namespace {
std::function<bool(PrintRange&)> g_answer;
}  // namespace

void SetPrinterChoice(std::function<bool(PrintRange&)> answer) { g_answer = std::move(answer); }

bool ChoosePrinter(const std::string& title, PrintRange& range) {
  return g_answer ? g_answer(range) : Printer().Choose(title, range);
}

}  // namespace quillbox
