#pragma once

#include <string>
#include <vector>

#include "tools/language_source.h"

namespace quillbox {

// The Spanish word list holds infinitives and singulars only. This adds their conjugations (the
// lemmatiser's rules, read backwards), plurals, superlatives and adverbs, and the feminines of the
// words that the description has under [Both genders].
//
// The list does not say which words are verbs, nor which of those are irregular. So some forms are
// made that nobody writes; those that are common misspellings are left out.
std::vector<std::string> WithSpanishForms(std::vector<std::string> words, const LanguageSource& spanish);

}  // namespace quillbox
