#pragma once

#include <memory>

#include "analysis_windows/frame/chart_edits.h"
#include "analysis_windows/maps/map_turner.h"
#include "analysis_windows/row_chart/row_series.h"
#include "analysis_windows/row_chart/series_looks.h"

namespace quillbox::row_chart {

class TGraphDlg : public TAnalysisForm {
 public:
  explicit TGraphDlg(workbench::Workbench& workbench);

  // Fills the chart, shows the window modally and empties the chart again. Its look stays.
  void Execute(const RowChartData& data);
  chart::TChart& BarChart() const { return *chart_; }

 protected:
  bool CloseQuery() override { return TAnalysisForm::CloseQuery() && edits_.MayLeave(*chart_); }

 private:
  void BuildTools(TRow* tools);
  void UseChart(std::unique_ptr<chart::TChart> chart);  // in place of the one that is there
  void FollowChart();  // the buttons, after a file or the chart editor has changed it
  ChartMode Mode() const;
  void ShowMode();
  void View3DClick();
  void EditOptions();
  void OpenChart();
  void UseOwnLook();
  void ShowLeftOut();

  ChartEdits edits_;
  chart::TChart* chart_ = nullptr;
  maps::MapTurner* turner_ = nullptr;
  TRadioButton *as_bar_chart_, *as_line_chart_;
  ToggleButton* view_3d_;
  SeriesLooks looks_;
  bool following_ = false;
  std::string own_look_;  // while a chart is shown that has no look for rows
};

}  // namespace quillbox::row_chart
