#pragma once

#include <string>

#include "study/count.h"
#include "study/told.h"
#include "study/words/word_file_slips.h"
#include "study/words/word_files.h"

namespace quillbox::study {

// What a count brings to light about the word lists, as far as the user does not know it yet.
class CountNews {
 public:
  explicit CountNews(Told& told) : told_(told) {}

  // Of a whole count that is up to date; empty when there is none.
  std::string Of(const Count& count, WordFiles& words, bool checked_only);

  void KnowsOf(Slip slip, const std::string& entry);  // without a word

 private:
  void AboutExclusionList(const Count& count, WordFile& list);
  void AboutExceptions(const Count& count);
  void AboutEntries(const Count& count, WordFiles& words, bool checked_only);
  void AboutOtherWords(const Count& count, WordFile& dictionary);
  void Add(const std::string& paragraph);

  Told& told_;
  std::string news_;
};

}  // namespace quillbox::study
