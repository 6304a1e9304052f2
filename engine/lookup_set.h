#pragma once

#include <string>
#include <string_view>
#include <unordered_set>
#include <vector>

#include "engine/tokenizer.h"
#include "engine/word_list.h"

namespace quillbox {

// "*" stands for any run of characters, "?" for one. After a "*" the first place
// where the pattern's next character occurs decides; later ones are not tried.
enum class MatchCode { Match = 1, TextLonger = 2, TextShorter = 3, Different = 5 };
MatchCode WildcardMatchCode(std::string_view pattern, std::string_view text);
inline bool WildcardMatch(std::string_view pattern, std::string_view text) {
  return WildcardMatchCode(pattern, text) == MatchCode::Match;
}

// The words that follow the current one, read only as far as somebody asks.
class Lookahead {
 public:
  explicit Lookahead(const WordRules& rules) : rules_(rules), next_(rules) {}
  void Start(const Tokenizer& after_word);
  // The n-th word from here, from 1, folded; false when the text ends before it.
  bool Word(int n, std::string_view& word);

 private:
  const WordRules& rules_;
  Tokenizer next_;
  std::string words_;              // one after the other
  std::vector<std::size_t> ends_;  // of each in words_
};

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

  // The entry of the first phrase that the following words complete, or -1.
  int MatchPhrase(const std::vector<int>& phrases, Lookahead& next, int& phrase_length) const;

  // Both in one call. Returns the entry or -1; `phrase_length` is its number of words.
  int FindDictionaryEntry(std::string_view word, Lookahead& next, int& phrase_length) const;

 private:
  struct PhraseEntry {
    int entry;
    std::string head;
    std::vector<std::string> rest;
  };
  void FindPhrases(std::string_view word, std::vector<int>& phrases) const;

  const TS_StringList* entries_ = nullptr;
  std::vector<int> patterns_[256];  // by first character, in reverse order: ABC* before AB*
  std::vector<PhraseEntry> phrases_;       // in the order of the entries
  std::unordered_set<std::string> heads_;   // empty when a head is a pattern
};

}  // namespace quillbox
