#pragma once

#include "charting/engine/core/shape.h"

namespace quillbox::chart {

class TChartSeries;
class TCustomAxisPanel;

enum class TLegendStyle { Auto, Series, Values, LastValues };
enum class TLegendTextStyle {
  Plain,
  LeftValue,
  RightValue,
  LeftPercent,
  RightPercent,
  XValue,
  Value,
  Percent,
  XAndValue,
  XAndPercent
};
enum class TLegendAlignment { Left, Right, Top, Bottom };
enum class TLegendSymbolUnits { Percent, Pixels };
enum class TLegendSymbolPosition { Left, Right };

class TLegendSymbol : public TChartPart {
  CHART_CLASS
  using TChartPart::TChartPart;
  CHART_RANGE(int, Width, 25, 0, 100)  // in percent: of four times the height of a line
  CHART_VALUE(TLegendSymbolUnits, WidthUnits, TLegendSymbolUnits::Percent)
  CHART_VALUE(TLegendSymbolPosition, Position, TLegendSymbolPosition::Left)
  CHART_VALUE(bool, Continuous, false)
};

class TChartLegend : public TPlotCustomShape {
  CHART_CLASS
  explicit TChartLegend(ChangeSink* owner);
  CHART_VALUE(bool, Inverted, false)
  CHART_VALUE(TLegendStyle, LegendStyle, TLegendStyle::Auto)
  CHART_VALUE(TLegendTextStyle, TextStyle, TLegendTextStyle::Plain)
  CHART_VALUE(bool, CheckBoxes, false)
  CHART_RANGE(int, VertSpacing, 0, -10, 100)
  CHART_VALUE(bool, FontSeriesColor, false)
  CHART_PART(TChartPen, DividingLines, kFrameColor, kHidden)
  CHART_VALUE(TLegendAlignment, Alignment, TLegendAlignment::Right)
  CHART_VALUE(bool, ResizeChart, true)
  CHART_RANGE(int, TopPos, 0, -100, 100)  // percent along its side: from the top, or from the middle
  CHART_RANGE(int, HorizMargin, 0, -1000, 1000)
  CHART_RANGE(int, VertMargin, 0, -1000, 1000)
  CHART_VALUE(bool, CurrentPage, true)
  CHART_PART(TLegendSymbol, Symbol)
  bool IsVerticalLayout() const { return GetAlignment() <= TLegendAlignment::Right; }

  std::string ValueText(const TChartSeries& series, int index) const;  // as TextStyle says
  // Takes its place in `room` and returns what is left. What does not fit is counted in a last line.
  Rect LayOut(const TCustomAxisPanel& chart, const Rect& room);
  void Draw(Painter& painter) const;
  const Rect& Bounds() const { return rect_; }
  double MissingHeight() const { return missing_height_; }  // of the room, for all items
  TChartSeries* CheckBoxAt(Point p) const;

  struct Item {
    TChartSeries* series = nullptr;  // null: the line that counts the rest
    int index = -1;                  // of a point; -1: the series itself
    TColor color = clNone;
    std::string text;
    Rect cell;
  };
  const std::vector<Item>& Items() const { return items_; }

 private:
  void Gather(const TCustomAxisPanel& chart);
  void GatherValues(TChartSeries& series);
  void KeepFirst(size_t count);
  Size Arrange(const TextStyle& style, Size most);
  double SymbolWidth(const TextStyle& style) const;
  bool HasCheckBox(const Item& item) const { return GetCheckBoxes() && item.series && item.index < 0; }
  void DrawItem(Painter& painter, const TextStyle& style, const Item& item) const;
  std::vector<Item> items_;
  size_t left_out_ = 0;
  double missing_height_ = 0;
  Rect rect_;
};

}  // namespace quillbox::chart
