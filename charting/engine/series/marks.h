#pragma once

#include <optional>

#include "charting/engine/core/shape.h"

namespace quillbox::chart {

enum class TSeriesMarksStyle {
  Value,
  Percent,
  Label,
  LabelPercent,
  LabelValue,
  Legend,
  PercentTotal,
  LabelPercentTotal,
  XValue,
  XY
};
#define CHART_MARK_STYLE_NAMES                                                                              \
  "smsValue", "smsPercent", "smsLabel", "smsLabelPercent", "smsLabelValue", "smsLegend", "smsPercentTotal", \
      "smsLabelPercentTotal", "smsXValue", "smsXY"

// Where a mark was drawn last, or where the user has put it.
struct TSeriesMarkPosition {
  TPoint arrow_from;
  bool keep_arrow_start = false;  // a custom mark then moves along with its point
  TPoint arrow_to;
  bool custom = false;
  int height = 0;
  TPoint left_top;
  int width = 0;
  Rect Bounds() const { return Rect::At({left_top.x, left_top.y}, {width, height}); }
};

class TSeriesMarksPositions {
 public:
  int GetCount() const { return static_cast<int>(positions_.size()); }
  const TSeriesMarkPosition* GetPosition(int index) const;  // null past the end and where none is set
  void SetPosition(int index, const TSeriesMarkPosition& position);
  bool HasCustomPositions() const;
  void Clear() { positions_.clear(); }
  void ForgetAutomatic();

 private:
  friend class TChartSeries;
  std::vector<std::optional<TSeriesMarkPosition>> positions_;
};

class TSeriesMarks : public TPlotCustomShape {
  CHART_CLASS
  explicit TSeriesMarks(ChangeSink* owner);
  CHART_VALUE(TSeriesMarksStyle, Style, TSeriesMarksStyle::Label)  // a point without a label shows its value
  CHART_RANGE(int, ArrowLength, 6, -1000, 1000)
  CHART_PART(TChartPen, Arrow, kAxisColor)
  CHART_RANGE(int, Angle, 0, 0, 360)
  CHART_VALUE(bool, Clip, false)
  CHART_RANGE(int, DrawEvery, 1, 1, 5000)
  CHART_VALUE(bool, MultiLine, false)
  CHART_VALUE(bool, SkipCrowded, false)  // a mark without a free place beside its point is left out
  CHART_VALUE(bool, ComeFirst, false)    // such marks of other series are left out before these
  TColor GetBackColor() const { return GetColor(); }
  void SetBackColor(TColor color) { SetColor(color); }

  TSeriesMarksPositions& Positions() { return positions_; }
  const TSeriesMarksPositions& Positions() const { return positions_; }
  void ResetPositions();
  int Clicked(Point p) const;  // the index of the mark that was drawn there, or -1

 private:
  TSeriesMarksPositions positions_;
};

}  // namespace quillbox::chart
