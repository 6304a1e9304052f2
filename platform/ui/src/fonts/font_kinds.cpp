#include "platform/ui/font_kinds.h"

#include <QFontDatabase>
#include <QFontInfo>

#include "platform/ui/src/bridge.h"

namespace quillbox {

bool IsOutlineFont(const TFont& font) {
  return QFontDatabase::isSmoothlyScalable(QFontInfo(ToQFont(font)).family());
}

}  // namespace quillbox
