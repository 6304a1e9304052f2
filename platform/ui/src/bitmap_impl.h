#pragma once

#include <memory>

#include "platform/ui/pictures.h"
#include "platform/ui/src/qt_all.h"

namespace quillbox {

// The pixels of a bitmap, and the painter on them once someone has asked for a
// canvas. While it is active the image must not be copied by reference: the next
// stroke would tear the copies apart. View() and Copy() know that.
struct TBitmap::Impl {
  QImage image;
  QImage sharp;  // the same picture at twice the size, for fine screens; may be null
  std::unique_ptr<QPainter> painter;
  std::unique_ptr<TCanvas> canvas;

  void Replace(const QImage& pixels) {
    canvas.reset();
    painter.reset();
    image = pixels;
    sharp = QImage();
  }
  QImage View() const {  // valid as long as the bitmap is not changed
    if (!painter) return image;
    return QImage(image.constBits(), image.width(), image.height(), image.bytesPerLine(), image.format());
  }
  QImage Copy() const { return painter ? image.copy() : image; }
};

}  // namespace quillbox
