#pragma once

#include "charting/engine/core/attributes.h"
#include "charting/engine/drawing/painter.h"

namespace quillbox::chart {

enum TPanelBevel { bvNone, bvLowered, bvRaised };
enum class TShapeStyle { Rectangle, RoundRectangle };

inline constexpr int kFarthestPixel = 100'000;  // of a place or size that the user gives

// A framed text: the common part of titles, legend, marks and annotations.
class TPlotCustomShape : public TChartPart {
  CHART_CLASS
  using TChartPart::TChartPart;
  CHART_VALUE(bool, Visible, true)
  CHART_VALUE(TColor, Color, clWhite)
  CHART_VALUE(bool, Transparent, false)  // neither ground nor frame
  CHART_PART(TChartPen, Frame, kFrameColor)
  CHART_PART(TChartBrush, Brush)
  CHART_PART(TChartGradient, Gradient)
  CHART_PART(TPlotFont, Font)
  CHART_RANGE(int, ShadowSize, 0, -100, 100)
  CHART_VALUE(TColor, ShadowColor, kFrameColor)
  CHART_VALUE(TPanelBevel, Bevel, bvNone)
  CHART_RANGE(int, BevelWidth, 2, 1, 100)
  CHART_VALUE(TShapeStyle, ShapeStyle, TShapeStyle::Rectangle)
  // Left and Top count with CustomPosition only; without it they follow the automatic place.
  CHART_VALUE(bool, CustomPosition, false)
  int GetLeft() const { return position_.x; }
  int GetTop() const { return position_.y; }
  void SetLeft(int left);
  void SetTop(int top);

  Size Padding() const;  // between the frame and the text, on each side
  Size SizeAround(Size text) const;
  // The custom place, or else the automatic one that is given.
  Rect Place(const Rect& automatic);
  void DrawFrame(Painter& painter, const Rect& rect) const;
  void DrawWithText(Painter& painter, const Rect& rect, std::string_view text,
                    TAlignment alignment = taCenter) const;

 private:
  TPoint position_;
};

// Draws the bevel inside `rect` and returns what is left.
Rect DrawBevel(Painter& painter, const Rect& rect, TPanelBevel bevel, int width);

}  // namespace quillbox::chart
