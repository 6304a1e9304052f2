#pragma once

#include <string_view>

#include "platform/ui/pictures.h"

// Areas, arrows, pictures and texts. Pen, brush and font are left as they were.
namespace quillbox::el {

void FillSolidRect(TCanvas& canvas, const TRect& rect, TColor color);

struct Gradient {
  TColor start = clBlack, end = clBlack;
  int steps = 16;
  bool vertical = false;
};
void GradientFill(TCanvas& canvas, const TRect& rect, const Gradient& gradient);
// The piece `clip` of a gradient laid out over `layout`, in which the canvas's origin lies at `offset`.
void GradientFillClipped(TCanvas& canvas, const TRect& clip, const TRect& layout, const Gradient& gradient,
                         TPoint offset);

// `alpha` runs from 0, nothing, to 256; without `use_constant` the source's own counts.
void AlphaBlendRect(TCanvas& canvas, const TRect& target, const TBitmap& source, const TRect& part,
                    bool use_constant, int alpha);
void BlendRectWithColor(TCanvas& canvas, const TRect& rect, TColor color, int alpha);
void DrawTransparentBitmap(TCanvas& canvas, const TBitmap& bitmap, TPoint at, const TRect& part,
                           TColor transparent);
// Its dark pixels embossed, the rest see-through.
TBitmap MakeDisabledImage(const TBitmap& bitmap);

enum class ArrowDirection { Left, Up, Right, Down };
void DrawArrow(TCanvas& canvas, ArrowDirection direction, const TRect& rect, bool enabled, TColor color);

enum TElTextDrawType { tdtNormal, tdtShadowed, tdtRaised };
void DrawColoredText(TCanvas& canvas, TRect rect, std::string_view text, TColor color, unsigned flags);
void DrawTypedText(TCanvas& canvas, TRect rect, std::string_view text, TElTextDrawType type, unsigned flags);

}  // namespace quillbox::el
