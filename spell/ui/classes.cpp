#include "spell/ui/classes.h"

#include "platform/base/properties.h"
#include "spell/ui/new_label.h"
#include "spell/ui/proof_spell.h"

namespace quillbox::spelling {

void RegisterSpellingClasses() {
  RegisterClass<TNewLabel>();
  RegisterClass<TProofSpell3>();
}

}  // namespace quillbox::spelling
