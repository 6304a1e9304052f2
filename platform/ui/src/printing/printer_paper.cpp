// What is printed on: sizes of paper, trays, sides and the order of copies.
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/printing/printer_impl.h"

namespace quillbox {
namespace {

TPaper PaperOf(const QPageSize& page) {
  const QSizeF size = page.size(QPageSize::Millimeter) * 10;
  const bool known = page.id() != QPageSize::Custom && page.windowsId() > 0;
  return {known ? page.windowsId() : kCustomPaper,
          FromQString(page.name()),
          {qRound(size.width()), qRound(size.height())}};
}

const char* TrayName(TPaperSource source) {
  switch (source) {
    case TPaperSource::Upper: return "Upper";
    case TPaperSource::Lower: return "Lower";
    case TPaperSource::Middle: return "Middle";
    case TPaperSource::Manual: return "Manual";
    case TPaperSource::Envelope: return "Envelope";
    case TPaperSource::Automatic: return "Auto";
    case TPaperSource::LargeCapacity: return "LargeCapacity";
    default: return nullptr;
  }
}

}  // namespace

std::vector<TPaper> TPrinter::Papers() const {
  QList<QPageSize> pages;
  if (impl_->output.empty()) pages = QPrinterInfo(impl_->Device()).supportedPageSizes();
  if (pages.isEmpty()) {
    for (const QPageSize::PageSizeId id :
         {QPageSize::A4, QPageSize::Letter, QPageSize::Legal, QPageSize::A3, QPageSize::A5, QPageSize::JisB4,
          QPageSize::JisB5, QPageSize::Tabloid, QPageSize::ExecutiveStandard})
      pages.emplace_back(id);
  }
  std::vector<TPaper> papers;
  for (const QPageSize& page : pages) papers.push_back(PaperOf(page));
  return papers;
}

TPaper TPrinter::GetPaper() const { return PaperOf(impl_->Device().pageLayout().pageSize()); }

bool TPrinter::SetPaper(int code) {
  const QPageSize::PageSizeId id = QPageSize::id(code);
  return id != QPageSize::Custom && impl_->Device().setPageSize(QPageSize(id));
}

void TPrinter::SetPaperSize(TSize tenth_millimetres) {
  const QSizeF size(tenth_millimetres.cx / 10.0, tenth_millimetres.cy / 10.0);
  if (!size.isEmpty()) impl_->Device().setPageSize(QPageSize(size, QPageSize::Millimeter));
}

TPaperSource TPrinter::GetPaperSource() const { return impl_->source; }
void TPrinter::SetPaperSource(TPaperSource source) { impl_->source = source; }

// The toolkit passes a tray on to the print service only among the options of the job.
void TPrinter::Impl::SendPaperSource() {
  const auto options_key = static_cast<QPrintEngine::PrintEnginePropertyKey>(0xFE00);
  QPrintEngine& engine = *Device().printEngine();
  QStringList options = engine.property(options_key).toStringList();
  const char* tray = TrayName(source);
  if (!tray) return;
  if (const qsizetype old = options.indexOf("InputSlot"); old >= 0 && old + 1 < options.size())
    options.remove(old, 2);
  engine.setProperty(options_key, options << "InputSlot" << tray);
}

bool TPrinter::MakesCopies() const { return impl_->output.empty() && impl_->Device().supportsMultipleCopies(); }
bool TPrinter::GetCollate() const { return impl_->Device().collateCopies(); }

}  // namespace quillbox
