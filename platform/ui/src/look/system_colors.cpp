#include "platform/base/colors.h"
#include "platform/ui/src/bridge.h"

namespace quillbox {
namespace {

void Set(TColor system_color, const QColor& color) {
  SetSystemColor(static_cast<int>(system_color & 0xFF), FromQColor(color));
}

}  // namespace

void LoadSystemColors() {
  const QPalette palette = QGuiApplication::palette();
  const auto active = [&](QPalette::ColorRole role) { return palette.color(QPalette::Active, role); };
  const QColor face = active(QPalette::Window);

  Set(clBtnFace, face);
  Set(clBtnText, active(QPalette::ButtonText));
  Set(clBtnHighlight, active(QPalette::Light));
  Set(clBtnShadow, active(QPalette::Mid).darker(110));
  Set(cl3DLight, active(QPalette::Midlight));
  Set(cl3DDkShadow, active(QPalette::Dark));
  Set(clScrollBar, face);
  Set(clBackground, face);
  Set(clAppWorkSpace, active(QPalette::Mid));
  Set(clWindow, active(QPalette::Base));
  Set(clWindowText, active(QPalette::Text));
  Set(clWindowFrame, active(QPalette::Dark));
  Set(clGrayText, palette.color(QPalette::Disabled, QPalette::Text));
  Set(clHighlight, active(QPalette::Highlight));
  Set(clHighlightText, active(QPalette::HighlightedText));
  Set(clMenu, face);
  Set(clMenuText, active(QPalette::WindowText));
  Set(clActiveCaption, active(QPalette::Highlight));
  Set(clCaptionText, active(QPalette::HighlightedText));
  Set(clInactiveCaption, active(QPalette::Mid));
  Set(clInactiveCaptionText, active(QPalette::WindowText));
  Set(clActiveBorder, face);
  Set(clInactiveBorder, face);
  Set(clInfoBk, active(QPalette::ToolTipBase));
  Set(clInfoText, active(QPalette::ToolTipText));
}

}  // namespace quillbox
