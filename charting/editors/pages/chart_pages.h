#pragma once

#include "charting/editors/forms/editor_form.h"
#include "charting/engine/panel/chart.h"

// The pages for the parts of a chart. The subject of each is said beside it.
namespace quillbox::chart {

class TFormPlotGeneral : public TEditorForm {  // the chart
 public:
  explicit TFormPlotGeneral(TComponent* owner);

 private:
  Field Margin(const char* name, const char* caption, const char* side, const char* opposite);
};

class TFormPlotPage : public TEditorForm {  // the chart
 public:
  explicit TFormPlotPage(TComponent* owner);

 private:
  TCustomChart& Chart() const { return Subject<TCustomChart>(); }
  TPlotCustomTool* PageNumberTool() const;
  void ShowPageNumber(bool shown);
};

class TFormPlot3D : public TEditorForm {  // the chart
 public:
  explicit TFormPlot3D(TComponent* owner);
};

class TFormPlotPanel : public TEditorForm {  // the chart
 public:
  explicit TFormPlotPanel(TComponent* owner);
};

class TFormPlotLegend : public TEditorForm {  // the legend
 public:
  explicit TFormPlotLegend(TComponent* owner);

 private:
  const char* MarginInUse() const;
};

class TFormPlotTitle : public TEditorForm {  // one of the chart's titles
 public:
  TFormPlotTitle(TComponent* owner, TCustomChart& chart);
};

class TFormPlotWall : public TEditorForm {  // one of the chart's walls
 public:
  explicit TFormPlotWall(TComponent* owner);

 private:
  TChartWall& Wall() const { return Subject<TChartWall>(); }
  std::array<TChartWall*, 4> Walls() const;
  TControl* MakeTabs(TWinControl* parent);
  void ShowTabs();
};

}  // namespace quillbox::chart
