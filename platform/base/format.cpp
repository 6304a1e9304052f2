// Format: texts and numbers put into a pattern.
#include <algorithm>

#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

constexpr int kNotGiven = -1, kWidest = 9999;

void Pad(std::string& text, int width, char with, bool behind) {
  if (static_cast<int>(text.size()) < width)
    text.insert(behind ? text.size() : 0, static_cast<size_t>(width) - text.size(), with);
}

// %d, %u, %x
std::string IntegerText(std::int64_t value, char kind, int precision) {
  const bool negative = kind == 'd' && value < 0;
  const auto bits = static_cast<std::uint64_t>(value);
  std::string text = kind == 'x' ? IntToHex(bits, 1) : std::to_string(negative ? 0 - bits : bits);
  Pad(text, precision, '0', false);
  if (negative) text.insert(0, 1, '-');
  return text;
}

// %e, %g, %f, %n, %m
std::string FloatText(long double value, char kind, int precision) {
  if (kind == 'e') return FloatToStrF(value, FloatFormat::Exponent, precision < 0 ? 15 : precision, 3);
  if (kind == 'g') return FloatToStrF(value, FloatFormat::General, precision < 0 ? 15 : precision, 0);
  return FloatToStrF(value, kind == 'f' ? FloatFormat::Fixed : FloatFormat::Number, 18,
                     precision < 0 ? 2 : precision);
}

}  // namespace

std::string Format(std::string_view format, std::initializer_list<FormatArg> args) {
  size_t i = 0, next = 0;
  const auto fail = [&] {
    return EConvertError("Format '" + std::string(format) + "' invalid or incompatible with argument");
  };
  const auto peek = [&] { return i < format.size() ? format[i] : '\0'; };
  const auto take = [&](char sign) {
    if (peek() != sign) return false;
    ++i;
    return true;
  };
  const auto argument = [&]() -> const FormatArg& {
    if (next >= args.size()) throw fail();
    return args.begin()[next++];
  };
  const auto number = [&] {
    if (take('*')) return static_cast<int>(argument().int_);
    int value = kNotGiven;
    for (; IsDigit(peek()); ++i) value = std::min(std::max(value, 0) * 10 + (peek() - '0'), kWidest);
    return value;
  };
  const auto text_of = [&](const FormatArg& arg, char kind, int precision) {
    using Kind = FormatArg::Kind;
    const auto among = [kind](std::string_view kinds) { return kinds.find(kind) != kinds.npos; };
    if (kind == 's' && arg.kind_ == Kind::Text)
      return std::string(arg.text_.substr(0, precision < 0 ? arg.text_.npos : static_cast<size_t>(precision)));
    if (among("dux") && arg.kind_ == Kind::Int) return IntegerText(arg.int_, kind, precision);
    if (!among("fegnm") || arg.kind_ == Kind::Text) throw fail();
    return FloatText(arg.kind_ == Kind::Int ? static_cast<long double>(arg.int_) : arg.float_, kind, precision);
  };

  std::string out;
  for (; i < format.size(); ++i) {
    if (!take('%') || peek() == '%') {
      out += format[i];
      continue;
    }
    int width = number();
    if (take(':')) {  // "%1:s": which argument
      if (width < 0) throw fail();
      next = static_cast<size_t>(width);
      width = kNotGiven;
    }
    const bool left = take('-');
    if (width < 0) width = number();
    const int precision = take('.') ? std::max(number(), 0) : kNotGiven;
    std::string text = text_of(argument(), static_cast<char>(peek() | 32), precision);
    Pad(text, width, ' ', left);
    out += text;
  }
  return out;
}

}  // namespace quillbox
