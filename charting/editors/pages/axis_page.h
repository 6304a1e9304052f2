#pragma once

#include "charting/editors/forms/editor_form.h"
#include "charting/engine/panel/chart.h"

namespace quillbox::chart {

// All axes of a chart, one at a time; its subject is that one.
class TFormPlotAxis : public TEditorForm {
 public:
  explicit TFormPlotAxis(TComponent* owner);
  TChartAxis& EditedAxis() const { return Subject<TChartAxis>(); }

 private:
  enum class Bound { Minimum, Maximum };
  TCustomChart& Chart() const { return dynamic_cast<TCustomChart&>(*EditedAxis().ParentChart()); }
  Field AxisList();
  Field ScalesPage();
  Field TitlePage();
  Field LabelsPage();
  Field TicksPage();
  Field MinorPage();
  Field PositionPage();
  void ShowAxisList();
  void DeleteAxis();
  std::string BoundText(double bound) const;
  void ChangeBound(Bound bound);
  void ChangeIncrement();
  double Range() const { return EditedAxis().GetMaximum() - EditedAxis().GetMinimum(); }
  Names LabelFormats() const;
  std::string LabelFormat() const;
  void SetLabelFormat(const std::string& format);
};

Names AxisNames(TCustomAxisPanel& chart);  // in the order of its Axes()

}  // namespace quillbox::chart
