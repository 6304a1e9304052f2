#include "platform/base/ansi.h"
#include "platform/ui/src/bridge.h"

namespace quillbox {

QString ToQString(std::string_view ansi) {
  const std::u16string text = AnsiToUtf16(ansi);
  return QString(reinterpret_cast<const QChar*>(text.data()), static_cast<qsizetype>(text.size()));
}

// No "?" stands in for what the page lacks: in a dictionary and a search it is a wildcard.
std::string FromQString(const QString& text) {
  return Utf16ToAnsi({reinterpret_cast<const char16_t*>(text.utf16()), static_cast<size_t>(text.size())},
                     kStandInOfTexts);
}

QColor ToQColor(TColor color) {
  if (color == clNone) return QColor(0, 0, 0, 0);
  const TColor rgb = ColorToRGB(color);
  return QColor(RedOf(rgb), GreenOf(rgb), BlueOf(rgb));
}

TColor FromQColor(const QColor& color) { return RGB(color.red(), color.green(), color.blue()); }

}  // namespace quillbox
