#pragma once

#include <string>
#include <string_view>

#include "platform/base/colors.h"
#include "wordproc/document/defs/options.h"

// Text as it is written into a page.
namespace quillbox::wp::html {

void AppendEscaped(std::u16string_view text, THTMLStoreOptions options, std::string& out);
std::string Escaped(std::string_view name);  // for the value of an attribute
std::string EscapedLink(std::u16string_view target);
std::string HexColor(TColor color);  // "#RRGGBB"

}  // namespace quillbox::wp::html
