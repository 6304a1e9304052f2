#include "wordproc/ui/classes.h"

#include "platform/base/properties.h"
#include "wordproc/document/undo/undo_stack.h"
#include "wordproc/ui/converters/word_converter.h"
#include "wordproc/ui/data_aware/db_rich_text.h"
#include "wordproc/ui/dialogs/page_dialog.h"
#include "wordproc/ui/dialogs/shading.h"
#include "wordproc/ui/dialogs/value_edit.h"
#include "wordproc/ui/rich_text/rich_text.h"
#include "wordproc/ui/ruler/ruler.h"
#include "wordproc/ui/toolbar/tool_bar.h"

namespace quillbox::wp {

void RegisterWordProcessorClasses() {
  RegisterClass<TDBWPRichText>();
  RegisterClass<TWPPagePropDlg>();
  RegisterClass<TWPRichText>();
  RegisterClass<TWPRuler>();
  RegisterClass<TWPShadedPanel>();
  RegisterClass<TWPToolBar>();
  RegisterClass<TWPUndoStack>();
  RegisterClass<TWPValueEdit>();
  RegisterClass<TWPWordConverter>();
}

}  // namespace quillbox::wp
