#pragma once

#include <span>

#include "charting/editors/common/tab_control.h"
#include "charting/editors/gallery/gallery_panel.h"
#include "platform/ui/forms.h"

namespace quillbox::chart {

// The modal dialog in which a type of series or a function is picked.
class TPlotGallery : public TForm {
 public:
  TPlotGallery(TComponent* owner, bool allow_functions);
  TTabControl *TabTypes, *TabPages;
  TChartGalleryPanel* ChartGalleryPanel1;
  TCheckBox* CB3D;
  TButton *BOk, *BCancel;

 protected:
  void DoShow() override;

 private:
  bool ListsFunctions() const { return TabTypes->GetActivePageIndex() == 1; }
  void TabTypesChange();
  void TabPagesChange();
  std::vector<std::string> pages_;
};

enum class GalleryUse {
  AddSeries,  // with functions; the given series only says what is chosen at first
  ChangeType  // only types that can take the given series over
};
std::optional<GalleryChoice> ShowSeriesGallery(const TChartSeries* series, GalleryUse use, bool view_3d);

// Both let the chart follow the gallery's "3D", and give null when the user has cancelled.
TChartSeries* CreateSeriesFromGallery(TCustomAxisPanel& chart, const TChartSeries* like);
TSeriesClass ChangeSeriesTypeFromGallery(std::span<TChartSeries*> all);  // to what is chosen for the first

}  // namespace quillbox::chart
