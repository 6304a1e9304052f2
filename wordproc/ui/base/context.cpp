#include "wordproc/ui/base/context.h"

#include "wordproc/ui/converters/open_procedure.h"
#include "wordproc/ui/dialogs/localization.h"

namespace quillbox::wp {

WordProcContext::WordProcContext() : OpenProcedure(WPConverterOpenFile) { Localize = BuiltInLocalization(); }

WordProcContext& WPContext() {
  static WordProcContext context;
  return context;
}

TWPCustomRichText* GetActiveRichText(TWPCustomRichText* editor) {
  return editor ? editor : WPContext().ActiveEditor.Get();
}

}  // namespace quillbox::wp
