#include "spell/words/suggestions_generator.h"

#include <utility>

#include "platform/base/scope_guards.h"

namespace quillbox::spelling {
namespace {

constexpr int kCzech = 1029, kFrench = 1036, kRussianOfRussia = 1049, kSwedish = 1053;

std::string Range(int first, int last) {
  std::string letters;
  for (int c = first; c <= last; ++c) letters += static_cast<char>(c);
  return letters;
}

// The last five are letters of the eastern code pages.
const std::string& LowerCaseLetters() {
  static const std::string letters = "'" + Range('a', 'z') + '\xD7' + Range(0xDE, 0xFF) + "\xB8\xA8\xB9\xB3\xBF";
  return letters;
}

const std::string& MixedLetters() {
  static const std::string letters =
      "'" + Range('a', 'z') + Range('A', 'Z') + Range(0xC0, 0xFF) + "\xB8\xA8\xB9\xB3\xBF";
  return letters;
}

std::string_view ExtraLetters(int language) {
  switch (language) {
    case kCzech:
      return "\xE1\xE8\xEF\xE9\xEC\xED\xF2\xF3\xF8\x9A\x9D\xFA\xF9\xFD\x9E"
             "\xC1\xC8\xCF\xC9\xCC\xCD\xD2\xD3\xD8\x8A\x8D\xDA\xD9\xDD\x8E";
    case kFrench: return "\x9C";
    case kRussianOfRussia: return "\xB2\xA2\xB1\xA1\xBC\xAC\xB6\xA6";
    default: return {};
  }
}

}  // namespace

void TSuggestionsGenerator::SetLanguage(int language) {
  if (std::exchange(language_, language) == language) return;
  SetUseDefaultTypes(use_default_types_);
  for (const char letter : ExtraLetters(language))
    if (extra_letters_.find(letter) == extra_letters_.npos) extra_letters_ += letter;
}

void TSuggestionsGenerator::SetUseDefaultTypes(bool on) {
  use_default_types_ = on;
  // Swedish joins its words, so a split is no cure there.
  if (on) types_ = language_ == kSwedish ? kAllTypes & ~kSplits : kAllTypes;
}

void TSuggestionsGenerator::SetTypes(unsigned types) {
  types_ = types;
  SetUseDefaultTypes(false);
}

void TSuggestionsGenerator::Generate(const std::string& word, int maximum, const WordTest& exists, Words& list) {
  constexpr size_t kLongestWord = 250;
  constexpr int kNoLimit = 65535;
  if (maximum == -1) maximum = kNoLimit;
  if (!exists || word.empty() || maximum <= 0 || word.size() > kLongestWord) return;
  const std::string& inner = IsAllLower(word) ? LowerCaseLetters() : MixedLetters();
  const ScopedValue running(run_, {word, inner + extra_letters_, MixedLetters() + extra_letters_,
                                   static_cast<size_t>(maximum), &exists, &list});
  if (types_ & kSwaps && TrySwaps(1)) return;
  if (types_ & kInsertions && TryInsertions()) return;
  if (types_ & kDeletions && TryDeletions()) return;
  if (types_ & kSubstitutions && TrySubstitutions()) return;
  if (types_ & kSwaps && TrySwaps(2)) return;
  if (types_ & kSplits) TrySplits();
}

void TSuggestionsGenerator::GenerateWithCase(const std::string& word, int maximum, const WordTest& exists,
                                             Words& list) {
  Generate(word, maximum, exists, list);
  if (IsAllUpper(word) || IsAllLower(word)) return;
  const std::string plain = word[0] + AnsiLowerCase(std::string_view(word).substr(1));
  if (plain != word) Generate(plain, maximum, exists, list);
}

bool TSuggestionsGenerator::TryCandidate(std::string_view candidate) {
  if (candidate.size() < 2 || !(*run_.exists)(candidate)) return false;
  if (IsFull()) return true;
  if (!IsAllLower(candidate)) {
    if (IsAllLower(run_.word) && (*run_.exists)(AnsiLowerCase(candidate))) return false;
    if (!IsAllLower(candidate.substr(1)) && !IsAllUpper(candidate.substr(1))) return false;
  }
  Words& list = *run_.list;
  if (std::find(list.begin(), list.end(), candidate) == list.end()) list.emplace_back(candidate);
  return false;
}

bool TSuggestionsGenerator::TryLettersAt(std::string& candidate, size_t at) {
  for (const char letter : at == 0 ? run_.first_letters : run_.inner_letters) {
    candidate[at] = letter;
    if (TryCandidate(candidate)) return true;
  }
  return false;
}

bool TSuggestionsGenerator::TryInsertions() {
  for (size_t at = run_.word.size() + 1; at-- > 0;) {
    std::string candidate = run_.word;
    if (TryLettersAt(candidate.insert(at, 1, ' '), at)) return true;
  }
  return false;
}

bool TSuggestionsGenerator::TrySwaps(size_t distance) {
  if (run_.word.size() <= distance + 1) return false;
  for (size_t at = run_.word.size() - distance; at-- > 0;) {
    std::string candidate = run_.word;
    std::swap(candidate[at], candidate[at + distance]);
    if (TryCandidate(candidate)) return true;
  }
  return false;
}

bool TSuggestionsGenerator::TryDeletions() {
  for (size_t at = run_.word.size(); at-- > 0;)
    if (TryCandidate(std::string(run_.word).erase(at, 1))) return true;
  return false;
}

bool TSuggestionsGenerator::TrySubstitutions() {
  for (size_t at = run_.word.size(); at-- > 0;) {
    std::string candidate = run_.word;
    if (TryLettersAt(candidate, at)) return true;
  }
  return false;
}

bool TSuggestionsGenerator::TrySplits() {
  const std::string_view word = run_.word;
  const auto both_exist = [&](size_t end, size_t start) {
    return (*run_.exists)(word.substr(0, end)) && (*run_.exists)(word.substr(start));
  };
  const auto add = [&](size_t at, std::string_view gap) {
    std::string split = std::string(word).insert(at, gap);
    if (std::find(run_.list->begin(), run_.list->end(), split) == run_.list->end()) run_.list->push_back(split);
  };
  for (size_t at = 2; at + 2 <= word.size(); ++at) {
    if (!both_exist(at, at)) continue;
    if (IsFull()) return true;
    add(at, " ");
  }
  // Two sentences without a gap between them.
  const size_t period = word.find('.');
  const bool inside = period != word.npos && period > 0 && period + 1 < word.size() && word.rfind('.') == period;
  if (inside && !IsCharLower(word[period + 1]) && both_exist(period, period + 1) && !IsFull())
    add(period + 1, "  ");
  return false;
}

}  // namespace quillbox::spelling
