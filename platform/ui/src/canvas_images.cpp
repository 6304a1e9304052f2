#include <cstdlib>

#include "platform/ui/src/bitmap_impl.h"
#include "platform/ui/src/bridge.h"
#include "platform/ui/src/qt_canvas.h"

namespace quillbox {
namespace {

QRect Normal(const TRect& part) {
  return {std::min(part.left, part.right), std::min(part.top, part.bottom), std::abs(part.Width()),
          std::abs(part.Height())};
}

QImage WithoutColor(const QImage& image, TColor color) {
  const QRgb key = ToQColor(color).rgb() & RGB_MASK;
  QImage result = image.convertToFormat(QImage::Format_ARGB32_Premultiplied);
  for (int y = 0; y < result.height(); ++y) {
    auto* pixel = reinterpret_cast<QRgb*>(result.scanLine(y));
    for (int x = 0; x < result.width(); ++x) {
      if ((pixel[x] & RGB_MASK) == key) pixel[x] = 0;
    }
  }
  return result;
}

}  // namespace

void PainterCanvas::DrawImage(const TRect& target, const QImage& image, const QRect& part, bool mirror_x,
                              bool mirror_y, bool smooth) {
  const QRect place = DeviceRect(target);
  if (place.isEmpty() || part.isEmpty() || !place.intersects(clip_.boundingRect())) return;
  painter_.setRenderHint(QPainter::SmoothPixmapTransform, smooth);
  if (mirror_x || mirror_y) {
    painter_.drawImage(place, image.copy(part).mirrored(mirror_x, mirror_y));
  } else if (smooth && !printer_ && place.width() * 2 < part.width()) {
    // The painter looks at four pixels only; a picture made much smaller would flicker.
    const double ratio = painter_.device()->devicePixelRatio();
    painter_.drawImage(
        place, image.copy(part).scaled(place.size() * ratio, Qt::IgnoreAspectRatio, Qt::SmoothTransformation));
  } else {
    painter_.drawImage(place, image, part);
  }
  painter_.setRenderHint(QPainter::SmoothPixmapTransform, false);
}

void PainterCanvas::Draw(int x, int y, const TGraphic& graphic) {
  const int down = mapping_ == Mapping::Pixels ? graphic.GetHeight() : -graphic.GetHeight();
  graphic.Draw(*this, {x, y, x + graphic.GetWidth(), y + down});
}

void PainterCanvas::StretchDraw(const TRect& rect, const TGraphic& graphic) { graphic.Draw(*this, rect); }

// Enlarged pixels stay sharp squares; a reduced picture is averaged.
void PainterCanvas::CopyRect(const TRect& target, const TBitmap& source, const TRect& part) {
  const QRect from = Normal(part);
  const QRect place = DeviceRect(target);
  const QImage image = source.impl().View();
  const QImage& sharp = source.impl().sharp;
  const bool fine = painter_.device()->devicePixelRatio() > 1.0 || printer_ || place.width() > from.width();
  if (!sharp.isNull() && fine && from == image.rect()) {
    return DrawImage(target, sharp, sharp.rect(), part.Width() < 0, part.Height() < 0, true);
  }
  const bool reduced = place.width() < from.width() || place.height() < from.height();
  DrawImage(target, image, from, part.Width() < 0, part.Height() < 0, reduced);
}

void PainterCanvas::BrushCopy(const TRect& target, const TBitmap& source, const TRect& part, TColor transparent) {
  const QRect from = Normal(part);
  const QImage image = WithoutColor(source.impl().View().copy(from), transparent);
  DrawImage(target, image, image.rect(), part.Width() < 0, part.Height() < 0, false);
}

}  // namespace quillbox
