#pragma once

#include <string>
#include <vector>

#include "spell/checker/spell_dictionaries.h"
#include "study/count.h"

namespace quillbox {

enum class SuggestionKind { SameBeginning, SimilarSpelling };

struct SuggestedWord {
  std::string word;      // as the dictionary would hold it
  double frequency = 0;  // in the texts
  friend bool operator==(const SuggestedWord&, const SuggestedWord&) = default;
};

// Words like an entry of the dictionary that no entry covers yet: first those of the texts, the
// frequent ones leading, then those of the language.
std::vector<SuggestedWord> FindSuggestions(const std::string& entry, SuggestionKind kind, const study::Count& count,
                                           spelling::SpellDictionaries& spell);

}  // namespace quillbox
