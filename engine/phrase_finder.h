#pragma once

#include <string>
#include <vector>

namespace quillbox {

// A word sequence that recurs in the cases.
struct Phrase {
  std::string Text;  // its words, folded, joined by single blanks
  int Frequency = 0;
  int CaseCount = 0;
  int Length = 0;  // in words
};

// After Stop: the true list of the first cases, as many as can be gone through at once.
struct PhraseList {
  std::vector<Phrase> Phrases;  // in text order
  int CasesRead = 0;            // what percentages of cases refer to
};

}  // namespace quillbox
