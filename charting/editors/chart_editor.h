#pragma once

#include <set>

#include "charting/engine/panel/chart.h"

// The modal dialog in which everything about a chart can be changed. Changes take effect at once.
// Series may be replaced and freed in it: whoever keeps a pointer to one keeps it in a TRef.
namespace quillbox::chart {

enum TChartEditorOption { ceAdd, ceDelete, ceChange, ceClone, ceDataSource, ceTitle, ceHelp };
// The first nine are the pages under "Chart", in their order.
enum TChartEditorTab {
  cetMain,
  cetGeneral,
  cetAxis,
  cetTitles,
  cetLegend,
  cetPanel,
  cetPaging,
  cetWalls,
  cet3D,
  cetSeriesGeneral,
  cetSeriesMarks,
  cetAllSeries,
  cetSeriesData,
  cetExport,
  cetTools,
  cetPrintPreview
};
using TChartEditorOptions = std::set<TChartEditorOption>;
using TChartEditorHiddenTabs = std::set<TChartEditorTab>;
TChartEditorOptions AllChartEditorOptions();

void EditChart(TComponent* owner, TCustomChart* chart);
void EditChartPage(TComponent* owner, TCustomChart* chart, int page);  // a TChartEditorTab

class TCustomChartEditor : public TComponent {
  CHART_CLASS
  using TComponent::TComponent;
  TCustomChart* GetChart() const { return chart_.Get(); }
  virtual void SetChart(TCustomChart* chart) { chart_ = chart; }
  virtual void Execute() = 0;
  TNotifyEvent OnShow, OnClose;  // the sender is the form

 private:
  TRef<TCustomChart> chart_;
};

class TChartEditor : public TCustomChartEditor {
  CHART_CLASS
  using TCustomChartEditor::TCustomChartEditor;
  bool AutoRepaint = true;  // otherwise the chart is painted once, when the dialog has closed
  TChartEditorTab DefaultTab = cetMain;
  TChartEditorHiddenTabs HideTabs;
  TChartEditorOptions Options = AllChartEditorOptions();
  std::string Title;
  void Execute() override;
};

}  // namespace quillbox::chart
