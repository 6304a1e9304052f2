#pragma once

#include <span>
#include <string_view>

#include "platform/ui/graphics.h"
#include "wordproc/engine/layout/width_cache.h"

namespace quillbox::wp {

// A canvas that is drawn on in layout units. Edges fall on whole pixels, the same ones wherever
// the view is scrolled; characters stand where their advances put them.
class Surface {
 public:
  // `origin` is the pixel of the layout's (0, 0); the scales are pixels for one unit.
  Surface(TCanvas& canvas, TPoint origin, double scale_x, double scale_y)
      : canvas_(canvas), origin_(origin), scale_x_(scale_x), scale_y_(scale_y) {}

  TCanvas& Canvas() const { return canvas_; }
  Surface Moved(int dx, int dy) const;  // for a text whose (0, 0) lies there
  TPoint ToDevice(TPoint point) const;
  TRect ToDevice(const TRect& rect) const;
  TRect Visible() const;  // what the clip lets through
  int Pixel() const;      // of a screen, in layout units; at least 1
  double ScaleY() const { return scale_y_; }

  void Fill(const TRect& rect, TColor color) const;
  // A level or upright bar, at least one pixel thick. `rect` is all that it covers.
  void Rule(const TRect& rect, TColor color, TPenStyle style = psSolid) const;
  void Frame(const TRect& rect, TColor color, int thickness) const;
  void Line(TPoint from, TPoint to, TColor color) const;
  // No advances: those of the font.
  void Text(TPoint baseline, std::u16string_view chars, const FontWidths& font, TColor color,
            std::span<const int> advances = {}) const;

 private:
  TCanvas& canvas_;
  TPoint origin_;
  double scale_x_;
  double scale_y_;
  TPoint shift_;  // layout units
};

}  // namespace quillbox::wp
