#pragma once

#include <compare>
#include <set>
#include <string>

#include "study/count.h"
#include "study/words/word_file.h"

namespace quillbox::study {

// Entries of the dictionary that count for nothing as they are written, and words of the exclusion list that leave
// nothing out, each with the reason. Studies store what they have told by these numbers.
enum class Slip {
  CategoryIsExcluded = 0,
  WordIsExcluded = 1,
  NoWordOfTexts = 2,
  NoWeight = 3,
  HiddenEntry = 7,
};
struct WordFileSlip {
  Slip slip;
  std::string entry;
  std::string by;  // the entry that excludes or hides it

  std::string Key() const;  // of the same slip at another time
  // NOLINTNEXTLINE(modernize-use-nullptr): it sees a 0 in the comparison that the compiler makes
  auto operator<=>(const WordFileSlip&) const = default;
};
using WordFileSlips = std::set<WordFileSlip>;

// What a count says of the entries, as far as she can do something about it. `checked_only`: words without a mark
// were not counted.
WordFileSlips FindSlips(WordFile& dictionary, bool checked_only, const Count& count);

inline constexpr size_t kMostToldOnce = 60;  // of what is told once, so she must find it there

// Names them, and says what to do.
std::string TextOf(const WordFileSlips& slips);

}  // namespace quillbox::study
