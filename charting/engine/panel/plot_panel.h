#pragma once

#include <memory>

#include "charting/engine/core/shape.h"
#include "platform/base/scope_guards.h"
#include "platform/ui/controls.h"
#include "platform/ui/metafile/metafile.h"

namespace quillbox::chart {

class TChartSeries;

// What a chart tells its listeners; they ask with dynamic_cast which event it is.
struct TPlotEvent {
  virtual ~TPlotEvent() = default;
};
struct TChartChangePage : TPlotEvent {};
enum class TSeriesEventKind : unsigned char {
  Added,
  Removed,
  TitleChanged,
  ColorChanged,
  Exchanged,
  ActiveChanged,
  DataChanged
};
struct TPlotSeriesEvent : TPlotEvent {
  TPlotSeriesEvent(TSeriesEventKind what, TChartSeries* whom) : kind(what), series(whom) {}
  TSeriesEventKind kind;
  TChartSeries* series;
};

class IPlotEventListener {
 public:
  virtual void PlotEvent(const TPlotEvent& event) = 0;

 protected:
  ~IPlotEventListener() = default;
};

// A panel that draws the same picture on the screen, on paper and into a file.
class TCustomPlotPanel : public TCustomControl, public ChangeSink {
  CHART_CLASS
  explicit TCustomPlotPanel(TComponent* owner);
  CHART_VALUE(TPanelBevel, BevelInner, bvNone)
  CHART_VALUE(TPanelBevel, BevelOuter, bvNone)
  CHART_RANGE(int, BevelWidth, 1, 0, 100)
  CHART_RANGE(int, BorderWidth, 0, 0, 100)

  bool AutoRepaint = true;  // while it is off, Invalidate does nothing
  void Changed() override;
  void Invalidate() override;
  void Paint() override;
  TSize PreferredSize() override { return {400, 250}; }
  TSize MinimumSize() override { return MinSize(); }
  // While the panel is drawn, the canvas that it is drawn on, whichever that is.
  TCanvas& Canvas() { return target_ ? *target_ : TCustomControl::Canvas(); }

  // A listener must leave before it dies; it may do so while it is being told.
  const std::vector<IPlotEventListener*>& Listeners() const { return listeners_; }
  void AddListener(IPlotEventListener* listener);
  void RemoveListener(IPlotEventListener* listener);
  void Broadcast(const TPlotEvent& event);

  // ---- Pictures ----
  void Draw(TCanvas& canvas, const TRect& rect);  // laid out for that rectangle
  // Laid out for `size` and then stretched, texts and lines with it.
  void DrawStretched(TCanvas& canvas, const TRect& rect, TSize size);
  std::unique_ptr<TBitmap> CreateBitmapImage(const TRect& rect, TColor ground = clWhite);
  std::unique_ptr<TMetafile> CreateMetafileImage(bool enhanced, const TRect& rect);
  virtual TSize PictureSize() { return {ClientWidth(), ClientHeight()}; }  // of the following ones
  void CopyToClipboardBitmap();
  void CopyToClipboardMetafile(bool enhanced);
  // Through SaveFile.
  void SaveToBitmapFile(const std::string& name);
  void SaveToMetafile(const std::string& name, bool enhanced);
  // A ground of that colour as it is drawn now: on the screen as it is, else as in a picture.
  TColor GroundShown(TColor color) const { return painting_screen_ ? color : GroundInPictures(color); }
  bool CanClipDrawing() const { return true; }  // every canvas here can, paper and recorded pictures too

  // ---- Printing ----
  TRect PrintMargins{15, 15, 15, 15};  // percent of the page on each side
  bool PrintProportional = true;
  int PrintResolution = 0;  // -30: laid out 30 percent larger and shrunk, so that texts and lines are finer
  bool Printing = false;    // drawn for paper or its preview: without the panel's bevels
  TRect CalcProportionalMargins() const;
  TRect CalcPrinterRect();
  TRect ScaleRectToPrintResolution(const TRect& rect) const;
  // The size for which it is laid out when it is printed into a rectangle of this shape.
  TSize PrintLayoutSize(const TRect& target) const;
  void PrintPartialRect(const TRect& rect);  // within a document that the caller has begun
  void PrintChart();

  // While its settings are read or copied they are not checked against each other.
  bool IsLoading() const { return load_depth_ > 0 || Loading(); }
  class LoadScope {
   public:
    explicit LoadScope(TCustomPlotPanel& panel) : panel_(panel) { ++panel_.load_depth_; }
    ~LoadScope() { --panel_.load_depth_; }
    LoadScope(const LoadScope&) = delete;
    LoadScope& operator=(const LoadScope&) = delete;

   private:
    TCustomPlotPanel& panel_;
  };
  void DefineProperties(TFiler& filer) override;

 protected:
  virtual void DrawBackground(Painter& painter, const Rect& rect);
  virtual void DrawContents(Painter& painter, const Rect& whole) {}
  Rect InsideBevels(const Rect& rect) const;
  bool IsDrawing() const { return target_ != nullptr; }
  bool IsPaintingScreen() const { return painting_screen_; }

 private:
  std::vector<IPlotEventListener*> listeners_;
  TCanvas* target_ = nullptr;
  int load_depth_ = 0;
  bool repaint_asked_ = false, painting_screen_ = false;
};

enum class TZoomDirection { Horizontal, Vertical, Both };

class TPlotZoom : public TChartPart {
  CHART_CLASS
  explicit TPlotZoom(ChangeSink* owner) : TChartPart(owner) {}
  CHART_VALUE(bool, Allow, true)
  CHART_VALUE(bool, Animated, false)
  CHART_RANGE(int, AnimatedSteps, 8, 0, 100)
  CHART_RANGE(int, MinimumPixels, 16, 0, 100)
  CHART_VALUE(TZoomDirection, Direction, TZoomDirection::Both)
  CHART_VALUE(TMouseButton, MouseButton, mbLeft)
  CHART_PART(TChartPen, Pen, kAxisColor)
  CHART_PART(TChartBrush, Brush)
};

enum class TBackImageMode { Stretch, Tile, Center };

class TCustomPlotPanelExtended : public TCustomPlotPanel {
  CHART_CLASS
  using TCustomPlotPanel::TCustomPlotPanel;
  CHART_PART(TChartGradient, Gradient)
  CHART_PART(TChartPicture, BackImage)
  CHART_VALUE(TBackImageMode, BackImageMode, TBackImageMode::Stretch)
  CHART_VALUE(bool, BackImageInside, false)  // behind the plot only
  CHART_VALUE(bool, BackImageTransp, false)
  CHART_PART(TPlotZoom, Zoom)
  bool GetAllowZoom() const { return Zoom().GetAllow(); }
  void SetAllowZoom(bool allow) { Zoom().SetAllow(allow); }

 protected:
  void DrawBackground(Painter& painter, const Rect& rect) override;
  void DrawBackImage(Painter& painter, const Rect& rect);
};

}  // namespace quillbox::chart
