#include "analysis_windows/heat_map/heat_view.h"

#include <algorithm>

namespace quillbox::heat_map {
namespace {

constexpr TSize kTrees{88, 48};  // until the user moves the splitters

// Its grip would look like a part of the tree.
class BareSplitter : public TSplitter {
 public:
  using TSplitter::TSplitter;
  void Paint() override {}
};

// `first` and `last` are rows or columns of the grid, whose labels stand in those numbered 0.
std::vector<int> ItemsBetween(const HeatAxis& axis, int first, int last) {
  std::vector<int> items;
  for (int line = std::max(first, 1); line <= std::min(last, axis.Count()); ++line)
    items.push_back(axis.order[line - 1]);
  std::sort(items.begin(), items.end());
  return items;
}

}  // namespace

THeatGrid::THeatGrid(TComponent* owner, const HeatDrawing& drawing) : TCustomGrid(owner), drawing_(drawing) {
  DefaultDrawing = false;
  SetOptions(goRangeSelect | goThumbTracking);
  SetBorderStyle(bsNone);
  SetColor(clWhite);
  SetColCount(drawing.Columns.Count() + 1);
  SetRowCount(drawing.Rows.Count() + 1);
}

void THeatGrid::DrawCell(int col, int row, const TRect& rect, TGridDrawState state) {
  if (col > 0 && row > 0) {
    drawing_.DrawCell(Canvas(), rect, row - 1, col - 1);
  } else if (row > 0) {
    drawing_.DrawRowLabel(Canvas(), rect, row - 1);
  } else if (col > 0) {
    drawing_.DrawColumnLabel(Canvas(), rect, col - 1);
  } else {
    Canvas().Brush().SetColor(clWhite);
    Canvas().FillRect(rect);
  }
}

// The grid paints the cells that have come into the selection or left it; the frame moves further.
void THeatGrid::Paint() {
  TCustomGrid::Paint();
  if (std::exchange(framed_, GetSelection()) != GetSelection()) InvalidateOverlay();
}

// Two lines, of which one stands out from any colour; the outer one is doubled by the focus.
void THeatGrid::PaintOverlay(TCanvas& canvas) {
  const TGridRect cells = GetSelection();
  const TRect frame{ColLeft(cells.left), RowTop(cells.top), ColLeft(cells.right) + GetColWidth(cells.right),
                    RowTop(cells.bottom) + GetRowHeight(cells.bottom)};
  const SavedCanvas saved(canvas);
  canvas.IntersectClipRect({GetColWidth(0), GetRowHeight(0), ClientWidth(), ClientHeight()});
  canvas.Brush().SetColor(clHighlight);
  const int outer = Focused() ? 2 : 1;
  for (int line = 0; line < outer; ++line) canvas.FrameRect(frame.Inflated(-line, -line));
  canvas.Brush().SetColor(clWhite);
  canvas.FrameRect(frame.Inflated(-outer, -outer));
}

void THeatGrid::CMFocusChanged(TWinControl* now) {
  InvalidateOverlay();
  TCustomGrid::CMFocusChanged(now);
}

void THeatGrid::TopLeftChanged() {
  TCustomGrid::TopLeftChanged();
  if (OnTopLeftChanged) OnTopLeftChanged(this);
}

// The menu belongs to the cell under the mouse, unless that is one of the selection.
void THeatGrid::MouseDown(TMouseButton button, TShiftState shift, int x, int y) {
  const TGridCoord cell = MouseToCell(x, y);
  if (button == mbRight && cell.x > 0 && cell.y > 0 && !GetSelection().Contains(cell.x, cell.y))
    MoveColRow(cell.x, cell.y, true, false);
  TCustomGrid::MouseDown(button, shift, x, y);
}

THeatMapView::THeatMapView(TComponent* owner, const HeatDrawing& drawing) : TPanel(owner), drawing_(drawing) {
  control_style_ |= csGrows;
  SetColor(clWhite);
  SetBorderStyle(bsSingle);
  top_tree_ = AddTree(alTop, top_splitter_);
  top_tree_->SetHeight(kTrees.cy);
  top_tree_->OnPaint = [this](TObject*) { DrawTopTree(); };
  left_tree_ = AddTree(alLeft, left_splitter_);
  left_tree_->SetWidth(kTrees.cx);
  left_tree_->OnPaint = [this](TObject*) { DrawLeftTree(); };

  grid_ = Make<THeatGrid>(this, drawing);
  grid_->SetAlign(alClient);
  grid_->OnTopLeftChanged = [this](TObject*) {
    left_tree_->Invalidate();
    top_tree_->Invalidate();
  };
  grid_->OnResize = [this](TObject*) {
    ResizeGrid();
    grid_->OnTopLeftChanged(grid_);
  };
  DrawingChanged();
}

TPaintBox* THeatMapView::AddTree(TAlign side, TSplitter*& splitter) {
  auto* tree = Make<TPaintBox>(this);
  tree->SetAlign(side);
  splitter = Make<BareSplitter>(this);
  splitter->SetAlign(side);
  return tree;
}

void THeatMapView::DrawingChanged() {
  left_tree_->SetVisible(drawing_.Rows.clustered);
  left_splitter_->SetVisible(drawing_.Rows.clustered);
  top_tree_->SetVisible(drawing_.Columns.clustered);
  top_splitter_->SetVisible(drawing_.Columns.clustered);
  ResizeGrid();
  grid_->Invalidate();
  Invalidate();
}

// Long labels take the room that the cells leave, and never more than half of the view from them.
void THeatMapView::ResizeGrid() {
  const TSize cell = drawing_.CellSize(), labels = drawing_.LabelSize();
  const auto shown = [](int label, int view, int cells) {
    return std::min(label, std::max(view - cells, view / 2));
  };
  grid_->LockPainting();
  grid_->SetDefaultColWidth(cell.cx);
  grid_->SetDefaultRowHeight(cell.cy);
  grid_->SetColWidth(0, shown(labels.cx, grid_->ClientWidth(), drawing_.Columns.Count() * cell.cx));
  grid_->SetRowHeight(0, shown(labels.cy, grid_->ClientHeight(), drawing_.Rows.Count() * cell.cy));
  grid_->UnlockPainting();
}

void THeatMapView::DrawLeftTree() {
  const int step = drawing_.CellSize().cy, offset = grid_->GetTop() - left_tree_->GetTop();
  const TRect area{0, offset + grid_->GetRowHeight(0), left_tree_->GetWidth(), offset + grid_->ClientHeight()};
  DrawSideTree(left_tree_->Canvas(), drawing_.Rows.dendrogram, clustering::TreeSide::Left, area,
               area.top - (grid_->GetTopRow() - 1) * step + step / 2, step);
}

void THeatMapView::DrawTopTree() {
  const int step = drawing_.CellSize().cx, offset = grid_->GetLeft() - top_tree_->GetLeft();
  const TRect area{offset + grid_->GetColWidth(0), 0, offset + grid_->ClientWidth(), top_tree_->GetHeight()};
  DrawSideTree(top_tree_->Canvas(), drawing_.Columns.dendrogram, clustering::TreeSide::Top, area,
               area.left - (grid_->GetLeftCol() - 1) * step + step / 2, step);
}

DrawnPicture THeatMapView::Picture() const {
  return HeatMapPicture(drawing_, {left_tree_->GetWidth(), top_tree_->GetHeight()});
}

std::vector<int> THeatMapView::SelectedRows() const {
  return ItemsBetween(drawing_.Rows, grid_->GetSelection().top, grid_->GetSelection().bottom);
}

std::vector<int> THeatMapView::SelectedColumns() const {
  return ItemsBetween(drawing_.Columns, grid_->GetSelection().left, grid_->GetSelection().right);
}

}  // namespace quillbox::heat_map
