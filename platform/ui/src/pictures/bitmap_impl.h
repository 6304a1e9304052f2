#pragma once

#include <memory>

#include "platform/ui/pictures.h"
#include "platform/ui/src/drawing/qt_canvas.h"

namespace quillbox {

// The pixels of a bitmap, and the painter on them once someone has asked for a
// canvas. While it is active the image must not be copied by reference: the next
// stroke would tear the copies apart. View() and Copy() know that.
struct TBitmap::Impl {
  QImage image;
  QImage sharp;    // the same picture at twice the size, for fine screens; may be null
  QImage nowhere;  // takes the strokes while the bitmap is empty
  std::unique_ptr<QPainter> painter;
  std::unique_ptr<PainterCanvas> canvas;

  void BeginPainting();
  void Replace(const QImage& pixels);  // the canvas stays, with its font, pen and brush
  QImage View() const {                // valid as long as the bitmap is not changed
    if (!painter) return image;
    return QImage(image.constBits(), image.width(), image.height(), image.bytesPerLine(), image.format());
  }
  QImage Copy() const { return painter ? image.copy() : image; }
};

QImage WithoutColor(const QImage& image, TColor color);  // those pixels see-through

}  // namespace quillbox
