#pragma once

#include <optional>
#include <set>

#include "analysis/clustering/statistics_table.h"
#include "analysis_windows/dendrogram/result_page.h"
#include "controls/grid/adv_grid.h"

namespace quillbox::dendrogram {

// The page "Statistics". Its grid stores only what the user types into it.
class StatisticsPage : public ResultPage {
 public:
  StatisticsPage(TAnalysisForm& form, TColumn* page, Clusters& clusters);
  void Clear() override;

 protected:
  void Fill() override;

 private:
  void AddGrid();
  void MergeTitles(bool merged);
  void SizeColumns();
  void Save();
  void Print();

  TRow* matrix_choice_;
  TComboBox* matrix_type_;
  TAdvStringGrid* grid_;
  std::optional<clustering::StatisticsTable> table_;
  std::set<std::pair<int, int>> edited_;  // column and row
};

}  // namespace quillbox::dendrogram
