#pragma once

#include "charting/editors/chart_editor.h"
#include "platform/ui/forms.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {

class TChartGrid;
class TChartListBox;
class TFormPlotSeries;
class TFormPlotTools;
class TPlotExportForm;

// The frame of the chart editor. Each page is a form of its own, made when it is first visited.
class TChartEditForm : public TForm {
 public:
  explicit TChartEditForm(TComponent* owner);
  TCustomChart* EditedChart() const { return chart_; }
  void SetChart(TCustomChart* chart);
  // These three are read when it is shown.
  int StartPage = -1;
  TChartEditorHiddenTabs HiddenTabs;
  TChartEditorOptions EditorOptions = AllChartEditorOptions();

  void ShowTab(TTabSheet* tab);  // of either page control, as a click on it does

  TPageControl *MainPage, *SubPage;
  TTabSheet *TabChart, *TabSeries, *TabData, *TabTools, *TabExport, *TabPrint;
  TChartListBox* LBSeries;
  TButton *BMoveUP, *BMoveDown;
  TButton *BAddSeries, *BDeleteSeries, *BRenameSeries, *BCloneSeries, *BChangeTypeSeries, *BClose;
  // Null until their pages have been visited.
  TFormPlotSeries* SeriesPage = nullptr;
  TChartGrid* DataGrid = nullptr;
  TFormPlotTools* ToolsPage = nullptr;
  TPlotExportForm* ExportPage = nullptr;

 protected:
  void DoShow() override;
  bool CloseQuery() override;
  void BeforeDestruction() override;
  void Notification(TComponent* component, TOperation operation) override;

 private:
  bool Allows(TChartEditorOption option) const { return EditorOptions.contains(option); }
  bool MayChange(const TChartSeries& series, TChartEditorOption option, unsigned denying_styles) const;
  TTabSheet* MainTabOf(int tab) const;  // null for what is no tab of MainPage
  void BuildSeriesList(TTabSheet* page);
  void LBSeriesRefreshButtons();
  void AddSeries();
  void HideTabs();
  void OpenStartPage();
  void FreePages();
  void SubPageChange();
  void MainPageChange();
  void OpenSeriesPage();
  void OpenDataPage();
  void OpenToolsPage();
  void OpenExportPage();
  void OpenPrintPage();

  TCustomChart* chart_ = nullptr;
  TWinControl* body_;
};

TChartEditForm* CreateChartEditor(TCustomChart* chart);  // belongs to the application

}  // namespace quillbox::chart
