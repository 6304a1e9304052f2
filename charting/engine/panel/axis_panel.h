#pragma once

#include "charting/engine/axes/axis_view.h"
#include "charting/engine/panel/mark_layout.h"
#include "charting/engine/panel/plot_panel.h"

namespace quillbox::chart {

// A panel with series, their axes and the view of them.
class TCustomAxisPanel : public TCustomPlotPanelExtended {
  CHART_CLASS
  explicit TCustomAxisPanel(TComponent* owner);
  ~TCustomAxisPanel() override;
  void Changed() override;
  TNotifyEvent OnChanged;  // behind the event in which anything of it has changed

  // ---- Series. The chart shows them; their owners free them. ----
  int GetSeriesCount() const { return static_cast<int>(series_.size()); }
  TChartSeries* GetSeries(int index) const;  // raises EListError
  const std::vector<TChartSeries*>& SeriesList() const { return series_; }
  std::vector<TChartSeries*> ActiveSeries() const;
  int IndexOfSeries(const TChartSeries* series) const;
  void AddSeries(TChartSeries* series);  // one without a colour gets the first that is not in use
  void RemoveSeries(TChartSeries* series);
  void ExchangeSeries(int a, int b);
  void FreeAllSeries();
  virtual bool IsValidDataSource(const TChartSeries* series, const TComponent* source) const;

  // ---- Axes ----
  TChartAxis& LeftAxis() { return left_; }
  TChartAxis& RightAxis() { return right_; }
  TChartAxis& TopAxis() { return top_; }
  TChartAxis& BottomAxis() { return bottom_; }
  TChartAxis& DepthAxis() { return depth_; }
  CHART_PART(TChartCustomAxes, CustomAxes)
  std::vector<TChartAxis*> Axes();  // left, right, top, bottom, depth, then the custom ones
  CHART_VALUE(bool, AxisVisible, true)
  CHART_VALUE(bool, AxisBehind, true)
  // One unit is as long across as it is up, so that distances in the plot mean something. What an axis has
  // room for beyond its bounds is shown as well.
  CHART_VALUE(bool, EqualScales, false)
  virtual void ForgetAxis(TChartAxis& axis);  // a custom one is being freed

  // ---- View ----
  CHART_VALUE(bool, View3D, false)
  CHART_PART(TView3DOptions, View3DOptions)
  CHART_VALUE(bool, View3DWalls, true)
  CHART_RANGE(int, Chart3DPercent, 15, 1, 100)
  CHART_VALUE(bool, ClipPoints, true)
  CHART_RANGE(int, MarginLeft, 3, 0, 100)  // percent
  CHART_RANGE(int, MarginTop, 3, 0, 100)
  CHART_RANGE(int, MarginRight, 3, 0, 100)
  CHART_RANGE(int, MarginBottom, 3, 0, 100)

  // ---- Pages ----
  int GetMaxPointsPerPage() const { return points_per_page_; }
  void SetMaxPointsPerPage(int points);  // 0: all on one page
  CHART_VALUE(bool, ScaleLastPage, true)
  int PageCount() const;
  int GetPage() const;  // from 1
  void SetPage(int page);
  TNotifyEvent OnPageChange;

  // ---- The picture. All of this is valid without a paint; while it is drawn, for that drawing. ----
  void EnsureLayout();
  const Projection& View();
  TRect ChartRect() { return ToPixels(View().Plot()); }  // the plot rectangle
  const Rect& Whole() const { return whole_; }           // the rectangle that it was laid out for
  Stage::Hit SeriesAt(int x, int y);                     // the point that is seen there
  // During them Canvas() is the one that is drawn on, with a plain pen and brush.
  TNotifyEvent OnBeforeDrawSeries, OnAfterDraw;
  // Until the picture has rested for a while, marks stay where they are beside their points. A turned view does it
  // by itself.
  void HoldMarks();
  // On the screen, for want of room:
  int MarksLeftOut(const TChartSeries& series) const;
  int NamesLeftOut() const { return names_left_out_; }  // of points along the axes
  TNotifyEvent OnLeftOut;                               // soon after either has changed
  TSize PictureSize() override;  // larger than on the screen where that gives room to all names along an axis
  virtual std::string LegendText(const TChartSeries& series, int index) const;
  void WMTimer(int id) override;

 protected:
  void DrawContents(Painter& painter, const Rect& whole) override;
  void BeforeDestruction() override;
  // What a descendant adds around, behind and over the plot. The first takes its room.
  virtual Rect LayOutSurroundings(const Rect& room) { return room; }
  virtual double WallThickness(const TChartAxis& axis) const { return 0; }
  virtual void DrawBehindGrid(Stage& stage) {}
  virtual void DrawBehindSeries(Stage& stage) {}
  virtual void DrawOverSeries(Stage& stage) {}
  virtual void DrawSurroundings(Stage& stage) {}
  virtual Rect LegendBounds() const { return {}; }  // it lies over the marks
  virtual void SeriesRemoved(TChartSeries& series) {}
  virtual Size MissingRoom() const;  // for all names in their font
  bool ShowsAxes() const;            // false when all its series do without

 private:
  void LayOut(const Rect& whole);
  Insets ArrangeAxes(const Rect& plot, const Rect& room);
  void EqualizeScales();
  void MatchSides();
  double ArrangeLayers(const Rect& room);
  bool IsShown(const TChartAxis& axis) const;
  void DrawSeries(Stage& stage);
  void NoteTurning();
  void NoteLeftOut();

  std::vector<TChartSeries*> series_;
  TChartAxis left_{*this, TChartAxis::Place::Left}, right_{*this, TChartAxis::Place::Right};
  TChartAxis top_{*this, TChartAxis::Place::Top}, bottom_{*this, TChartAxis::Place::Bottom};
  TChartAxis depth_{*this, TChartAxis::Place::Depth};
  int points_per_page_ = 0, page_ = 1;

  bool change_posted_ = false;
  bool layout_stale_ = true, laying_out_ = false;
  Rect whole_;
  double box_depth_ = 0;
  Projection view_;
  std::vector<AxisView> axis_views_;
  MarkLayout marks_;
  MarkLayout::LeftOutOfSeries marks_left_out_;
  int names_left_out_ = 0;
  std::optional<TPoint> shown_angles_;
  bool turning_ = false;
};

// Prints the pages as one job, each on a sheet, and comes back to the page that was shown.
void PrintChartPages(TCustomAxisPanel& chart, int from_page, int to_page);

}  // namespace quillbox::chart
