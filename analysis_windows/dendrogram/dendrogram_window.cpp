#include "analysis_windows/dendrogram/dendrogram_window.h"

#include "analysis/clustering/cluster_files.h"
#include "analysis_windows/dendrogram/clustering_choices.h"
#include "analysis_windows/dendrogram/map_pages.h"
#include "analysis_windows/dendrogram/proximity_page.h"
#include "analysis_windows/dendrogram/scaling_choices.h"
#include "analysis_windows/dendrogram/statistics_page.h"
#include "analysis_windows/dendrogram/tree_page.h"
#include "engine/text_functions.h"
#include "workbench/settings.h"

namespace quillbox::dendrogram {

namespace {

constexpr const char* kPositionKey = "Dendrogram";
constexpr const char* kTryAgain = " Turn to another page and back to start again.";

}  // namespace

TDendrogram::TDendrogram(workbench::Workbench& workbench)
    : TAnalysisForm(workbench, "Dendrogram & Concept maps", {900, 680}), StudyListener(workbench.GetStudy()) {
  SetMinSize(560, 400);
  notebook_ = Named("OvcNotebook1", AddNotebook(Content()));
  outdated_ = Named("Outdated", workbench::AddWarning(Content()));
  outdated_->SetCaption(std::string("Out of date: the study has changed.") + kTryAgain);
  AddPages();
  notebook_->OnPageChange = [this](TObject*, int, bool& allow) {
    allow = !GetWorkbench().PassRuns();
    if (!allow) Beep();
  };
  notebook_->OnPageChanged = [this](TObject*, int page) { PageChanged(page); };
  StatusLine().OnRunning = [this, disable_content = StatusLine().OnRunning](TObject* sender, bool running) {
    disable_content(sender, running);
    ShowFitButtons();
    TellIfOutdated();
  };
  workbench::RestoreWindowPosition(*this, kPositionKey);
}

// The controls go first: they call the pages.
TDendrogram::~TDendrogram() {
  Destroying();
  delete Content();
}

void TDendrogram::AddPages() {
  study::Study& study = GetWorkbench().GetStudy();
  TColumn* options = AddPage(notebook_, "Options");
  auto* bar = Make<TRow>(options);
  Make<TLabel>(bar, "Choose what is to be clustered, then turn to any of the other pages.")->SetStretch(1);
  AddCloseButton(bar, "Close dialog");
  clustering_choices_ = std::make_unique<ClusteringChoices>(options, study);
  clustering_choices_->OnChange = [this] { ForgetClustering(); };
  scaling_choices_ = std::make_unique<ScalingChoices>(options, study.Settings());
  scaling_choices_->OnChange = [this] {
    for (MapPage* map : map_pages_) map->Clear();
  };

  const auto keep = [this](auto page) {
    auto* const kept = page.get();
    pages_.push_back(std::move(page));
    return kept;
  };
  tree_page_ = keep(std::make_unique<TreePage>(*this, AddPage(notebook_, "&Dendrogram"), clusters_));
  map_pages_ = {
      keep(std::make_unique<Map2DPage>(*this, AddPage(notebook_, "&2D Map"), clusters_, *scaling_choices_)),
      keep(std::make_unique<Map3DPage>(*this, AddPage(notebook_, "&3D Map"), clusters_, *scaling_choices_))};
  keep(std::make_unique<ProximityPage>(*this, AddPage(notebook_, "Proximity"), clusters_));
  keep(std::make_unique<StatisticsPage>(*this, AddPage(notebook_, "Statistics"), clusters_));
}

void TDendrogram::Open() {
  if (GetWorkbench().PassRuns()) return Beep();
  notebook_->SetPageIndex(kOptions);
  ForgetClustering();
  clusters_.cluster_count = 0;
  clustering_choices_->FitToCount();
  if (GetWindowState() == wsMinimized) SetWindowState(wsNormal);
  Show();
}

void TDendrogram::Activate() {
  TAnalysisForm::Activate();
  // On another page a changed choice would take away what the user is looking at.
  if (notebook_->GetPageIndex() == kOptions) return clustering_choices_->FitToCount();
  TellIfOutdated();
}

void TDendrogram::TellIfOutdated() {
  const study::Study& study = GetWorkbench().GetStudy();
  outdated_->SetVisible(clusters_.clustering && notebook_->GetPageIndex() != kOptions &&
                        (clusters_.count != study.LastCount() || study.CountIsOutdated()));
}

void TDendrogram::DoClose(TCloseAction& action) {
  TAnalysisForm::DoClose(action);
  workbench::SaveWindowPosition(*this, kPositionKey);
  ForgetClustering();
}

void TDendrogram::SavingOptions(study::OptionsFile& file) {
  tree_page_->Save(file);
  for (const MapPage* map : map_pages_) map->Save(file);
  scaling_choices_->Save(file);
  clustering_choices_->Save(file);
}

void TDendrogram::ForgetClustering() {
  for (const std::unique_ptr<ResultPage>& page : pages_) {
    page->Clear();
    page->ShowNotice("");
  }
  scaling_choices_->ClearSeedHistory();
  clusters_.clustering.reset();
  clusters_.count.reset();
  TellIfOutdated();
}

void TDendrogram::PageChanged(int page) {
  StatusLine().ShowState("");
  ShowFitButtons();
  TellIfOutdated();
  if (page == kOptions) return clustering_choices_->FitToCount();
  ResultPage& shown = *pages_[page - kTree];
  try {
    MakeClustering();
  } catch (const Exception& obstacle) {
    ForgetClustering();
    return shown.ShowNotice(obstacle.Message());
  }
  shown.Enter();
  ShowFitButtons();
}

void TDendrogram::ShowFitButtons() {
  for (MapPage* map : map_pages_)
    map->OfferFitButton(!StatusLine().Running() && notebook_->GetPageIndex() != kOptions &&
                        pages_[notebook_->GetPageIndex() - kTree].get() == map);
}

// Raises with the sentence that says why there is none.
void TDendrogram::MakeClustering() {
  if (!GetWorkbench().RecountIfNeeded(&StatusLine()))
    throw Exception(std::string("The count did not come to its end.") + kTryAgain);
  const study::CountPtr count = GetWorkbench().GetStudy().LastCount();
  if (clusters_.clustering && clusters_.count == count) return;

  ForgetClustering();
  if (count->IncludedWords().GetCount() == 0) throw Exception(count->NoKeywordText());
  clusters_.count = count;
  SetOrigin(count->GetOrigin());
  RunPass([&](TProgress& progress) { clusters_.clustering = Cluster(*count, progress); });
  if (!clusters_.clustering) throw Exception(std::string("The clustering was stopped.") + kTryAgain);

  const clustering::ClusterTree& tree = clusters_.clustering->tree;
  clusters_.cluster_count = clusters_.cluster_count == 0 ? DefaultClusterCount(tree)
                                                         : std::min(clusters_.cluster_count, tree.ItemCount());
}

std::optional<clustering::Clustering> TDendrogram::Cluster(const study::Count& count, TProgress& progress) {
  const RecordStore& store = count.Records();
  std::optional<clustering::Clustering> result =
      clustering_choices_->OfCases()
          ? clustering::RunCaseClustering(store, count.IncludedWords(), CaseNames(count, progress), progress)
          : RunWordClustering(store, count.IncludedWords(), clustering_choices_->Cooccurrence(), progress);
  if (result) WriteClusterFiles(*result, progress);
  return result;
}

std::vector<std::string> TDendrogram::CaseNames(const study::Count& count, TProgress& progress) {
  constexpr std::size_t kLongestName = 60;  // the variable may be a whole text
  study::Study& study = GetWorkbench().GetStudy();
  const RecordStore& store = count.Records();
  const std::string variable = clustering_choices_->CaseLabelVariable();
  std::vector<std::string> names;
  for (int c = 0; c < store.CaseCount() && !variable.empty() && !progress.Stopped(); ++c) {
    const std::string value(TrimBlanks(study.FieldText(store.RecordNumber(c), variable, count.Options())));
    const std::string name = study.Data().GetValueLabel(value, variable);
    names.push_back(name.size() > kLongestName ? name.substr(0, kLongestName) + "..." : name);
  }
  return names;
}

std::string TDendrogram::ListingForHost(TProgress& progress) {
  if (const auto listing = clustering::ForeignListing(tree_page_->InAgglomerationOrder())) return *listing;
  const study::CountPtr count = GetWorkbench().GetStudy().LastCount();
  if (clusters_.clustering && clusters_.count == count && !clusters_.clustering->items.of_cases)
    return MergeListing(*clusters_.clustering);

  // The other results are those of the last count, so its unit holds here as well.
  clustering::CooccurrenceOptions options = clustering_choices_->Cooccurrence();
  options.unit = count->Options().OccIndicator;
  try {
    const auto keywords = RunWordClustering(count->Records(), count->IncludedWords(), options, progress);
    if (!keywords) return {};
    WriteClusterFiles(*keywords, progress);
    return MergeListing(*keywords);
  } catch (const clustering::ECannotCluster& refusal) {
    return refusal.Message() + "\r\n";
  }
}

}  // namespace quillbox::dendrogram
