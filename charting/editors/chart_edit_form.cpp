// The frame and its list of series; the other pages are opened in chart_edit_form_pages.cpp.
#include "charting/editors/chart_edit_form.h"

#include "charting/editors/common/editor_utilities.h"
#include "charting/editors/common/translate.h"
#include "charting/editors/pages/chart_list_box.h"
#include "charting/editors/pages/series_page.h"
#include "charting/engine/registry/registry.h"
#include "platform/ui/layout.h"

namespace quillbox::chart {
namespace {
constexpr TSize kSize{600, 460};
constexpr TSize kRoomOfMainTabs{10, 26};
}  // namespace

TChartEditForm::TChartEditForm(TComponent* owner) : TForm(owner) {
  SetBorderStyle(bsDialog);
  SetPosition(poScreenCenter);
  auto* column = Make<TColumn>(this);
  column->Padding = column->Spacing = 8;
  body_ = Make<TColumn>(column);
  body_->SetStretch(1);
  MainPage = Make<TPageControl>(body_);
  MainPage->SetStretch(1);
  TabChart = MainPage->AddPage("Chart");
  TabSeries = MainPage->AddPage("Series");
  TabData = MainPage->AddPage("Data");
  TabTools = MainPage->AddPage("Tools");
  TabExport = MainPage->AddPage("Export");
  TabPrint = MainPage->AddPage("Print");
  MainPage->OnChanging = [this](TObject*, bool& allow) { allow = CloseQuery(); };
  MainPage->OnChange = [this](TObject*) { MainPageChange(); };

  auto* inset = Make<TColumn>(TabChart);
  inset->Padding = 4;
  SubPage = Make<TPageControl>(inset);
  SubPage->SetStretch(1);
  for (const char* caption : {"Series", "General", "Axis", "Titles", "Legend", "Panel", "Paging", "Walls", "3D"})
    SubPage->AddPage(caption);
  SubPage->OnChange = [this](TObject*) { SubPageChange(); };
  BuildSeriesList(SubPage->Pages(cetMain));

  BClose = Make<TButtonRow>(column)->AddButton("Close", mrCancel);
  BClose->SetDefault(true);
  SetClientSize(kSize.cx, kSize.cy);
  SetChart(nullptr);
}

void TChartEditForm::BuildSeriesList(TTabSheet* page) {
  auto* row = Make<TRow>(page);
  row->Padding = row->Spacing = 10;
  row->CrossAlign = TCrossAlign::Fill;
  LBSeries = Make<TChartListBox>(row);
  LBSeries->SetStretch(1);
  auto* buttons = Make<TColumn>(row);
  auto* arrows = Make<TRow>(buttons);
  BMoveUP = MakeArrowButton(arrows, Arrow::Up, [this] { LBSeries->MoveUp(); });
  BMoveDown = MakeArrowButton(arrows, Arrow::Down, [this] { LBSeries->MoveDown(); });
  BAddSeries = MakeButton(buttons, "&Add...", [this] { AddSeries(); });
  BDeleteSeries = MakeButton(buttons, "&Delete", [this] { LBSeries->DeleteSeries(); });
  BRenameSeries = MakeButton(buttons, "&Title...", [this] {
    LBSeries->RenameSeries();
    if (!GetActiveControl()) LBSeries->FocusIfPossible();
  });
  BCloneSeries = MakeButton(buttons, "C&lone", [this] { LBSeries->CloneSeries(); });
  BChangeTypeSeries = MakeButton(buttons, "&Change...", [this] { LBSeries->ChangeTypeSeries(); });
  BChangeTypeSeries->SetHint("Another type for the selected series (Shift+click selects several)");

  LBSeries->MayDelete = [this](const TChartSeries& series) {
    return MayChange(series, ceDelete, tssIsTemplate | tssDenyDelete);
  };
  LBSeries->MayChangeType = [this](const TChartSeries& series) {
    return MayChange(series, ceChange, tssDenyChangeType);
  };
  LBSeries->OnRefresh = [this](TObject*) { LBSeriesRefreshButtons(); };
  LBSeries->OnDblClickSeries = [this](TObject*, int) { ShowTab(TabSeries); };
  LBSeries->OnRemovedSeries = [this](TObject*, TChartSeries*) {
    if (SeriesPage) SeriesPage->DropEditors();
    LBSeriesRefreshButtons();
  };
}

bool TChartEditForm::MayChange(const TChartSeries& series, TChartEditorOption option,
                               unsigned denying_styles) const {
  return Allows(option) && (series.GetSeriesStyle() & denying_styles) == 0;
}

void TChartEditForm::LBSeriesRefreshButtons() {
  const TChartSeries* series = LBSeries->SelectedSeries();
  const bool single = series && LBSeries->SelCount() < 2;
  const int row = LBSeries->GetItemIndex();
  LBSeries->AllowAddSeries = Allows(ceAdd);
  LBSeries->EnableChangeType = Allows(ceChange);
  BAddSeries->SetEnabled(Allows(ceAdd));
  BDeleteSeries->SetEnabled(series && LBSeries->MayDelete(*series));
  BChangeTypeSeries->SetEnabled(series && LBSeries->MayChangeType(*series));
  BRenameSeries->SetEnabled(single && Allows(ceTitle));
  BCloneSeries->SetEnabled(single && MayChange(*series, ceClone, tssIsTemplate | tssDenyClone));
  BMoveUP->SetEnabled(single && row > 0);
  BMoveDown->SetEnabled(single && row < LBSeries->Items().GetCount() - 1);
}

// A function is nothing without its sources, so they are asked for at once.
void TChartEditForm::AddSeries() {
  const TChartSeries* added = LBSeries->AddSeriesGallery();
  if (!added || !added->GetFunction()) return;
  ShowTab(TabSeries);
  if (SeriesPage) SeriesPage->ShowDataSourceTab();
}

void TChartEditForm::SetChart(TCustomChart* chart) {
  FreePages();
  chart_ = chart;
  if (chart) FreeNotification(chart);
  LBSeries->SetChart(chart);
  EnableControls(chart != nullptr, {MainPage, SubPage});
}

void TChartEditForm::Notification(TComponent* component, TOperation operation) {
  if (operation == TOperation::Removed && component == chart_ && !BeingDestroyed()) SetChart(nullptr);
  TForm::Notification(component, operation);
}

void TChartEditForm::BeforeDestruction() {
  SetChart(nullptr);
  TForm::BeforeDestruction();
}

bool TChartEditForm::CloseQuery() { return (!SeriesPage || SeriesPage->CloseQuery()) && TForm::CloseQuery(); }

void TChartEditForm::DoShow() {
  if (GetCaption().empty() && chart_)
    SetCaption(Format(Translated(PlotConst::kEditing), {chart_->GetName().empty() ? "Chart" : chart_->GetName()}));
  LBSeries->FillSeries(nullptr);
  HideTabs();
  OpenStartPage();
  TForm::DoShow();
}

TTabSheet* TChartEditForm::MainTabOf(int tab) const {
  switch (tab) {
    case cetSeriesData: return TabData;
    case cetExport: return TabExport;
    case cetTools: return TabTools;
    case cetPrintPreview: return TabPrint;
    default: return nullptr;
  }
}

void TChartEditForm::HideTabs() {
  if (PlotToolTypes().GetCount() == 0) TabTools->SetTabVisible(false);
  for (const TChartEditorTab hidden : HiddenTabs)
    if (TTabSheet* tab = hidden <= cet3D ? SubPage->Pages(hidden) : MainTabOf(hidden)) tab->SetTabVisible(false);
  if (!HiddenTabs.contains(cetAllSeries) || !MainPage->GetVisible()) return;
  MainPage->Hide();
  SubPage->SetParent(body_);
  SetClientSize(kSize.cx - kRoomOfMainTabs.cx, kSize.cy - kRoomOfMainTabs.cy);
}

// Among the pages of the chart: the wanted one, else the next that is there, else the nearest before it.
void TChartEditForm::OpenStartPage() {
  if (TTabSheet* tab = MainTabOf(StartPage); tab && tab->GetTabVisible()) ShowTab(tab);
  const bool wanted = StartPage >= cetMain && StartPage <= cet3D;
  int found = -1;
  for (int page = cetMain; page <= cet3D && found < (wanted ? StartPage : cetMain); ++page)
    if (SubPage->Pages(page)->GetTabVisible()) found = page;
  if (found < 0) return;
  if (wanted) StartPage = found;
  ShowTab(SubPage->Pages(found));
}

void TChartEditForm::ShowTab(TTabSheet* tab) {
  auto& pages = static_cast<TPageControl&>(*tab->GetParent());
  if (!pages.GetVisible()) return;
  pages.SetActivePageIndex(pages.IndexOfPage(tab));
  pages.OnChange(&pages);
}

}  // namespace quillbox::chart
