#include "wordproc/ui/base/context.h"

namespace quillbox::wp {

WordProcContext& WPContext() {
  static WordProcContext context;
  return context;
}

TWPCustomRichText* GetActiveRichText(TWPCustomRichText* editor) {
  return editor ? editor : WPContext().ActiveEditor.Get();
}

}  // namespace quillbox::wp
