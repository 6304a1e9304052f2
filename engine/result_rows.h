#pragma once

#include <string>
#include <unordered_set>

#include "engine/word_list.h"

namespace quillbox {

// What a row of a result stands for.
struct ResultRow {
  std::string name;
  bool is_category;
};

// Knows the rows of a count by their texts. A word that has the name of a category and is counted apart from it
// is listed as "_BUS".
class ResultRows {
 public:
  explicit ResultRows(const TS_StringList& entries) {  // the dictionary's, with their categories
    for (int i = 0; i < entries.GetCount(); ++i) categories_.insert(entries.GetCategory(i));
  }
  ResultRow operator()(const std::string& text) const {
    const bool apart = text.starts_with(kApart) && categories_.contains(text.substr(1));
    return {text.substr(apart), categories_.contains(text)};
  }
  static std::string TextOfApart(const std::string& word) { return kApart + word; }

 private:
  static constexpr char kApart = '_';
  std::unordered_set<std::string> categories_;
};

}  // namespace quillbox
