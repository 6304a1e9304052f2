#pragma once

#include <string>
#include <vector>

#include "engine/options.h"
#include "outline/outline_tree.h"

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

}  // namespace quillbox::study
