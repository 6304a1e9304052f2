#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/options.h"
#include "outline/outline_tree.h"
#include "platform/base/component.h"

namespace quillbox::study {

// A categorisation dictionary as a tree: its leaves are words, patterns and phrases
// with a weight, "HOUSE (1)"; every other node is a category. Names are not unique: a
// command holds the entry itself, over everything that may read the file again.
using EntryRef = TRef<outline::TOutlineNodePlus>;
inline constexpr int kMaxCategoryLevels = 10;

bool IsWord(const outline::TOutlineNodePlus& entry);  // else a category
std::string NameOf(const outline::TOutlineNodePlus& entry);
// "ANIMALS\DOG" for the word "DOG (1)" in the category ANIMALS.
std::string PathOf(const outline::TOutlineNodePlus& entry);
// Differs for entries of one place that are not namesakes, also where the code page lacks their letters.
std::string KeyOf(const outline::TOutlineNodePlus& entry);

// The text of a word, with whatever stands behind its weight.
struct WordText {
  std::string name, weight, rest;
  explicit WordText(std::string_view text);
  std::string Joined() const { return name + " (" + weight + ")" + rest; }
};
// Changes these parts of a word, and leaves the others as they are written.
void ChangeWord(outline::TOutlineNodePlus& word, const std::optional<std::string>& name,
                const std::optional<std::string>& weight);
// Always with "." as the decimal separator, so that every reader of the file agrees.
std::string WeightText(double weight);

// A word as dictionaries hold it: in the letter case of the count and without signs
// that no word of a text can have. "_" parts the words of a phrase, "*" and "?" stay.
std::string CleanWord(std::string_view word, const EngineOptions& options);

// Neither it nor what lies below has a mark, so nothing of it counts with "Select items". What is added has none
// either.
bool NothingChecked(const outline::TOutlineNodePlus& category);

// The category of this name below `parent`, made when there is none.
outline::TOutlineNodePlus& CategoryBelow(outline::TOutlineTree& tree, outline::TOutlineNodePlus& parent,
                                         const std::string& name);

// Adds each blank-separated word that the category does not hold yet. Returns how
// many were added.
int AddWords(outline::TOutlineTree& tree, outline::TOutlineNodePlus& category, std::string_view words,
             double weight, const EngineOptions& options);

// Is there another entry of its kind and name, or of this name, below `parent`?
bool HasNamesake(const outline::TOutlineNodePlus& entry, const outline::TOutlineNodePlus& parent);
bool HasNamesake(const outline::TOutlineNodePlus& entry, const std::string& name);

int LowestLevel(const outline::TOutlineNodePlus& node);  // of itself and what lies below
int EntriesBelow(const outline::TOutlineNodePlus& node);

}  // namespace quillbox::study
