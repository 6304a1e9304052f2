#include "controls/grid/markup/html_markup.h"

#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/numbers.h"
#include "platform/base/text_tools.h"

namespace quillbox {
namespace {

size_t FindNoCase(std::string_view text, std::string_view what, size_t start = 0) {
  const auto found =
      std::search(text.begin() + static_cast<std::ptrdiff_t>(std::min(start, text.size())), text.end(),
                  what.begin(), what.end(), [](char x, char y) { return UpperChar(x) == UpperChar(y); });
  return found == text.end() ? text.npos : static_cast<size_t>(found - text.begin());
}

// What the user has typed into a control may hold the name of an attribute.
size_t FindOutsideQuotes(std::string_view tag, std::string_view name) {
  bool quoted = false;
  for (size_t place = 0; place < tag.size(); ++place) {
    if (tag[place] == '"') quoted = !quoted;
    if (!quoted && SameLetters(tag.substr(place, name.size()), name)) return place;
  }
  return tag.npos;
}

}  // namespace

std::string StripHtml(std::string_view text) {
  std::string plain;
  plain.reserve(text.size());
  while (true) {
    const size_t start = text.find('<');
    const size_t end = start == text.npos ? text.npos : text.find('>', start);
    if (end == text.npos) return plain.append(text);
    plain.append(text, 0, start);
    const std::string_view tag = text.substr(start + 1, end - start - 1);
    if (SameLetters(tag, "BR") || SameLetters(tag, "HR")) plain += "\r\n";
    text.remove_prefix(end + 1);
  }
}

std::string EncodeBrackets(std::string_view text) {
  std::string result(text);
  ReplaceAll(result, "<", "&lt;");
  ReplaceAll(result, ">", "&gt;");
  return result;
}

std::string DecodeBrackets(std::string_view text) {
  std::string result(text);
  ReplaceAll(result, "&lt;", "<");
  ReplaceAll(result, "&gt;", ">");
  return result;
}

std::string_view HtmlAttribute(std::string_view tag, std::string_view name) {
  const size_t place = FindOutsideQuotes(tag, name);
  if (place == tag.npos) return {};
  const size_t open = tag.find('"', place + name.size());
  const size_t close = open == tag.npos ? tag.npos : tag.find('"', open + 1);
  return close == tag.npos ? std::string_view() : tag.substr(open + 1, close - open - 1);
}

HtmlControl ParseHtmlControl(std::string_view tag) {
  HtmlControl control;
  control.type = AnsiUpperCase(HtmlAttribute(tag, "TYPE"));
  control.id = HtmlAttribute(tag, " ID");
  control.value = DecodeBrackets(HtmlAttribute(tag, "VALUE"));
  ReplaceAll(control.value, "&quot;", "\"");
  control.width = static_cast<int>(StrToIntDef(HtmlAttribute(tag, "WIDTH"), 0));
  return control;
}

bool SetHtmlControlValue(std::string& text, std::string_view id, std::string_view value) {
  constexpr std::string_view kTag = "<CONTROL ";
  for (size_t start = FindNoCase(text, kTag); start != text.npos; start = FindNoCase(text, kTag, start + 1)) {
    const size_t end = text.find('>', start);
    if (end == text.npos) return false;
    const std::string_view tag = std::string_view(text).substr(start, end - start + 1);
    const HtmlControl control = ParseHtmlControl(tag);
    if (control.id != id) continue;
    std::string encoded = EncodeBrackets(value);
    ReplaceAll(encoded, "\"", "&quot;");
    const std::string written = "<CONTROL ID=\"" + control.id + "\" VALUE=\"" + encoded + "\" WIDTH=\"" +
                                std::string(HtmlAttribute(tag, "WIDTH")) + "\" TYPE=\"" + control.type + "\">";
    text.replace(start, tag.size(), written);
    return true;
  }
  return false;
}

// ---- Colours ----

TColor ColorFromHtmlName(std::string_view name) {
  struct Named {
    std::string_view name;
    TColor color;
  };
  static constexpr Named kNames[] = {
      {"clred", clRed},
      {"clblack", clBlack},
      {"clblue", clBlue},
      {"clgreen", clGreen},
      {"claqua", clAqua},
      {"clyellow", clYellow},
      {"clfuchsia", clFuchsia},
      {"clwhite", clWhite},
      {"cllime", clLime},
      {"clsilver", clSilver},
      {"clgray", clGray},
      {"clolive", clOlive},
      {"clnavy", clNavy},
      {"clpurple", clPurple},
      {"clteal", clTeal},
      {"clmaroon", clMaroon},
      {"clbackground", clBackground},
      {"clactivecaption", clActiveCaption},
      {"clinactivecaption", clInactiveCaption},
      {"clmenu", clMenu},
      {"clwindow", clWindow},
      {"clwindowframe", clWindowFrame},
      {"clmenutext", clMenuText},
      {"clwindowtext", clWindowText},
      {"clcaptiontext", clCaptionText},
      {"clactiveborder", clActiveBorder},
      {"clinactiveborder", clInactiveBorder},
      {"clappworkspace", clAppWorkSpace},
      {"clhighlight", clHighlight},
      {"clhighlighttext", clHighlightText},
      {"clbtnface", clBtnFace},
      {"clbtnshadow", clBtnShadow},
      {"clgraytext", clGrayText},
      {"clbtntext", clBtnText},
      {"clinactivecaptiontext", clInactiveCaptionText},
      {"clbtnhighlight", clBtnHighlight},
      {"cl3ddkshadow", cl3DDkShadow},
      {"cl3dlight", cl3DLight},
      {"clinfotext", clInfoText},
      {"clinfobk", clInfoBk},
  };
  for (const Named& entry : kNames) {
    if (SameLetters(name, entry.name)) return entry.color;
  }
  return clBlack;
}

TColor ColorFromHtmlHex(std::string_view value) {
  const auto pair = [&](size_t start) -> unsigned {
    if (start + 2 > value.size()) return 0;
    unsigned result = 0;
    for (const char c : value.substr(start, 2)) result = result * 16 + std::max(HexDigitValue(c), 0);
    return result;
  };
  return RGB(pair(1), pair(3), pair(5));
}

}  // namespace quillbox
