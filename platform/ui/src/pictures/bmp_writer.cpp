#include "platform/ui/src/pictures/bmp_writer.h"

#include "platform/ui/metafile/bytes.h"

namespace quillbox {
namespace {

// The colours that cover most of the picture.
QList<QRgb> CommonestColors(const QImage& image, int most) {
  QHash<QRgb, qint64> counts;
  for (int y = 0; y < image.height(); ++y)
    for (const QRgb pixel : std::span(reinterpret_cast<const QRgb*>(image.constScanLine(y)), image.width()))
      ++counts[pixel];
  QList<QRgb> colors = counts.keys();
  std::sort(colors.begin(), colors.end(),
            [&](QRgb a, QRgb b) { return std::pair(counts.value(a), a) > std::pair(counts.value(b), b); });
  if (colors.size() <= most) return colors;

  // Shades close to a chosen one would crowd out the rarer colours.
  const int apart = most > 16 ? 16 : 48;
  QList<QRgb> chosen;
  for (const QRgb color : colors) {
    const auto close = [&](QRgb other) {
      return std::max({std::abs(qRed(color) - qRed(other)), std::abs(qGreen(color) - qGreen(other)),
                       std::abs(qBlue(color) - qBlue(other))}) < apart;
    };
    if (std::none_of(chosen.begin(), chosen.end(), close)) chosen.push_back(color);
    if (chosen.size() == most) break;
  }
  return chosen;
}

QImage InDepth(const QImage& image, TPixelFormat format, int bits) {
  if (format == pf15bit) return image.convertToFormat(QImage::Format_RGB555);
  if (format == pf16bit) return image.convertToFormat(QImage::Format_RGB16);
  if (bits == 24) return image.convertToFormat(QImage::Format_BGR888);
  const QImage full = image.convertToFormat(QImage::Format_RGB32);
  if (bits == 32) return full;
  const QList<QRgb> palette = bits == 1 ? QList<QRgb>{0xFF000000, 0xFFFFFFFF} : CommonestColors(full, 1 << bits);
  return full.convertToFormat(QImage::Format_Indexed8, palette, Qt::ThresholdDither);
}

void PackRow(const uchar* pixels, int width, int bits, std::string& row) {
  if (bits >= 8) return void(std::copy_n(pixels, width * (bits / 8), row.begin()));
  std::fill(row.begin(), row.end(), '\0');
  for (int x = 0; x < width; ++x) {
    char& byte = row[x * bits / 8];
    byte = static_cast<char>(byte | pixels[x] << (8 - bits - x * bits % 8));
  }
}

}  // namespace

std::string EncodeBmp(const QImage& opaque_image, TPixelFormat format) {
  static constexpr int kBits[] = {24, 1, 4, 8, 16, 16, 24, 32};
  constexpr int kHeaders = 54, kInfoSize = 40, kPixelsPerMetre = 3780, kWithMasks = 3;
  const int bits = kBits[format];
  const QImage image = InDepth(opaque_image, format, bits);
  QList<QRgb> table = image.colorTable();
  for (QRgb& color : table) color &= RGB_MASK;
  if (bits <= 8) table.resize(qsizetype{1} << bits);
  if (format == pf16bit) table = {0xF800, 0x07E0, 0x001F};

  std::string row((static_cast<size_t>(image.width()) * bits + 31) / 32 * 4, '\0');
  const size_t start = kHeaders + 4 * table.size(), size = row.size() * image.height();
  if (image.isNull() || start + size > UINT32_MAX)
    throw EInvalidGraphic("The picture is too large for a BMP file.");
  metafile::ByteWriter file;
  file.Bytes("BM").U32(start + size).U32(0).U32(start);
  file.U32(kInfoSize).U32(image.width()).U32(image.height()).U16(1).U16(bits);
  file.U32(format == pf16bit ? kWithMasks : 0).U32(size).U32(kPixelsPerMetre).U32(kPixelsPerMetre).U32(0).U32(0);
  for (const QRgb entry : table) file.U32(entry);
  for (int y = image.height() - 1; y >= 0; --y) {
    PackRow(image.constScanLine(y), image.width(), bits, row);
    file.Bytes(row);
  }
  return file.Take();
}

}  // namespace quillbox
