#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/options.h"
#include "outline/outline_tree.h"
#include "study/count.h"

namespace quillbox::study {

// The entries that make up these rows of a result, which was counted with these options. A
// category stands for all below it when that belongs to the row as a whole. `checked_only`:
// words without a mark were not counted.
std::vector<outline::TOutlineNodePlus*> EntriesOfRows(outline::TOutlineTree& dictionary,
                                                      const std::vector<std::string>& rows,
                                                      const EngineOptions& options, bool checked_only);

// Words with one of these names, wherever they stand. One stands for all below it here as well.
std::vector<outline::TOutlineNodePlus*> WordsNamed(outline::TOutlineTree& dictionary,
                                                   const std::vector<std::string>& names,
                                                   const EngineOptions& options);

// Rows that add up categories of the same name, each with their paths: GOOD with FOOD/GOOD and STAFF/GOOD.
std::map<std::string, std::set<std::string>> RowsOfNamesakes(outline::TOutlineTree& dictionary, const Count& count);

// Rows of a count that bear the name of a category above its level, and hold no more than that word: what belongs
// to the category has rows of its own.
std::vector<std::string> RowsOfNamesAlone(outline::TOutlineTree& dictionary, const Count& count);

}  // namespace quillbox::study
