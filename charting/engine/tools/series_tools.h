#pragma once

#include "charting/engine/tools/tool.h"

// Tools that follow the points of a series, or of all series when they have none.
namespace quillbox {
class TTimer;
}

namespace quillbox::chart {

enum class TCursorToolStyle { Horizontal, Vertical, Both };

// Hair lines that are dragged, or follow the pointer. At first they cross in the middle.
class TCursorTool : public TPlotCustomToolSeries {
  CHART_CLASS
  using TPlotCustomToolSeries::TPlotCustomToolSeries;
  CHART_VALUE(TCursorToolStyle, Style, TCursorToolStyle::Both)
  CHART_VALUE(bool, Snap, false)  // to the nearest point of its series
  CHART_VALUE(bool, FollowMouse, false)
  CHART_VALUE(double, XValue, std::numeric_limits<double>::quiet_NaN())
  CHART_VALUE(double, YValue, std::numeric_limits<double>::quiet_NaN())
  TNotifyEvent OnChange;
  void DrawOver(Stage& stage) override;
  bool Mouse(const ToolMouseEvent& event) override;
  TCursor CursorAt(Point p) override;

 private:
  struct Grip {
    bool upright = false, level = false;
  };
  Point Crossing() const;
  Grip GripAt(Point p) const;
  Grip held_;
};

// Lines that the user draws; they keep their values when the chart is zoomed.
class TDrawLineTool : public TPlotCustomToolSeries {
  CHART_CLASS
  using TPlotCustomToolSeries::TPlotCustomToolSeries;
  CHART_VALUE(TMouseButton, Button, mbLeft)
  CHART_VALUE(bool, EnableDraw, true)
  CHART_VALUE(bool, EnableSelect, true)  // a line is then moved, whole or by an end
  struct Line {
    Point from, to;  // values
  };
  const std::vector<Line>& Lines() const { return lines_; }
  void AddLine(const Line& line);
  int GetSelected() const { return selected_; }
  void DefineProperties(TFiler& filer) override;
  void DrawOver(Stage& stage) override;
  void DrawOverlay(Stage& stage) override;
  bool Mouse(const ToolMouseEvent& event) override;
  TCursor CursorAt(Point p) override;

 private:
  Point PixelsOf(Point values) const;
  Point ValuesOf(Point pixels) const;
  int LineAt(Point p) const;
  bool Press(Point p);
  std::vector<Line> lines_;
  int selected_ = -1;
  bool moving_from_ = false, moving_to_ = false;
  Point last_;
};

// A picture behind the points, as wide and high as they reach.
class TChartImageTool : public TPlotCustomToolSeries {
  CHART_CLASS
  using TPlotCustomToolSeries::TPlotCustomToolSeries;
  CHART_PART(TChartPicture, Picture)
  void DrawBehind(Stage& stage) override;
};

enum class TNearestToolStyle { None, Circle, Rectangle, Diamond };

class TNearestTool : public TPlotCustomToolSeries {
  CHART_CLASS
  explicit TNearestTool(TComponent* owner);
  CHART_VALUE(bool, DrawLine, true)
  CHART_VALUE(TNearestToolStyle, Style, TNearestToolStyle::Circle)
  CHART_RANGE(int, Size, 12, 0, 200)
  void DrawOverlay(Stage& stage) override;
  bool Mouse(const ToolMouseEvent& event) override;

 private:
  std::optional<Point> pointer_;
};

enum class TMarkToolMouseAction { Move, Click };

class TMarksTipTool : public TPlotCustomToolSeries {
  CHART_CLASS
  explicit TMarksTipTool(TComponent* owner);
  CHART_VALUE(TSeriesMarksStyle, Style, TSeriesMarksStyle::LabelValue)
  CHART_VALUE(TMarkToolMouseAction, MouseAction, TMarkToolMouseAction::Move)
  CHART_RANGE(int, MouseDelay, 500, 0, 30'000)  // milliseconds
  std::string ShownTip() const { return shown_ ? tip_ : std::string(); }
  void DrawOverlay(Stage& stage) override;
  bool Mouse(const ToolMouseEvent& event) override;

 private:
  std::string TipAt(Point p) const;
  void Show(bool shown);
  TTimer* timer_;
  std::string tip_;
  Point at_;
  bool shown_ = false;
};

class TDragMarksTool : public TPlotCustomToolSeries {
  CHART_CLASS
  using TPlotCustomToolSeries::TPlotCustomToolSeries;
  bool Mouse(const ToolMouseEvent& event) override;
  TCursor CursorAt(Point p) override;

 private:
  Stage::Hit MarkAt(Point p) const;
  TRef<TChartSeries> dragged_;
  int index_ = -1;
  TPoint last_;
};

}  // namespace quillbox::chart
