#pragma once

#include "charting/editors/forms/editor_form.h"
#include "charting/engine/series/series.h"

// The editors of the types of series. Each is known by the name that its series gives, and by nothing else.
namespace quillbox::chart {

TEditorForm* CreateSeriesEditor(const std::string& class_name, TComponent* owner);  // null when there is none

class TSeriesEditor : public TEditorForm {
 public:
  using TEditorForm::TEditorForm;

 protected:
  TChartSeries& Series() const { return Subject<TChartSeries>(); }
  bool IsIn3D() const;

  // Right behind "Format", when the editor stands on the series page; null otherwise.
  TEditorForm* AddTab(const char* editor_class, const char* caption, const char* path = "");
  void AddPointerTab(const char* caption = PlotConst::kPoint, const char* path = "Pointer");
  void AddGrid3DTab();

  static Field ColorEach(const char* caption = "Color &Each");
  Field SeriesColorButton(const char* name) const;  // off while each point has its own colour
  void TakeColorOf(const char* pen_path);           // for the series
};

void RegisterLineEditors();
void RegisterBarEditors();
void RegisterRoundEditors();
void Register3DEditors();
void RegisterOtherEditors();

}  // namespace quillbox::chart
