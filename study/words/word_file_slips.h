#pragma once

#include <set>
#include <string>
#include <utility>

#include "engine/entry_forms.h"
#include "engine/lookup_set.h"
#include "study/count.h"
#include "study/options.h"
#include "study/words/word_file.h"

namespace quillbox::study {

// Entries of the dictionary that count for nothing as they are written, and words of the exclusion list that leave
// nothing out, each with the reason.
enum class Slip {
  CategoryIsExcluded,
  WordIsExcluded,
  NoWordOfTexts,
  NoWeight,
  NoBaseForm,
  ExcludesNothing,
  EmptyWord,
  HiddenPhrase,
};
using WordFileSlips = std::set<std::pair<Slip, std::string>>;

// After a count with these options.
WordFileSlips FindSlips(WordFile& dictionary, WordFile& exclusion_list, const Options& options, const Count& count);

// Knows which slips are no longer any, whatever the options are by now: their entry has gone, or the exclusion list
// has lost what left it out.
class MendedSlips {
 public:
  MendedSlips(outline::TOutlineTree& dictionary, WordFile& exclusion_list, const Options& options);
  bool Contains(Slip slip, const std::string& entry) const;

 private:
  bool IsExcluded(const std::string& entry) const;

  const WordRules rules_;
  const EntryForms forms_;
  TS_StringList excluded_;
  LookupSet is_excluded_;
  std::set<std::string> words_, categories_, exclusion_words_;
};

// Names them, and says what to do.
std::string TextOf(const WordFileSlips& slips);

}  // namespace quillbox::study
