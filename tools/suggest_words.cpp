// suggest_words [DICTIONARY]
//
// Reads a word a line, and prints for each the spell checker's suggestions in their order, parted by
// TABs. Text is UTF-8. DICTIONARY is a main dictionary; the American one of the build if none is named.
#include <iostream>

#include "platform/base/files.h"
#include "spell/checker/proof_spell_base.h"

int main(int argc, char** argv) try {
  using namespace quillbox;
  spelling::TProofSpell3Base spell(nullptr);
  spell.SetConfigStorage(spelling::csNone);
  spell.SetSuggestionsLearning(false);
  spell.ConfigDefaultActiveCustom.clear();
  spell.ConfigDefaultMain.Put(0, ExpandFileName(NameFromSystem(argc > 1 ? argv[1] : QUILLBOX_MAIN_DICTIONARY)));
  if (spell.MainDictionaries().empty()) throw Exception(spell.ConfigDefaultMain[0] + " is no main dictionary.");
  for (std::string word; std::getline(std::cin, word); std::cout << '\n') {
    const char* gap = "";
    for (const std::string& suggestion : spell.BuildSuggestions(Utf8ToAnsi(word), spell.MaxSuggestions))
      std::cout << std::exchange(gap, "\t") << AnsiToUtf8(suggestion);
  }
  return 0;
} catch (const std::exception& error) {
  std::cerr << "suggest_words: " << error.what() << '\n';
  return 1;
}
