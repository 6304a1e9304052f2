#include "charting/editors/preview/chart_preview.h"
#include "charting/engine/all_types.h"
#include "gallery/pages.h"

namespace quillbox {
namespace {

using namespace chart;

void SetView(TChart& chart, bool solid) {
  chart.SetView3D(solid);
  chart.SetChart3DPercent(50);
  TView3DOptions& view = chart.View3DOptions();
  view.SetOrthogonal(false);
  view.SetRotation(338);
  view.SetElevation(342);
}

void ShowType(TChart& chart, const TPlotSeriesType& type) {
  chart.FreeAllSeries();
  chart.UndoZoom();
  chart.Title().SetText(type.description);
  AddGallerySeries(chart, type);
}

void AddOverview(Gallery& gallery, const std::string& title, bool solid) {
  constexpr int kColumns = 9;
  auto* page = gallery.AddPage(title);
  page->Padding = page->Spacing = 2;
  TRow* row = nullptr;
  int count = 0;
  for (const TPlotSeriesType& type : PlotSeriesTypes()) {
    if (count++ % kColumns == 0) {
      row = Make<TRow>(page);
      row->Spacing = 2;
      row->CrossAlign = TCrossAlign::Fill;
      row->SetStretch(1);
    }
    auto* chart = Make<TChart>(row);
    chart->SetStretch(1);
    chart->SetBounds(0, 0, 80, 80);
    chart->Legend().SetVisible(false);
    chart->SetAxisVisible(false);
    chart->Title().Font().SetHeight(-10);
    ShowType(*chart, type);
    SetView(*chart, solid);
  }
  for (; count % kColumns != 0; ++count) {
    auto* filler = Make<TPanel>(row);
    filler->SetStretch(1);
    filler->SetBounds(0, 0, 80, 80);
  }
}

void AddCloseUp(Gallery& gallery) {
  auto* page = gallery.AddPage("Chart");
  auto* bar = Make<TRow>(page);
  auto* types = Make<TComboBox>(bar);
  auto* variants = Make<TComboBox>(bar);
  auto* solid = Make<TCheckBox>(bar, "&3-D (drag to turn)");
  auto* preview = Make<TButton>(bar, "&Print preview...");
  auto* chart = Make<TChart>(page);
  chart->SetStretch(1);
  TPlotCustomTool* rotate = CreateNewTool(chart, chart, &TRotateTool::Info());
  rotate->SetActive(false);
  for (const TPlotSeriesType& type : PlotSeriesTypes()) types->Items().Add(type.description);
  variants->OnChange = [=](TObject*) {
    ShowType(*chart, PlotSeriesTypes().at(types->GetItemIndex()));
    for (TChartSeries* series : chart->SeriesList()) series->GalleryHook(variants->GetItemIndex());
  };
  types->OnChange = [=](TObject*) {
    ShowType(*chart, PlotSeriesTypes().at(types->GetItemIndex()));
    std::vector<std::string> names;
    chart->GetSeries(0)->AddGallerySubTypes(names);
    variants->Items().Clear();
    for (const std::string& name : names) variants->Items().Add(name);
    variants->SetItemIndex(0);
  };
  solid->OnClick = [=](TObject*) {
    SetView(*chart, solid->GetChecked());
    rotate->SetActive(solid->GetChecked());
  };
  preview->OnClick = [=](TObject*) { ShowChartPreview(chart->ParentForm(), chart); };
  types->SetItemIndex(1);
  types->OnChange(types);
}

}  // namespace

void AddChartsPages(Gallery& gallery) {
  AddCloseUp(gallery);
  AddOverview(gallery, "Charts in 2-D", false);
  AddOverview(gallery, "Charts in 3-D", true);
}

}  // namespace quillbox
