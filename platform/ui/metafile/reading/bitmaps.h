#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

#include "platform/ui/pictures.h"

// The bitmaps inside a metafile.
namespace quillbox::metafile {

struct StoredBitmap {
  std::string_view info;  // header and colours
  std::string_view bits;
  static StoredBitmap Packed(std::string_view both);
  std::int64_t PixelCount() const;
};

// Some records count the rows of their source as they are stored, mostly from the bottom.
TPoint CornerFromTop(const StoredBitmap& stored, TPoint corner, TSize size);

// Raises ETruncated when the bits are fewer than the header says; null for a kind that is unknown.
std::shared_ptr<TBitmap> Decode(const StoredBitmap& stored, bool with_alpha = false);
std::shared_ptr<TBitmap> Cropped(std::shared_ptr<TBitmap> bitmap, const TRect& part);  // null when nothing is left
TColor AverageColor(const TBitmap& bitmap);
// The picture, see-through where the mask is white, or where it is black.
std::shared_ptr<TBitmap> Masked(const TBitmap& picture, const TBitmap& mask, bool white_is_clear);
bool IsMask(const TBitmap& bitmap);  // nothing but black and white

}  // namespace quillbox::metafile
