#pragma once

#include <string>
#include <string_view>

// The character set of a font says which characters its bytes stand for. The numbers
// are those of documents: 0 and 1 the program's own code page, 2 signs, 161 Greek,
// 204 Cyrillic, 238 Central European, and so on.
namespace quillbox {

inline constexpr int kDefaultCharset = 1, kSymbolCharset = 2;

// Sets with two bytes for a character give fewer characters than bytes.
std::u16string CharsetTextToUnicode(std::string_view text, int charset);
// The same, but the name decides for the fonts whose bytes are signs.
std::u16string FontTextToUnicode(std::string_view text, const std::string& font_name, int charset);
char16_t FontByteToUnicode(char byte, const std::string& font_name, int charset);

}  // namespace quillbox
