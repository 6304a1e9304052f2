#pragma once

#include "analysis/crosstab/statistics.h"

namespace quillbox {

// A crosstab with its statistics, and its own copy of the keywords in the order of its rows.
struct SortedCrosstab {
  TS_StringList keywords;
  CrosstabTable table;
  CrosstabStatistics statistics;
  bool lacks_numbers = false;  // the statistic is blank because the variable's values are texts
};

// Fills `result`; a stopped pass leaves what it has finished.
void BuildSortedCrosstab(const RecordStore& store, const TS_StringList& keywords, const CrosstabOptions& options,
                         CrosstabOrder order, TProgress& progress, SortedCrosstab& result);

}  // namespace quillbox
