#include "wordproc/ui/classes.h"

#include "platform/base/properties.h"
#include "wordproc/ui/data_aware/db_rich_text.h"
#include "wordproc/ui/rich_text/rich_text.h"

namespace quillbox::wp {

void RegisterWordProcessorClasses() {
  RegisterClass<TDBWPRichText>();
  RegisterClass<TWPRichText>();
}

}  // namespace quillbox::wp
