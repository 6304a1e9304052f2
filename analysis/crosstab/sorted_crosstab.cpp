#include "analysis/crosstab/sorted_crosstab.h"

namespace quillbox {

void BuildSortedCrosstab(const RecordStore& store, const TS_StringList& keywords, const CrosstabOptions& options,
                         CrosstabOrder order, TProgress& progress, SortedCrosstab& result) {
  const auto build = [&] {
    result.table = BuildCrosstab(store, result.keywords, options, progress);
    result.statistics = ComputeCrosstabStatistics(store, result.keywords, result.table, options, progress);
  };
  result.keywords.Assign(keywords);
  result.lacks_numbers = options.with == CrossWith::Variable && NeedsNumbers(options.statistic) &&
                         GroupCases(store, options.variable).numbers.empty();
  if (order >= CrosstabOrder::Statistic) {  // what they are sorted by is not known yet
    build();
    if (progress.Stopped()) return;
    KeepStatistics(result.statistics, result.keywords);
  }
  SortKeywords(result.keywords, order);
  build();
}

}  // namespace quillbox
