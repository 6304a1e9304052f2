#pragma once

#include <map>
#include <string>

#include "spell/ui/proof_spell.h"
#include "study/study.h"

namespace quillbox::workbench {

// Makes a spell checker the program's: the dictionaries of the Proof folders, the user's words
// among her own, and the language of the study's texts, else of the system.
void SetUpSpelling(spelling::TProofSpell3& spell, study::Study& study);

// Keeps what the user chooses in the checker's dialogs, since a checker lives only as long as its
// window. The main dictionaries belong to the study, whose language they are; the rest holds for all studies.
class SpellingChoices {
 public:
  SpellingChoices(spelling::TProofSpell3& spell, study::Study& study) : spell_(spell), study_(study) {}
  void Restore();
  void Store();  // only what has changed since: another study may be open and have chosen something else

 private:
  using Values = std::map<std::string, std::string>;
  Values CurrentValues() const;
  void RestoreMainDictionaries();

  spelling::TProofSpell3& spell_;
  study::Study& study_;
  Values stored_;  // empty until it is restored
  std::string stored_main_;
};

}  // namespace quillbox::workbench
