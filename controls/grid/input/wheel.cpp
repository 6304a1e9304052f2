#include <algorithm>
#include <cstdlib>

#include "controls/grid/parts.h"
#include "controls/grid/update_lock.h"

namespace quillbox {

namespace {
constexpr int kMostZoom = 10, kSmallestFont = 3;  // points
constexpr int kPanPeriod = 40;                    // the current cell walks; faster than this nobody can follow
constexpr int kPanStill = 5;                      // pixels around the origin without movement
}  // namespace

void GridWheel::Wheel(TWheelMessage& m) {
  if (panning_ || m.delta == 0) {
    m.handled = panning_;
    return;
  }
  const bool zooms = m.shift.ctrl && grid_.IntelliZoom;
  if (!zooms && (!grid_.EnableWheel || grid_.MouseActions.DisjunctRowSelect || m.shift.shift)) {
    grid_.TBaseGrid::WMMouseWheel(m);
    return;
  }
  m.handled = true;
  rest_ += m.delta;  // fine wheels send parts of a notch
  const int step = -(rest_ / 120) * SystemMetrics::wheel_lines;
  rest_ %= 120;
  if (step == 0) return;
  if (zooms) {
    Zoom(step);
  } else {
    if (grid_.FixedRowAlways && grid_.GetRowCount() == 1) return;
    const int first = grid_.GetFixedRows(), last = grid_.GetRowCount() - grid_.FixedFooters - 1;
    if (last < first) return;
    const int col = std::clamp(grid_.GetCol(), std::min(grid_.GetFixedCols(), grid_.GetColCount() - 1),
                               grid_.GetColCount() - 1);
    const int row = std::clamp(grid_.GetRow() + step, first, last);
    if (row != grid_.GetRow()) grid_.MoveColRow(col, row, true, true);
  }
}

void GridWheel::Zoom(int step) {
  if (std::abs(zoom_ + step) > kMostZoom || (step < 0 && grid_.Font().GetSize() + zoom_ + step < kSmallestFont))
    return;
  zoom_ += step;
  const UpdateLock lock(grid_);
  for (int col = 0; col < grid_.GetColCount(); ++col) {
    if (grid_.GetColWidth(col) + step > 0) grid_.SetColWidth(col, grid_.GetColWidth(col) + step);
  }
  grid_.RowSizes().ChangeAll(step);
}

// ---- Panning: the current cell walks towards the pointer ----

bool GridWheel::StartPan(TPoint p) {
  if (panning_) {
    StopPan();
    return true;
  }
  if (grid_.IntelliPan == ipNone || grid_.GetRowCount() <= grid_.GetFixedRows()) return false;
  panning_ = true;
  pan_origin_ = p;
  grid_.SetMouseCapture(true);
  grid_.SetTimer(kPanTimer, kPanPeriod);
  grid_.InvalidateOverlay();
  return true;
}

void GridWheel::StopPan() {
  panning_ = false;
  grid_.KillTimer(kPanTimer);
  grid_.SetMouseCapture(false);
  grid_.InvalidateOverlay();
}

TPoint GridWheel::PanDirection(TPoint pointer) const {
  const auto direction = [](int distance) { return distance < -kPanStill ? -1 : distance > kPanStill ? 1 : 0; };
  return {grid_.IntelliPan == ipVertical ? 0 : direction(pointer.x - pan_origin_.x),
          grid_.IntelliPan == ipHorizontal ? 0 : direction(pointer.y - pan_origin_.y)};
}

void GridWheel::PanStep(TPoint pointer) {
  if (!panning_) return;
  const TPoint direction = PanDirection(pointer);
  const int last_col = grid_.GetColCount() - grid_.FixedRightCols - 1;
  const int last_row = grid_.GetRowCount() - grid_.FixedFooters - 1;
  if (last_row < grid_.GetFixedRows() || last_col < grid_.GetFixedCols()) return;
  const int col = std::clamp(grid_.GetCol() + direction.x, grid_.GetFixedCols(), last_col);
  const int row = std::clamp(grid_.GetRow() + direction.y, grid_.GetFixedRows(), last_row);
  if (col != grid_.GetCol() || row != grid_.GetRow()) grid_.MoveColRow(col, row, true, true);
}

void GridWheel::PaintOverlay(TCanvas& canvas) {
  if (!panning_) return;
  const TPoint o = pan_origin_;
  canvas.Pen().SetColor(clBtnShadow);
  canvas.Brush().SetColor(clWindow);
  canvas.Ellipse({o.x - 12, o.y - 12, o.x + 13, o.y + 13});
  canvas.Brush().SetColor(clWindowText);
  canvas.Ellipse({o.x - 2, o.y - 2, o.x + 3, o.y + 3});
  const auto arrow = [&](int dx, int dy) {
    const TPoint tip{o.x + dx * 9, o.y + dy * 9};
    const TPoint points[] = {tip,
                             {tip.x - dx * 4 - dy * 4, tip.y - dy * 4 - dx * 4},
                             {tip.x - dx * 4 + dy * 4, tip.y - dy * 4 + dx * 4}};
    canvas.Polygon(points);
  };
  if (grid_.IntelliPan != ipHorizontal) {
    arrow(0, -1);
    arrow(0, 1);
  }
  if (grid_.IntelliPan != ipVertical) {
    arrow(-1, 0);
    arrow(1, 0);
  }
}

}  // namespace quillbox
