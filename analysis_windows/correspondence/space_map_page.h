#pragma once

#include "analysis_windows/correspondence/map_parts.h"
#include "analysis_windows/maps/map_turner.h"

namespace quillbox::correspondence {

// Keywords and groups on three axes, in a box that can be turned or left rocking.
class SpaceMapPage {
 public:
  SpaceMapPage(TAnalysisForm& form, TColumn* page, const MapPoints& points);  // borrows `points`
  SpaceMapPage(const SpaceMapPage&) = delete;
  SpaceMapPage& operator=(const SpaceMapPage&) = delete;
  chart::TChart& Map() const { return *chart_; }
  bool MayLeave() { return edits_.MayLeave(*chart_); }

 private:
  void BuildChart(TColumn* page);
  void BuildTools(TRow* tools);
  void Redraw3D();
  void UseMouseAsChosen() { turner_->UseMouse(rotate_->GetDown(), zoom_->GetDown()); }
  void ResetZoom();

  const MapPoints& points_;
  ChartEdits edits_;
  chart::TChart* chart_;
  maps::MapTurner* turner_;
  TCheckBox *cat_3d_, *group_3d_;
  ToggleButton *zoom_, *rotate_, *view_walls_, *animate_;
};

}  // namespace quillbox::correspondence
