#include "charting/editors/gallery/series_gallery.h"

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"

namespace quillbox::chart {

TPlotGallery::TPlotGallery(TComponent* owner, bool allow_functions) : TForm(owner) {
  SetCaption("ZavAruve Gallery");
  SetPosition(poScreenCenter);
  auto* column = Make<TColumn>(this);
  column->Padding = column->Spacing = 8;
  TabTypes = Make<TTabControl>(column);
  TabTypes->SetStretch(1);
  TabTypes->SetTabs({"Series", "Functions"});
  TabTypes->Pages(1)->SetTabVisible(allow_functions);
  TabTypes->Body->Padding = 5;
  TabPages = Make<TTabControl>(TabTypes->Body);
  TabPages->SetStretch(1);
  ChartGalleryPanel1 = Make<TChartGalleryPanel>(TabPages->Body);
  ChartGalleryPanel1->SetStretch(1);
  auto* bar = Make<TRow>(column);
  CB3D = Make<TCheckBox>(bar, "&3D");
  CB3D->SetChecked(true);
  bar->AddSpring();
  auto* buttons = Make<TButtonRow>(bar);
  BOk = buttons->AddButton("OK", mrOk);
  BCancel = buttons->AddButton("Cancel", mrCancel);
  SetClientSize(640, 520);

  TabTypes->OnChange = [this](TObject*) { TabTypesChange(); };
  TabPages->OnChange = [this](TObject*) { TabPagesChange(); };
  CB3D->OnClick = [this](TObject*) { ChartGalleryPanel1->SetView3D(CB3D->GetChecked()); };
  ChartGalleryPanel1->OnSelectedChart = [this](TObject*) { SetModalResult(mrOk); };
  ChartGalleryPanel1->OnChangeChart = [this](TObject*) {
    BOk->SetEnabled(ChartGalleryPanel1->SelectedChart() != nullptr);
  };
  OnResize = [this](TObject*) { ChartGalleryPanel1->ShowAxisLabels(GetWindowState() == wsMaximized); };
  KeyPreview = true;
  OnKeyDown = [this](TObject*, int& key, TShiftState shift) {
    if (!TabTypes->Focused() && !TabPages->Focused()) ChartGalleryPanel1->KeyDown(key, shift);
  };
}

void TPlotGallery::DoShow() {
  TabTypesChange();
  SetActiveControl(ChartGalleryPanel1);
  PlotTranslateControl(*this);
  TForm::DoShow();
}

// For a change of type it opens on the page that has the present one, so that OK alone changes nothing.
void TPlotGallery::TabTypesChange() {
  const TChartSeries* at_hand = ChartGalleryPanel1->SelectedSeries;
  std::string first_shown = PlotConst::kStandardPage;
  pages_.clear();
  for (const TPlotSeriesType& type : PlotSeriesTypes()) {
    if (type.gallery_series < 1 || (type.function_class != nullptr) != ListsFunctions()) continue;
    if (ChartGalleryPanel1->CheckSeries && at_hand && type.series_class == &at_hand->Class())
      first_shown = type.gallery_page;
    if (std::find(pages_.begin(), pages_.end(), type.gallery_page) != pages_.end()) continue;
    pages_.insert(type.gallery_page == PlotConst::kStandardPage ? pages_.begin() : pages_.end(), type.gallery_page);
  }
  std::vector<std::string> captions = pages_;
  for (std::string& caption : captions) caption = Translated(caption);
  TabPages->SetTabs(captions);
  TabPages->SetActivePageIndex(
      static_cast<int>(std::find(pages_.begin(), pages_.end(), first_shown) - pages_.begin()));
  TabPagesChange();
}

void TPlotGallery::TabPagesChange() {
  const int page = TabPages->GetActivePageIndex();
  ChartGalleryPanel1->Functions = ListsFunctions();
  ChartGalleryPanel1->SetView3D(CB3D->GetChecked());
  ChartGalleryPanel1->CreatePage(page < 0 ? std::string() : pages_.at(page));
}

std::optional<GalleryChoice> ShowSeriesGallery(const TChartSeries* series, GalleryUse use, bool view_3d) {
  const Scoped<TPlotGallery> gallery(new TPlotGallery(nullptr, use == GalleryUse::AddSeries));
  gallery->CB3D->SetChecked(view_3d);
  gallery->ChartGalleryPanel1->SelectedSeries = series;
  gallery->ChartGalleryPanel1->CheckSeries = use == GalleryUse::ChangeType;
  if (gallery->ShowModal() != mrOk) return std::nullopt;
  return gallery->ChartGalleryPanel1->GetSeriesClass();
}

TChartSeries* CreateSeriesFromGallery(TCustomAxisPanel& chart, const TChartSeries* like) {
  const std::optional<GalleryChoice> choice = ShowSeriesGallery(like, GalleryUse::AddSeries, chart.GetView3D());
  if (!choice) return nullptr;
  chart.SetView3D(choice->view_3d);
  TChartSeries* series =
      CreateNewSeries(chart.Owner() ? chart.Owner() : &chart, &chart, choice->series_class, choice->function_class);
  if (choice->variant != kNoVariant) series->GalleryHook(choice->variant);
  return series;
}

TSeriesClass ChangeSeriesTypeFromGallery(std::span<TChartSeries*> all) {
  TCustomAxisPanel* chart = all[0]->GetParentChart();
  const std::optional<GalleryChoice> choice =
      ShowSeriesGallery(all[0], GalleryUse::ChangeType, chart && chart->GetView3D());
  if (!choice) return nullptr;
  if (chart) chart->SetView3D(choice->view_3d);
  for (TChartSeries*& series : all) ChangeSeriesType(series, choice->series_class);
  if (choice->variant != kNoVariant)  // last: the old settings would undo it
    for (TChartSeries* series : all) series->GalleryHook(choice->variant);
  return choice->series_class;
}

}  // namespace quillbox::chart
