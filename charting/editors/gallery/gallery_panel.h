#pragma once

#include "charting/engine/registry/registry.h"
#include "platform/ui/std_controls.h"

namespace quillbox::chart {

class TChartGalleryPanel;
inline constexpr int kNoVariant = -1;

// A small live chart of one type. Its Tag is the variant that was chosen.
class TGalleryChart : public TCustomChart {
 public:
  TGalleryChart(TChartGalleryPanel& panel, const TPlotSeriesType& type);
  const TPlotSeriesType& Type;
  bool IsAvailable() const { return available_; }
  void MakeUnavailable();
  void ShowIn3D(bool on);
  void ShowSelected(bool selected);
  void ApplyVariant(int variant);

  TCursor CursorAt(TPoint p) override { return available_ ? crHandPoint : crNoDrop; }
  void PaintOverlay(TCanvas& canvas) override;
  void CMMouseEnter() override { SetHot(true); }
  void CMMouseLeave() override { SetHot(false); }
  void DblClick() override;

 protected:
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override {}
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;

 private:
  void FillSamples();
  void SetHot(bool hot);
  TChartGalleryPanel& panel_;
  bool available_ = true, hot_ = false;
};

struct GalleryChoice {
  TSeriesClass series_class = nullptr;
  TFunctionClass function_class = nullptr;
  int variant = kNoVariant;
  bool view_3d = false;
};

// The types of one page of the gallery, or the variants of one type, in rows and columns.
class TChartGalleryPanel : public TPanel {
  CHART_CLASS
  explicit TChartGalleryPanel(TComponent* owner);
  bool DisplaySub = true;                        // the chosen type opens its variants
  bool ConfirmsByClick = false;                  // as a menu does; else by a double click
  bool Functions = false;                        // it lists functions in place of types of series
  const TChartSeries* SelectedSeries = nullptr;  // its type is chosen at first
  bool CheckSeries = false;                      // types that cannot take it over cannot be chosen
  TNotifyEvent OnSelectedChart, OnChangeChart, OnSubSelected;
  int GetNumRows() const { return rows_; }
  void SetNumRows(int rows);
  int GetNumCols() const { return columns_; }
  void SetNumCols(int columns);
  bool GetView3D() const { return view_3d_; }
  void SetView3D(bool on);

  void CreatePage(const std::string& page);
  const std::vector<TGalleryChart*>& Charts() const { return charts_; }
  TGalleryChart* SelectedChart() const { return selected_; }
  virtual void SelectChart(TGalleryChart* chart);
  void Confirm();
  std::optional<GalleryChoice> GetSeriesClass() const;
  void ShowSubGallery();
  void ShowAxisLabels(bool on);

  unsigned WantedKeys() const override { return kWantArrows; }
  void KeyDown(int& key, TShiftState shift) override;

 protected:
  void AlignControls(TRect& rect) override;
  void GetChildren(const std::function<void(TComponent*)>& visit) override {}  // it makes its charts itself

 private:
  int Edge() const { return (BevelOuter == esNone ? 0 : 1) + BorderWidth; }
  TSize CellSize() const;
  TGalleryChart& AddChart(const TPlotSeriesType& type);
  void ShowSelection();
  std::optional<int> AskForVariant(const std::vector<std::string>& names);

  std::vector<TGalleryChart*> charts_;
  TGalleryChart* selected_ = nullptr;
  int rows_ = 3, columns_ = 4;
  bool view_3d_ = true, axis_labels_ = false;
};

}  // namespace quillbox::chart
