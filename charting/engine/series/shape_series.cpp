#include "charting/engine/series/shape_series.h"

#include "charting/engine/series/pointer.h"

namespace quillbox::chart {

CHART_TABLE(TChartShape, TChartSeries,
            PUBLISH_ENUM(Style, "chasRectangle", "chasCircle", "chasVertLine", "chasHorizLine", "chasTriangle",
                         "chasInvertTriangle", "chasLine", "chasDiamond", "chasCube", "chasCross", "chasDiagCross",
                         "chasStar", "chasPyramid", "chasInvertPyramid"),
            PUBLISH_ENUM(XYStyle, "xysPixels", "xysAxis", "xysAxisOrigin"), PUBLISH_PART(Text), PUBLISH_PART(Font),
            PUBLISH_ENUM(Alignment, "taLeftJustify", "taRightJustify", "taCenter"),
            PUBLISH_ENUM(VertAlign, "vaTop", "vaCenter", "vaBottom"), PUBLISH(RoundRectangle), PUBLISH(Transparent),
            PUBLISH_PART(Gradient), PUBLISH(X0), PUBLISH(Y0), PUBLISH(X1), PUBLISH(Y1))

namespace {

TSeriesPointerStyle SignOf(TChartShapeStyle style) {
  switch (style) {
    case TChartShapeStyle::Circle: return psCircle;
    case TChartShapeStyle::Triangle: return psTriangle;
    case TChartShapeStyle::InvertTriangle: return psDownTriangle;
    case TChartShapeStyle::Diamond: return psDiamond;
    case TChartShapeStyle::Cross: return psCross;
    case TChartShapeStyle::DiagCross: return psDiagCross;
    case TChartShapeStyle::Star: return psStar;
    default: return psRectangle;
  }
}

}  // namespace

TChartShape::TChartShape(TComponent* owner) : TChartSeries(owner) {
  AddXY(0, 0);
  AddXY(100, 100);
}

void TChartShape::SetCorner(TChartValueList& list, int index, double value) {
  while (GetCount() < 2) AddXY(0, 0);
  list.SetValue(index, value);
}

Extent TChartShape::ExtentOn(Direction direction) const {
  if (GetXYStyle() == TChartShapeXYStyle::Axis) return TChartSeries::ExtentOn(direction);
  Extent extent;
  if (GetXYStyle() == TChartShapeXYStyle::AxisOrigin) extent.Include(direction == Direction::X ? GetX0() : GetY0());
  return extent;
}

void TChartShape::DrawFigure(Stage& stage, Point from, Point to) const {
  constexpr double kCornerRadius = 12;
  const Rect rect = Rect::Between(from, to);
  const Point centre = rect.Centre();
  const double z = Layer().Middle();
  Material material = MaterialOf(0);
  material.fill = GetTransparent() ? Fill() : Gradient().Or(material.fill);
  const auto line = [&](Point a, Point b) { stage.Line(AtDepth(a, z), AtDepth(b, z), material.edge); };
  const TChartShapeStyle style = GetStyle();
  if (style == TChartShapeStyle::Line) return line(from, to);
  if (style == TChartShapeStyle::VertLine) return line({centre.x, rect.top}, {centre.x, rect.bottom});
  if (style == TChartShapeStyle::HorizLine) return line({rect.left, centre.y}, {rect.right, centre.y});
  if (style == TChartShapeStyle::Cube || style >= TChartShapeStyle::Pyramid) {
    // In a flat chart solids get a view of their own, within their rectangle.
    const double depth = stage.Is3D() ? 0 : std::min(rect.Width(), rect.Height()) / 3;
    const Point shift = Projection::OrthogonalShift(depth, TView3DOptions());
    const Rect front = rect.Without({0, -shift.y, shift.x, 0});
    const Projection own_view(front, depth, TView3DOptions());
    Stage own(stage.painter, stage.Is3D() ? stage.view : own_view);
    const Slab slab = stage.Is3D() ? Layer() : Slab{0, depth};
    if (style == TChartShapeStyle::Cube) return own.Box(front, slab, material);
    return DrawPyramid(own, front, slab, style == TChartShapeStyle::Pyramid, material);
  }
  const TSeriesPointerStyle sign = SignOf(style);
  const Rect seen = BoundsOf(stage.Project(rect.Corners(), z));
  if (sign == psRectangle && GetRoundRectangle())
    return stage.painter.RoundRectangle(seen, kCornerRadius, material.fill, material.edge);
  if (!stage.Is3D() || sign == psCross || sign == psDiagCross || sign == psStar)
    return DrawSign(stage.painter, sign, seen, material);
  stage.painter.Polygon(stage.Project(SignOutline(sign, rect), z), material.fill, material.edge);
}

void TChartShape::DrawText(Stage& stage, const Rect& rect) const {
  const TextStyle style = Font().ToStyle(stage.view.TextScale());
  const std::string text = Text().Joined();
  Rect room = BoundsOf(stage.Project(rect.Corners(), Layer().Middle())).Grown(-4);
  if (GetVertAlign() == TVertAlign::Top) room.bottom = room.top + style.Measure(text).height;
  if (GetVertAlign() == TVertAlign::Bottom) room.top = room.bottom - style.Measure(text).height;
  stage.painter.TextIn(style, text, room, GetAlignment());
}

void TChartShape::Draw(Stage& stage) const {
  if (GetCount() < 2 || !IsDrawn(0) || !IsDrawn(1)) return;
  const Point first(Bounded(GetX0()), Bounded(GetY0())), second(Bounded(GetX1()), Bounded(GetY1()));
  const TChartShapeXYStyle units = GetXYStyle();
  const Point from = units == TChartShapeXYStyle::Pixels ? first : PixelsOf(GetX0(), GetY0());
  const Point to = units == TChartShapeXYStyle::Pixels ? second
                   : units == TChartShapeXYStyle::Axis ? PixelsOf(GetX1(), GetY1())
                                                       : from + second;
  stage.Place(AtDepth(from, Layer().Middle()), 0, [this, &stage, from, to] {
    DrawFigure(stage, from, to);
    DrawText(stage, Rect::Between(from, to));
  });
}

void TChartShape::AddSampleValues(int count, RandomGenerator& random) {
  const int x = random.Next(60), y = random.Next(60);
  AddXY(x, y);
  AddXY(x + 50, y + 50);
}

}  // namespace quillbox::chart
