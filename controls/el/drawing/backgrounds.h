#pragma once

#include <vector>

#include "platform/ui/pictures.h"

// Pieces of a background that is laid out over something larger.
namespace quillbox::el {

enum TElBkGndType {
  bgtTileBitmap,
  bgtStretchBitmap,
  bgtColorFill,
  bgtCenterBitmap,
  bgtHorzGradient,
  bgtVertGradient,
  bgtTopLeftBitmap
};
std::vector<std::string> BackgroundTypeNames();
constexpr bool IsGradient(TElBkGndType type) { return type == bgtHorzGradient || type == bgtVertGradient; }

// Paints `rect` of a canvas whose origin lies at `origin` of the layout. Gradients are not its business.
void PaintBackgroundArea(TCanvas& canvas, const TRect& rect, TElBkGndType type, const TBitmap& bitmap, TColor color,
                         TPoint origin, const TRect& layout);

struct BackgroundLayer {
  TElBkGndType type = bgtColorFill;
  TColor fill_color = clBtnFace;
  TRect layout;
  TPoint tiles_from = {};  // in the layout
  TPoint shift = {};
  TColor hatch_color = clNone;  // laid over the picture in dots
  bool invert = false;
};
void PaintBackgroundLayer(TCanvas& canvas, const TRect& rect, const TBitmap& bitmap, const BackgroundLayer& layer);

TColor BottomRightColor(const TBitmap& bitmap);
// The runs of pixels that have another colour, row by row.
std::vector<TRect> RegionFromBitmap(const TBitmap& picture, TColor transparent);

}  // namespace quillbox::el
