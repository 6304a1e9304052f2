#include "wordproc/ui/printing/print_base.h"

#include "platform/ui/printers.h"
#include "wordproc/engine/editing/input.h"
#include "wordproc/engine/paint/print_layout.h"

namespace quillbox::wp {

TWPCustomRtfEditPrint::TWPCustomRtfEditPrint(TComponent* owner)
    : TWPCustomRtfEditClass(owner), engine_(std::make_unique<TWPRTFTextInput>()) {}

TWPCustomRtfEditPrint::~TWPCustomRtfEditPrint() = default;

TTextHeader& TWPCustomRtfEditPrint::GetHeader() const { return engine_->Text.Header; }

void TWPCustomRtfEditPrint::PrintPages(int from, int to) {
  const PrintLayout paper(*engine_);
  const int first = std::max(from, 1);
  const int last = std::min(to, engine_->Layout.PageCount());
  if (first > last) return;
  PrintJob job(Printer(), engine_->Text.Io.LastFileName);
  for (int page = first; page <= last; ++page) {
    if (page > first) Printer().NewPage();
    engine_->Painter.PaintPage(Printer().Canvas(), page - 1, PlacementOn(Printer()));
  }
  job.Finish();
}

}  // namespace quillbox::wp
