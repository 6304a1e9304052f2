#include "platform/base/colors.h"

#include "platform/base/collation.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

struct NamedColor {
  const char* name;
  TColor color;
};
constexpr NamedColor kNames[] = {
    {"clBlack", clBlack},
    {"clMaroon", clMaroon},
    {"clGreen", clGreen},
    {"clOlive", clOlive},
    {"clNavy", clNavy},
    {"clPurple", clPurple},
    {"clTeal", clTeal},
    {"clGray", clGray},
    {"clSilver", clSilver},
    {"clRed", clRed},
    {"clLime", clLime},
    {"clYellow", clYellow},
    {"clBlue", clBlue},
    {"clFuchsia", clFuchsia},
    {"clAqua", clAqua},
    {"clWhite", clWhite},
    {"clMoneyGreen", clMoneyGreen},
    {"clSkyBlue", clSkyBlue},
    {"clCream", clCream},
    {"clMedGray", clMedGray},
    {"clScrollBar", clScrollBar},
    {"clBackground", clBackground},
    {"clActiveCaption", clActiveCaption},
    {"clInactiveCaption", clInactiveCaption},
    {"clMenu", clMenu},
    {"clWindow", clWindow},
    {"clWindowFrame", clWindowFrame},
    {"clMenuText", clMenuText},
    {"clWindowText", clWindowText},
    {"clCaptionText", clCaptionText},
    {"clActiveBorder", clActiveBorder},
    {"clInactiveBorder", clInactiveBorder},
    {"clAppWorkSpace", clAppWorkSpace},
    {"clHighlight", clHighlight},
    {"clHighlightText", clHighlightText},
    {"clBtnFace", clBtnFace},
    {"clBtnShadow", clBtnShadow},
    {"clGrayText", clGrayText},
    {"clBtnText", clBtnText},
    {"clInactiveCaptionText", clInactiveCaptionText},
    {"clBtnHighlight", clBtnHighlight},
    {"cl3DDkShadow", cl3DDkShadow},
    {"cl3DLight", cl3DLight},
    {"clInfoText", clInfoText},
    {"clInfoBk", clInfoBk},
    {"clNone", clNone},
    {"clDefault", clDefault},
};

// Until the desktop's palette is known.
TColor g_system[kSystemColorCount] = {
    RGB(205, 205, 205),
    RGB(58, 110, 165),
    RGB(48, 103, 168),
    RGB(191, 205, 219),
    RGB(240, 240, 240),
    clWhite,
    RGB(100, 100, 100),
    clBlack,
    clBlack,
    clWhite,
    RGB(180, 180, 180),
    RGB(220, 220, 220),
    RGB(171, 171, 171),
    RGB(48, 103, 168),
    clWhite,
    RGB(240, 240, 240),
    RGB(160, 160, 160),
    RGB(109, 109, 109),
    clBlack,
    RGB(67, 78, 84),
    clWhite,
    RGB(105, 105, 105),
    RGB(227, 227, 227),
    clBlack,
    RGB(255, 255, 225),
};

}  // namespace

TColor ColorToRGB(TColor color) {
  if (!(color & 0x80000000)) return color;
  const TColor index = color & 0xFF;
  return index < static_cast<TColor>(kSystemColorCount) ? g_system[index] : clBlack;
}

void SetSystemColor(int index, TColor rgb) {
  if (index >= 0 && index < kSystemColorCount) g_system[index] = rgb & 0xFFFFFF;
}

std::string ColorToString(TColor color) {
  for (const NamedColor& named : kNames)
    if (named.color == color) return named.name;
  return "$" + IntToHex(color, 8);
}

bool IdentToColor(const std::string& name, TColor& color) {
  for (const NamedColor& named : kNames) {
    if (!SameText(named.name, name)) continue;
    color = named.color;
    return true;
  }
  return false;
}

TColor StringToColor(const std::string& text) {
  TColor color = 0;
  return IdentToColor(text, color) ? color : static_cast<TColor>(StrToInt(text));
}

std::vector<std::string> ColorNames() {
  std::vector<std::string> names;
  for (const NamedColor& named : kNames) names.emplace_back(named.name);
  return names;
}

}  // namespace quillbox
