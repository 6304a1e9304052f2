#pragma once

#include <memory>
#include <string>
#include <vector>

#include "analysis_windows/dendrogram/result_page.h"

namespace quillbox::dendrogram {

class ClusteringChoices;
class ScalingChoices;
class TreePage;
class MapPage;

// The window "Dendrogram & Concept maps". It is not modal, and lives as long as the main
// window, so that it keeps the user's choices. A page that she turns to counts and clusters
// when that is needed.
class TDendrogram : public TAnalysisForm, private study::StudyListener {
 public:
  enum Page { kOptions, kTree, kMap2D, kMap3D, kProximity, kStatistics };

  explicit TDendrogram(workbench::Workbench& workbench);
  ~TDendrogram() override;

  // Shows the options page, with nothing left of the last clustering.
  void Open();
  // The merges of the keywords, for the host's results. They are clustered now, within the
  // caller's pass, unless the window holds them.
  std::string ListingForHost(TProgress& progress);

 protected:
  void Activate() override;
  void DoClose(TCloseAction& action) override;

 private:
  void AddPages();
  void SavingOptions(study::OptionsFile& file) override;
  void CountEnded() override { TellIfOutdated(); }
  void OptionsChanged() override { TellIfOutdated(); }
  void TellIfOutdated();  // for as long as it is so
  void PageChanged(int page);
  void MakeClustering();
  std::optional<clustering::Clustering> Cluster(const study::Count& count, TProgress& progress);
  std::vector<std::string> CaseNames(const study::Count& count, TProgress& progress);
  void ForgetClustering();
  void ShowFitButtons();

  Clusters clusters_;
  TOvcNotebook* notebook_;
  TLabel* outdated_;
  std::unique_ptr<ClusteringChoices> clustering_choices_;
  std::unique_ptr<ScalingChoices> scaling_choices_;
  std::vector<std::unique_ptr<ResultPage>> pages_;  // from kTree on
  TreePage* tree_page_;
  std::array<MapPage*, 2> map_pages_;
};

}  // namespace quillbox::dendrogram
