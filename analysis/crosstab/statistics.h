#pragma once

#include <string>
#include <vector>

#include "analysis/crosstab/table.h"

namespace quillbox {

// The columns beside the table, and what the keywords are sorted by.
struct CrosstabStatistics {
  std::string heading;                       // empty: no statistic
  std::string probability_heading;           // empty: none, as with agreement
  std::vector<std::string> statistic_texts;  // of each keyword; empty when there is nothing to show
  std::vector<std::string> probability_texts;
  std::vector<double> stored_statistics;     // x 10,000, rounded
  std::vector<double> stored_probabilities;  // of one tail x 10,000,000, rounded
};

// The agreement of the text variables when they are the columns, else the association
// with a further variable. A stopped pass leaves the other keywords empty.
CrosstabStatistics ComputeCrosstabStatistics(const RecordStore& store, const TS_StringList& keywords,
                                             const CrosstabTable& table, const CrosstabOptions& options,
                                             TProgress& progress);

// Puts the stored values into values 3 and 4 of the keywords, for SortKeywords.
void KeepStatistics(const CrosstabStatistics& statistics, TS_StringList& keywords);

enum class CrosstabOrder { Keyword, KeywordFrequency, CaseOccurrence, DictionaryOrder, Statistic, Probability };
void SortKeywords(TS_StringList& keywords, CrosstabOrder order);

}  // namespace quillbox
