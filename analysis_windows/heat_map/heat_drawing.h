#pragma once

#include <memory>
#include <vector>

#include "analysis/heat_map/heat_scale.h"
#include "analysis/heat_map/two_way.h"
#include "analysis_windows/tree/dendrogram_drawing.h"
#include "workbench/picture_files.h"

namespace quillbox::heat_map {

// The rows or the columns, as they are shown. A place is counted from 0, like an item.
struct HeatAxis {
  explicit HeatAxis(const ClusteredItems& all);
  void SetClusterCount(int count);
  void SetClustered(bool on);  // off: in the order of the crosstab
  int Count() const { return static_cast<int>(order.size()); }
  const std::string& LabelAt(int place) const { return dendrogram.labels[order[place]]; }
  bool ClusterBeginsAt(int place) const;  // other than the first

  const ClusteredItems& items;
  clustering::Dendrogram dendrogram;
  std::vector<int> order;  // the item at each place
  bool clustered = true;   // in the order of the tree, which stands beside them
};

// A heat map with all that the user has chosen for it. Screen, file and paper are drawn from this.
class HeatDrawing {
 public:
  static constexpr int kMostFontSize = 72;

  explicit HeatDrawing(std::shared_ptr<const HeatMap> map);
  const HeatMap& Map() const { return *map_; }

  // The font of the labels; the cells grow and shrink with it.
  int GetFontSize() const { return font_size_; }
  void SetFontSize(int points);
  TSize CellSize() const { return cell_size_; }
  TSize LabelSize() const { return label_size_; }  // width of the rows' labels, height of the columns'

  // By places, not by items. Each fills its rectangle.
  TColor CellColor(int row, int col) const;
  void DrawCell(TCanvas& canvas, const TRect& rect, int row, int col) const;
  void DrawRowLabel(TCanvas& canvas, const TRect& rect, int row) const;
  void DrawColumnLabel(TCanvas& canvas, const TRect& rect, int col) const;

  HeatAxis Rows, Columns;
  HeatScale Scale;

 private:
  void BeginLabel(TCanvas& canvas, const TRect& rect) const;

  std::shared_ptr<const HeatMap> map_;
  int font_size_ = 9;
  TSize cell_size_, label_size_;
};

// The swatches in a row, their values slanting above them.
TSize LegendSize();
void DrawLegend(TCanvas& canvas, const HeatScale& scale, TPoint corner, TColor text_color);

// The whole map with its legend below it. `trees` is the width of the one on the left and the
// height of the one above. The picture keeps a copy of the drawing.
DrawnPicture HeatMapPicture(const HeatDrawing& drawing, TSize trees);

}  // namespace quillbox::heat_map
