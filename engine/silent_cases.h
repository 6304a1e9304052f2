#pragma once

#include <vector>

namespace quillbox {

// The cases that add nothing to the figures of a pass.
struct SilentCases {
  int without_words = 0;      // in all texts
  std::vector<int> in_text;   // the same for each text variable; only of a count
  std::vector<int> left_out;  // for want of a value, by the first further variable that has none
};

}  // namespace quillbox
