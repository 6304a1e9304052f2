#include "platform/ui/src/look/look.h"

#include "platform/ui/src/look/style.h"

namespace quillbox {
namespace {

QPalette LightPalette() {
  QPalette p(QColor(0xF3F4F6), QColor(0xF3F4F6));
  const auto set = [&](QPalette::ColorRole role, QRgb color) { p.setColor(role, QColor::fromRgb(color)); };
  set(QPalette::Window, 0xF3F4F6);
  set(QPalette::Button, 0xFCFCFD);
  set(QPalette::Base, 0xFFFFFF);
  set(QPalette::AlternateBase, 0xF7F8FA);
  set(QPalette::WindowText, 0x1F2328);
  set(QPalette::Text, 0x1F2328);
  set(QPalette::ButtonText, 0x1F2328);
  set(QPalette::Highlight, 0x2F6FB5);
  set(QPalette::HighlightedText, 0xFFFFFF);
  set(QPalette::Light, 0xFFFFFF);
  set(QPalette::Midlight, 0xE6E8EC);
  set(QPalette::Mid, 0xC3C8D0);
  set(QPalette::Dark, 0x8C939E);
  set(QPalette::Shadow, 0x5B616B);
  set(QPalette::ToolTipBase, 0xFFFFE8);
  set(QPalette::ToolTipText, 0x1F2328);
  set(QPalette::Link, 0x1F5FA8);
  set(QPalette::PlaceholderText, 0x8A919C);
  for (const auto role : {QPalette::WindowText, QPalette::Text, QPalette::ButtonText})
    p.setColor(QPalette::Disabled, role, QColor(0x8A919C));
  p.setColor(QPalette::Disabled, QPalette::Base, QColor(0xF6F7F9));
  p.setColor(QPalette::Disabled, QPalette::Button, QColor(0xF3F4F6));
  p.setColor(QPalette::Disabled, QPalette::Highlight, QColor(0xC3C8D0));
  return p;
}

}  // namespace

int ControlHeight(const TFont& font) { return std::max(font.Metrics().height + 10, 22); }

void ApplyLook() {
  QApplication::setStyle(new Style);
  QApplication::setPalette(LightPalette());
}

}  // namespace quillbox
