#pragma once

#include "charting/editors/preview/preview_geometry.h"
#include "charting/engine/panel/plot_panel.h"

namespace quillbox::chart {

enum TPlotPreviewPanelOrientation { ppoDefault, ppoPortrait, ppoLandscape };
using TOnChangeMarginsEvent = TEvent<bool, const TRect&>;  // disable "proportional", the new margins
using TPlotPanelsList = std::vector<TCustomPlotPanel*>;

class TPreviewChartPen : public TChartPen {
  CHART_CLASS
  explicit TPreviewChartPen(ChangeSink* owner);
};

// A sheet of paper with charts on it as they will be printed. The mouse drags the margins of the first.
class TPlotPreviewPanel : public TCustomPlotPanelExtended {
  CHART_CLASS
  explicit TPlotPreviewPanel(TComponent* owner);
  CHART_VALUE(bool, AllowResize, true)
  CHART_VALUE(bool, AllowMove, true)
  CHART_VALUE(bool, AsBitmap, false)
  CHART_VALUE(bool, DragImage, false)  // else only the margin lines follow the mouse
  CHART_PART(TPreviewChartPen, Margins)
  CHART_VALUE(TPlotPreviewPanelOrientation, Orientation, ppoDefault)
  CHART_VALUE(TColor, PaperColor, clWhite)
  CHART_VALUE(TColor, ShadowColor, clGray)
  CHART_RANGE(int, ShadowSize, 4, 0, std::numeric_limits<int>::max())
  CHART_VALUE(bool, ShowImage, true)
  CHART_VALUE(std::string, Title, "")  // of the print job
  TOnChangeMarginsEvent OnChangeMargins;

  TCustomPlotPanel* GetPanel() const { return panels_.empty() ? nullptr : panels_[0]; }
  void SetPanel(TCustomPlotPanel* panel);  // adds it to the sheet; null takes the first one off
  const TPlotPanelsList& Panels() const { return panels_; }
  void Print();

  // As they were painted last.
  const TRect& PaperRect() const { return paper_; }
  const TRect& ChartArea() const { return area_; }
  TPreviewPart PartAt(TPoint p) const;

  TSize PreferredSize() override { return {432, 312}; }
  TCursor CursorAt(TPoint p) override;
  void PaintOverlay(TCanvas& canvas) override;

 protected:
  void DrawContents(Painter& painter, const Rect& whole) override;
  void MouseDown(TMouseButton button, TShiftState shift, int x, int y) override;
  void MouseMove(TShiftState shift, int x, int y) override;
  void MouseUp(TMouseButton button, TShiftState shift, int x, int y) override;
  void Notification(TComponent* component, TOperation operation) override;

 private:
  void ApplyOrientation() const;
  TRect AreaOf(TCustomPlotPanel* panel) const;
  void DrawImage(TCustomPlotPanel& panel, TCanvas& canvas, const TRect& rect) const;

  TPlotPanelsList panels_;
  TRect paper_, area_, area_at_press_;
  TPreviewPart dragged_ = TPreviewPart::None;
  TPoint pressed_at_;
};

}  // namespace quillbox::chart
