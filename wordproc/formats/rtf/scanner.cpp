#include "wordproc/formats/rtf/scanner.h"

#include <array>

#include "wordproc/document/defs/characters.h"
#include "wordproc/formats/text/ascii.h"

namespace quillbox::wp::rtf {
namespace {

using Kind = Token::Kind;

constexpr auto kEndsText = [] {
  std::array<bool, 256> ends{};
  for (const char c : {'\0', '\r', '\n', '\\', '{', '}'}) ends[static_cast<unsigned char>(c)] = true;
  return ends;
}();

}  // namespace

Token Scanner::Next() {
  while (Peek() == '\r' || Peek() == '\n') ++at_;
  switch (Peek()) {
    case '\0': return {};
    case '\\': return ReadControl();
    case '{': return {Kind::GroupStart, TakeBytes(1)};
    case '}': return {Kind::GroupEnd, TakeBytes(1)};
    default: return ReadText();
  }
}

Token Scanner::ReadText() {
  const size_t start = at_;
  size_t end = start;
  while (end < input_.size() && !kEndsText[static_cast<unsigned char>(input_[end])]) ++end;
  at_ = end;
  return {Kind::Text, input_.substr(start, end - start)};
}

Token Scanner::ReadControl() {
  const size_t start = ++at_;
  if (Peek() == '\'') return ReadHexByte();
  if (!ascii::IsLetter(Peek())) return Peek() == '\0' ? Token{} : Token{Kind::Control, TakeBytes(1)};
  while (ascii::IsLetter(Peek())) ++at_;
  Token token{Kind::Control, input_.substr(start, at_ - start)};
  ReadParameter(token);
  // One word processor writes this number as four bytes, and their zeros would end the document.
  if (token.text == "level" && input_.substr(std::min(at_ + 1, input_.size()), 3) == std::string_view("\0\0\0", 3))
    TakeBytes(4);
  if (Peek() == ' ') ++at_;
  return token;
}

void Scanner::ReadParameter(Token& token) {
  const bool negative = Peek() == '-' && ascii::IsDigit(Peek(1));
  at_ += negative;
  std::int64_t value = 0;
  for (; ascii::IsDigit(Peek()); ++at_) {
    value = std::min<std::int64_t>(value * 10 + (Peek() - '0'), std::numeric_limits<int>::max());
    token.has_value = true;
  }
  token.value = static_cast<int>(negative ? -value : value);
}

Token Scanner::ReadHexByte() {
  Token token{Kind::Byte, {}};
  ++at_;
  for (int digits = 0; digits < 2; ++at_) {
    if (Peek() == '\r' || Peek() == '\n') continue;
    const int digit = HexDigitValue(Peek());
    if (digit < 0) return {Kind::BrokenByte, {}};
    token.value = token.value * 16 + digit;
    ++digits;
  }
  return token;
}

std::string_view Scanner::TakeBytes(int count) {
  const std::string_view bytes = input_.substr(at_, static_cast<size_t>(std::max(count, 0)));
  at_ += bytes.size();
  return bytes;
}

std::string_view Scanner::TakeUntil(std::string_view end) {
  const std::string_view bytes = input_.substr(at_, input_.find(end, at_) - at_);
  at_ = std::min(at_ + bytes.size() + end.size(), input_.size());
  return bytes;
}

void Scanner::SkipFallback(int count) {
  for (; count > 0; --count) {
    while (Peek() == '\r' || Peek() == '\n') ++at_;
    const size_t start = at_;
    if (!kEndsText[static_cast<unsigned char>(Peek())]) {
      ++at_;
    } else if (Peek() != '\\' || Peek(1) != '\'' || ReadControl().kind != Kind::Byte) {
      at_ = start;
      return;
    }
  }
}

void Scanner::SkipGroup() {
  for (size_t depth = 0;;) {
    const Token token = Next();
    if (token.kind == Kind::End) return;
    if (token.kind == Kind::Control && token.text == "bin") TakeBytes(token.value);
    if (token.kind == Kind::GroupStart) ++depth;
    if (token.kind == Kind::GroupEnd && depth-- == 0) break;
  }
  --at_;
}

void Scanner::SkipNextGroup() {
  const size_t start = at_;
  if (Next().kind != Kind::GroupStart) {
    at_ = start;
    return;
  }
  SkipGroup();
  Next();
}

}  // namespace quillbox::wp::rtf
