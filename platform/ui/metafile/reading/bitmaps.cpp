#include "platform/ui/metafile/reading/bitmaps.h"

#include <array>
#include <bit>

#include "platform/ui/metafile/bytes.h"
#include "platform/ui/metafile/records.h"

namespace quillbox::metafile {
namespace {

constexpr std::uint32_t kSolid = 0xFF000000, kWhite = 0xFFFFFF;
enum Compression : std::uint32_t { kPlain = 0, kRuns8 = 1, kRuns4 = 2, kFields = 3 };

struct Header {
  explicit Header(std::string_view info) {
    constexpr std::uint32_t kOldHeaderSize = 12;
    ByteReader in(info);
    size = in.U32();
    const bool old = size == kOldHeaderSize;
    width = old ? in.U16() : in.I32();
    height = old ? in.U16() : in.I32();
    bottom_up = height > 0;
    height = std::abs(height);
    in.Skip(2);
    bits = in.U16();
    if (old) {
      color_size = 3;
    } else {
      compression = in.U32();
      in.Skip(12);
      colors = in.U32();
    }
    if (colors == 0 && bits <= 8) colors = size_t{1} << bits;
  }
  size_t ColorsAt() const { return size + (compression == kFields && size == kBitmapHeaderSize ? 12 : 0); }

  size_t size = 0, colors = 0, color_size = 4;
  std::int64_t width = 0, height = 0;
  int bits = 0;
  std::uint32_t compression = kPlain;
  bool bottom_up = true;
};

// Turns the number that stands for a pixel into its colour.
class Colors {
 public:
  Colors(const Header& header, std::string_view info, bool with_alpha) : bits_(header.bits), alpha_(with_alpha) {
    if (bits_ == 16) fields_ = {0x7C00, 0x03E0, 0x001F};
    if (header.compression == kFields) {
      ByteReader in(ByteReader(info).Slice(kBitmapHeaderSize, 12));
      for (std::uint32_t& field : fields_) field = in.U32();
    }
    // Without its colours a bitmap is grey, from black to white.
    for (size_t i = 0; bits_ <= 8 && i < size_t{1} << bits_; ++i) {
      const size_t at = header.ColorsAt() + i * header.color_size;
      palette_[i] = static_cast<std::uint32_t>(i * 255 / ((1U << bits_) - 1) * 0x010101);
      if (i >= header.colors || at + 3 > info.size()) continue;
      ByteReader in(info.substr(at));
      palette_[i] = in.U16();
      palette_[i] |= std::uint32_t{in.U8()} << 16;
    }
  }

  std::uint32_t operator()(std::uint32_t value) const {
    if (bits_ <= 8) return kSolid | palette_[value];
    const std::uint32_t alpha = alpha_ ? value >> 24 : 255;
    std::uint32_t color = alpha;
    for (const std::uint32_t field : fields_) {
      const auto level = static_cast<std::uint32_t>(field ? std::uint64_t{value & field} * 255 / field : 0);
      color = color << 8 | std::min(level, alpha);
    }
    return color;
  }

 private:
  int bits_;
  bool alpha_;
  std::array<std::uint32_t, 3> fields_{0xFF0000, 0x00FF00, 0x0000FF};
  std::array<std::uint32_t, 256> palette_{};
};

std::uint32_t PixelAt(std::string_view row, size_t x, int bits) {
  const auto byte = [&](size_t i) { return std::uint32_t{static_cast<unsigned char>(row[i])}; };
  if (bits < 8) return byte(x * bits / 8) >> (8 - bits - x * bits % 8) & ((1U << bits) - 1);
  std::uint32_t value = 0;
  for (int i = 0; i < bits / 8; ++i) value |= byte(x * (bits / 8) + i) << 8 * i;
  return value;
}

// The reader of BMP files knows how runs are packed.
std::shared_ptr<TBitmap> DecodeRuns(const StoredBitmap& stored) {
  constexpr size_t kFileHeaderSize = 14;
  const size_t start = kFileHeaderSize + stored.info.size();
  ByteWriter file;
  file.Bytes("BM").U32(start + stored.bits.size()).U32(0).U32(start).Bytes(stored.info).Bytes(stored.bits);
  TMemoryStream stream(file.Take());
  auto bitmap = std::make_shared<TBitmap>();
  try {
    bitmap->LoadFromStream(stream);
  } catch (const EInvalidGraphic&) {
    return nullptr;
  }
  return bitmap;
}

std::span<const std::uint32_t> Row(const TBitmap& bitmap, int y) {
  return {bitmap.ScanLine(y), static_cast<size_t>(bitmap.GetWidth())};
}

}  // namespace

StoredBitmap StoredBitmap::Packed(std::string_view both) {
  const Header header(both);
  ByteReader in(both);
  const std::string_view info = in.Bytes(header.ColorsAt() + header.colors * header.color_size);
  return {info, in.Rest()};
}

std::int64_t StoredBitmap::PixelCount() const {
  const Header header(info);
  return std::abs(header.width) * header.height;
}

TPoint CornerFromTop(const StoredBitmap& stored, TPoint corner, TSize size) {
  const Header header(stored.info);
  if (!header.bottom_up) return corner;
  return {corner.x,
          static_cast<int>(std::clamp<std::int64_t>(header.height - corner.y - size.cy, INT32_MIN, INT32_MAX))};
}

std::shared_ptr<TBitmap> Decode(const StoredBitmap& stored, bool with_alpha) {
  constexpr int kLongestSide = 1 << 20;
  const Header header(stored.info);
  if (header.width <= 0 || header.height == 0 || std::max(header.width, header.height) > kLongestSide)
    return nullptr;
  if (header.compression == kRuns8 || header.compression == kRuns4) return DecodeRuns(stored);
  const bool known_depth = header.bits == 24 || (std::has_single_bit(1U * header.bits) && header.bits <= 32);
  if (!known_depth || (header.compression != kPlain && header.compression != kFields)) return nullptr;

  const size_t row_size = (header.width * header.bits + 31) / 32 * 4;
  const std::string_view bits = ByteReader(stored.bits).Slice(0, row_size * header.height);
  with_alpha = with_alpha && header.bits == 32;
  const Colors colors(header, stored.info, with_alpha);
  auto bitmap = std::make_shared<TBitmap>(static_cast<int>(header.width), static_cast<int>(header.height));
  if (with_alpha) bitmap->Fill(clNone);
  for (int y = 0; y < header.height; ++y) {
    const std::string_view row = bits.substr((header.bottom_up ? header.height - 1 - y : y) * row_size, row_size);
    std::uint32_t* pixels = bitmap->ScanLine(y);
    for (int x = 0; x < header.width; ++x) pixels[x] = colors(PixelAt(row, x, header.bits));
  }
  return bitmap;
}

std::shared_ptr<TBitmap> Cropped(std::shared_ptr<TBitmap> bitmap, const TRect& part) {
  const TRect whole{0, 0, bitmap->GetWidth(), bitmap->GetHeight()};
  const TRect kept = part.Intersected(whole);
  if (kept == whole) return bitmap;
  if (kept.Empty()) return nullptr;
  auto result = std::make_shared<TBitmap>(kept.Width(), kept.Height());
  if (bitmap->HasAlpha()) result->Fill(clNone);
  for (int y = 0; y < kept.Height(); ++y)
    std::copy_n(Row(*bitmap, kept.top + y).begin() + kept.left, kept.Width(), result->ScanLine(y));
  return result;
}

TColor AverageColor(const TBitmap& bitmap) {
  std::uint64_t red = 0, green = 0, blue = 0, count = 0;
  for (int y = 0; y < bitmap.GetHeight(); ++y) {
    for (const std::uint32_t pixel : Row(bitmap, y)) {
      red += pixel >> 16 & 0xFF;
      green += pixel >> 8 & 0xFF;
      blue += pixel & 0xFF;
      ++count;
    }
  }
  const auto mean = [&](std::uint64_t sum) { return static_cast<unsigned>(count ? sum / count : 0); };
  return RGB(mean(red), mean(green), mean(blue));
}

bool IsMask(const TBitmap& bitmap) {
  for (int y = 0; y < bitmap.GetHeight(); ++y)
    for (const std::uint32_t pixel : Row(bitmap, y))
      if (pixel != kSolid && pixel != (kSolid | kWhite)) return false;
  return true;
}

std::shared_ptr<TBitmap> Masked(const TBitmap& picture, const TBitmap& mask, bool white_is_clear) {
  auto result = std::make_shared<TBitmap>(picture.GetWidth(), picture.GetHeight());
  result->Fill(clNone);
  for (int y = 0; y < picture.GetHeight(); ++y) {
    const std::uint32_t *colors = picture.ScanLine(y), *cut = mask.ScanLine(y);
    std::uint32_t* pixels = result->ScanLine(y);
    for (int x = 0; x < picture.GetWidth(); ++x)
      if (((cut[x] & kWhite) == kWhite) != white_is_clear) pixels[x] = colors[x];
  }
  return result;
}

}  // namespace quillbox::metafile
