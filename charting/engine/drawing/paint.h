#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "charting/engine/drawing/geometry.h"
#include "platform/ui/graphics.h"

// What a thing is drawn with, as plain values.
namespace quillbox::chart {

enum TGradientDirection {
  gdTopBottom,
  gdBottomTop,
  gdLeftRight,
  gdRightLeft,
  gdFromCenter,
  gdFromTopLeft,
  gdFromBottomLeft
};

struct Stroke {
  TColor color = clNone;
  int width = 1;
  TPenStyle style = psSolid;
  TPenEndStyle end = esRound;
  bool Visible() const { return color != clNone; }
  Stroke In(TColor other) const { return {Visible() ? other : clNone, width, style, end}; }
};

struct GradientPaint {
  TGradientDirection direction = gdTopBottom;
  TColor start = clWhite, middle = clNone, end = clWhite;
};

struct Fill {
  Fill() = default;
  Fill(TColor plain, int alpha = kOpaque) : color(plain), opacity(alpha) {}
  TColor color = clNone;
  int opacity = kOpaque;
  TBrushStyle hatch = bsSolid;  // drawn over the colour
  TColor hatch_color = clBlack;
  const TGraphic* image = nullptr;  // tiled over the colour
  std::optional<GradientPaint> gradient;
  bool Visible() const { return color != clNone; }
  bool Plain() const { return hatch == bsSolid && !image && !gradient; }
  Fill Shaded(double darkness) const;  // below 0: lighter
};

// A font made ready for measuring. Lines of a text are parted by CR, LF or both.
class TextStyle {
 public:
  explicit TextStyle(const TFont& font, double scale = 1);
  TextStyle Scaled(double factor) const;
  TextStyle In(TColor other) const;

  double LineHeight() const { return metrics_->height; }
  double LineWidth(std::string_view line) const;
  Size Measure(std::string_view text) const;
  // What is too wide keeps its beginning and its end, since long names often differ in the one or the other only.
  std::string Shortened(const std::string& text, double width) const;
  std::string Wrapped(const std::string& text, double width) const;  // broken at blanks
  const FontMetrics& Metrics() const { return *metrics_; }
  void ApplyTo(TFont& font) const;

  TColor color;
  int spacing = 0;  // between the characters
  Stroke outline;
  TColor shadow_color = clNone;
  Point shadow_offset;

 private:
  void SetHeight(double height);
  FontSpec spec_;
  TFontStyles styles_;
  const FontMetrics* metrics_ = nullptr;
};

// Takes the first line off `text`.
std::string_view TakeLine(std::string_view& text);

}  // namespace quillbox::chart
