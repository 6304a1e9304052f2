#pragma once

#include <memory>
#include <span>
#include <string>
#include <utility>
#include <vector>

#include "engine/entry_fates.h"
#include "engine/text_words.h"
#include "engine/word_meanings.h"

namespace quillbox {

// Reads entries as if they stood in a text, by the rules of a count with these options and lists, which outlive it.
class FateReader {
 public:
  FateReader(const EngineOptions& options, const TS_StringList& exclusion, const TS_StringList& entries);
  ~FateReader();

  EntryFate OfEntry(int index);      // of the dictionary's
  EntryFate OfExclusion(int index);  // of the exclusion list's

 private:
  using Effect = std::vector<std::pair<WordTable::Id, double>>;  // categories with their weights
  bool Read(const std::string& entry);                           // false: no text holds it
  void Add(const WordMeanings::Meaning& meaning, Effect& effect) const;

  const EngineOptions options_;
  const WordRules rules_;
  const TS_StringList &exclusion_, &entries_;
  WordTable words_;
  const std::unique_ptr<TLemmatizer> lemmatizer_;
  WordMeanings meanings_;
  TextReader reader_;
  std::string text_;
  std::span<const TextWord> read_;
};

}  // namespace quillbox
