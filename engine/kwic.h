#pragma once

#include <string>
#include <vector>

namespace quillbox {

// One occurrence of a keyword.
struct KwicRow {
  int RecordNumber = 0;
  int TextVariable = 0;  // from 0
  std::string Left;      // context before
  std::string Keyword;   // as it is written in the text
  std::string Right;
  std::vector<std::string> Values;  // of the further variables, as their labels
};

}  // namespace quillbox
