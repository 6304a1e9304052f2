#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/options.h"
#include "outline/outline_tree.h"

namespace quillbox::study {

// A categorisation dictionary as a tree: its leaves are words, patterns and phrases
// with a weight, "HOUSE (1)"; every other node is a category.
inline constexpr int kMaxCategoryLevels = 10;

inline bool IsWordEntry(std::string_view text) { return text.find(" (") != text.npos; }
inline std::string_view EntryName(std::string_view text) { return text.substr(0, text.find(" (")); }
std::string EntryWeight(std::string_view text);  // "1"; empty for a category
// Always with "." as the decimal separator, so that every reader of the file agrees.
std::string WordEntry(std::string_view word, double weight);

// A word as dictionaries hold it: in the letter case of the count and without signs
// that no word of a text can have. "_" parts the words of a phrase, "*" and "?" stay.
std::string CleanWord(std::string_view word, const EngineOptions& options);

// The category of this name below `parent`, made when there is none.
outline::TOutlineNodePlus& CategoryBelow(outline::TOutlineTree& tree, outline::TOutlineNodePlus& parent,
                                         const std::string& name);

// Adds each blank-separated word that the category does not hold yet. Returns how
// many were added.
int AddWords(outline::TOutlineTree& tree, outline::TOutlineNodePlus& category, std::string_view words,
             double weight, const EngineOptions& options);

// The entries with one of these names, as results show them: words without weight,
// categories by name or by their path "PEOPLE/FAMILY". What lies below a category in
// the list is not listed again.
std::vector<outline::TOutlineNodePlus*> FindEntries(outline::TOutlineTree& tree,
                                                    const std::vector<std::string>& names,
                                                    const EngineOptions& options);

// Would it, with this text, have the name of another entry of its kind in the same category?
bool HasNamesake(const outline::TOutlineNodePlus& node, std::string_view text);
inline bool HasNamesake(const outline::TOutlineNodePlus& node) { return HasNamesake(node, node.GetText()); }

int LowestLevel(const outline::TOutlineNodePlus& node);  // of itself and what lies below
int EntriesBelow(const outline::TOutlineNodePlus& node);

}  // namespace quillbox::study
