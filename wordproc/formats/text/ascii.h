#pragma once

#include <algorithm>
#include <cstdint>
#include <limits>
#include <string_view>

// The syntax of all formats is ASCII, whatever the code page of their text.
namespace quillbox::wp::ascii {

constexpr bool IsLetter(char32_t c) { return (c | 0x20) - U'a' < 26; }
constexpr bool IsDigit(char32_t c) { return c - U'0' < 10; }
constexpr bool IsBlank(char c) { return static_cast<unsigned char>(c) <= ' '; }  // or a control character
constexpr char Lower(char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c | 0x20) : c; }

constexpr bool Same(std::string_view a, std::string_view b) {
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) { return Lower(x) == Lower(y); });
}
constexpr bool StartsWith(std::string_view text, std::string_view start) {
  return Same(text.substr(0, start.size()), start);
}

constexpr std::string_view TrimLeft(std::string_view text) {
  while (!text.empty() && IsBlank(text.front())) text.remove_prefix(1);
  return text;
}
constexpr std::string_view Trim(std::string_view text) {
  while (!text.empty() && IsBlank(text.back())) text.remove_suffix(1);
  return TrimLeft(text);
}

// Takes blanks and the decimal number behind them off `text`; `otherwise` when no digit follows.
constexpr int ReadNumber(std::string_view& text, int otherwise) {
  constexpr int kLargest = 1'000'000;
  text = TrimLeft(text);
  if (text.empty() || !IsDigit(text.front())) return otherwise;
  int number = 0;
  for (; !text.empty() && IsDigit(text.front()); text.remove_prefix(1))
    number = std::min(number * 10 + (text.front() - '0'), kLargest);
  return number;
}

}  // namespace quillbox::wp::ascii

namespace quillbox::wp {

// Numbers from outside are clamped to the field that takes them; they never wrap.
template <class Field>
constexpr void AssignClamped(Field& field, std::int64_t value) {
  using Limits = std::numeric_limits<Field>;
  field = static_cast<Field>(std::clamp<std::int64_t>(value, Limits::min(), Limits::max()));
}

}  // namespace quillbox::wp
