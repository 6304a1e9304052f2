#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/record_store.h"
#include "engine/word_list.h"
#include "platform/base/errors.h"

namespace quillbox {

// The data allow no discriminant analysis; the message says what is missing.
QUILLBOX_ERROR(ECannotClassify, Exception);

// The cases that have a value of the grouping variable, with the relative frequencies of their
// keywords. It stands on its own: the store may change afterwards.
struct DiscriminantCases {
  struct Share {
    int keyword;
    double value;  // of the words of the case
  };
  struct Case {
    int number;  // of its record
    int group;
    size_t first, end;
  };

  std::span<const Share> SharesOf(const Case& c) const { return {shares.data() + c.first, c.end - c.first}; }

  std::vector<std::string> keywords;  // in alphabetical order
  std::vector<std::string> groups;    // the values that the crosstab has as columns
  std::vector<Case> cases;
  std::vector<Share> shares;  // case by case, keywords ascending
};

// `variable` is the place among the further variables of the count.
DiscriminantCases LoadDiscriminantCases(const RecordStore& store, const TS_StringList& keywords, int variable);

inline constexpr int kMostDiscriminantGroups = 199;

// The number of cases in each group. Raises ECannotClassify unless there are two groups or more, each with two
// cases or more.
std::vector<int> GroupSizes(const DiscriminantCases& data);

}  // namespace quillbox
