#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/case_source.h"
#include "engine/options.h"
#include "engine/tokenizer.h"

namespace quillbox {

// One occurrence of a keyword.
struct KwicRow {
  int RecordNumber = 0;
  int TextVariable = 0;  // from 0
  int Position = 0;      // of the keyword in the text, from 0
  int Length = 0;        // ... and its characters there
  std::string Left;      // context before
  std::string Keyword;   // as it is written; the words of a phrase parted by single blanks
  std::string Right;
  std::vector<std::string> Values;                  // of the further variables, as their labels
  std::vector<std::optional<double>> Moments = {};  // of dates and times among them, up to the last
  std::string Written = {};                         // the keyword with the signs between its words
  bool BlankBefore = false, BlankAfter = false;     // between the keyword and its contexts
};

// Where the keyword of a row stands in its text, which may have been edited since; none when it has gone.
std::optional<int> PositionIn(std::string_view text, const KwicRow& row);

// The context of a keyword that begins or ends there, cut by the options' delimiter, at most 1000 characters.
std::string LeftContext(const Passages& text, std::size_t begin, bool memo, const EngineOptions& options,
                        const WordRules& rules);
std::string RightContext(const Passages& text, std::size_t end, bool memo, const EngineOptions& options,
                         const WordRules& rules);

// The words before a keyword, the nearest first, at most 16: "the big, RED" gives
// " RED big the".
std::string ReverseContextKey(std::string_view before, const WordRules& rules);

struct KwicOrder {
  enum Kind { CaseNumber, KeywordAndBefore, KeywordAndAfter, KeywordAndValue, ValueAndKeyword };
  Kind By = CaseNumber;
  // Of the last two: a further variable, from 0; the number after the last one
  // stands for the name of the text variable.
  int Variable = 0;
};

}  // namespace quillbox
