#include "wordproc/document/objects/picture.h"

#include <cstdint>
#include <cstdlib>

#include "wordproc/document/defs/units.h"

namespace quillbox::wp {
namespace {

constexpr std::int64_t kMostPixelsAcross = 1 << 16;
constexpr std::int64_t kMostTwipsAcross = 1 << 20;
constexpr std::int64_t kTwipsPerPixel = kTwipsPerInch / kScreenPixelsPerInch;
constexpr int kHundredthsOfMmPerInch = 2540;

// Numbers in a file; those beyond its end read as 0.
class Numbers {
 public:
  explicit Numbers(std::string_view bytes) : bytes_(bytes) {}
  std::int64_t Byte(size_t at) const { return at < bytes_.size() ? static_cast<unsigned char>(bytes_[at]) : 0; }
  std::int64_t Big16(size_t at) const { return Byte(at) << 8 | Byte(at + 1); }
  std::int64_t Big32(size_t at) const { return Big16(at) << 16 | Big16(at + 2); }
  std::int64_t Little16(size_t at) const { return Byte(at) | Byte(at + 1) << 8; }
  std::int64_t Little32(size_t at) const { return Little16(at) | Little16(at + 2) << 16; }
  std::int64_t Signed16(size_t at) const { return static_cast<std::int16_t>(Little16(at)); }
  std::int64_t Signed32(size_t at) const { return static_cast<std::int32_t>(Little32(at)); }
  size_t Size() const { return bytes_.size(); }

 private:
  std::string_view bytes_;
};

// In pixels, or in twips for a metafile.
struct Found {
  PictureFormat format = PictureFormat::None;
  std::int64_t width = 0;
  std::int64_t height = 0;
};

Found BitmapOf(const Numbers& file) {
  constexpr int kOldHeaderSize = 12;
  if (file.Little32(14) == kOldHeaderSize) return {PictureFormat::Bmp, file.Little16(18), file.Little16(20)};
  return {PictureFormat::Bmp, file.Signed32(18), std::abs(file.Signed32(22))};  // negative: top row first
}

// The size stands in the first segment that starts a frame.
Found JpegOf(const Numbers& file) {
  constexpr int kMarker = 0xFF;
  for (size_t at = 2; at < file.Size() && file.Byte(at) == kMarker;) {
    const std::int64_t kind = file.Byte(at + 1);
    const bool starts_frame = kind >= 0xC0 && kind <= 0xCF && kind != 0xC4 && kind != 0xC8 && kind != 0xCC;
    if (starts_frame) return {PictureFormat::Jpeg, file.Big16(at + 7), file.Big16(at + 5)};
    at += kind == kMarker ? 1 : 2 + file.Big16(at + 2);
  }
  return {};
}

Found WmfOf(const Numbers& file) {
  const std::int64_t units_per_inch = file.Little16(14) != 0 ? file.Little16(14) : kScreenPixelsPerInch;
  const auto twips = [&](size_t from, size_t to) {
    return (std::abs(file.Signed16(to) - file.Signed16(from)) * kTwipsPerInch + units_per_inch / 2) /
           units_per_inch;
  };
  return {PictureFormat::Wmf, twips(6, 10), twips(8, 12)};
}

Found EmfOf(const Numbers& file) {
  const auto twips = [&](size_t from, size_t to) {
    const std::int64_t extent = std::abs(file.Signed32(to) - file.Signed32(from));
    return (extent * kTwipsPerInch + kHundredthsOfMmPerInch / 2) / kHundredthsOfMmPerInch;
  };
  return {PictureFormat::Emf, twips(24, 32), twips(28, 36)};
}

Found Examine(std::string_view bytes) {
  constexpr size_t kEmfSignatureAt = 40;
  const Numbers file(bytes);
  if (bytes.starts_with("\x89PNG\r\n\x1A\n")) return {PictureFormat::Png, file.Big32(16), file.Big32(20)};
  if (bytes.starts_with("\xFF\xD8")) return JpegOf(file);
  if (bytes.starts_with("GIF8")) return {PictureFormat::Gif, file.Little16(6), file.Little16(8)};
  if (bytes.starts_with("BM")) return BitmapOf(file);
  if (bytes.starts_with("\xD7\xCD\xC6\x9A")) return WmfOf(file);
  if (bytes.size() > kEmfSignatureAt && bytes.substr(kEmfSignatureAt).starts_with(" EMF")) return EmfOf(file);
  return {};
}

}  // namespace

Picture Picture::FromBytes(std::string bytes) {
  const Found found = Examine(bytes);
  Picture picture;
  picture.format_ = found.format;
  // A metafile without a size is still a drawing: the document says how large it is shown.
  const bool is_metafile = picture.IsMetafile();
  const auto fits = [is_metafile](std::int64_t extent) {
    return is_metafile ? extent <= kMostTwipsAcross : extent > 0 && extent <= kMostPixelsAcross;
  };
  if (picture.Empty() || !fits(found.width) || !fits(found.height)) return {};

  const std::int64_t scale = is_metafile ? 1 : kTwipsPerPixel;
  picture.twips_ = {static_cast<int>(found.width * scale), static_cast<int>(found.height * scale)};
  const auto pixels = [](int twips) { return static_cast<int>((twips + kTwipsPerPixel / 2) / kTwipsPerPixel); };
  picture.pixels_ = {pixels(picture.twips_.cx), pixels(picture.twips_.cy)};
  picture.bytes_ = std::make_shared<const std::string>(std::move(bytes));
  return picture;
}

std::string_view Picture::Type() const {
  switch (format_) {
    case PictureFormat::Bmp: return "BMP";
    case PictureFormat::Png: return "PNG";
    case PictureFormat::Jpeg: return "JPG";
    case PictureFormat::Gif: return "GIF";
    case PictureFormat::Wmf: return "WMF";
    case PictureFormat::Emf: return "EMF";
    case PictureFormat::None: break;
  }
  return {};
}

}  // namespace quillbox::wp
