#pragma once

#include <vector>

#include "platform/ui/graphics.h"
#include "platform/ui/src/fonts.h"
#include "platform/ui/src/qt_all.h"

namespace quillbox {

// The canvas over a QPainter. Every coordinate is turned into whole device pixels
// first; lines, frames and fills are then made of rectangles, so that they cover the
// same pixels on every paint engine and double cleanly on fine screens.
class PainterCanvas : public TCanvas {
 public:
  PainterCanvas(QPainter& painter, QImage* image, int ppi_x, int ppi_y, bool printer);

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

  void TextOut(int x, int y, std::string_view text) override;
  void TextRect(const TRect& rect, int x, int y, std::string_view text) override;
  void TextOutSpaced(int x, int y, std::string_view text, std::span<const int> advances) override;

  void Draw(int x, int y, const TGraphic& graphic) override;
  void StretchDraw(const TRect& rect, const TGraphic& graphic) override;
  void CopyRect(const TRect& target, const TBitmap& source, const TRect& part) override;
  void BrushCopy(const TRect& target, const TBitmap& source, const TRect& part, TColor transparent) override;

  TRect ClipRect() const override;
  void IntersectClipRect(const TRect& rect) override;
  void ExcludeClipRect(const TRect& rect) override;
  void Save() override;
  void Restore() override;
  void SetOrigin(int x, int y) override { origin_ = {x, y}; }
  TPoint GetOrigin() const override { return origin_; }

  void SetMapping(Mapping mapping) override { mapping_ = mapping; }
  Mapping GetMapping() const override { return mapping_; }
  TPoint ToDevice(TPoint logical) const override;
  TPoint FromDevice(TPoint device) const override;
  int PixelsPerInchX() const override { return ppi_x_; }
  int PixelsPerInchY() const override { return ppi_y_; }
  bool IsPrinter() const override { return printer_; }

  void DrawFrameControl(const TRect& rect, TFrameControl control, unsigned state) override;

 protected:
  void DrawChars(int x, int y, std::string_view text, std::span<const int> advances, bool underlined) override;

 private:
  struct State {
    QRegion clip;
    TPoint origin;
    Mapping mapping;
  };

  QRect DeviceRect(const TRect& rect) const;  // right way round whatever the mapping
  double Scale() const { return mapping_ == Mapping::Pixels ? 1.0 : ppi_x_ / 254.0; }
  QBrush FillBrush() const;
  int PenWidth() const;
  bool PenVisible() const { return pen_.GetStyle() != psClear; }
  QPen MakePen(int width) const;

  // Device pixels from here on.
  void Fill(const QRect& rect, const QBrush& brush);
  void Frame(const QRect& rect, int width);
  void Line(TPoint from, TPoint to);
  void ThinLine(TPoint from, TPoint to);
  void Dashes(TPoint from, TPoint to);
  void ApplyPenMode();
  void EndPenMode();

  void FillTextGround(int x, int y, int width);
  void DrawImage(const TRect& target, const QImage& image, const QRect& part, bool mirror_x, bool mirror_y,
                 bool smooth);
  const FontFace& Face();
  void ApplyClip();

  QPainter& painter_;
  QImage* image_;
  int ppi_x_, ppi_y_;
  bool printer_;
  Mapping mapping_ = Mapping::Pixels;
  TPoint origin_;
  TPoint position_;
  int dash_phase_ = 0;  // how far the pattern of a broken pen has come along a polyline
  QRegion clip_;
  std::vector<State> saved_;

  // The face of the last text; most texts of a pass have the same font.
  FontSpec face_spec_;
  const FontFace* face_ = nullptr;
  unsigned face_generation_ = 0;
  std::vector<quint32> glyphs_;
  std::vector<QPointF> places_;
};

}  // namespace quillbox
