#include "spell/ui/classes.h"

#include "platform/base/properties.h"
#include "spell/ui/dialog_control.h"
#include "spell/ui/new_label.h"

namespace quillbox::spelling {

void RegisterSpellingClasses() {
  RegisterClass<TConfigurationDialogCtrl>();
  RegisterClass<TNewLabel>();
  RegisterClass<TProofSpell3>();
}

}  // namespace quillbox::spelling
