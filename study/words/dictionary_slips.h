#pragma once

#include <set>
#include <string>
#include <utility>

#include "outline/outline_tree.h"
#include "study/count.h"
#include "study/options.h"

namespace quillbox::study {

// Entries of a dictionary that count for nothing as they are written, each with the reason.
enum class Slip { NoWeightAtAll, CategoryIsExcluded, WordIsExcluded, NoWordOfTexts, NoWeight, NoBaseForm };
using DictionarySlips = std::set<std::pair<Slip, std::string>>;

// After a count with these options.
DictionarySlips FindSlips(outline::TOutlineTree& dictionary, const Options& options, const Count& count);

// Names them, and says what to do.
std::string TextOf(const DictionarySlips& slips);

}  // namespace quillbox::study
