#pragma once

#include <array>

#include "analysis_windows/row_chart/row_series.h"
#include "controls/entry/numeric_edit.h"
#include "platform/ui/forms.h"
#include "platform/ui/layout.h"

namespace quillbox::row_chart {

// The quick settings of the row chart. Every change is on the chart at once; there is no way back.
class TChartOptions : public TForm {
 public:
  static constexpr int kAdvancedEditing = mrCancel;  // the modal result, also of the title bar's close box

  TChartOptions(chart::TChart& chart, ChartMode mode);
  void CMFocusChanged(TWinControl* to) override;

 protected:
  bool CloseQuery() override;

 private:
  void BuildAxisPage(TColumn* page);
  void BuildLegendPage(TColumn* page);
  void BuildTitlesPage(TColumn* page);
  void BuildViewOptions(TTable* table);
  void BuildBarOptions(TTable* table, ChartMode mode);
  void BuildButtons(TButtonRow* row);

  void ApplyScale();
  void TellRefusal();
  void PutLegendAt(chart::TLegendAlignment side, int position);

  chart::TChart& chart_;
  TNumEdit *min_x_, *max_x_, *gap_x_;
  std::pair<chart::TChartAxis::Bound, chart::TChartAxis::Bound> before_typing_;
  bool refused_ = false;  // the limits are the wrong way round, and she does not know yet
  TLabel* top_pos_label_;
  TSpinEdit* top_pos_;
};

// A caption parts its lines by CR alone.
std::string CaptionToMemoText(const std::string& caption);
std::string MemoLinesToCaption(const std::string& text);

}  // namespace quillbox::row_chart
