#pragma once

#include <optional>
#include <string>
#include <vector>

#include "analysis/clustering/cluster_tree.h"
#include "analysis/clustering/similarities.h"

namespace quillbox::clustering {

// All that the pages of the dendrogram window show. It borrows nothing from the count.
struct Clustering {
  Similarities items;
  ClusterTree tree;
};

// Similarities, then average linkage; see similarities.h for the arguments. Both tell
// `progress` what they are at, give nothing when stopped and may raise ECannotCluster.
std::optional<Clustering> RunWordClustering(const RecordStore& store, const TS_StringList& keywords,
                                            const CooccurrenceOptions& options, TProgress& progress);
std::optional<Clustering> RunCaseClustering(const RecordStore& store, const TS_StringList& keywords,
                                            const std::vector<std::string>& names, TProgress& progress);

}  // namespace quillbox::clustering
