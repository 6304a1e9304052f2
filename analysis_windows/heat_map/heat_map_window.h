#pragma once

#include <optional>

#include "analysis_windows/frame/analysis_form.h"
#include "analysis_windows/frame/crosstab_input.h"
#include "analysis_windows/heat_map/map_page.h"
#include "analysis_windows/heat_map/statistics_page.h"
#include "analysis_windows/heat_map/tree_page.h"

namespace quillbox::heat_map {

// Clusters the crosstab in a pass of the main window and shows the map, unless that is stopped.
// Raises, saying why, when the table is empty or too large.
void ShowHeatMap(workbench::Workbench& workbench, const CrosstabInput& input);

// It keeps its place and the user's choices in the program's ini file.
class THeatMapDlg : public TAnalysisForm {
 public:
  THeatMapDlg(workbench::Workbench& workbench, const CrosstabInput& input, HeatMap map);
  ~THeatMapDlg() override;
  const HeatDrawing& Drawing() const { return drawing_; }

 protected:
  void DoHide() override;

 private:
  void LoadSettings();
  void SaveSettings() const;
  void ShowDrawing();
  void ShowHits();

  const study::CountPtr count_;
  const CrosstabOptions options_;
  const std::string with_;
  HeatDrawing drawing_;

  TOvcNotebook* notebook_;
  std::optional<MapPage> map_page_;
  std::optional<TreePage> keyword_tree_, group_tree_;
  std::optional<StatisticsPage> statistics_;
};

}  // namespace quillbox::heat_map
