#pragma once

#include <map>

#include "charting/engine/panel/axis_panel.h"
#include "charting/engine/series/series.h"
#include "platform/ui/list_controls.h"

namespace quillbox::chart {

// The series of a chart, each with the picture of its type, a check box, its colour and its title.
class TChartListBox : public TListBox, public IPlotEventListener {
  CHART_CLASS
  explicit TChartListBox(TComponent* owner);
  ~TChartListBox() override;
  bool AllowAddSeries = true, AllowDeleteSeries = true, AskDelete = true;
  bool EnableChangeColor = true, EnableDragSeries = true, EnableChangeType = true;
  bool ShowSeriesIcon = true, ShowActiveCheck = true, ShowSeriesColor = true, ShowSeriesTitle = true;
  TStrings* OtherItems = nullptr;  // borrowed; kept equal to its own
  TEvent<int> OnDblClickSeries;
  TEvent<TChartSeries*> OnRemovedSeries;
  TNotifyEvent OnOtherItemsChange, OnRefresh;
  // Where they are set, the selected series that fail them are neither deleted nor changed.
  std::function<bool(const TChartSeries&)> MayDelete, MayChangeType;

  TCustomAxisPanel* GetChart() const { return chart_.Get(); }
  void SetChart(TCustomAxisPanel* chart);
  void FillSeries(const TChartSeries* to_select);
  void RefreshList() { FillSeries(SelectedSeries()); }
  TChartSeries* SeriesAt(int index) const;  // null out of range
  TChartSeries* SelectedSeries() const { return SeriesAt(GetItemIndex()); }
  std::vector<TChartSeries*> SelectedSeriesList() const;
  void SelectAlone(int index);

  void MoveSeries(int from, int to);
  void MoveUp() { MoveSeries(GetItemIndex(), GetItemIndex() - 1); }
  void MoveDown() { MoveSeries(GetItemIndex(), GetItemIndex() + 1); }
  TChartSeries* AddSeriesGallery();
  void ChangeTypeSeries();
  void CloneSeries();
  bool DeleteSeries();
  bool RenameSeries();

  enum class Section { Icon, Active, Color, Title, None };
  int SectionLeft(Section section) const;
  int ItemHeight() const override { return 24; }
  void PlotEvent(const TPlotEvent& event) override;
  TCursor CursorAt(TPoint p) override;
  void Click() override;
  void DblClick() override;

 protected:
  void BeforeDestruction() override;
  void Notification(TComponent* component, TOperation operation) override;
  void DrawItem(TCanvas& canvas, int index, const TRect& rect, bool selected) override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void KeyUp(int& key, TShiftState shift) override;
  void DragOver(TObject* source, int x, int y, bool& accept) override;
  void DragDrop(TObject* source, int x, int y) override;

 private:
  int SectionWidth(Section section) const;  // 0 while it is hidden
  Section SectionAt(int x) const;
  const TBitmap& IconOf(const TChartSeries& series);
  void Fire(const TNotifyEvent& event);

  TRef<TCustomAxisPanel> chart_;
  const TComponent* watched_ = nullptr;        // the chart, still known while it dies
  std::map<const ClassInfo*, TBitmap> icons_;  // each is a chart drawn small
  TPoint pressed_at_;
  int dragged_ = -1;
};

}  // namespace quillbox::chart
