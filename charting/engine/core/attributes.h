#pragma once

#include "charting/engine/core/palette.h"
#include "charting/engine/core/published.h"
#include "charting/engine/drawing/paint.h"
#include "platform/base/lists.h"
#include "platform/ui/pictures.h"

// Pens, brushes, gradients and fonts of a chart. Every change repaints the chart that owns them.
namespace quillbox::chart {

inline constexpr bool kHidden = false;  // for the constructor of a pen

// A colour of clDefault is chosen by what is drawn: for an outline, a darker shade of its inside.
class TChartPen : public TPen {
  CHART_CLASS
  explicit TChartPen(ChangeSink* owner = nullptr, TColor color = clDefault, bool visible = true, int width = 1);
  void Assign(const TPersistent& source) override;  // one notification
  void Changed();
  CHART_VALUE(bool, Visible, true)
  CHART_VALUE(bool, SmallDots, false)

  Stroke ToStroke(TColor default_color = kAxisColor) const;
  Stroke Around(TColor inside) const;  // the outline of something in that colour
};

class TChartPicture : public TPicture {
 public:
  explicit TChartPicture(ChangeSink* owner);
};

class TChartStrings : public TStringList {
 public:
  explicit TChartStrings(ChangeSink* owner);
  std::string Joined() const;  // lines parted by CR
};

// Fills with the colour of the thing that it dresses, unless it has a colour of its own; hatches lie
// over that thing's colour. An image wins over the style.
class TChartBrush : public TBrush, public ChangeSink {
  CHART_CLASS
  explicit TChartBrush(ChangeSink* owner = nullptr, TBrushStyle style = bsSolid);
  void Assign(const TPersistent& source) override;
  void Changed() override;
  CHART_PART(TChartPicture, Image)

  Fill ToFill(TColor color, int transparency = 0) const;  // in percent
};

class TCustomPlotGradient : public TChartPart {
  CHART_CLASS
  using TChartPart::TChartPart;
  CHART_VALUE(bool, Visible, false)
  CHART_VALUE(TGradientDirection, Direction, gdTopBottom)
  CHART_VALUE(TColor, StartColor, clWhite)
  CHART_VALUE(TColor, MidColor, clNone)
  CHART_VALUE(TColor, EndColor, RGB(0xC9, 0xDB, 0xEC))
  void EnableMidColor();

  Fill ToFill() const;
  Fill Or(const Fill& plain) const { return GetVisible() ? ToFill() : plain; }
};

class TChartGradient : public TCustomPlotGradient {
  CHART_CLASS
  using TCustomPlotGradient::TCustomPlotGradient;
};

class TPlotShadow : public TChartPart {
  CHART_CLASS
  using TChartPart::TChartPart;
  CHART_RANGE(int, HorizSize, 0, -100, 100)
  CHART_RANGE(int, VertSize, 0, -100, 100)
  CHART_VALUE(TColor, Color, kFrameColor)
  bool IsVisible() const { return GetHorizSize() != 0 || GetVertSize() != 0; }
};

class TPlotFont : public TFont, public ChangeSink {
  CHART_CLASS
  explicit TPlotFont(ChangeSink* owner = nullptr, int height = -12, TFontStyles style = 0);
  void Assign(const TPersistent& source) override;  // from a plain font too
  void Changed() override;
  CHART_RANGE(int, InterCharSize, 0, -100, 100)
  CHART_PART(TChartPen, OutLine, kFrameColor, kHidden)
  CHART_PART(TPlotShadow, Shadow)

  TextStyle ToStyle(double scale = 1) const;
};

}  // namespace quillbox::chart
