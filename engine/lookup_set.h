#pragma once

#include <span>
#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "engine/text_words.h"
#include "engine/word_list.h"

namespace quillbox {

// "*" stands for any run of characters, "?" for one. After a "*" the first place
// where the pattern's next character occurs decides; later ones are not tried.
enum class MatchCode { Match = 1, TextLonger = 2, TextShorter = 3, Different = 5 };
MatchCode WildcardMatchCode(std::string_view pattern, std::string_view text);
inline bool WildcardMatch(std::string_view pattern, std::string_view text) {
  return WildcardMatchCode(pattern, text) == MatchCode::Match;
}

// Finds words in a list of entries: plain words, patterns with "*" and "?", and
// phrases whose words are joined by "_". An entry answers for a word only when
// both begin with the same character, so "*ING" finds nothing.
class LookupSet {
 public:
  LookupSet() = default;
  explicit LookupSet(const TS_StringList& sorted_entries) { Build(sorted_entries); }
  void Build(const TS_StringList& sorted_entries);  // the list must stay as it is

  // What a word means by itself, whatever follows it: work it out once a word.
  struct WordMatch {
    int entry = -1;            // the word or pattern that it matches
    std::vector<int> phrases;  // places of the phrases that it can begin, in the order to try them
  };
  WordMatch LookUp(std::string_view word) const;

  // The entry of the first phrase that the words after the current one complete,
  // or -1. `phrase_length` is its number of words.
  int MatchPhrase(const std::vector<int>& phrases, std::span<const TextWord> following, const WordTable& words,
                  int& phrase_length) const;

 private:
  struct PhraseEntry {
    int entry;
    std::string head;
    std::vector<std::string> rest;
  };
  void FindPhrases(std::string_view word, std::vector<int>& phrases) const;

  const TS_StringList* entries_ = nullptr;
  std::vector<int> patterns_[256];         // by first character, in reverse order: ABC* before AB*
  std::vector<PhraseEntry> phrases_;       // in the order of the entries
  std::vector<int> phrases_from_[256];     // ... their places, by first character
  std::unordered_set<std::string> heads_;  // empty when a head is a pattern
};

}  // namespace quillbox
