#pragma once

#include "engine/options.h"
#include "spell/ui/proof_spell.h"

namespace quillbox::workbench {

// Makes a spell checker the program's: the dictionaries of the Proof folders, the user's words
// among her own, and the language of the study's stemming rules when there is a dictionary of that name.
void SetUpSpelling(spelling::TProofSpell3& spell, const EngineOptions& options);

}  // namespace quillbox::workbench
