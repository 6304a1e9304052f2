#include "charting/engine/series/pointer.h"

namespace quillbox::chart {

CHART_TABLE(TSeriesPointer, TPersistent, PUBLISH(Visible),
            PUBLISH_ENUM(Style, "psRectangle", "psCircle", "psTriangle", "psDownTriangle", "psCross", "psDiagCross",
                         "psStar", "psDiamond", "psSmallDot"),
            PUBLISH(HorizSize), PUBLISH(VertSize), PUBLISH(Draw3D), PUBLISH(Dark3D), PUBLISH(InflateMargins),
            PUBLISH_PART(Pen), PUBLISH_PART(Brush))

TSeriesPointer::TSeriesPointer(ChangeSink* owner, bool visible, TSeriesPointerStyle style, int size)
    : TChartPart(owner) {
  SetVisible(visible);
  SetStyle(style);
  SetHorizSize(size);
  SetVertSize(size);
}

Insets TSeriesPointer::Room() const {
  if (!GetVisible() || !GetInflateMargins()) return {};
  const double across = GetHorizSize() + 1, down = GetVertSize() + 1;
  return {across, down, across, down};
}

Material TSeriesPointer::MaterialIn(TColor color) const {
  const Fill fill = Brush().ToFill(color);
  return {fill, Pen().Around(fill.Visible() ? fill.color : color), GetDark3D()};
}

std::vector<Point> SignOutline(TSeriesPointerStyle style, const Rect& r) {
  const Point c = r.Centre();
  switch (style) {
    case psTriangle: return {{r.left, r.bottom}, {c.x, r.top}, {r.right, r.bottom}};
    case psDownTriangle: return {{r.left, r.top}, {r.right, r.top}, {c.x, r.bottom}};
    case psDiamond: return {{r.left, c.y}, {c.x, r.top}, {r.right, c.y}, {c.x, r.bottom}};
    case psCircle: return ArcPoints(c, {r.Width() / 2, r.Height() / 2}, 0, 360);
    default: return r.Corners();
  }
}

void DrawSign(Painter& painter, TSeriesPointerStyle style, const Rect& r, const Material& material) {
  const Point c = r.Centre();
  const Stroke stroke = material.edge.Visible() ? material.edge : Stroke{material.fill.color};
  switch (style) {
    case psRectangle: return painter.Rectangle(r, material.fill, material.edge);
    case psCircle: return painter.Ellipse(r, material.fill, material.edge);
    case psSmallDot:
      return painter.Rectangle(Rect::Around(c, {2, 2}), material.fill.Visible() ? material.fill : stroke.color, {});
    case psCross:
    case psDiagCross:
    case psStar: break;
    default: return painter.Polygon(SignOutline(style, r), material.fill, material.edge);
  }
  if (style != psDiagCross) {
    painter.Line({r.left, c.y}, {r.right, c.y}, stroke);
    painter.Line({c.x, r.top}, {c.x, r.bottom}, stroke);
  }
  if (style != psCross) {
    painter.Line({r.left, r.top}, {r.right, r.bottom}, stroke);
    painter.Line({r.left, r.bottom}, {r.right, r.top}, stroke);
  }
}

void DrawPyramid(Stage& stage, const Rect& front, Slab slab, bool point_up, const Material& material) {
  const double foot = point_up ? front.bottom : front.top;
  const Point3 tip{front.Centre().x, point_up ? front.top : front.bottom, slab.Middle()};
  const Point3 base[] = {{front.left, foot, slab.front},
                         {front.right, foot, slab.front},
                         {front.right, foot, slab.back},
                         {front.left, foot, slab.back}};
  const Point3 top[] = {tip, tip, tip, tip};
  stage.Frustum(base, top, material, false);
}

void TSeriesPointer::Draw(Stage& stage, Point3 centre, TColor color, Size half, double half_depth) const {
  const TSeriesPointerStyle style = GetStyle();
  const bool solid =
      stage.Is3D() && GetDraw3D() && (style == psRectangle || style == psTriangle || style == psDownTriangle);
  if (!solid) return DrawFlat(stage.painter, stage.Project(centre), color, half, style);
  const Rect front = Rect::Around(centre.Flat(), {2 * half.width, 2 * half.height});
  const double reach = half_depth > 0 ? half_depth : half.width;
  const Slab slab{centre.z - reach, centre.z + reach};
  if (style == psRectangle)
    stage.Box(front, slab, MaterialIn(color));
  else
    DrawPyramid(stage, front, slab, style == psTriangle, MaterialIn(color));
}

void TSeriesPointer::DrawFlat(Painter& painter, Point centre, TColor color, Size half,
                              TSeriesPointerStyle style) const {
  const Point whole(std::round(centre.x), std::round(centre.y));  // all signs of a series look alike
  DrawSign(painter, style, Rect::Around(whole, {2 * half.width, 2 * half.height}), MaterialIn(color));
}

void TSeriesPointer::DrawSymbol(Painter& painter, const Rect& rect, TColor color) const {
  const double most = std::floor(std::min(rect.Width(), rect.Height()) / 2);
  DrawFlat(painter, rect.Centre(), color, {std::min(HalfSize().width, most), std::min(HalfSize().height, most)},
           GetStyle());
}

}  // namespace quillbox::chart
