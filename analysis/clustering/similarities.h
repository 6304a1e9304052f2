#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "analysis/clustering/options.h"
#include "analysis/numeric/symmetric_matrix.h"
#include "engine/record_store.h"
#include "engine/word_list.h"
#include "platform/base/errors.h"
#include "platform/base/progress.h"

namespace quillbox::clustering {

// Too few or too many items. The message says so and what to do.
QUILLBOX_ERROR(ECannotCluster, Exception);

// How alike the items are: the keywords in alphabetical order, or the cases in theirs.
struct Similarities {
  bool of_cases = false;
  CooccurrenceOptions options;      // of cases: the cosine
  std::vector<std::string> labels;  // for display only; without TABs and line breaks
  SymmetricMatrix values;           // at most 1; the diagonal is 1
  // For each keyword the ones from itself on that it meets, ascending; most pairs never do.
  struct Meeting {
    int item;
    std::uint32_t count;
  };
  std::vector<std::vector<Meeting>> meetings;

  int ItemCount() const { return static_cast<int>(labels.size()); }
  // How often two keywords meet, or one occurs (i == j). Of two cases: 1 when they share a keyword.
  double Count(int i, int j) const;
  // values.Get(i, j), before it was cut to 32 bits where the counts tell that.
  double Exact(int i, int j) const;
};

// The coefficient of two keywords that occur `first` and `second` times and meet `both`
// times. Within a window words can meet more often than they occur: that gives 1.
double OccurrenceCoefficient(CoefficientType type, double both, double first, double second);

// Both raise ECannotCluster before they ask for memory, and give nothing when stopped.
std::optional<Similarities> KeywordSimilarities(const RecordStore& store, const TS_StringList& keywords,
                                                const CooccurrenceOptions& options, TProgress& progress);
// The cosine between the cases' frequencies of the keywords; 0 with a case that has none.
// `names` has one for each case of the store, or is empty: then they are called "#12".
std::optional<Similarities> CaseSimilarities(const RecordStore& store, const TS_StringList& keywords,
                                             const std::vector<std::string>& names, TProgress& progress);

}  // namespace quillbox::clustering
