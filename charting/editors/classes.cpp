#include "charting/editors/classes.h"

#include "charting/editors/chart_editor.h"
#include "charting/editors/data/chart_grid.h"
#include "charting/editors/gallery/gallery_panel.h"
#include "charting/editors/pages/chart_list_box.h"
#include "charting/editors/preview/preview_panel.h"

namespace quillbox::chart {

void RegisterChartEditorClasses() {
  RegisterClass<TChartEditor>();
  RegisterClass<TChartGalleryPanel>();
  RegisterClass<TChartGrid>();
  RegisterClass<TChartGridNavigator>();
  RegisterClass<TChartListBox>();
  RegisterClass<TChartPageNavigator>();
  RegisterClass<TPlotPreviewPanel>();
}

}  // namespace quillbox::chart
