#pragma once

#include <vector>

namespace quillbox {

// The cases that add nothing to the figures of a pass.
struct SilentCases {
  struct Count {
    int without_words = 0, empty = 0;  // the empty ones have not even a text
    void Add(bool has_words, bool has_text) {
      without_words += !has_words;
      empty += !has_text;
    }
  };
  Count in_all_texts;
  std::vector<Count> in_text;  // for each text variable; only of a count
  std::vector<int> left_out;   // for want of a value, by the first further variable that has none
};

}  // namespace quillbox
