#pragma once

#include <string>
#include <vector>

namespace quillbox {

struct WordListInfo {
  std::string title;
  int language = 9;  // a Windows language identifier; 9 is English
};

// The bytes of a compiled word list that TMainDictionary reads. The words may come
// in any order and more than once. Raises Exception when they are too many for the
// format or one of them holds a NUL.
std::string CompileDictionary(std::vector<std::string> words, const WordListInfo& info);

}  // namespace quillbox
