#include "wordproc/formats/html/escaping.h"

#include <cstdio>

#include "platform/base/ansi.h"
#include "wordproc/document/defs/characters.h"
#include "wordproc/document/defs/names.h"
#include "wordproc/formats/html/entities.h"
#include "wordproc/formats/text/ascii.h"
#include "wordproc/formats/text/encodings.h"

namespace quillbox::wp::html {
namespace {

void AppendCharacter(char32_t c, THTMLStoreOptions options, std::string& out) {
  const auto narrow = static_cast<char16_t>(c);
  const bool by_number = c > 0xFFFF || (c >= 128 && options.Has(soAllUnicodeEntities));
  if (!by_number && options.Has(soNoEntities)) {
    if (const auto byte = UnicodeToByte(narrow, static_cast<int>(ProcessCodePage())))
      return out.push_back(static_cast<char>(*byte));
  }
  const std::string_view name = by_number ? "" : EntityName(narrow);
  if (!name.empty())
    out.append("&").append(name).append(";");
  else if (c >= 128)
    out += "&#" + std::to_string(c) + ";";
  else
    out += static_cast<char>(c);
}

bool LooksLikeEntity(std::u16string_view behind_ampersand) {
  const auto end = std::find_if_not(behind_ampersand.begin(), behind_ampersand.end(),
                                    [](char16_t c) { return ascii::IsLetter(c) || ascii::IsDigit(c); });
  return behind_ampersand.starts_with(u'#') || (end != behind_ampersand.end() && *end == u';');
}

// Targets that a browser carries out in place of opening them. It drops blanks and control characters from them.
bool RunsCode(std::u16string_view target) {
  std::string scheme;
  for (const char16_t c : target) {
    if (c <= u' ') continue;
    scheme += c < 128 ? ascii::Lower(static_cast<char>(c)) : '?';
    if (c == u'/') break;
  }
  return scheme.starts_with("javascript:") || scheme.starts_with("vbscript:") ||
         (scheme.starts_with("data:") && scheme != "data:image/");
}

}  // namespace

void AppendEscaped(std::u16string_view text, THTMLStoreOptions options, std::string& out) {
  for (size_t at = 0; at < text.size();) {
    const char32_t c = NextCodePoint(text, at);
    if (c == u' ' && text.substr(at).starts_with(u' '))
      out += "&nbsp;";
    else if (c == kLineBreak)
      out += "<br>\r\n";
    else if (c > kRangeEnd)
      AppendCharacter(c, options, out);
  }
}

std::string Escaped(std::string_view name) {
  std::string out;
  const std::u16string text = DecodeName(name);
  for (size_t at = 0; at < text.size();) AppendCharacter(std::max(NextCodePoint(text, at), U' '), {}, out);
  return out;
}

std::string EscapedLink(std::u16string_view target) {
  std::string out = RunsCode(target) ? "unsafe:" : "";
  for (size_t at = 0; at < target.size();) {
    const char32_t c = NextCodePoint(target, at);
    if (c == u'"')
      out += "%22";
    else if (c == u'&')
      out += LooksLikeEntity(target.substr(at)) ? "&amp;" : "&";
    else if (c >= u' ')
      AppendCharacter(c, {}, out);
  }
  return out;
}

std::string HexColor(TColor color) {
  const TColor rgb = ColorToRGB(color);
  char text[8];
  std::snprintf(text, sizeof text, "#%02X%02X%02X", RedOf(rgb), GreenOf(rgb), BlueOf(rgb));
  return text;
}

}  // namespace quillbox::wp::html
