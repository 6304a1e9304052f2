#pragma once

#include "analysis/scaling/scaling.h"
#include "analysis_windows/dendrogram/result_page.h"
#include "analysis_windows/dendrogram/scaling_choices.h"
#include "controls/entry/knob.h"
#include "workbench/chart_files.h"

namespace quillbox::dendrogram {

// What the pages of both concept maps share: the scaling runs, the wheel, the button that
// improves the fit, and the commands on the chart.
class MapPage : public ResultPage {
 public:
  void Save(study::OptionsFile& file) const;
  void Clear() override;  // also when only the options of the scaling have changed
  // The button in the status line, as far as there is a map.
  void OfferFitButton(bool offered);

 protected:
  std::string MapName() const { return IntToStr(dimensions_) + "D"; }
  static constexpr int kHalfTurn = 180;  // where the wheel stands at first

  // `chart` is made by `make_chart` on the page.
  MapPage(TAnalysisForm& form, TColumn* page, Clusters& clusters, ScalingChoices& choices, int dimensions,
          chart::TChart* (*make_chart)(TWinControl* parent), void (*add_points)(chart::TChart& map));
  // In the chart editor it may become one of another type. When it was deleted, it is made anew.
  chart::TChartSeries& Series();
  // A button that stays down; of those in one group only one.
  ToggleButton* AddToggle(const std::string& name, const std::string& glyph, const std::string& hint, int group,
                          std::function<void(bool down)> toggled);
  // The tools from "New random location" on, behind those of the one map.
  void AddCommonTools(const std::string& copy_hint, const std::string& metafile_caption);

  void Fill() override;
  void DisplayMDS();

  // The points as the wheel has turned them, with label and colour.
  virtual void AddPoint(const scaling::MapPoint& point, const std::string& label, TColor color) = 0;
  virtual void ResetZoom() = 0;
  virtual void Print() = 0;
  virtual void ComputationBegins() {}
  virtual void LookChanged() {}  // in the options

  chart::TChart* chart_;
  TKnob* wheel_;
  T2dMatrix configuration_;

 private:
  const SymmetricMatrix& Similarities() const { return Result().items.values; }
  std::string TitleKey() const { return MapName() + " map title"; }
  void Compute(const std::function<std::string(TProgress&, const scaling::ShowMap&)>& computation);
  void ComputeMDS();
  void ImproveFit();
  void ShowOptions();
  void ShowResultText();

  ScalingChoices& choices_;
  const int dimensions_;
  void (*const add_points_)(chart::TChart& map);
  TButton *shuffle_ = nullptr, *fit_button_;
  bool done_ = false;
  int shown_cluster_count_ = 0;
  std::string result_text_;
  std::string file_;  // the name under which the map is saved
};

}  // namespace quillbox::dendrogram
