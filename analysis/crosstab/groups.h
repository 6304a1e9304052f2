#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "analysis/crosstab/options.h"
#include "engine/record_store.h"
#include "engine/word_list.h"

namespace quillbox {

// A column of the crosstab.
struct GroupValue {
  std::string text;
  double cases = 0;  // that belong to it
  double words = 0;  // read in them
};

struct GroupValues {
  std::vector<GroupValue> values;
  std::vector<int> column_of_text;         // of each text of the store, -1: none. Empty for other keywords
  std::vector<std::string> without_words;  // values that have no column, since none of their cases has words
};

// The columns in ascending order, numbers before texts, dates by time. Of a further variable those
// that are the value of a case with words; a case without a value stands in no column.
GroupValues GetTempValue(const RecordStore& store, const TS_StringList& keywords, const CrosstabOptions& options);

// All cases by their value of a further variable, for the statistics.
struct CaseGroups {
  std::vector<int> of_case;         // numbered in ascending order of the value
  std::vector<std::int64_t> sizes;  // cases in each
  std::vector<double> numbers;      // the values, dates in days; empty when one of them is a text
};

// A case without a value counts as -9.
CaseGroups GroupCases(const RecordStore& store, int variable);

}  // namespace quillbox
