#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <vector>

#include "engine/word_table.h"
#include "platform/base/errors.h"
#include "platform/base/progress.h"

namespace quillbox {

// For work that is of no use unless it is finished.
inline void AbortIfStopped(TProgress& progress) {
  if (progress.Stopped()) throw EAbort();
}

// Finds the word sequences that recur in many runs of words. A run is a stretch of
// text that no punctuation interrupts.
class WordSequences {
 public:
  using WordId = WordTable::Id;

  struct Sequence {
    std::uint32_t begin;  // one place where it stands
    int length;           // in words
    int frequency = 0;
    int cases = 0;
  };

  void StartCase() { case_begins_.push_back(static_cast<std::uint32_t>(words_.size())); }
  void AddRun(std::span<const WordId> words) {
    words_.insert(words_.end(), words.begin(), words.end());
    words_.push_back(WordTable::kNone);
  }

  // Keeps the first cases, as many as have `most_words` together, and gives their number.
  int KeepFirstCases(std::size_t most_words);

  // Every sequence of min_length to max_length words with at least `min_frequency`
  // occurrences whose first word may start one. The gauge goes to 50 percent. Raises EAbort
  // when the user stops it.
  std::vector<Sequence> Find(int min_length, int max_length, int min_frequency, const std::vector<bool>& may_start,
                             TProgress& progress) const;

  std::span<const WordId> Words(const Sequence& sequence) const {
    return {&words_[sequence.begin], static_cast<std::size_t>(sequence.length)};
  }

 private:
  std::vector<WordId> words_;  // run after run, each closed by kNone
  std::vector<std::uint32_t> case_begins_;
};

}  // namespace quillbox
