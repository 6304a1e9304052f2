// Bitmaps, and the rectangles that are filled by the same records.
#include "platform/ui/metafile/reading/player.h"

namespace quillbox::metafile {

std::shared_ptr<TBitmap> Player::Load(const StoredBitmap& stored, bool with_alpha) {
  Spend(std::min<std::int64_t>(stored.PixelCount(), INT32_MAX) * 4);
  return Decode(stored, with_alpha);
}

// Patterns are a few pixels of a device long gone; from a distance they were a shade.
Filling Player::PatternBrush(const StoredBitmap& stored) {
  const std::shared_ptr<TBitmap> pattern = Load(stored);
  return {pattern ? AverageColor(*pattern) : clGray};
}

void Player::PutBitmap(BitmapCall call, TPoint source_corner, TSize source_size) {
  const TPath area = TPath().AddRect(call.target);
  if (call.operation == kRasterBrush) return Fill(area, now.brush);
  if (call.operation == kRasterBlack) return Fill(area, {clBlack});
  if (call.operation == kRasterWhite) return Fill(area, {clWhite});
  if (!call.pixels) return;

  const auto span = [](int start, int length, int size) {
    const std::int64_t end = std::int64_t{start} + length;
    const auto inside = [size](std::int64_t v) { return static_cast<int>(std::clamp<std::int64_t>(v, 0, size)); };
    return length < 0 ? std::pair(inside(end), inside(start)) : std::pair(inside(start), inside(end));
  };
  const auto [left, right] = span(source_corner.x, source_size.cx, call.pixels->GetWidth());
  const auto [top, bottom] = span(source_corner.y, source_size.cy, call.pixels->GetHeight());
  TRectF& target = call.target;
  if (source_size.cx < 0) std::swap(target.left, target.right);
  if (source_size.cy < 0) std::swap(target.top, target.bottom);

  const Matrix m = ToDrawing();
  Image image{Cropped(std::move(call.pixels), {left, top, right, bottom}),
              m({target.left, target.top}),
              m({target.right, target.top}),
              m({target.left, target.bottom}),
              cmSrcCopy,
              call.opacity};
  for (const TCopyMode mode : {cmSrcInvert, cmSrcAnd, cmSrcPaint})
    if (kRasterOfCopyMode[mode] == call.operation) image.mode = mode;
  if (image.pixels && !JoinWithMask(image)) Add(std::move(image));
}

// A mask and then a picture in the same place are one picture with see-through parts. In that
// form it can be scaled smoothly and printed.
bool Player::JoinWithMask(const Image& image) {
  Image* mask = drawing_.items.empty() ? nullptr : std::get_if<Image>(&drawing_.items.back().what);
  if (!mask || mask->top_left != image.top_left || mask->top_right != image.top_right ||
      mask->bottom_left != image.bottom_left || mask->pixels->GetWidth() != image.pixels->GetWidth() ||
      mask->pixels->GetHeight() != image.pixels->GetHeight())
    return false;
  const bool cuts_hole = mask->mode == cmSrcAnd && (image.mode == cmSrcPaint || image.mode == cmSrcInvert);
  const bool whitens = mask->mode == cmSrcPaint && image.mode == cmSrcAnd;
  if ((!cuts_hole && !whitens) || !IsMask(*mask->pixels)) return false;
  mask->pixels = Masked(*image.pixels, *mask->pixels, cuts_hole);
  mask->mode = cmSrcCopy;
  return true;
}

}  // namespace quillbox::metafile
