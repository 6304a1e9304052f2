#include "platform/ui/printers.h"

#include <algorithm>

#include "platform/base/files.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/printing/printer_impl.h"

namespace quillbox {

namespace {

std::string NoRoomFor(const std::string& pdf) {
  return "The file \"" + pdf + "\" could not be made: there is too little room in the folder \"" + TempFolder() +
         "\". Make room there and try again.";
}

// By the country of the locale that the user has chosen for paper.
QPageSize LocalPaper() {
  QString name;
  for (const char* variable : {"LC_ALL", "LC_PAPER", "LANG"}) {
    if (name.isEmpty()) name = qEnvironmentVariable(variable);
  }
  const QStringList with_letter{"US", "CA", "MX", "PH", "PR", "CL", "CO", "CR", "GT", "NI", "PA", "SV", "VE"};
  return QPageSize(with_letter.contains(name.section('_', 1).left(2)) ? QPageSize::Letter : QPageSize::A4);
}

}  // namespace

TPrinter::TPrinter() : impl_(std::make_unique<Impl>()) {}

TPrinter::~TPrinter() {
  if (impl_->painter) Abort();
}

TPrinter& Printer() {
  static TPrinter printer;
  return printer;
}

QPrinter& TPrinter::Impl::Device() {
  if (!device) {
    device = std::make_unique<QPrinter>(QPrinter::HighResolution);
    device->setResolution(600);
    if (device->printerName().isEmpty()) device->setPageSize(LocalPaper());  // a printer has its own
  }
  return *device;
}

// Copies, pages and whatever else the print dialog passes on lie in the device.
void TPrinter::Impl::Renew() {
  if (!device || painter) return;
  const std::unique_ptr<QPrinter> last = std::move(device);
  if (const QString name = last->printerName(); !name.isEmpty()) Device().setPrinterName(name);
  Device().setPageLayout(last->pageLayout());
}

std::vector<std::string> TPrinter::Printers() const {
  std::vector<std::string> names;
  for (const QString& name : QPrinterInfo::availablePrinterNames()) names.push_back(FromQString(name));
  return names;
}

int TPrinter::GetPrinterIndex() const {
  return static_cast<int>(QPrinterInfo::availablePrinterNames().indexOf(impl_->Device().printerName()));
}

void TPrinter::SetPrinterIndex(int index) {
  const QStringList names = QPrinterInfo::availablePrinterNames();
  const QString name = index >= 0 && index < names.size() ? names[index] : QPrinterInfo::defaultPrinterName();
  impl_->output.clear();
  if (!name.isEmpty()) impl_->Device().setPrinterName(name);
}

std::string TPrinter::GetPrinterName() const { return FromQString(impl_->Device().printerName()); }

bool TPrinter::SetPrinterName(const std::string& name) {
  const qsizetype index = QPrinterInfo::availablePrinterNames().indexOf(
      QRegularExpression(QRegularExpression::escape(ToQString(name)), QRegularExpression::CaseInsensitiveOption));
  if (index >= 0) SetPrinterIndex(static_cast<int>(index));
  return index >= 0;
}

void TPrinter::SetOutputFile(const std::string& pdf_name) {
  impl_->Renew();
  impl_->output = pdf_name;
}

TPrinterOrientation TPrinter::GetOrientation() const {
  return impl_->Device().pageLayout().orientation() == QPageLayout::Landscape ? poLandscape : poPortrait;
}

void TPrinter::SetOrientation(TPrinterOrientation orientation) {
  impl_->Device().setPageOrientation(orientation == poLandscape ? QPageLayout::Landscape : QPageLayout::Portrait);
}

int TPrinter::PageWidth() const {
  return static_cast<int>(impl_->Device().pageRect(QPrinter::DevicePixel).width());
}
int TPrinter::PageHeight() const {
  return static_cast<int>(impl_->Device().pageRect(QPrinter::DevicePixel).height());
}

TRect TPrinter::PaperRect() const {
  const QRectF paper = impl_->Device().paperRect(QPrinter::DevicePixel);
  const QRectF page = impl_->Device().pageRect(QPrinter::DevicePixel);
  return FromQRect(paper.translated(-page.topLeft()).toRect());
}

int TPrinter::PixelsPerInchX() const { return impl_->Device().resolution(); }
int TPrinter::PixelsPerInchY() const { return impl_->Device().resolution(); }
int TPrinter::GetCopies() const { return impl_->Device().copyCount(); }
void TPrinter::SetCopies(int copies) { impl_->Device().setCopyCount(std::max(1, copies)); }

void TPrinter::BeginDoc() {
  if (impl_->painter) throw EPrinter("Printing is already in progress.");
  QPrinter& device = impl_->Device();
  if (impl_->output.empty() && QPrinterInfo::availablePrinterNames().isEmpty()) {
    throw EPrinter(
        "There is no printer on this computer. Choose \"Print to File (PDF)\" in the print dialog instead.");
  }
  // A PDF is printed beside and put in its place when it is complete.
  if (!impl_->output.empty()) {
    impl_->temporary = TempFileName("print", ".pdf");
    device.setOutputFormat(QPrinter::PdfFormat);
    device.setOutputFileName(QString::fromStdString(NameToSystem(impl_->temporary)));
  } else {
    device.setOutputFileName(QString());
    device.setOutputFormat(QPrinter::NativeFormat);
    impl_->SendPaperSource();
  }
  device.setDocName(ToQString(Title));
  device.setCreator("Quillbox");
  auto painter = std::make_unique<QPainter>();
  if (!painter->begin(&device))
    throw EPrinter("The printer does not accept the document. Is it switched on and connected?");
  impl_->painter = std::move(painter);
  impl_->canvas = MakePainterCanvas(*impl_->painter, nullptr, device.resolution(), device.resolution(), true);
  impl_->page = 1;
  impl_->aborted = false;
}

void TPrinter::NewPage() {
  if (!impl_->painter) throw EPrinter("There is no document being printed.");
  if (!impl_->Device().newPage())
    throw EPrinter(impl_->output.empty() ? "The printer does not accept a further page."
                                         : NoRoomFor(impl_->output));
  ++impl_->page;
}

void TPrinter::Impl::Close() {
  canvas.reset();
  if (painter) painter->end();
  painter.reset();
}

void TPrinter::EndDoc() {
  if (!impl_->painter) return;
  impl_->Close();
  if (impl_->output.empty()) return;
  const std::string made = std::exchange(impl_->temporary, {});
  const std::string contents = ReadFile(made);
  DeleteFile(made);
  // The toolkit keeps quiet when it cannot write.
  if (!contents.ends_with("%%EOF\n")) throw EPrinter(NoRoomFor(impl_->output));
  SaveFile(impl_->output, contents);
}

void TPrinter::Abort() {
  if (!impl_->painter) return;
  impl_->Device().abort();
  impl_->Close();
  impl_->aborted = true;
  if (!impl_->temporary.empty()) DeleteFile(std::exchange(impl_->temporary, {}));
}

bool TPrinter::Printing() const { return impl_->painter != nullptr; }
bool TPrinter::Aborted() const { return impl_->aborted; }
int TPrinter::PageNumber() const { return impl_->page; }

TCanvas& TPrinter::Canvas() {
  if (!impl_->canvas) throw EPrinter("There is no document being printed.");
  return *impl_->canvas;
}

}  // namespace quillbox
