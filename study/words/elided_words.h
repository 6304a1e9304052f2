#pragma once

#include <string>
#include <vector>

#include "study/count.h"

namespace quillbox::study {

// Words of the texts that the dictionary would count, did stemming take off the small word that is joined to them:
// L'ÉCOLE for ÉCOLE.
struct ElidedWords {
  std::string stemming;  // the rules that do so: "French"
  std::vector<std::string> words;
};

ElidedWords FindElidedWords(const Count& count);

// "L'ÉCOLE stands in 6 texts, D'ÉCOLE in 2." and what to do: the stemming of one language spoils texts in others.
std::string TextOf(const ElidedWords& elided, const Count& count);

}  // namespace quillbox::study
