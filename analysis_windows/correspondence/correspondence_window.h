#pragma once

#include <optional>

#include "analysis_windows/correspondence/flat_map_page.h"
#include "analysis_windows/correspondence/space_map_page.h"
#include "analysis_windows/frame/crosstab_input.h"

namespace quillbox::correspondence {

// Analyses the crosstab in a pass of the main window and shows the result, unless that is
// stopped. Raises, saying what is missing, when the table has no axis.
void ShowCorrespondence(workbench::Workbench& workbench, const CrosstabInput& input);

class TPcoDLG : public TAnalysisForm {
 public:
  TPcoDLG(workbench::Workbench& workbench, const LabelledCorrespondence& data, const study::Origin& origin);
  ~TPcoDLG() override;

 protected:
  bool CloseQuery() override;

 private:
  void BuildReportPage(TColumn* page);
  void ShowStatus();

  const MapPoints points_;
  const std::vector<std::string> report_;
  TOvcNotebook* notebook_;
  std::optional<FlatMapPage> flat_map_;
  std::optional<SpaceMapPage> space_map_;  // only with three axes
};

}  // namespace quillbox::correspondence
