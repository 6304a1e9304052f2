#pragma once

#include "charting/engine/series/series.h"

namespace quillbox::chart {

class TCustomChart;

struct ToolMouseEvent {
  enum class Kind { Down, Move, Up, Leave };
  Kind kind = Kind::Move;
  TMouseButton button = mbLeft;
  Point at;
};

// An aid that is drawn on a chart or listens to its mouse. Like a series it belongs to its owner.
class TPlotCustomTool : public TCustomChartElement {
 private:
  TCustomChart* chart_ = nullptr;  // before all parts, which report their first values

  CHART_CLASS
  using TCustomChartElement::TCustomChartElement;
  ~TPlotCustomTool() override;
  CHART_VALUE(bool, Active, true)
  TCustomChart* GetParentChart() const { return chart_; }
  void SetParentChart(TCustomChart* chart);
  std::string Description() const;  // of its type
  void Changed() override;

  // ---- Called by its chart while it is active ----
  virtual void DrawBehind(Stage& stage) {}
  virtual void DrawOver(Stage& stage) {}
  virtual void DrawOverlay(Stage& stage) {}  // what only follows the pointer: on the screen alone
  // True: it has taken the event, and the chart neither zooms nor scrolls.
  virtual bool Mouse(const ToolMouseEvent& event) { return false; }
  virtual TCursor CursorAt(Point p) { return crDefault; }
  virtual void Forget(const TObject& series_or_axis) {}

 protected:
  void BeforeDestruction() override { SetParentChart(nullptr); }

 private:
  friend class TChartTools;
};

class TPlotCustomToolSeries : public TPlotCustomTool {
  CHART_CLASS
  using TPlotCustomTool::TPlotCustomTool;
  TChartSeries* GetSeries() const { return series_.Get(); }
  void SetSeries(TChartSeries* series);
  void Forget(const TObject& series_or_axis) override;
  void DefineProperties(TFiler& filer) override;

 protected:
  TChartAxis& AxisFor(Direction direction) const;  // of its series, else the bottom or the left one
  std::vector<TChartSeries*> Targets() const;      // its series, else all of the chart; active ones only

 private:
  TRef<TChartSeries> series_;
};

class TPlotCustomToolAxis : public TPlotCustomTool {
  CHART_CLASS
  using TPlotCustomTool::TPlotCustomTool;
  TChartAxis* GetAxis() const { return axis_; }
  void SetAxis(TChartAxis* axis);  // one of its chart
  void Forget(const TObject& series_or_axis) override;
  void DefineProperties(TFiler& filer) override;

 private:
  TChartAxis* axis_ = nullptr;
};

// The tools of a chart, in the order in which they are drawn and saved.
class TChartTools {
 public:
  explicit TChartTools(TCustomChart* chart) : chart_(chart) {}
  int GetCount() const { return static_cast<int>(tools_.size()); }
  TPlotCustomTool* Items(int index) const;
  void Add(TPlotCustomTool* tool);
  void Remove(TPlotCustomTool* tool);  // without freeing it
  void Exchange(int a, int b);
  void Clear();  // without freeing them
  std::vector<TPlotCustomTool*> ActiveTools() const;
  auto begin() const { return tools_.begin(); }
  auto end() const { return tools_.end(); }

 private:
  TCustomChart* chart_;
  std::vector<TPlotCustomTool*> tools_;
};

}  // namespace quillbox::chart
