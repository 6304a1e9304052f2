// The pages of the chart editor come into being here.
#include "charting/editors/chart_edit_form.h"
#include "charting/editors/data/chart_grid.h"
#include "charting/editors/export/export_dialog.h"
#include "charting/editors/pages/axis_page.h"
#include "charting/editors/pages/chart_list_box.h"
#include "charting/editors/pages/chart_pages.h"
#include "charting/editors/pages/series_page.h"
#include "charting/editors/preview/chart_preview.h"
#include "charting/editors/tools/tools_page.h"
#include "platform/ui/layout.h"

namespace quillbox::chart {
namespace {

// The editor for a page under "Chart", and what it edits at first.
std::pair<TEditorForm*, TPersistent*> MakeChartPage(int page, TComponent* owner, TCustomChart& chart) {
  switch (page) {
    case cetGeneral: return {new TFormPlotGeneral(owner), &chart};
    case cetAxis: return {new TFormPlotAxis(owner), &chart.LeftAxis()};
    case cetTitles: return {new TFormPlotTitle(owner, chart), &chart.Title()};
    case cetLegend: return {new TFormPlotLegend(owner), &chart.Legend()};
    case cetPanel: return {new TFormPlotPanel(owner), &chart};
    case cetPaging: return {new TFormPlotPage(owner), &chart};
    case cetWalls: return {new TFormPlotWall(owner), &chart.LeftWall()};
    default: return {new TFormPlot3D(owner), &chart};
  }
}

void Empty(TTabSheet& tab) {
  while (tab.ControlCount() > 0) tab.Controls(tab.ControlCount() - 1)->Free();
}

}  // namespace

// They all point into the chart.
void TChartEditForm::FreePages() {
  LBSeries->OtherItems = nullptr;
  SeriesPage = nullptr;
  DataGrid = nullptr;
  ToolsPage = nullptr;
  ExportPage = nullptr;
  for (TTabSheet* tab : {TabSeries, TabData, TabTools, TabExport, TabPrint}) Empty(*tab);
  for (int page = cetGeneral; page <= cet3D; ++page) Empty(*SubPage->Pages(page));
}

void TChartEditForm::SubPageChange() {
  const int page = SubPage->GetActivePageIndex();
  if (!chart_ || page <= cetMain) return;
  TTabSheet& tab = *SubPage->Pages(page);
  if (tab.ControlCount() > 0) return RefreshEditorsIn(tab);
  const auto [editor, subject] = MakeChartPage(page, this, *chart_);
  EmbedEditor(*editor, tab, subject);
}

void TChartEditForm::MainPageChange() {
  if (!chart_) return;
  const TTabSheet* tab = MainPage->Pages(MainPage->GetActivePageIndex());
  if (tab == TabChart) SubPageChange();
  if (tab == TabSeries) OpenSeriesPage();
  if (tab == TabData) OpenDataPage();
  if (tab == TabTools) OpenToolsPage();
  if (tab == TabExport) OpenExportPage();
  if (tab == TabPrint) OpenPrintPage();
}

void TChartEditForm::OpenSeriesPage() {
  if (!SeriesPage) {
    SeriesPage = new TFormPlotSeries(this);
    SeriesPage->DataSourceTabAllowed = Allows(ceDataSource);
    SeriesPage->GeneralTabAllowed = !HiddenTabs.contains(cetSeriesGeneral);
    SeriesPage->MarksTabAllowed = !HiddenTabs.contains(cetSeriesMarks);
    SeriesPage->OnSeriesChosen = [this](TObject*) {
      LBSeries->SelectAlone(SeriesPage->CBSeries->GetItemIndex());
      LBSeriesRefreshButtons();
    };
    LBSeries->OtherItems = &SeriesPage->CBSeries->Items();
    LBSeries->RefreshList();
    AddFormTo(*SeriesPage, *TabSeries, nullptr);
  }
  SeriesPage->SelectSeries(LBSeries->SelectedSeries());
}

void TChartEditForm::OpenDataPage() {
  if (!DataGrid) {
    auto* column = Make<TColumn>(TabData);
    column->Padding = 8;
    DataGrid = Make<TChartGrid>(column);
    DataGrid->SetStretch(1);
    DataGrid->OnMouseDown = [this](TObject*, TMouseButton button, TShiftState, int, int) {
      if (button == mbRight) DataGrid->SetShowColors(!DataGrid->GetShowColors());
    };
    auto* navigator = Make<TChartGridNavigator>(column);
    navigator->SetTabStop(true);
    navigator->SetGrid(DataGrid);
  }
  DataGrid->SetShowColors(chart_->GetSeriesCount() > 0 && SeriesHasCustomColors(*chart_->GetSeries(0)));
  DataGrid->SetChart(chart_);
}

void TChartEditForm::OpenToolsPage() {
  if (ToolsPage) return ToolsPage->LBToolsClick();
  ToolsPage = new TFormPlotTools(this, *chart_);
  AddFormTo(*ToolsPage, *TabTools, chart_);
}

void TChartEditForm::OpenExportPage() {
  if (!ExportPage) {
    ExportPage = new TPlotExportForm(this);
    ExportPage->BClose->Hide();
    AddFormTo(*ExportPage, *TabExport, chart_);
  }
  ExportPage->FillSeries();
  ExportPage->EnableButtons();
}

void TChartEditForm::OpenPrintPage() {
  if (TabPrint->ControlCount() > 0)
    return static_cast<TChartPreview*>(TabPrint->Controls(0))->PlotPreviewPanel1->Invalidate();
  const WaitCursor busy;
  auto* preview = new TChartPreview(this);
  ShowControls(false, {preview->GBMargins, preview->BClose});
  AddFormTo(*preview, *TabPrint, chart_);
}

}  // namespace quillbox::chart
