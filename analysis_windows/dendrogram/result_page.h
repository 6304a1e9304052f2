#pragma once

#include <memory>
#include <string>

#include "analysis/clustering/cluster_run.h"
#include "analysis_windows/frame/analysis_form.h"
#include "study/count.h"

namespace quillbox::dendrogram {

// The clustering that the pages show.
struct Clusters {
  study::CountPtr count;                             // that it was made of
  std::optional<clustering::Clustering> clustering;  // none: out of date, stopped or impossible
  int cluster_count = 0;                             // the same on all pages; 0: not chosen yet
  int move_count = 0;                                // of all searches for a better fit of the maps
};

// A page with a tool bar above what it shows of the clustering. Without a clustering
// a sentence stands in its place.
class ResultPage {
 public:
  ResultPage(TAnalysisForm& form, TColumn* page, Clusters& clusters);
  virtual ~ResultPage() = default;
  ResultPage(const ResultPage&) = delete;
  ResultPage& operator=(const ResultPage&) = delete;

  void Enter();  // the user turns to it, and there is a clustering
  void ShowNotice(const std::string& text);
  virtual void Clear() = 0;  // the clustering is about to go

 protected:
  virtual void Fill() = 0;

  const clustering::Clustering& Result() const { return *clusters_.clustering; }
  TButton* AddTool(const std::string& name, const std::string& glyph, const std::string& hint,
                   std::function<void()> on_click);
  // "Nb clusters:". Its changes go to Clusters::cluster_count, then `changed` runs.
  void AddClusterCount(const std::string& name, std::function<void()> changed);

  TAnalysisForm& form_;
  Clusters& clusters_;
  TRow* tools_;
  TColumn* body_;

 private:
  void ShowBody(bool shown);

  TColumn* notice_frame_;
  TLabel* notice_;
  TSpinEdit* cluster_count_ = nullptr;
  bool entering_ = false;
};

// Names a control for tests and gives it back.
template <class T>
T* Named(const std::string& name, T* control) {
  control->SetName(name);
  return control;
}

}  // namespace quillbox::dendrogram
