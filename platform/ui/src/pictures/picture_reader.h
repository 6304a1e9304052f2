#pragma once

#include "platform/base/streams.h"
#include "platform/ui/src/qt_all.h"

namespace quillbox {

// Decodes a picture by its content: BMP, PNG, JPEG, GIF, ICO. The data come from
// outside: format and dimensions are checked before memory is taken. Raises
// EInvalidGraphic.
QImage DecodePicture(const QByteArray& data);
QImage DecodePicture(TStream& stream);  // from its position to its end

QByteArray EncodePicture(const QImage& image, const char* format, int quality = -1);

}  // namespace quillbox
