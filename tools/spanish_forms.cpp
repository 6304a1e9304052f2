#include "tools/spanish_forms.h"

#include <algorithm>
#include <set>
#include <string_view>

#include "platform/base/ansi.h"

namespace quillbox {
namespace {

using Words = std::vector<std::string>;

constexpr std::string_view kPlainVowels = "aeiou", kStressedVowels = "\xE1\xE9\xED\xF3\xFA";

bool IsPlainVowel(char c) { return kPlainVowels.find(c) != kPlainVowels.npos; }
bool IsStressed(char c) { return kStressedVowels.find(c) != kStressedVowels.npos; }
char Stressed(char vowel) { return kStressedVowels[kPlainVowels.find(vowel)]; }
char Unstressed(char vowel) { return kPlainVowels[kStressedVowels.find(vowel)]; }
bool HasAccent(std::string_view word) { return std::any_of(word.begin(), word.end(), IsStressed); }
std::string WithoutLast(const std::string& word, size_t letters) { return word.substr(0, word.size() - letters); }

bool HasOneSyllable(std::string_view word) {
  const size_t after_vowels = word.find_first_not_of(kPlainVowels, word.find_first_of(kPlainVowels));
  return !HasAccent(word) && word.find_first_of(kPlainVowels, after_vowels) == word.npos;
}

std::string WithoutAccents(std::string word) {
  std::transform(word.begin(), word.end(), word.begin(), [](char c) { return IsStressed(c) ? Unstressed(c) : c; });
  return word;
}

void AddPlural(const std::string& word, Words& forms) {
  const char last = word.back(), before = word[word.size() - 2];
  if (IsPlainVowel(last) || IsStressed(last)) {
    forms.push_back(word + "s");
    if (last == Stressed('i') || last == Stressed('u')) forms.push_back(word + "es");
  } else if (last == 'z') {
    forms.push_back(WithoutLast(word, 1) + "ces");
  } else if (last != 'n' && last != 's') {
    forms.push_back(word + "es");
  } else if (IsStressed(before)) {
    // canción, canciones; but país keeps the accent that parts its vowels.
    const bool parts_vowels = before == Stressed('i') && word.size() > 2 && IsPlainVowel(word[word.size() - 3]);
    forms.push_back(WithoutLast(word, 2) + (parts_vowels ? before : Unstressed(before)) + last + "es");
  } else if (HasOneSyllable(word)) {
    forms.push_back(word + "es");
  } else if (last == 'n' && IsPlainVowel(before) && !HasAccent(word)) {
    std::string plural = word + "es";  // joven, jóvenes; a longer one in "s" stays as it is: lunes
    char& stressed = plural[plural.find_last_of(kPlainVowels, word.size() - 3)];
    stressed = Stressed(stressed);
    forms.push_back(plural);
  }
}

// Of a word that has both genders.
void AddSuperlativesAndAdverb(const std::string& masculine, Words& forms) {
  forms.push_back(WithoutLast(masculine, 1) + "amente");
  std::string stem = WithoutAccents(WithoutLast(masculine, 1));
  if (stem.ends_with('c')) stem = WithoutLast(stem, 1) + "qu";
  if (stem.ends_with('g')) stem += 'u';
  if (stem.ends_with('i')) stem.pop_back();
  for (const char* ending : {"simo", "sima", "simos", "simas"}) forms.push_back(stem + Stressed('i') + ending);
}

// The regular ending would change the sound of the stem: "empezé", "llege", "coga", "construió".
bool NeedsOtherSpelling(const std::string& verb, std::string_view ending) {
  const char first = IsStressed(ending[0]) ? Unstressed(ending[0]) : ending[0];
  const std::string stem = WithoutLast(verb, 2);
  const auto stem_ends_in = [&](std::string_view letters) { return letters.find(stem.back()) != letters.npos; };
  if (verb.ends_with("ar")) return first == 'e' && (stem_ends_in("cgz") || stem.ends_with("gu"));
  if (first == 'a' || first == 'o') return stem_ends_in("cgu");
  if (ending[0] == 'i' && stem_ends_in("aeo")) return true;  // leyó, leído
  const bool needs_y = ending.starts_with("ie") || ending.starts_with("i\xE9") || ending.starts_with("i\xF3");
  return needs_y && stem.ends_with('u') && !stem.ends_with("gu") && !stem.ends_with("qu");
}

// decirlo, decírselo; diciéndole, diciéndoselo.
void AddPronouns(const std::string& verb, const Words& gerunds, Words& forms) {
  Words stressed;
  if (const char vowel = verb[verb.size() - 2]; IsPlainVowel(vowel))
    stressed.push_back(WithoutLast(verb, 2) + Stressed(vowel) + 'r');
  for (std::string gerund : gerunds) {
    char& vowel = gerund[gerund.size() - 4];
    vowel = Stressed(vowel);
    for (const char* one : {"me", "te", "se", "nos", "lo", "la", "los", "las", "le", "les"})
      forms.push_back(gerund + one);
    stressed.push_back(gerund);
  }
  for (const std::string& form : stressed)
    for (const char* two : {"selo", "sela", "selos", "selas", "melo", "telo"}) forms.push_back(form + two);
}

struct Rule {
  std::string form, base;
};

Rule SplitRule(const std::string& line) {
  const size_t sign = line.find('=');
  return {AnsiLowerCase(line.substr(0, sign)), AnsiLowerCase(line.substr(sign + 1))};
}

bool IsInfinitive(std::string_view word) {
  return word.ends_with("ar") || word.ends_with("er") || word.ends_with("ir") || word.ends_with("\xEDr");
}

// A rule for this very verb gives it another present tense: piensen, pueden.
bool ChangesItsStem(const std::string& verb, const std::vector<Rule>& rules) {
  return std::any_of(rules.begin(), rules.end(), [&](const Rule& rule) {
    return rule.base == verb && rule.form.ends_with("en") && !rule.form.ends_with("iesen");
  });
}

void AddConjugation(const std::string& verb, const std::vector<Rule>& rules, Words& forms) {
  constexpr size_t kShortestRegular = 4;  // ir, dar, ser and ver are exceptions
  static const std::set<std::string> stem_stressed = {"o", "a", "as", "an", "e", "es", "en"};
  const bool changes_stem = ChangesItsStem(verb, rules);
  Words gerunds;
  for (const Rule& rule : rules) {
    if (!verb.ends_with(rule.base)) continue;
    const bool regular = rule.base.size() == 2;
    if (regular && (verb.size() < kShortestRegular || NeedsOtherSpelling(verb, rule.form))) continue;
    if (regular && changes_stem && stem_stressed.contains(rule.form)) continue;
    const std::string form = WithoutLast(verb, rule.base.size()) + rule.form;
    forms.push_back(form);
    if (rule.form.ends_with("ando") || rule.form.ends_with("iendo") || rule.form.ends_with("yendo"))
      gerunds.push_back(form);
  }
  AddPronouns(verb, gerunds, forms);
}

}  // namespace

Words WithSpanishForms(Words words, const LanguageSource& spanish) {
  for (const std::string& word : spanish.base_forms)
    if (!word.starts_with('*')) words.push_back(word);
  for (const std::string& word : spanish.both_genders)
    words.push_back((word.ends_with('o') ? WithoutLast(word, 1) : word) + 'a');
  const std::set<std::string> listed(words.begin(), words.end());

  std::vector<Rule> verb_rules;
  for (const std::string& line : spanish.rules)
    if (Rule rule = SplitRule(line); IsInfinitive(rule.base) && !rule.form.empty()) verb_rules.push_back(rule);
  std::set<std::string> slips;  // "están" is an exception, so the regular "estan" is none of its forms
  for (const std::string& line : spanish.exceptions) {
    const Rule exception = SplitRule(line);
    words.push_back(exception.form);
    if (IsInfinitive(exception.base)) slips.insert(WithoutAccents(exception.form));
  }

  Words conjugated;
  for (const std::string& word : listed) {
    if (word.size() < 2) continue;
    AddPlural(word, words);
    // "pajaros" is no form of "pajar".
    if (word.ends_with("ro") && HasAccent(word)) slips.insert(WithoutAccents(word) + 's');
    if (IsInfinitive(word) && !HasAccent(WithoutLast(word, 2))) AddConjugation(word, verb_rules, conjugated);
    if (word.ends_with('o') && listed.contains(WithoutLast(word, 1) + 'a')) AddSuperlativesAndAdverb(word, words);
  }
  std::erase_if(conjugated, [&](const std::string& form) { return slips.contains(form); });
  words.insert(words.end(), conjugated.begin(), conjugated.end());
  return words;
}

}  // namespace quillbox
