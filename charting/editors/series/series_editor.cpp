#include "charting/editors/series/series_editor.h"

#include "charting/editors/pages/series_page.h"

namespace quillbox::chart {

TEditorForm* CreateSeriesEditor(const std::string& class_name, TComponent* owner) {
  RegisterLineEditors();
  RegisterBarEditors();
  RegisterRoundEditors();
  Register3DEditors();
  RegisterOtherEditors();
  return CreateRegisteredEditor(class_name, owner);
}

bool TSeriesEditor::IsIn3D() const {
  const auto* page = dynamic_cast<TFormPlotSeries*>(Owner());
  const TChartSeries* series = page ? page->EditedSeries() : dynamic_cast<TChartSeries*>(TagObject);
  return series && series->GetParentChart() && series->GetParentChart()->GetView3D();
}

TEditorForm* TSeriesEditor::AddTab(const char* editor_class, const char* caption, const char* path) {
  auto* page = dynamic_cast<TFormPlotSeries*>(Owner());
  return page ? page->AddSeriesEditorTab(editor_class, 1, Part<TPersistent>(path), caption) : nullptr;
}

void TSeriesEditor::AddPointerTab(const char* caption, const char* path) {
  AddTab("TSeriesPointerEditor", caption, path);
}

void TSeriesEditor::AddGrid3DTab() { AddTab("TGrid3DSeriesEditor", PlotConst::kGrid3D); }

Field TSeriesEditor::ColorEach(const char* caption) {
  return fields::Check("CBColorEach", caption, "ColorEachPoint");
}

Field TSeriesEditor::SeriesColorButton(const char* name) const {
  return fields::ColorButton(name, "&Color...", "SeriesColor").EnabledIf(Off("ColorEachPoint"));
}

void TSeriesEditor::TakeColorOf(const char* pen_path) {
  const TColor color = Part<TPen>(pen_path).GetColor();
  if (color != clDefault) Series().SetSeriesColor(color);
}

}  // namespace quillbox::chart
