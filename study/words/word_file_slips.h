#pragma once

#include <set>
#include <string>
#include <utility>

#include "study/count.h"
#include "study/options.h"
#include "study/words/word_file.h"

namespace quillbox::study {

// Entries of the dictionary that count for nothing as they are written, and words of the exclusion list that leave
// nothing out, each with the reason.
enum class Slip { CategoryIsExcluded, WordIsExcluded, NoWordOfTexts, NoWeight, NoBaseForm, ExcludesNothing };
using WordFileSlips = std::set<std::pair<Slip, std::string>>;

// After a count with these options.
WordFileSlips FindSlips(WordFile& dictionary, WordFile& exclusion_list, const Options& options, const Count& count);

// Names them, and says what to do.
std::string TextOf(const WordFileSlips& slips);

}  // namespace quillbox::study
