#pragma once

#include <gtest/gtest.h>

#include "platform/base/files.h"
#include "spell/checker/proof_spell_base.h"
#include "spell/dictionary_compiler.h"

namespace quillbox::spelling {

// A folder of its own for each test, with a small main dictionary in it.
class SpellFolder : public ::testing::Test {
 protected:
  SpellFolder() {
    ForceDirectories(folder_);
    SaveFile(Path("American.adm"),
             CompileDictionary({"the", "tea", "ten", "tech", "thesis", "cat", "cats", "catalogue", "sat", "on",
                                "mat", "phone", "phoned", "Paris", "receive", "physics", "it", "don"},
                               {"Few words", 1033}));
  }
  std::string Path(const std::string& name) const { return JoinPath(folder_, name); }
  void Prepare(TProofSpell3Base& spell) const {
    spell.SetConfigStorage(csNone);
    spell.SetConfigID("me");
    spell.ConfigDictionaryDir.Put(0, folder_);
    spell.SetSuggestionsLearningDict(Path("learned.adl"));
  }

  const std::string folder_ = TempFileName("spell", "");
};

}  // namespace quillbox::spelling
