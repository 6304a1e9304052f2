#pragma once

#include <string>

namespace quillbox {

// A word sequence that recurs in the cases.
struct Phrase {
  std::string Text;  // its words, folded, joined by single blanks
  int Frequency = 0;
  int CaseCount = 0;
  int Length = 0;    // in words
};

}  // namespace quillbox
