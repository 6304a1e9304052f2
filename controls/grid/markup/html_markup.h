#pragma once

#include <string>
#include <string_view>

#include "platform/base/colors.h"

// The small markup of cells, hints and printed titles, as plain text work. Drawing it:
// html_renderer.h. Whether a text is markup at all: CellTextKind (adv_util.h).
namespace quillbox {

std::string StripHtml(std::string_view text);       // the plain text; breaks become CR LF
std::string EncodeBrackets(std::string_view text);  // < and > -> &lt; and &gt;
std::string DecodeBrackets(std::string_view text);

// The value of an attribute: what stands between the first two double quotes behind its
// name. Empty without quotes.
std::string_view HtmlAttribute(std::string_view tag, std::string_view name);

// A form control inside a text: <CONTROL TYPE="CHECK" ID="a" VALUE="TRUE" WIDTH="80">.
struct HtmlControl {
  std::string type, id, value;
  int width = 0;
};
HtmlControl ParseHtmlControl(std::string_view tag);
bool SetHtmlControlValue(std::string& text, std::string_view id, std::string_view value);  // false: no such control

TColor ColorFromHtmlName(std::string_view name);  // "clred"; black when unknown
TColor ColorFromHtmlHex(std::string_view value);  // "#FF0000"

}  // namespace quillbox
