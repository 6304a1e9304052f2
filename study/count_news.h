#pragma once

#include <string>
#include <vector>

#include "study/count.h"
#include "study/counted_lists.h"
#include "study/told.h"
#include "study/words/word_file_slips.h"
#include "study/words/word_files.h"

namespace quillbox::study {

// What a count brings to light about the word lists, as far as the user does not know it yet.
class CountNews {
 public:
  CountNews(const OptionsFile& file, Told& told) : told_(told), counted_with_(file) {}
  void Write(OptionsFile& file) const { counted_with_.Write(file); }

  // Of a whole count that is up to date; empty when there is none.
  std::string Of(const Count& count, WordFiles& words, bool checked_only);

  // ---- What she knows without a word ----
  void KnowsOf(Slip slip, const std::string& entry);
  void KnowsEdit(WordFile& file, const std::vector<std::string>& lines_before);

 private:
  void AboutExclusionList(const Count& count, WordFile& list);
  void AboutExceptions(const Count& count);
  void AboutEntries(const Count& count, WordFiles& words, bool checked_only);
  void AboutOtherWords(const Count& count, WordFile& dictionary);
  void Add(const std::string& paragraph);

  Told& told_;
  CountedLists counted_with_;
  std::string news_;
};

}  // namespace quillbox::study
