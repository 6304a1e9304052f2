#pragma once

#include <string>
#include <string_view>

// The names of bookmarks, styles and the like are in the process code page, but must lose nothing
// of what a file calls them. A character that the page lacks is spelled out as "<U+0416>".
namespace quillbox::wp {

std::string EncodeName(std::u16string_view text);
std::u16string DecodeName(std::string_view name);  // gives back exactly what was encoded

}  // namespace quillbox::wp
