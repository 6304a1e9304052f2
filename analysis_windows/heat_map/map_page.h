#pragma once

#include <functional>

#include "analysis_windows/heat_map/heat_view.h"
#include "platform/ui/layout.h"

namespace quillbox::heat_map {

// The page "Heatmap": the map, its options on the left, its commands above.
class MapPage {
 public:
  struct Calls {
    std::function<void()> changed;  // the page has changed the drawing
    std::function<void()> show_hits;
  };
  MapPage(TColumn* page, HeatDrawing& drawing, Calls calls);
  MapPage(const MapPage&) = delete;
  MapPage& operator=(const MapPage&) = delete;

  const THeatMapView& View() const { return *view_; }
  void ShowDrawing();

 private:
  void BuildTools(TRow* tools);
  void BuildRowOptions(TColumn* options);
  void BuildColumnOptions(TColumn* options);
  void BuildColorOptions(TColumn* options);
  void OrderRows();
  void MinValChange();
  void MaxValChange();
  void Zoom(int points);

  HeatDrawing& drawing_;
  const Calls calls_;
  THeatMapView* view_;
  TCheckBox* cluster_row_;
  TComboBox* sort_order_;
  TSpinEdit *nb_w_, *nb_g_;
  TTrackBar *min_val_, *max_val_;
  TPaintBox* legend_;
};

// "Nb clusters:" with a number from 1 to that of the items, in a row of their own. A change cuts the
// tree of `axis` anew and calls `changed`.
TSpinEdit* AddClusterCount(TWinControl* parent, HeatAxis& axis, std::function<void()> changed);

}  // namespace quillbox::heat_map
