#include "platform/ui/src/pictures/picture_reader.h"

#include <cstdlib>

#include "platform/ui/pictures.h"

namespace quillbox {
namespace {

constexpr int kLargestSide = 30000;
constexpr qint64 kMostPixels = 64'000'000;  // 256 MB decoded, where the toolkit stops too

void CheckSize(const QSize& size) {
  if (size.width() > kLargestSide || size.height() > kLargestSide ||
      static_cast<qint64>(size.width()) * size.height() > kMostPixels) {
    throw EInvalidGraphic("The picture is too large to be opened.");
  }
}

}  // namespace

QImage DecodePicture(const QByteArray& data) {
  static const QSet<QByteArray> known{"bmp", "png", "jpeg", "jpg", "gif", "ico", "cur"};
  QBuffer buffer;
  buffer.setData(data);
  buffer.open(QIODevice::ReadOnly);
  QImageReader reader(&buffer);
  reader.setDecideFormatFromContent(true);
  reader.setAutoTransform(true);
  const QByteArray format = reader.format();
  if (!known.contains(format)) {
    throw EInvalidGraphic("Unknown picture format. Pictures can be BMP, PNG, JPEG, GIF, ICO, EMF or WMF files.");
  }
  // An icon file holds one picture in several sizes: the largest is taken.
  if (format == "ico" && reader.imageCount() > 1) {
    int best = 0, width = 0;
    for (int i = 0; i < reader.imageCount() && reader.jumpToImage(i); ++i) {
      if (reader.size().width() > width) {
        width = reader.size().width();
        best = i;
      }
    }
    reader.jumpToImage(best);
  }
  CheckSize(reader.size());
  const QImage image = reader.read();
  if (image.isNull()) throw EInvalidGraphic("The picture is damaged and cannot be shown.");
  CheckSize(image.size());
  return image;
}

QImage DecodePicture(TStream& stream) {
  const std::string data = stream.ReadToEnd();
  return DecodePicture(QByteArray::fromRawData(data.data(), static_cast<qsizetype>(data.size())));
}

QByteArray EncodePicture(const QImage& image, const char* format, int quality) {
  QByteArray data;
  QBuffer buffer(&data);
  buffer.open(QIODevice::WriteOnly);
  QImageWriter writer(&buffer, format);
  writer.setQuality(quality);
  if (!writer.write(image)) throw EInvalidGraphic("The picture cannot be written as " + std::string(format) + ".");
  return data;
}

}  // namespace quillbox
