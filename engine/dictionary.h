#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/options.h"
#include "engine/word_list.h"
#include "platform/base/lists.h"

namespace quillbox {

// Prepares the lists of a run from the user's files. Texts are folded as the
// options say.

// Entries of the exclusion file, sorted, each once. A missing file gives none.
void LoadExclusionList(const EngineOptions& options, TS_StringList& exclusion);

// Reads a dictionary: lines of a category tree, one TAB before the text for each
// level, words with their weight: "HOUSE (1)". Fills `entries` (sorted; value 1 is
// the weight) with the category that each counts for at the chosen level, and
// `categories` with all of them (sorted). Value 5 of both is the category's order in
// the dictionary.
// Raises EConvertError with the line when a weight is no number.
void LoadCategories(const EngineOptions& options, const TStrings& lines, TS_StringList& entries,
                    TS_StringList& categories);

// What each line counts for, named as in results: the category of a word, or a category itself.
std::vector<std::string> CategoriesOfLines(const EngineOptions& options, const TStrings& lines);

// ---- One entry ----
// "DOG (1)" is a word. So is "DOG (one)", whose weight is refused; with entries below it, it
// is a category, like "HEALTH (GENERAL)".
bool IsWordEntry(std::string_view text, bool has_entries_below);
std::optional<double> ReadWeight(std::string_view number);  // "1", "0.5" or "0,5"; none: it is no number

// Lines "BANK -> FINANCE  RIVERS" for the entries that stand in several places.
std::vector<std::string> FindOverlaps(const TS_StringList& entries);

}  // namespace quillbox
