#pragma once

#include "charting/editors/common/navigator.h"
#include "charting/engine/series/series.h"
#include "platform/ui/grids.h"

namespace quillbox::chart {

enum TChartGridShow { cgsAuto, cgsNo, cgsYes };
class TChartGridNavigator;

// The points of one series, or of all series of a chart side by side. It keeps no copy of them: what is
// typed goes into the series at once, and Escape gives the point back exactly as it was.
class TCustomChartGrid : public TCustomGrid, public IPlotEventListener {
 public:
  static constexpr int kHeaderRows = 2;
  explicit TCustomChartGrid(TComponent* owner);
  ~TCustomChartGrid() override;

  TCustomAxisPanel* GetChart() const { return chart_.Get(); }
  void SetChart(TCustomAxisPanel* chart);
  TChartSeries* GetSeries() const { return series_.Get(); }
  void SetSeries(TChartSeries* series);  // in place of the chart
  bool GetShowColors() const { return show_colors_; }
  void SetShowColors(bool on);
  bool GetShowLabels() const { return show_labels_; }
  void SetShowLabels(bool on);
  TChartGridShow GetShowXValues() const { return show_x_; }
  void SetShowXValues(TChartGridShow show);
  TEvent<int, int, const std::string&> OnSetEditText;

  struct ValueColumn {
    TChartSeries* series = nullptr;
    TChartValueList* list = nullptr;
  };
  ValueColumn SeriesOfColumn(int col) const;
  void RecalcDimensions();
  bool HasPoints() const;

  void StartEditing();
  void StopEditing(bool cancel);
  void InsertRow();
  void DeleteRow();
  void ChangePointColor();

  std::string GetEditText(int col, int row) override;
  void SetEditText(int col, int row, const std::string& text) override;
  void PlotEvent(const TPlotEvent& event) override;
  void Loaded() override;
  bool CMWantSpecialKey(int key) override { return key == vkEscape && GetEditorMode(); }

 protected:
  using TCustomGrid::DeleteRow;
  void DrawCell(int col, int row, const TRect& rect, TGridDrawState state) override;
  bool SelectCell(int col, int row) override;
  bool CanEditShow() const override;
  TInplaceEdit* CreateEditor() override;
  void KeyDown(int& key, TShiftState shift) override;
  void DblClick() override;
  void BeforeDestruction() override;
  void Notification(TComponent* component, TOperation operation) override;

 private:
  friend class TChartGridNavigator;
  class CellEditor;
  // A point before the first change of the present editing.
  struct SavedPoint {
    TRef<TChartSeries> series;
    TChartValueList* list = nullptr;  // null: the label was edited
    int index = 0, count = 0;
    double value = 0;
    TColor color = clDefault;
    std::string label;
  };

  std::vector<TChartSeries*> ShownSeries() const;
  int ColorColumn() const { return show_colors_ ? 1 : -1; }
  int LabelColumn() const { return show_labels_ ? 1 + show_colors_ : -1; }
  int FirstValueColumn() const { return 1 + show_colors_ + show_labels_; }
  TChartSeries* SeriesAtOrAfter(int col) const;  // colours and labels belong to the first series
  std::vector<TChartSeries*> SeriesBeside(const TChartSeries& first) const;  // itself and those at its places
  std::vector<TChartSeries*> SeriesWithLabel(int index) const;               // the one that is shown there
  std::vector<TChartSeries*> SeriesToDelete(int index) const;
  std::vector<TChartSeries*> SeriesToName(int index) const;  // by the present editing
  std::string LabelText(int index) const;
  void DrawHeading(int col, const TRect& rect);
  void StartOver();
  void UpdateNavigator(int row);
  void SavePoint(TChartSeries& series, TChartValueList* list, int index);
  void RestorePoints();
  bool SetValueText(const ValueColumn& column, int index, const std::string& text);
  bool RemoveUnusedLastRow();
  void AppendRow();

  TRef<TCustomAxisPanel> chart_;
  TRef<TChartSeries> series_;
  const TComponent *watched_chart_ = nullptr, *watched_series_ = nullptr;  // still known while they die
  TRef<TChartGridNavigator> navigator_;
  bool show_colors_ = false, show_labels_ = true;
  TChartGridShow show_x_ = cgsAuto;
  std::vector<ValueColumn> columns_;
  std::vector<SavedPoint> saved_;
  bool writing_ = false;  // its own changes move no columns under the editor
};

class TChartGrid : public TCustomChartGrid {
  CHART_CLASS
  using TCustomChartGrid::TCustomChartGrid;
};

class TChartGridNavigator : public TCustomChartNavigator {
  CHART_CLASS
  using TCustomChartNavigator::TCustomChartNavigator;
  TCustomChartGrid* GetGrid() const { return grid_.Get(); }
  void SetGrid(TCustomChartGrid* grid);
  void EnableButtons() override { EnableButtonsForRow(grid_ ? grid_->GetRow() : 0); }
  void EnableButtonsForRow(int row);
  void BtnClick(TChartNavigateBtn index) override;

 private:
  void Act(TChartNavigateBtn index);
  TRef<TCustomChartGrid> grid_;
  bool tab_stop_lent_ = false;
};

}  // namespace quillbox::chart
