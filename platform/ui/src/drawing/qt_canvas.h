#pragma once

#include <vector>

#include "platform/ui/graphics.h"
#include "platform/ui/metafile/drawing.h"
#include "platform/ui/src/fonts/fonts.h"
#include "platform/ui/src/qt_all.h"

namespace quillbox {

// The canvas over a QPainter. Every coordinate is turned into whole device pixels
// first; lines, frames and fills are then made of rectangles, so that they cover the
// same pixels on every paint engine and double cleanly on fine screens.
class PainterCanvas : public TCanvas {
 public:
  PainterCanvas(QPainter& painter, QImage* image, int ppi_x, int ppi_y, bool printer);
  // The painter has begun anew, on a device of another size: the clip is lifted, all else stays.
  void DeviceChanged();
  std::function<void()> on_drawn;  // after each operation that draws

  void MoveTo(int x, int y) override {
    position_ = {x, y};
    dash_phase_ = 0;
  }
  void LineTo(int x, int y) override;
  TPoint PenPos() const override { return position_; }
  void Rectangle(const TRect& rect) override;
  void FillRect(const TRect& rect) override;
  void FrameRect(const TRect& rect) override;
  void RoundRect(const TRect& rect, int rx, int ry) override;
  void Ellipse(const TRect& rect) override;
  void Arc(const TRect& rect, TPoint from, TPoint to) override;
  void Pie(const TRect& rect, TPoint from, TPoint to) override;
  void Polygon(std::span<const TPoint> points, bool winding) override;
  void Polyline(std::span<const TPoint> points) override;
  void DrawFocusRect(const TRect& rect) override;
  void GradientFill(const TRect& rect, TColor from, TColor to, bool vertical) override;
  TColor GetPixel(int x, int y) const override;
  void SetPixel(int x, int y, TColor color) override;
  void InvertRect(const TRect& rect) override;

  void SetSmoothing(bool on) override;
  bool GetSmoothing() const override { return state_.smoothing; }
  void DrawPath(const TPath& path) override { PaintPath(path, true, true); }
  void StrokePath(const TPath& path) override { PaintPath(path, true, false); }
  void FillPath(const TPath& path) override { PaintPath(path, false, true); }
  void FillGradient(const TPath& path, const TGradient& gradient) override;

  void TextOut(int x, int y, std::string_view text) override;
  void TextRect(const TRect& rect, int x, int y, std::string_view text) override;
  void TextOutSpaced(int x, int y, std::string_view text, std::span<const int> advances) override;
  void WideTextOut(int x, int y, std::u16string_view text, std::span<const int> advances) override;

  void Draw(int x, int y, const TGraphic& graphic) override;
  void StretchDraw(const TRect& rect, const TGraphic& graphic) override;
  void CopyRect(const TRect& target, const TBitmap& source, const TRect& part) override;
  void BrushCopy(const TRect& target, const TBitmap& source, const TRect& part, TColor transparent) override;
  void BlendRect(const TRect& target, const TBitmap& source, const TRect& part, int opacity) override;
  void SetCopyMode(TCopyMode mode) override { state_.copy_mode = mode; }
  TCopyMode GetCopyMode() const override { return state_.copy_mode; }
  void Replay(const metafile::Drawing& drawing, const TRect& rect) override;

  TRect ClipRect() const override;
  void IntersectClipRect(const TRect& rect) override;
  void ExcludeClipRect(const TRect& rect) override;
  void IntersectClipPath(const TPath& path) override;
  void ResetClip() override;
  void FixClip() override { state_.fixed_clip = state_.clip; }
  void Save() override;
  void Restore() override;
  void SetOrigin(int x, int y) override { state_.origin = {x, y}; }
  TPoint GetOrigin() const override { return state_.origin; }

  void SetMapping(Mapping mapping) override { state_.mapping = mapping; }
  Mapping GetMapping() const override { return state_.mapping; }
  void SetScale(double x, double y) override;
  TPointF GetScale() const override;
  TPoint ToDevice(TPoint logical) const override;
  TPoint FromDevice(TPoint device) const override;
  int PixelsPerInchX() const override { return ppi_x_; }
  int PixelsPerInchY() const override { return ppi_y_; }
  bool IsPrinter() const override { return printer_; }

  void DrawFrameControl(const TRect& rect, TFrameControl control, unsigned state) override;

 protected:
  void DrawChars(int x, int y, std::string_view text, std::span<const int> advances, bool underlined) override;

  // In device pixels: what lies in the area and in all of the paths.
  struct Clip {
    QRegion area;
    metafile::ClipPaths paths;
    friend bool operator==(const Clip&, const Clip&) = default;
  };
  virtual void SendClip(const Clip& clip);
  virtual void PutText(const metafile::Text& text);

 private:
  struct State {
    Clip clip, fixed_clip;
    TPoint origin;
    Mapping mapping = Mapping::Pixels;
    TPointF scale{1, 1};  // of Mapping::Scaled
    bool smoothing = false;
    TCopyMode copy_mode = cmSrcCopy;
  };

  // Lives through an operation that draws, and ends its way of mixing colours. The outermost one calls on_drawn.
  class Stroke {
   public:
    explicit Stroke(PainterCanvas& canvas) : canvas_(canvas) { ++canvas_.strokes_; }
    ~Stroke() noexcept(false) {
      canvas_.painter_.setCompositionMode(QPainter::CompositionMode_SourceOver);
      if (--canvas_.strokes_ == 0 && canvas_.on_drawn && std::uncaught_exceptions() == 0) canvas_.on_drawn();
    }
    Stroke(const Stroke&) = delete;
    Stroke& operator=(const Stroke&) = delete;

   private:
    PainterCanvas& canvas_;
  };

  bool Vector() const { return printer_ || IsRecording(); }  // the device has no pixels
  bool WholePixels() const { return !Vector() && painter_.device()->devicePixelRatio() == 1.0; }
  TPointF ToDeviceF(TPointF logical) const;
  TPath DevicePath(const TPath& path) const;
  void PaintPath(const TPath& path, bool stroked, bool filled);
  QRect DeviceRect(const TRect& rect) const;  // right way round whatever the mapping
  QBrush FillBrush() const;
  int PenWidth() const;
  bool PenVisible() const { return pen_.GetStyle() != psClear; }
  QPen MakePen(int width) const;
  QColor PenColor() const;
  bool JoinedPen() const;  // its lines must be drawn in one go, not one by one

  // Device pixels from here on.
  void Fill(const QRect& rect, const QBrush& brush);
  void Frame(const QRect& rect, int width);
  void Line(TPoint from, TPoint to);
  void ThinLine(TPoint from, TPoint to);
  QRectF Outline(const QRect& rect) const;
  void PutShape(const metafile::Shape& shape, bool smooth);
  void PutImage(const metafile::Image& image);
  void ApplyPenMode();
  void TakePen(const QBrush& brush);

  void FillTextGround(int x, int y, int width);
  void DrawWideChars(int x, int y, std::u16string_view text, std::span<const int> advances, bool underlined);
  void DrawImage(const QRect& place, const QImage& image, const QRect& part, bool mirror_x, bool mirror_y,
                 bool smooth);
  const FontFace& Face();
  void NarrowClip(TPath device_path);
  void ApplyClip() { SendClip(state_.clip); }

  QPainter& painter_;
  QImage* image_;
  int ppi_x_, ppi_y_;
  bool printer_;
  State state_;
  int strokes_ = 0;
  TPoint position_;
  int dash_phase_ = 0;  // how far the pattern of a broken pen has come along a polyline
  std::vector<State> saved_;

  // The face of the last text; most texts of a pass have the same font.
  FontSpec face_spec_;
  const FontFace* face_ = nullptr;
  unsigned face_generation_ = 0;
  std::vector<quint32> glyphs_;
  std::vector<QPointF> places_;
};

}  // namespace quillbox
