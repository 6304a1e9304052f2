#include "controls/el/drawing/fills.h"

#include "controls/el/tools/colors.h"
#include "controls/el/tools/tools.h"
#include "platform/base/numbers.h"

namespace quillbox::el {
namespace {

int OpacityOf(int alpha) { return MulDiv(std::clamp(alpha, 0, 256), kOpaque, 256); }

void Fill(TCanvas& canvas, const TRect& rect, TColor color, int opacity) {
  if (rect.Empty()) return;
  TBrush before, plain;
  before.Assign(canvas.Brush());
  plain.SetColor(color);
  plain.SetOpacity(opacity);
  canvas.Brush().Assign(plain);
  canvas.FillRect(rect);
  canvas.Brush().Assign(before);
}

TColor BandColor(const Gradient& gradient, int band) {
  if (band == 0) return gradient.start;
  const auto mix = [&](int (*channel)(TColor)) {
    const int from = channel(gradient.start);
    return from + MulDiv(band, channel(gradient.end) - from, gradient.steps - 1);
  };
  return MakeRGB(mix(ColorRed), mix(ColorGreen), mix(ColorBlue));
}

constexpr int kArrowLength = 4, kArrowBase = 7;

void DrawTriangle(TCanvas& canvas, ArrowDirection direction, TPoint corner, TColor color) {
  const bool sideways = direction == ArrowDirection::Left || direction == ArrowDirection::Right;
  const bool tip_first = direction == ArrowDirection::Left || direction == ArrowDirection::Up;
  for (int line = 0; line < kArrowLength; ++line) {
    const int inset = tip_first ? kArrowLength - 1 - line : line;
    const TRect stroke = sideways ? TRect{line, inset, line + 1, kArrowBase - inset}
                                  : TRect{inset, line, kArrowBase - inset, line + 1};
    FillSolidRect(canvas, stroke.Offset(corner.x, corner.y), color);
  }
}

}  // namespace

void FillSolidRect(TCanvas& canvas, const TRect& rect, TColor color) { Fill(canvas, rect, color, kOpaque); }

void GradientFill(TCanvas& canvas, const TRect& rect, const Gradient& gradient) {
  GradientFillClipped(canvas, rect, rect, gradient, {});
}

void GradientFillClipped(TCanvas& canvas, const TRect& clip, const TRect& layout, const Gradient& gradient,
                         TPoint offset) {
  const TRect whole = layout.Offset(-offset.x, -offset.y);
  if (gradient.start == gradient.end) return FillSolidRect(canvas, whole.Intersected(clip), gradient.start);
  const int size = gradient.vertical ? whole.Height() : whole.Width();
  for (int i = 0; i < gradient.steps; ++i) {
    const int from = MulDiv(i, size, gradient.steps), to = MulDiv(i + 1, size, gradient.steps);
    const TRect band = gradient.vertical ? TRect{whole.left, whole.top + from, whole.right, whole.top + to}
                                         : TRect{whole.left + from, whole.top, whole.left + to, whole.bottom};
    FillSolidRect(canvas, band.Intersected(clip), BandColor(gradient, i));
  }
}

void AlphaBlendRect(TCanvas& canvas, const TRect& target, const TBitmap& source, const TRect& part,
                    bool use_constant, int alpha) {
  canvas.BlendRect(target, source, part, use_constant ? OpacityOf(alpha) : kOpaque);
}

void BlendRectWithColor(TCanvas& canvas, const TRect& rect, TColor color, int alpha) {
  Fill(canvas, rect, color, OpacityOf(alpha));
}

void DrawTransparentBitmap(TCanvas& canvas, const TBitmap& bitmap, TPoint at, const TRect& part,
                           TColor transparent) {
  canvas.BrushCopy(TRect::Sized(at.x, at.y, part.Width(), part.Height()), bitmap, part, transparent);
}

TBitmap MakeDisabledImage(const TBitmap& bitmap) {
  TBitmap embossed(bitmap.GetWidth(), bitmap.GetHeight());
  if (embossed.Empty()) return embossed;
  embossed.Fill(clNone);
  embossed.Canvas().Draw(1, 1, bitmap.Silhouette(clBtnHighlight));
  embossed.Canvas().Draw(0, 0, bitmap.Silhouette(clBtnShadow));
  return embossed;
}

void DrawArrow(TCanvas& canvas, ArrowDirection direction, const TRect& rect, bool enabled, TColor color) {
  const bool sideways = direction == ArrowDirection::Left || direction == ArrowDirection::Right;
  const TSize size = sideways ? TSize{kArrowLength, kArrowBase} : TSize{kArrowBase, kArrowLength};
  if (rect.Width() < size.cx - 1 || rect.Height() < size.cy - 1) return;
  const TPoint corner = rect.TopLeft() + CenterRect(size.cx, rect.Width(), size.cy, rect.Height()).TopLeft();
  if (!enabled) DrawTriangle(canvas, direction, corner + TPoint{1, 1}, clBtnHighlight);
  DrawTriangle(canvas, direction, corner, enabled ? color : clBtnShadow);
}

void DrawColoredText(TCanvas& canvas, TRect rect, std::string_view text, TColor color, unsigned flags) {
  const TColor own = canvas.Font().GetColor();
  canvas.Font().SetColor(color);
  canvas.DrawText(text, rect, flags);
  canvas.Font().SetColor(own);
}

void DrawTypedText(TCanvas& canvas, TRect rect, std::string_view text, TElTextDrawType type, unsigned flags) {
  if (type == tdtShadowed) DrawColoredText(canvas, rect.Offset(2, 2), text, clBtnShadow, flags);
  if (type == tdtRaised) DrawColoredText(canvas, rect.Offset(-1, -1), text, clBtnHighlight, flags);
  canvas.DrawText(text, rect, flags);
}

}  // namespace quillbox::el
