#pragma once

#include <string_view>

namespace quillbox::wp {

// The character of "&name;", or 0. Upper and lower case differ.
char16_t EntityCharacter(std::string_view name);
// The name under which a character is written; empty when it is written as itself or by its number.
std::string_view EntityName(char16_t character);

}  // namespace quillbox::wp
