#include "controls/el/drawing/backgrounds.h"

#include "controls/el/drawing/fills.h"
#include "controls/el/tools/tools.h"

namespace quillbox::el {
namespace {

TColor PixelAt(const TBitmap& bitmap, int x, int y) {
  const std::uint32_t pixel = bitmap.ScanLine(y)[x];
  return RGB(pixel >> 16, pixel >> 8, pixel);
}

TRect PictureBounds(const TBitmap& bitmap, TElBkGndType type, const TRect& layout) {
  if (type == bgtStretchBitmap) return layout;
  TPoint at = layout.TopLeft();
  if (type == bgtCenterBitmap)
    at = at + CenterRect(bitmap.GetWidth(), layout.Width(), bitmap.GetHeight(), layout.Height()).TopLeft();
  return TRect::Sized(at.x, at.y, bitmap.GetWidth(), bitmap.GetHeight());
}

// Everything in the canvas's own coordinates.
void DrawPicture(TCanvas& canvas, const TRect& rect, TElBkGndType type, const TBitmap& bitmap, const TRect& layout,
                 TPoint tiles_from) {
  const int width = bitmap.GetWidth(), height = bitmap.GetHeight();
  const TRect whole{0, 0, width, height};
  const SavedCanvas saved(canvas);
  canvas.IntersectClipRect(rect);
  if (type != bgtTileBitmap) return canvas.CopyRect(PictureBounds(bitmap, type, layout), bitmap, whole);
  const auto first = [](int from, int anchor, int step) { return from - ((from - anchor) % step + step) % step; };
  for (int y = first(rect.top, tiles_from.y, height); y < rect.bottom; y += height)
    for (int x = first(rect.left, tiles_from.x, width); x < rect.right; x += width)
      canvas.CopyRect(whole.Offset(x, y), bitmap, whole);
}

void Hatch(TBitmap& piece, TPoint at, bool chequered, TColor color) {
  const TColor rgb = ColorToRGB(color);
  const std::uint32_t dot = 0xFF000000 | RGB(BlueOf(rgb), GreenOf(rgb), RedOf(rgb));
  for (int y = 0; y < piece.GetHeight(); ++y) {
    std::uint32_t* line = piece.ScanLine(y);
    for (int x = 0; x < piece.GetWidth(); ++x) {
      const bool odd_x = (at.x + x) & 1, odd_y = (at.y + y) & 1;
      if (chequered ? odd_x != odd_y : odd_x && odd_y) line[x] = dot;
    }
  }
}

}  // namespace

std::vector<std::string> BackgroundTypeNames() {
  return {"bgtTileBitmap",   "bgtStretchBitmap", "bgtColorFill",    "bgtCenterBitmap",
          "bgtHorzGradient", "bgtVertGradient",  "bgtTopLeftBitmap"};
}

void PaintBackgroundArea(TCanvas& canvas, const TRect& rect, TElBkGndType type, const TBitmap& bitmap, TColor color,
                         TPoint origin, const TRect& layout) {
  if (IsGradient(type)) return;
  FillSolidRect(canvas, rect, color);
  if (type == bgtColorFill || bitmap.Empty()) return;
  const TRect placed = layout.Offset(-origin.x, -origin.y);
  DrawPicture(canvas, rect.Intersected(placed), type, bitmap, placed, TPoint() - origin);
}

void PaintBackgroundLayer(TCanvas& canvas, const TRect& rect, const TBitmap& bitmap, const BackgroundLayer& layer) {
  if (IsGradient(layer.type)) return;
  if (layer.type == bgtColorFill || bitmap.Empty()) return FillSolidRect(canvas, rect, layer.fill_color);
  if (layer.type == bgtCenterBitmap || layer.type == bgtTopLeftBitmap)
    FillSolidRect(canvas, rect, layer.fill_color);

  TRect wanted = rect.Offset(-layer.shift.x, -layer.shift.y);
  if (layer.type != bgtTileBitmap) wanted = wanted.Intersected(PictureBounds(bitmap, layer.type, layer.layout));
  if (wanted.Empty()) return;
  TBitmap piece(wanted.Width(), wanted.Height());
  const TRect whole{0, 0, wanted.Width(), wanted.Height()};
  const TRect layout = layer.layout.Offset(-wanted.left, -wanted.top);
  DrawPicture(piece.Canvas(), whole, layer.type, bitmap, layout, layout.TopLeft() + layer.tiles_from);

  const TRect target = wanted.Offset(-layer.shift.x, -layer.shift.y);
  if (layer.hatch_color != clNone) Hatch(piece, target.TopLeft(), layer.type == bgtTileBitmap, layer.hatch_color);
  const SavedCanvas saved(canvas);
  canvas.SetCopyMode(layer.invert ? cmSrcInvert : cmSrcCopy);
  canvas.CopyRect(target, piece, whole);
}

TColor BottomRightColor(const TBitmap& bitmap) {
  return bitmap.Empty() ? clNone : PixelAt(bitmap, bitmap.GetWidth() - 1, bitmap.GetHeight() - 1);
}

std::vector<TRect> RegionFromBitmap(const TBitmap& picture, TColor transparent) {
  const TColor left_out = ColorToRGB(transparent);
  std::vector<TRect> runs;
  for (int y = 0; y < picture.GetHeight(); ++y) {
    for (int x = 0; x < picture.GetWidth(); ++x) {
      if (PixelAt(picture, x, y) == left_out) continue;
      if (!runs.empty() && runs.back().top == y && runs.back().right == x)
        ++runs.back().right;
      else
        runs.push_back(TRect::Sized(x, y, 1, 1));
    }
  }
  return runs;
}

}  // namespace quillbox::el
