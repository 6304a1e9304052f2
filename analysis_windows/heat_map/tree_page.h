#pragma once

#include <functional>

#include "analysis_windows/heat_map/heat_drawing.h"
#include "analysis_windows/tree/dendrogram_view.h"
#include "platform/ui/layout.h"
#include "platform/ui/std_controls.h"

namespace quillbox::heat_map {

// The tree of the rows or of the columns at full size.
class TreePage {
 public:
  // `what` is "keyword" or "group", for the hints; the names of the controls have `letter` in front.
  // `changed` is called when the page has changed the axis.
  TreePage(TColumn* page, HeatAxis& axis, const std::string& what, const std::string& letter,
           std::function<void()> changed);
  TreePage(const TreePage&) = delete;
  TreePage& operator=(const TreePage&) = delete;

  void RedrawTree();

 private:
  void Zoom(int points);

  HeatAxis& axis_;
  const std::function<void()> changed_;
  TSpinEdit* nb_cluster_;
  TComboBox* leaves_;
  TButton *zoom_in_, *zoom_out_;
  clustering::TDendrogramView* tree_;
};

}  // namespace quillbox::heat_map
