#pragma once

#include <vector>

#include "analysis/clustering/proximity.h"
#include "analysis_windows/dendrogram/proximity_plot.h"
#include "analysis_windows/dendrogram/result_page.h"
#include "controls/grid/adv_grid.h"

namespace quillbox::dendrogram {

// The page "Proximity": what occurs together with one item, as a plot and as a table.
class ProximityPage : public ResultPage {
 public:
  ProximityPage(TAnalysisForm& form, TColumn* page, Clusters& clusters);
  void Clear() override;

 protected:
  void Fill() override;

 private:
  void AddGrid(TColumn* page);
  void FillWordList();
  void ChooseNeighbour(int index);
  void ShowChosen();
  void FillGrid();
  std::string Title() const { return "Co-occurrences with " + word_list_->GetText(); }

  TComboBox* word_list_;
  TProximityPlot* plot_;
  TAdvStringGrid* grid_;
  std::vector<int> listed_items_;  // of each line of the word list
  std::vector<clustering::Neighbour> neighbours_;
  std::string chosen_label_;  // chosen again in the next clustering, when it is there
};

}  // namespace quillbox::dendrogram
