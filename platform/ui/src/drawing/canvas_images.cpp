#include <cstdlib>

#include "platform/ui/src/bridge.h"
#include "platform/ui/src/drawing/qt_canvas.h"
#include "platform/ui/src/drawing/qt_paths.h"
#include "platform/ui/src/pictures/bitmap_impl.h"

namespace quillbox {
namespace {

QRect Normal(const TRect& part) {
  return {std::min(part.left, part.right), std::min(part.top, part.bottom), std::abs(part.Width()),
          std::abs(part.Height())};
}

}  // namespace

void PainterCanvas::DrawImage(const QRect& place, const QImage& image, const QRect& part, bool mirror_x,
                              bool mirror_y, bool smooth) {
  const Stroke stroke(*this);
  if (place.isEmpty() || part.isEmpty() || !place.intersects(state_.clip.area.boundingRect())) return;
  painter_.setRenderHint(QPainter::SmoothPixmapTransform, smooth);
  if (!printer_) painter_.setCompositionMode(ToComposition(state_.copy_mode));
  if (mirror_x || mirror_y) {
    painter_.drawImage(place, image.copy(part).mirrored(mirror_x, mirror_y));
  } else if (smooth && !Vector() && place.width() * 2 < part.width() && place.height() <= part.height()) {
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
  const int down = Downwards() * graphic.GetHeight();
  graphic.Draw(*this, {x, y, x + graphic.GetWidth(), y + down});
}

void PainterCanvas::StretchDraw(const TRect& rect, const TGraphic& graphic) { graphic.Draw(*this, rect); }

// Enlarged pixels stay sharp squares; a reduced picture is averaged.
void PainterCanvas::CopyRect(const TRect& target, const TBitmap& source, const TRect& part) {
  const QRect from = Normal(part);
  const QRect place = DeviceRect(target);
  const QImage image = source.impl().View();
  const QImage& sharp = source.impl().sharp;
  const bool fine = !WholePixels() || place.width() > from.width();
  if (!sharp.isNull() && fine && from == image.rect()) {
    return DrawImage(place, sharp, sharp.rect(), part.Width() < 0, part.Height() < 0, true);
  }
  const bool reduced = place.width() < from.width() || place.height() < from.height();
  DrawImage(place, image, from, part.Width() < 0, part.Height() < 0, reduced);
}

void PainterCanvas::BrushCopy(const TRect& target, const TBitmap& source, const TRect& part, TColor transparent) {
  const QRect from = Normal(part);
  const QImage image = WithoutColor(source.impl().View().copy(from), transparent);
  DrawImage(DeviceRect(target), image, image.rect(), part.Width() < 0, part.Height() < 0, false);
}

void PainterCanvas::BlendRect(const TRect& target, const TBitmap& source, const TRect& part, int opacity) {
  const Stroke stroke(*this);
  painter_.setOpacity(std::clamp(opacity, 0, kOpaque) / double{kOpaque});
  CopyRect(target, source, part);
  painter_.setOpacity(1);
}

}  // namespace quillbox
