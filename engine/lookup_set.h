#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <unordered_map>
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
  // The list must stay as it is. With `base_of`, a word or the first word of a phrase answers for all words that
  // have its base form.
  using BaseOf = std::function<std::string(const std::string& word)>;
  void Build(const TS_StringList& sorted_entries, const BaseOf& base_of = {});

  // What a word means by itself, whatever follows it: work it out once a word.
  struct WordMatch {
    int entry = -1;            // the word or pattern that it matches
    std::vector<int> phrases;  // places of the phrases that it can begin, in the order to try them
  };
  // An entry that is written like the word goes first, then its base form, then other forms of that, then patterns.
  WordMatch LookUp(const std::string& word, const std::string& base) const;
  WordMatch LookUp(const std::string& word) const { return LookUp(word, word); }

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
  int FindPattern(std::string_view word) const;
  enum class Heads { All, Plain };
  void FindPhrases(const std::string& word, Heads heads, std::vector<int>& phrases) const;

  const TS_StringList* entries_ = nullptr;
  std::vector<int> patterns_[256];                          // by first character, in reverse order: ABC* before AB*
  std::vector<PhraseEntry> phrases_;                        // in the order of the entries
  std::vector<int> phrases_from_[256];                      // ... their places, by first character
  std::unordered_set<std::string> heads_;                   // empty when a head is a pattern
  std::unordered_map<std::string, WordMatch> other_forms_;  // of this base form
};

}  // namespace quillbox
