#pragma once

#include <cstddef>
#include <string>
#include <string_view>

// UTF-8 and UTF-16 by themselves. The ways to and from the program's code page are in ansi.h.
namespace quillbox {

inline constexpr std::string_view kUtf8ByteOrderMark = "\xEF\xBB\xBF";
inline constexpr char16_t kReplacementCharacter = 0xFFFD;

// A character beyond 16 bits is a pair in UTF-16: first the high half, then the low one.
constexpr bool IsHighSurrogate(char32_t unit) { return unit >= 0xD800 && unit < 0xDC00; }
constexpr bool IsLowSurrogate(char32_t unit) { return unit >= 0xDC00 && unit < 0xE000; }
constexpr bool IsSurrogate(char32_t unit) { return IsHighSurrogate(unit) || IsLowSurrogate(unit); }
constexpr char32_t JoinSurrogates(char32_t high, char32_t low) {
  return 0x10000 + ((high & 0x3FF) << 10) + (low & 0x3FF);
}

constexpr bool IsAccent(char32_t code_point) {
  return code_point >= 0x300 && code_point < 0x370;
}  // a combining one
// Joiners, marks of direction, variants and skin tones: they stand inside words and signs and are
// not seen by themselves.
bool HasNoWidth(char32_t code_point);

void AppendCodePoint(char32_t code_point, std::u16string& text);
// The character at `at`, which moves behind it; half a pair gives the replacement character.
char32_t NextCodePoint(std::u16string_view text, std::size_t& at);

void AppendUtf8(char32_t code_point, std::string& bytes);
void AppendUtf8(std::u16string_view text, std::string& bytes);
// The length of the well-formed character with which `bytes` begin; 0 when there is none.
std::size_t DecodeUtf8(std::string_view bytes, char32_t& code_point);
std::u16string Utf8ToUtf16(std::string_view bytes);  // without what is no UTF-8

}  // namespace quillbox
