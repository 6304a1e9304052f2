#pragma once

#include <string>
#include <string_view>

// The encodings that documents come in. Documents hold UTF-16; bytes are decoded as they are read.
namespace quillbox::wp {

inline constexpr std::string_view kUtf8ByteOrderMark = "\xEF\xBB\xBF";

void AppendCodePoint(char32_t code_point, std::u16string& text);
// The character at `at`, which moves behind it; half a surrogate pair gives U+FFFD.
char32_t NextCodePoint(std::u16string_view text, size_t& at);
void AppendUtf8(std::u16string_view text, std::string& bytes);

// What a reader makes of a stream: UTF-8 behind a byte order mark, else the process code page.
std::u16string DecodeDocumentBytes(std::string_view bytes);

// Files and clipboard texts of other programs go through these before a reader sees them. UTF-8,
// UTF-16 and a page's declared character set become marked UTF-8; lone LFs become CR LF.
std::string PrepareForeignText(std::string_view bytes);
std::string PrepareForeignHtml(std::string_view bytes);

}  // namespace quillbox::wp
