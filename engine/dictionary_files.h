#pragma once

#include <string>
#include <string_view>

#include "engine/options.h"
#include "platform/base/lists.h"

namespace quillbox {

// ---- Categorisation dictionaries (.CAT) ----
// Turns an older dictionary, "category TAB word TAB weight" a line, into a category
// tree beside it, and returns the new file's name. Any name that does not end in
// ".SUB" comes back as it is. A tree of that name that is there already is kept as
// a backup (.~AT).
std::string ConvertSubToCat(const std::string& name);
void SubToCatLines(const TStringList& rows, TStrings& tree);  // the same in memory

// ---- Exclusion lists (.EXC) ----
// Adds words to the file unless one of its entries matches them already, each in its
// place. Returns how many were added. The file keeps its letter case.
int AddExclusionWords(const EngineOptions& options, const TStrings& words);
int AddExclusionWord(const EngineOptions& options, const std::string& word);
int AddExclusionText(const EngineOptions& options, std::string_view text);  // every blank-separated word
int InsertExclusionWords(const EngineOptions& options, const TStrings& words, TStringList& lines);  // in memory

// ---- Word lists, one word a line ----
void AppendWordsToFile(std::string_view text, const std::string& name);

}  // namespace quillbox
