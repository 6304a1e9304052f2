#pragma once

#include "analysis_windows/heat_map/heat_drawing.h"
#include "platform/ui/grids.h"

namespace quillbox::heat_map {

// The cells under their fixed labels. A frame shows the selection, so that no colour is falsified.
class THeatGrid : public TCustomGrid {
 public:
  THeatGrid(TComponent* owner, const HeatDrawing& drawing);
  TNotifyEvent OnTopLeftChanged;

 protected:
  void DrawCell(int col, int row, const TRect& rect, TGridDrawState state) override;
  void Paint() override;
  void PaintOverlay(TCanvas& canvas) override;
  void CMFocusChanged(TWinControl* now) override;
  void TopLeftChanged() override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;

 private:
  const HeatDrawing& drawing_;
  TGridRect framed_;
};

// The grid with a tree on its left and one above it, which scroll with it. The drawing must outlive it.
class THeatMapView : public TPanel {
 public:
  THeatMapView(TComponent* owner, const HeatDrawing& drawing);
  THeatGrid& HeatGrid() const { return *grid_; }

  void DrawingChanged();  // in any way
  DrawnPicture Picture() const;

  // The items of the selected cells, in ascending order.
  std::vector<int> SelectedRows() const;
  std::vector<int> SelectedColumns() const;

 private:
  TPaintBox* AddTree(TAlign side, TSplitter*& splitter);
  void ResizeGrid();
  void DrawLeftTree();
  void DrawTopTree();

  const HeatDrawing& drawing_;
  TPaintBox *left_tree_, *top_tree_;
  TSplitter *left_splitter_, *top_splitter_;
  THeatGrid* grid_;
};

}  // namespace quillbox::heat_map
