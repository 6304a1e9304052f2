#pragma once

#include "analysis_windows/correspondence/map_parts.h"

namespace quillbox::correspondence {

// Keywords and groups on two axes. With only one they stand on the diagonal.
class FlatMapPage {
 public:
  FlatMapPage(TAnalysisForm& form, TColumn* page, const MapPoints& points);  // borrows `points`
  FlatMapPage(const FlatMapPage&) = delete;
  FlatMapPage& operator=(const FlatMapPage&) = delete;
  chart::TChart& Map() const { return *chart_; }
  bool MayLeave() { return edits_.MayLeave(*chart_); }

 private:
  void BuildChart(TColumn* page);
  void BuildTools(TRow* tools);
  void SwitchSeries();
  struct AxisPair {
    int across = -1, up = -1;
  };
  AxisPair ChosenAxes() const;
  void NameAxes();
  void Redraw2D();
  void Rescale2D();  // to the points that were placed last, with a margin
  void Place(chart::TChartSeries* series, bool shown, const std::vector<MapPoint>& points);

  const MapPoints& points_;
  ChartEdits edits_;
  chart::Extent across_, up_;                // of the points placed, and the origin
  chart::Extent fitted_across_, fitted_up_;  // when the map was last scaled to them
  AxisPair named_;
  chart::TChart* chart_;
  TCheckBox *cat_2d_, *group_2d_;
  TComboBox* which_axis_;
  ToggleButton* zoom_;
};

}  // namespace quillbox::correspondence
