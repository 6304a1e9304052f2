#pragma once

#include "analysis_windows/dendrogram/map_page.h"
#include "analysis_windows/maps/map_turner.h"

namespace quillbox::dendrogram {

class Map2DPage : public MapPage {
 public:
  Map2DPage(TAnalysisForm& form, TColumn* page, Clusters& clusters, ScalingChoices& choices);

 protected:
  void AddPoint(const scaling::MapPoint& point, const std::string& label, TColor color) override;
  void ResetZoom() override;
  void Print() override;
};

class Map3DPage : public MapPage {
 public:
  Map3DPage(TAnalysisForm& form, TColumn* page, Clusters& clusters, ScalingChoices& choices);

 protected:
  void AddPoint(const scaling::MapPoint& point, const std::string& label, TColor color) override;
  void ResetZoom() override;
  void Print() override;
  void ComputationBegins() override;
  void LookChanged() override { walls_->SetDown(chart_->GetView3DWalls()); }

 private:
  void FollowModeButtons() { turner_->UseMouse(rotate_->GetDown(), zoom_->GetDown()); }
  void FlipAxes();

  maps::MapTurner* turner_;
  ToggleButton *walls_, *rotate_, *zoom_;
};

}  // namespace quillbox::dendrogram
