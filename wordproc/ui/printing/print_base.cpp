#include "wordproc/ui/printing/print_base.h"

#include "platform/ui/forms.h"
#include "wordproc/engine/editing/input.h"

namespace quillbox::wp {

TWPCustomRtfEditPrint::TWPCustomRtfEditPrint(TComponent* owner)
    : TWPCustomRtfEditClass(owner),
      engine_(std::make_unique<TWPRTFTextInput>()),
      printing_(*engine_),
      renderer_(*engine_) {}

TWPCustomRtfEditPrint::~TWPCustomRtfEditPrint() = default;

TTextHeader& TWPCustomRtfEditPrint::GetHeader() const { return engine_->Text.Header; }

void TWPCustomRtfEditPrint::PrintPages(int from, int to, int sets) {
  const WaitCursor wait;
  printing_.PrintPages(from, to, sets);
}

}  // namespace quillbox::wp
