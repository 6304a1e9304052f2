#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

namespace quillbox {

// The readable description of a language, from which its rule file and its list of
// base forms are made. It is text in UTF-8 with "#" for comments, in sections:
//   [Exceptions]       words and their base forms
//   [Rules]            endings and what replaces them, tried in this order
//   [Verb rules]       the same for forms that the list of words lacks anyway, so that
//                      they don't tell its base forms from the others
//   [Base forms]       "evening" is no form of "even"; "*o": nor is any word in "o"
//   [Both genders]     base forms whose feminine is theirs, even when it looks like a form of a verb
//   [No base forms]    "works" is a form of "work" though it looks like a noun; nor may a
//                      word that hardly anyone writes take the forms of a common one
//   [Elisions]         "l'": small words that an apostrophe joins to the next one
// An exception or a rule is "word=base form" or names all forms at once:
// "BE: am are is was". A section may come more than once.
struct LanguageSource {
  std::vector<std::string> exceptions;
  std::vector<std::string> rules;
  std::vector<std::string> selecting_rules;  // those of them that come from [Rules]
  std::unordered_set<std::string> base_forms;
  std::unordered_set<std::string> both_genders;  // those of them that come from [Both genders]
  std::unordered_set<std::string> no_base_forms;
  std::unordered_set<std::string> elisions;
};

// Raises Exception with the number of a line that it cannot place.
LanguageSource ParseLanguageSource(std::string_view text);

}  // namespace quillbox
