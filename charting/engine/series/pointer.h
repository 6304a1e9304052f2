#pragma once

#include "charting/engine/core/attributes.h"
#include "charting/engine/drawing/stage.h"

namespace quillbox::chart {

enum TSeriesPointerStyle {
  psRectangle,
  psCircle,
  psTriangle,
  psDownTriangle,
  psCross,
  psDiagCross,
  psStar,
  psDiamond,
  psSmallDot
};

// The sign at a point. Its sizes reach from its centre to its edge.
class TSeriesPointer : public TChartPart {
  CHART_CLASS
  explicit TSeriesPointer(ChangeSink* owner, bool visible = true, TSeriesPointerStyle style = psCircle,
                          int size = 4);
  CHART_VALUE(bool, Visible, true)
  CHART_VALUE(TSeriesPointerStyle, Style, psCircle)
  CHART_RANGE(int, HorizSize, 4, 1, 1000)
  CHART_RANGE(int, VertSize, 4, 1, 1000)
  CHART_VALUE(bool, Draw3D, true)  // squares and triangles become cubes and pyramids
  CHART_VALUE(bool, Dark3D, true)
  CHART_VALUE(bool, InflateMargins, true)
  CHART_PART(TChartPen, Pen)
  CHART_PART(TChartBrush, Brush)
  bool AllowChangeSize = true;  // false where the size comes from the data

  Size HalfSize() const { return {GetHorizSize(), GetVertSize()}; }
  double Clearance() const { return GetVisible() ? std::max(GetHorizSize(), GetVertSize()) : 0; }
  Insets Room() const;
  Material MaterialIn(TColor color) const;
  // A half depth of 0 makes a solid as deep as it is wide.
  void Draw(Stage& stage, Point3 centre, TColor color, Size half, double half_depth = 0) const;
  void DrawFlat(Painter& painter, Point centre, TColor color, Size half, TSeriesPointerStyle style) const;
  void DrawSymbol(Painter& painter, const Rect& rect, TColor color) const;  // in a legend
};

// The outline of a style that has one, and the strokes of the others.
std::vector<Point> SignOutline(TSeriesPointerStyle style, const Rect& rect);
void DrawSign(Painter& painter, TSeriesPointerStyle style, const Rect& rect, const Material& material);
void DrawPyramid(Stage& stage, const Rect& front, Slab slab, bool point_up, const Material& material);

}  // namespace quillbox::chart
