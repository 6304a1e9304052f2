#pragma once

#include "analysis_windows/map_options/map_look.h"
#include "controls/entry/color_button.h"
#include "workbench/form_parts.h"

namespace quillbox::maps {

// "Chart Options": the quick settings of a map. Every change shows at once; closing stores
// them in the section of the program's ini file that bears the chart's name.
class TOpChartDlg : public TForm {
 public:
  static constexpr int kAdvancedEditing = mrCancel;  // the result that asks for the chart editor; nothing is stored

  explicit TOpChartDlg(chart::TChart& chart);

 protected:
  bool CloseQuery() override;

 private:
  void AddPointsPage(TColumn* page);
  void AddLabelsPage(TColumn* page);
  void AddWallsPage(TColumn* page);
  void AddTitlePage(TColumn* page);

  // Each shows a field of the look and changes it.
  TCheckBox* AddSwitch(TWinControl* parent, const std::string& name, const std::string& caption, bool& field);
  void AddNumber(TWinControl* parent, const std::string& name, const std::string& caption, int least, int most,
                 int& field);
  void AddColor(TWinControl* parent, const std::string& name, const std::string& caption, TColor& field);
  void AddFont(TWinControl* parent, const std::string& name, std::string& field);

  void SaveChartSetting() { ApplyLook(look_, chart_); }

  chart::TChart& chart_;
  MapLook look_;
  bool advanced_ = false;
};

}  // namespace quillbox::maps
