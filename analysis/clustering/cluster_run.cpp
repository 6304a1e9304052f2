#include "analysis/clustering/cluster_run.h"

#include "analysis/clustering/average_linkage.h"

namespace quillbox::clustering {

namespace {

void Begin(TProgress& progress) {
  progress.Status("Computing similarity matrix");
  progress.Percent(1);
}

std::optional<Clustering> Cluster(std::optional<Similarities> items, TProgress& progress) {
  if (!items) return std::nullopt;
  progress.Status("Computing cluster analysis");
  std::optional<ClusterTree> tree = AverageLinkage(items->values, progress);
  if (!tree) return std::nullopt;
  progress.Status("Sorting dendrogram");
  return Clustering{std::move(*items), std::move(*tree)};
}

}  // namespace

std::optional<Clustering> RunWordClustering(const RecordStore& store, const TS_StringList& keywords,
                                            const CooccurrenceOptions& options, TProgress& progress) {
  Begin(progress);
  return Cluster(KeywordSimilarities(store, keywords, options, progress), progress);
}

std::optional<Clustering> RunCaseClustering(const RecordStore& store, const TS_StringList& keywords,
                                            const std::vector<std::string>& names, TProgress& progress) {
  Begin(progress);
  return Cluster(CaseSimilarities(store, keywords, names, progress), progress);
}

}  // namespace quillbox::clustering
