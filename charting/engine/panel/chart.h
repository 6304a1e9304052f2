#pragma once

#include "charting/engine/panel/axis_panel.h"
#include "charting/engine/panel/legend.h"
#include "charting/engine/panel/title.h"
#include "charting/engine/panel/wall.h"
#include "charting/engine/tools/tool.h"

namespace quillbox::chart {

enum class TPanningMode { None, Horizontal, Vertical, Both };

// The whole chart: a plot with titles, legend, walls and tools, that the mouse zooms and scrolls.
class TCustomChart : public TCustomAxisPanel {
  CHART_CLASS
  explicit TCustomChart(TComponent* owner);
  ~TCustomChart() override;

  CHART_PART(TChartTitle, Title, -15, fsBold)
  CHART_PART(TChartTitle, SubTitle, -12, 0)
  CHART_PART(TChartTitle, SubFoot, -11, 0)
  CHART_PART(TChartTitle, Foot, -11, fsItalic)
  CHART_PART(TChartLegend, Legend)
  CHART_PART(TChartWall, LeftWall, TChartWall::Side::Left)
  CHART_PART(TChartWall, RightWall, TChartWall::Side::Right)
  CHART_PART(TChartWall, BottomWall, TChartWall::Side::Bottom)
  CHART_PART(TChartWall, BackWall, TChartWall::Side::Back)
  CHART_PART(TChartTools, Tools)
  // The ground of the plot; SetColor gives that of the panel around it.
  TColor GetBackColor() const { return BackWall().GetColor(); }
  void SetBackColor(TColor color) { BackWall().SetColor(color); }

  void RemoveAllSeries();  // without freeing them
  TChartSeries* GetFirstActiveSeries() const;
  std::string GetAxisDisplayName(const TChartAxis& axis);
  std::string LegendText(const TChartSeries& series, int index) const override;
  void ForgetAxis(TChartAxis& axis) override;

  // ---- Zoom and scrolling fix the axes' bounds; in a turned 3-D view they magnify and move the
  // picture. The zoom button drags a frame; dragged up and to the left it undoes the zoom. ----
  void ZoomToRect(const TRect& rect);  // may be larger than the plot
  void ScrollBy(int dx, int dy);
  void UndoZoom();  // to what was before the first zoom or scroll, "automatic" included
  bool IsZoomed() const { return before_zoom_.has_value(); }
  void ForgetZoom() { before_zoom_.reset(); }
  CHART_VALUE(TPanningMode, AllowPanning, TPanningMode::Both)
  CHART_VALUE(TMouseButton, ScrollMouseButton, mbRight)
  bool CancelMouse = false;  // set in a mouse event: the chart itself does nothing with that action
  TNotifyEvent OnZoom, OnUndoZoom, OnScroll;
  TEvent<TChartSeries*, int, TMouseButton, TShiftState, int, int> OnClickSeries;  // series, point, ..., x, y

  TCursor CursorAt(TPoint p) override;
  void PaintOverlay(TCanvas& canvas) override;
  void WMRButtonUp(TMouseMessage& m) override;
  void CMMouseLeave() override;

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
  void BeforeDestruction() override;
  Rect LayOutSurroundings(const Rect& room) override;
  double WallThickness(const TChartAxis& axis) const override;
  void DrawBehindGrid(Stage& stage) override;
  void DrawBehindSeries(Stage& stage) override;
  void DrawOverSeries(Stage& stage) override;
  void DrawSurroundings(Stage& stage) override;
  Rect LegendBounds() const override { return Legend().Bounds(); }
  void SeriesRemoved(TChartSeries& series) override;
  Size MissingRoom() const override;

 private:
  struct ViewState {
    std::vector<std::pair<TChartAxis*, std::pair<TChartAxis::Bound, TChartAxis::Bound>>> ranges;
    std::optional<std::array<int, 3>> magnification;  // zoom and both offsets
  };
  struct Drag {
    enum class Kind { Zoom, Scroll } kind;
    TMouseButton button;
    TPoint from, to;
    bool moved = false;
  };
  void RememberView();
  void ZoomOnce(const Rect& rect);
  void DrawWalls(Stage& stage, bool those_in_front);
  bool TellTools(const ToolMouseEvent& event);
  Rect ZoomFrame(const Drag& drag);
  void EndZoomDrag(const Drag& drag);

  std::optional<ViewState> before_zoom_;
  std::optional<Drag> drag_;
};

class TChart : public TCustomChart {
  CHART_CLASS
  using TCustomChart::TCustomChart;
};

}  // namespace quillbox::chart
