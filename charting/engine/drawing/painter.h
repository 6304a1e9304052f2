#pragma once

#include "charting/engine/drawing/paint.h"
#include "platform/ui/controls.h"

namespace quillbox::chart {

// The one way from a chart to a canvas, whether screen, bitmap, printer or recorded picture. Upright
// and level edges are put on whole pixels, everything else is smoothed.
//
// A painter without a canvas draws nothing and notes whether a shape covers one place. So whatever
// can be drawn can be clicked, without a second description of its outline.
class Painter {
 public:
  explicit Painter(TCanvas& canvas);
  explicit Painter(Point probe) : probe_(probe) {}
  ~Painter();
  Painter(const Painter&) = delete;
  Painter& operator=(const Painter&) = delete;

  bool Probing() const { return canvas_ == nullptr; }
  bool DrawsPixels() const;  // one for one: neither on paper, nor recorded, nor stretched
  bool TakeHit() { return std::exchange(hit_, false); }  // since it was asked last

  void Line(Point from, Point to, const Stroke& stroke);
  void Polyline(std::span<const Point> points, const Stroke& stroke);
  void Polygon(std::span<const Point> points, const Fill& fill, const Stroke& stroke);
  void Rectangle(const Rect& rect, const Fill& fill, const Stroke& stroke);
  void RoundRectangle(const Rect& rect, double radius, const Fill& fill, const Stroke& stroke);
  void Ellipse(const Rect& rect, const Fill& fill, const Stroke& stroke);
  void Picture(const Rect& rect, const TGraphic& picture);
  void TilePicture(const Rect& rect, const TGraphic& picture);
  void CheckBox(Point corner, bool checked);
  void Lend(const std::function<void()>& draw);  // to others, who find plain tools on the canvas

  // Around its centre, turned anticlockwise.
  void Text(const TextStyle& style, std::string_view text, Point centre, double degrees = 0,
            TAlignment alignment = taCenter);
  void TextIn(const TextStyle& style, std::string_view text, const Rect& rect, TAlignment alignment);

  // Nothing is drawn outside the polygon while this lives; an empty one clips nothing.
  class Clip {
   public:
    Clip(Painter& painter, std::span<const Point> polygon);
    Clip(Painter& painter, const Rect& rect) : Clip(painter, rect.Rounded().Corners()) {}
    ~Clip();
    Clip(const Clip&) = delete;
    Clip& operator=(const Clip&) = delete;

   private:
    Painter& painter_;
    bool active_, was_blind_;
  };

 private:
  void UseStroke(const Stroke& stroke);
  void UseBrush(TColor color, TBrushStyle style, int opacity);
  void Shape(const TPath& path, const Fill& fill, const Stroke& stroke);
  void FillPattern(const TPath& path, const Fill& fill);
  void TextLine(const TextStyle& style, std::string_view line, Point corner, TColor color);
  void DressedTextLine(const TextStyle& style, std::string_view line, Point corner);
  void ProbeLine(std::span<const Point> points, const Stroke& stroke);

  TCanvas* canvas_ = nullptr;
  TPen old_pen_;  // the canvas gets its own back
  TBrush old_brush_;
  TFont old_font_;
  Point probe_;
  bool hit_ = false;
  bool blind_ = false;  // the probe lies outside the clip
};

inline constexpr int kCheckBoxSize = 13;
void PlotDrawCheckBox(TCanvas& canvas, int x, int y, bool checked);

}  // namespace quillbox::chart
