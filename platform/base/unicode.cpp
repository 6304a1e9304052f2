#include "platform/base/unicode.h"

#include <algorithm>
#include <iterator>

namespace quillbox {
namespace {

constexpr char32_t kLastCodePoint = 0x10FFFF;

}  // namespace

bool HasNoWidth(char32_t code_point) {
  constexpr struct {
    char32_t first, last;
  } kRanges[] = {{0x061C, 0x061C}, {0x180B, 0x180E},   {0x200B, 0x200F},  {0x202A, 0x202E},
                 {0x2060, 0x206F}, {0x20D0, 0x20FF},   {0xFE00, 0xFE0F},  {0xFE20, 0xFE2F},
                 {0xFEFF, 0xFEFF}, {0x1F3FB, 0x1F3FF}, {0xE0000, 0xE0FFF}};
  return std::any_of(std::begin(kRanges), std::end(kRanges), [code_point](const auto& range) {
    return code_point >= range.first && code_point <= range.last;
  });
}

void AppendCodePoint(char32_t code_point, std::u16string& text) {
  if (code_point > kLastCodePoint) code_point = kReplacementCharacter;
  if (code_point <= 0xFFFF) return text.push_back(static_cast<char16_t>(code_point));
  text += static_cast<char16_t>(0xD800 + ((code_point - 0x10000) >> 10));
  text += static_cast<char16_t>(0xDC00 + (code_point & 0x3FF));
}

char32_t NextCodePoint(std::u16string_view text, std::size_t& at) {
  const char32_t first = text[at++];
  if (!IsSurrogate(first)) return first;
  if (IsLowSurrogate(first) || at == text.size() || !IsLowSurrogate(text[at])) return kReplacementCharacter;
  return JoinSurrogates(first, text[at++]);
}

void AppendUtf8(char32_t code_point, std::string& bytes) {
  if (code_point < 0x80) return bytes.push_back(static_cast<char>(code_point));
  const int trailing = 1 + (code_point >= 0x800) + (code_point >= 0x10000);
  constexpr unsigned kFirstByte[] = {0, 0xC0, 0xE0, 0xF0};
  bytes += static_cast<char>(kFirstByte[trailing] | code_point >> 6 * trailing);
  for (int i = trailing - 1; i >= 0; --i) bytes += static_cast<char>(0x80 | (code_point >> 6 * i & 0x3F));
}

void AppendUtf8(std::u16string_view text, std::string& bytes) {
  for (std::size_t at = 0; at < text.size();) AppendUtf8(NextCodePoint(text, at), bytes);
}

std::size_t DecodeUtf8(std::string_view bytes, char32_t& code_point) {
  if (bytes.empty()) return 0;
  const auto at = [&](std::size_t i) { return static_cast<unsigned char>(bytes[i]); };
  const unsigned char lead = at(0);
  if (lead < 0x80) {
    code_point = lead;
    return 1;
  }
  const std::size_t length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
  if (lead < 0xC2 || lead > 0xF4 || bytes.size() < length) return 0;
  code_point = lead & (0x7F >> length);
  for (std::size_t i = 1; i < length; ++i) {
    if ((at(i) & 0xC0) != 0x80) return 0;
    code_point = (code_point << 6) | (at(i) & 0x3F);
  }
  constexpr char32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
  if (code_point < kSmallest[length] || code_point > kLastCodePoint || IsSurrogate(code_point)) return 0;
  return length;
}

std::u16string Utf8ToUtf16(std::string_view bytes) {
  std::u16string text;
  while (!bytes.empty()) {
    char32_t code = 0;
    const std::size_t length = DecodeUtf8(bytes, code);
    if (length > 0) AppendCodePoint(code, text);
    bytes.remove_prefix(std::max<std::size_t>(length, 1));
  }
  return text;
}

}  // namespace quillbox
