#include "charting/engine/core/shape.h"

namespace quillbox::chart {

CHART_TABLE(TPlotCustomShape, TPersistent, PUBLISH(Visible), PUBLISH(Color), PUBLISH(Transparent),
            PUBLISH_PART(Frame), PUBLISH_PART(Brush), PUBLISH_PART(Gradient), PUBLISH_PART(Font),
            PUBLISH(ShadowSize), PUBLISH(ShadowColor), PUBLISH_ENUM(Bevel, "bvNone", "bvLowered", "bvRaised"),
            PUBLISH(BevelWidth), PUBLISH_ENUM(ShapeStyle, "fosRectangle", "fosRoundRectangle"),
            PUBLISH(CustomPosition), PUBLISH(Left), PUBLISH(Top))

void TPlotCustomShape::SetLeft(int left) {
  if (left == position_.x) return;
  position_.x = std::clamp(left, -kFarthestPixel, kFarthestPixel);
  Changed();
}

void TPlotCustomShape::SetTop(int top) {
  if (top == position_.y) return;
  position_.y = std::clamp(top, -kFarthestPixel, kFarthestPixel);
  Changed();
}

Size TPlotCustomShape::Padding() const {
  if (GetTransparent()) return {1, 0};
  const int bevel = GetBevel() == bvNone ? 0 : GetBevelWidth();
  return {4 + bevel, 2 + bevel};
}

Size TPlotCustomShape::SizeAround(Size text) const {
  const Size padding = Padding();
  return {text.width + 2 * padding.width, text.height + 2 * padding.height};
}

Rect TPlotCustomShape::Place(const Rect& automatic) {
  if (!GetCustomPosition()) position_ = ToPixel({automatic.left, automatic.top});
  return Rect::At({position_.x, position_.y}, automatic.GetSize());
}

void TPlotCustomShape::DrawFrame(Painter& painter, const Rect& rect) const {
  constexpr double kCornerRadius = 6;
  if (GetTransparent()) return;
  const double radius = GetShapeStyle() == TShapeStyle::RoundRectangle ? kCornerRadius : 0;
  if (const int size = GetShadowSize(); size != 0)
    painter.RoundRectangle(rect.Moved({size, size}), radius, GetShadowColor(), {});
  painter.RoundRectangle(rect, radius, Gradient().Or(Brush().ToFill(GetColor())), Frame().ToStroke(kFrameColor));
  DrawBevel(painter, rect, GetBevel(), GetBevelWidth());
}

void TPlotCustomShape::DrawWithText(Painter& painter, const Rect& rect, std::string_view text,
                                    TAlignment alignment) const {
  DrawFrame(painter, rect);
  painter.TextIn(Font().ToStyle(), text, rect.Grown(-Padding().width, 0), alignment);
}

Rect DrawBevel(Painter& painter, const Rect& rect, TPanelBevel bevel, int width) {
  if (bevel == bvNone || width <= 0) return rect;
  const Rect in = rect.Grown(-std::min<double>(width, std::min(rect.Width(), rect.Height()) / 2));
  const Point upper[] = {{rect.left, rect.bottom}, {rect.left, rect.top}, {rect.right, rect.top},
                         {in.right, in.top},       {in.left, in.top},     {in.left, in.bottom}};
  const Point lower[] = {{rect.left, rect.bottom}, {rect.right, rect.bottom}, {rect.right, rect.top},
                         {in.right, in.top},       {in.right, in.bottom},     {in.left, in.bottom}};
  painter.Polygon(upper, bevel == bvRaised ? clWhite : clGray, {});
  painter.Polygon(lower, bevel == bvRaised ? clGray : clWhite, {});
  return in;
}

}  // namespace quillbox::chart
