#pragma once

#include <string>

#include "platform/ui/pictures.h"
#include "platform/ui/src/qt_all.h"

namespace quillbox {

// A BMP file of that depth. Few colours are kept exactly where they fit the palette.
std::string EncodeBmp(const QImage& opaque_image, TPixelFormat format);

}  // namespace quillbox
