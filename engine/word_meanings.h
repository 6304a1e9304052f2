#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/lookup_set.h"
#include "engine/options.h"
#include "engine/text_words.h"
#include "engine/word_list.h"
#include "engine/word_table.h"

namespace quillbox {

class TLemmatizer;

// Says what the words of a text count for: nothing, themselves or categories.
// Base form, exclusion and dictionary are looked up once for each distinct word;
// only a word that may begin a phrase is looked at again with what follows it.
class WordMeanings {
 public:
  using WordId = WordTable::Id;

  struct Meaning {
    enum Action : std::uint8_t {
      kUnknown,
      kUncoded,  // no word of the dictionary, and only those count
      kExcluded,
      kWord,      // counts as the word `id`
      kEntry,     // counts for the categories of the dictionary entry `id`
      kLookAhead  // inside only: `id` is a place in ahead_
    };
    Action action = kUnknown;
    std::uint16_t length = 1;  // in words; more for a phrase
    std::uint32_t id = 0;      // of kExcluded, the entry of the exclusion list
  };
  // What a dictionary entry counts for. With overlaps it has one for each category.
  struct Target {
    WordId category;
    bool excluded;
    double weight;
  };

  // The lists must stay as they are. `words` gets every word form and category; the
  // lemmatizer may be null.
  WordMeanings(const EngineOptions& options, const WordRules& rules, const TS_StringList& exclusion,
               const TS_StringList& entries, WordTable& words, TLemmatizer* lemmatizer);

  // Of the first of `words`, which go on to the end of the text.
  Meaning Of(std::span<const TextWord> words) {
    const WordId form = words[0].form;
    if (form >= meanings_.size() || meanings_[form].action == Meaning::kUnknown) WorkOut(form);
    const Meaning meaning = meanings_[form];
    if (meaning.action != Meaning::kLookAhead) return meaning;
    const Meaning found = LookAhead(words, ahead_[meaning.id]);
    NoteMet(found);
    return found;
  }
  void Fetch(WordId form) const {  // some words ahead, see WordTable
    if (form < meanings_.size()) __builtin_prefetch(&meanings_[form]);
  }

  std::span<const Target> Targets(const Meaning& meaning) const {  // of kEntry
    return {&targets_[meaning.id], static_cast<std::size_t>(target_counts_[meaning.id])};
  }

  // Whether the count would add to this word or category.
  bool CountsFor(const Meaning& meaning, WordId keyword) const;
  std::optional<WordId> CategoryOf(const Meaning& meaning) const;  // the first that it counts for
  bool IsCategory(WordId word) const { return categories_.contains(word); }
  std::string EntryOf(const Meaning& meaning) const {  // of the dictionary, or the word
    return meaning.action == Meaning::kEntry ? entries_.Text(static_cast<int>(meaning.id))
                                             : std::string(words_.Text(meaning.id));
  }
  int ExclusionOf(const std::string& category) const { return exclusion_.LookUp(category).entry; }  // or -1

  // Whether this entry has answered for something so far; of equal ones the first does.
  bool HasMetEntry(int entry) const { return met_entries_[static_cast<std::size_t>(entry)]; }
  bool HasMetExclusion(int entry) const { return met_exclusions_[static_cast<std::size_t>(entry)]; }

  // Adds the texts that matched the dictionary, each with its categories.
  void NoteMatches(TS_StringList& matched_words) const;

 private:
  struct Ahead {  // a word that may begin phrases
    std::vector<int> excluded_phrases;
    std::vector<int> phrases;
    Meaning alone;
  };
  std::string BaseOf(const std::string& word) const;
  void WorkOut(WordId form);
  void NoteMatch(std::string_view text, int entry);
  void NoteMet(const Meaning& meaning) {
    if (meaning.action == Meaning::kEntry) met_entries_[meaning.id] = true;
    if (meaning.action == Meaning::kExcluded) met_exclusions_[meaning.id] = true;
  }
  Meaning LookAhead(std::span<const TextWord> words, const Ahead& ahead);

  const EngineOptions& options_;
  const WordRules& rules_;
  const TS_StringList& entries_;
  WordTable& words_;
  TLemmatizer* lemmatizer_;
  LookupSet exclusion_, dictionary_;
  TS_StringList name_list_;  // of categories that are no entries, for stemming
  LookupSet names_;
  std::vector<Target> targets_;     // of each entry
  std::vector<int> target_counts_;  // ... and how many from there on belong to it; of the first of equal ones
  std::unordered_set<WordId> categories_;
  std::vector<Meaning> meanings_;  // of each word form
  std::vector<Ahead> ahead_;
  WordTable matched_;
  std::vector<int> matched_entries_;  // of each of them
  std::vector<char> met_entries_, met_exclusions_;
};

}  // namespace quillbox
