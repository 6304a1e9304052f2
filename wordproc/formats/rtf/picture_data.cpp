#include "wordproc/formats/rtf/picture_data.h"

#include "platform/base/byte_order.h"
#include "wordproc/document/defs/units.h"

namespace quillbox::wp::rtf {
namespace {

using PictureKind = PictureState::Kind;

constexpr size_t kBitmapFileHeader = 14, kBitmapInfoHeader = 40, kPlaceableHeader = 22;
constexpr std::uint32_t kPlaceableKey = 0x9AC6CDD7;
constexpr int kHundredthsOfMmPerInch = 2540;

int Scaled(int value, int times, int by) {
  constexpr std::int64_t kLargest = 1 << 24;
  return static_cast<int>(std::clamp<std::int64_t>((std::int64_t{value} * times + by / 2) / by, 0, kLargest));
}

std::string BitmapFileOf(std::string_view bitmap) {
  constexpr std::uint32_t kBitFields = 3;
  const std::uint64_t header = LittleAt(bitmap, 0, 4), bits = LittleAt(bitmap, 14, 2);
  std::uint64_t colors = LittleAt(bitmap, 32, 4);
  if (colors == 0 && bits <= 8) colors = 1U << bits;
  if (header == kBitmapInfoHeader && LittleAt(bitmap, 16, 4) == kBitFields) colors += 3;
  std::string file = "BM";
  file += LittleBytes(kBitmapFileHeader + bitmap.size(), 4);
  file += LittleBytes(0, 4);
  file += LittleBytes(kBitmapFileHeader + header + 4 * colors, 4);
  return file.append(bitmap);
}

// A device's bitmap has neither header nor palette, and its rows run from the top.
std::string IndependentBitmapOf(const PictureState& state, std::string_view rows) {
  const int bits = state.bits_per_pixel;
  if (state.width <= 0 || state.height <= 0 || bits < 1 || bits > 32) return {};
  const std::uint64_t row_bits = static_cast<std::uint64_t>(state.width) * bits;
  const std::uint64_t used = (row_bits + 7) / 8, padded = (row_bits + 31) / 32 * 4;
  const std::uint64_t stride = state.bytes_per_row > 0 ? state.bytes_per_row : (row_bits + 15) / 16 * 2;
  if (stride < used || rows.size() / stride < static_cast<size_t>(state.height)) return {};

  std::string bitmap;
  for (const int value : {static_cast<int>(kBitmapInfoHeader), state.width, state.height})
    bitmap += LittleBytes(value, 4);
  bitmap += LittleBytes(1, 2);
  bitmap += LittleBytes(bits, 2);
  bitmap.resize(kBitmapInfoHeader);
  const int greys = bits <= 8 ? 1 << bits : 0;
  for (int i = 0; i < greys; ++i) bitmap += LittleBytes(std::uint64_t{0x010101} * (i * 255 / (greys - 1)), 4);
  for (int row = state.height - 1; row >= 0; --row)
    bitmap.append(rows.substr(row * stride, used)).append(padded - used, '\0');
  return bitmap;
}

std::string PlaceableMetafileOf(const PictureState& state, std::string_view records) {
  if (LittleAt(records, 0, 4) == kPlaceableKey) return std::string(records);
  const auto extent = [&](int own, int goal) {
    const bool in_twips = own <= 0 || state.mapping_mode == kTwipsMappingMode;
    return std::min(in_twips ? Scaled(own > 0 ? own : goal, kHundredthsOfMmPerInch, kTwipsPerInch) : own,
                    INT16_MAX);
  };
  std::string file;
  file += LittleBytes(kPlaceableKey, 4);
  file += LittleBytes(0, 6);
  file += LittleBytes(extent(state.width, state.goal_width), 2);
  file += LittleBytes(extent(state.height, state.goal_height), 2);
  file += LittleBytes(kHundredthsOfMmPerInch, 2);
  file += LittleBytes(0, 4);
  std::uint32_t checksum = 0;
  for (size_t at = 0; at < file.size(); at += 2) checksum ^= LittleAt(file, at, 2);
  file += LittleBytes(checksum, 2);
  return file.append(records);
}

std::string Pair(std::string_view first, std::string_view second, TSize size) {
  return std::string(first) + std::to_string(size.cx) + std::string(second) + std::to_string(size.cy);
}

// From the top, each `stride` bytes long. Empty unless the pixels are plain colours: there is no place for a
// palette.
std::string DeviceRowsOf(const Picture& picture, int bits, std::uint64_t stride) {
  const std::string_view file = picture.Bytes();
  const bool is_plain = bits >= 24 && LittleAt(file, kBitmapFileHeader, 4) >= kBitmapInfoHeader &&
                        LittleAt(file, kBitmapFileHeader + 16, 4) == 0;
  const bool top_down = static_cast<std::int32_t>(LittleAt(file, kBitmapFileHeader + 8, 4)) < 0;
  const std::uint64_t start = LittleAt(file, 10, 4), padded = (stride + 3) / 4 * 4, height = picture.Pixels().cy;
  if (!is_plain || start + padded * height > file.size()) return {};
  std::string rows;
  for (std::uint64_t row = 0; row < height; ++row)
    rows += file.substr(start + (top_down ? row : height - 1 - row) * padded, stride);
  return rows;
}

RtfPicture RtfOfBitmap(const Picture& picture, TSize twips, TWPWriteBitmapMode mode) {
  const int bits = static_cast<int>(LittleAt(picture.Bytes(), kBitmapFileHeader + 14, 2));
  const TSize own = picture.Twips();
  const TSize percent{Scaled(twips.cx, 100, std::max(own.cx, 1)), Scaled(twips.cy, 100, std::max(own.cy, 1))};
  const auto words = [&](const std::string& kind, std::uint64_t stride) {
    return kind + "\\wbmbitspixel" + std::to_string(bits) + "\\wbmplanes1\\wbmwidthbytes" + std::to_string(stride) +
           Pair("\\picw", "\\pich", picture.Pixels()) + Pair("\\picscalex", "\\picscaley", percent) +
           Pair("\\picwgoal", "\\pichgoal", own);
  };
  const std::uint64_t stride = (static_cast<std::uint64_t>(picture.Pixels().cx) * bits + 7) / 8;
  if (mode == wbmBMPFile) return {words("\\wbmpfile0", stride), std::string(picture.Bytes())};
  if (mode == wbmWBitmap) {
    const std::uint64_t even = stride + stride % 2;
    if (std::string rows = DeviceRowsOf(picture, bits, even); !rows.empty())
      return {words("\\wbitmap0", even), std::move(rows)};
  }
  return {words("\\dibitmap0", stride), std::string(picture.Bytes().substr(kBitmapFileHeader))};
}

}  // namespace

std::string_view PictureState::DataType() const {
  switch (kind) {
    case PictureKind::Metafile: return "WMF";
    case PictureKind::EnhancedMetafile: return "EMF";
    case PictureKind::Png: return "PNG";
    case PictureKind::Jpeg: return "JPG";
    default: return "BMP";
  }
}

TSize PictureState::ScaledGoal() const {
  return {ClampTwips(Scaled(goal_width, scale_x ? scale_x : 100, 100)),
          ClampTwips(Scaled(goal_height, scale_y ? scale_y : 100, 100))};
}

TRect PictureState::Crop() const {
  if (goal_width <= 0 || goal_height <= 0) return {};
  return {Scaled(crop.left, kWholePicture, goal_width), Scaled(crop.top, kWholePicture, goal_height),
          Scaled(crop.right, kWholePicture, goal_width), Scaled(crop.bottom, kWholePicture, goal_height)};
}

std::string CropWords(const TRect& crop, TSize goal) {
  if (crop == TRect{}) return {};
  return Pair("\\piccropl", "\\piccropr",
              {Scaled(crop.left, goal.cx, kWholePicture), Scaled(crop.right, goal.cx, kWholePicture)}) +
         Pair("\\piccropt", "\\piccropb",
              {Scaled(crop.top, goal.cy, kWholePicture), Scaled(crop.bottom, goal.cy, kWholePicture)});
}

Picture PictureFromRtf(const PictureState& state, std::string_view data) {
  switch (state.kind) {
    case PictureKind::Metafile: return Picture::FromBytes(PlaceableMetafileOf(state, data));
    case PictureKind::IndependentBitmap: return Picture::FromBytes(BitmapFileOf(data));
    case PictureKind::DeviceBitmap: return Picture::FromBytes(BitmapFileOf(IndependentBitmapOf(state, data)));
    default: return Picture::FromBytes(std::string(data));
  }
}

std::string ShapeAround(const TTextObj& picture) {
  constexpr std::string_view kSides[] = {"\\shpwr2\\shpwrk3", "\\shpwr2\\shpwrk2", "\\shpwr2\\shpwrk1",
                                         "\\shpwr3\\shpfblwtxt1", "\\shpwr1"};  // by WrapSide
  return "{\\shp{\\*\\shpinst" + Pair("\\shpleft", "\\shptop", {picture.RelX, picture.RelY}) +
         Pair("\\shpright", "\\shpbottom", {picture.RelX + picture.Width, picture.RelY + picture.Height}) +
         "\\shpbxcolumn\\shpbypara" + std::string(kSides[std::min<int>(picture.Wrap, kNothingBeside)]) +
         "{\\sp{\\sn shapeType}{\\sv 75}}{\\sp{\\sn pib}{\\sv ";
}

RtfPicture RtfOfPicture(const Picture& picture, TSize twips, TWPWriteBitmapMode mode) {
  const std::string goal = Pair("\\picwgoal", "\\pichgoal", twips);
  const std::string in_pixels = Pair("\\picw", "\\pich", picture.Pixels()) + goal;
  const TSize metric{Scaled(twips.cx, kHundredthsOfMmPerInch, kTwipsPerInch),
                     Scaled(twips.cy, kHundredthsOfMmPerInch, kTwipsPerInch)};
  const std::string in_metric = Pair("\\picw", "\\pich", metric) + goal;
  const std::string_view bytes = picture.Bytes();
  switch (picture.Format()) {
    case PictureFormat::Png: return {"\\pngblip" + in_pixels, std::string(bytes)};
    case PictureFormat::Jpeg: return {"\\jpegblip" + in_pixels, std::string(bytes)};
    case PictureFormat::Emf: return {"\\emfblip" + in_metric, std::string(bytes)};
    case PictureFormat::Wmf: return {"\\wmetafile8" + in_metric, std::string(bytes.substr(kPlaceableHeader))};
    case PictureFormat::Bmp: return RtfOfBitmap(picture, twips, mode);
    default: return {};
  }
}

}  // namespace quillbox::wp::rtf
