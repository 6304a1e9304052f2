// Numbers to text. Every formatter works on the value's decimal digits, so that
// rounding is the same in all of them.
#include <algorithm>
#include <charconv>
#include <cmath>
#include <cstring>
#include <vector>

#include "platform/base/numbers.h"

namespace quillbox {
namespace {

constexpr int kMaxDigits = 18;

// 0.d1d2d3... * 10^exponent, without trailing zeros; no digits: the value is 0.
struct Decimal {
  bool negative = false;
  char digits[kMaxDigits + 1] = {};
  int count = 0;
  int exponent = 0;

  explicit Decimal(long double value) {
    negative = std::signbit(value);
    value = std::fabs(value);
    if (value == 0) {
      negative = false;
      return;
    }
    char text[64];
    const double narrow = static_cast<double>(value);  // by far the faster way, and nearly always exact
    const auto end =
        narrow == value
            ? std::to_chars(text, text + sizeof text, narrow, std::chars_format::scientific, kMaxDigits - 1)
            : std::to_chars(text, text + sizeof text, value, std::chars_format::scientific, kMaxDigits - 1);
    digits[0] = text[0];
    std::memcpy(digits + 1, text + 2, kMaxDigits - 1);
    const char* power = text + 2 + kMaxDigits;  // behind the "e"
    if (*power == '+') ++power;
    std::from_chars(power, end.ptr, exponent);
    ++exponent;
    count = kMaxDigits;
    Trim();
  }

  // Keeps `keep` digits; halves go up.
  void Round(int keep) {
    if (keep >= count) return;
    const bool up = keep >= 0 && digits[keep] >= '5';
    count = std::max(keep, 0);
    if (up) {
      int i = count - 1;
      while (i >= 0 && digits[i] == '9') --i;
      if (i >= 0) {
        ++digits[i];
        count = i + 1;
      } else {
        digits[0] = '1';
        count = 1;
        ++exponent;
      }
    }
    Trim();
  }
  void Trim() {
    while (count > 0 && digits[count - 1] == '0') --count;
    if (count == 0) {
      negative = false;
      exponent = 0;
    }
  }
  // The digit at a place of the written number: 0 is the first before the point.
  char At(int place) const {
    const int i = exponent - 1 - place;
    return i >= 0 && i < count ? digits[i] : '0';
  }
};

bool Special(long double value, std::string& text) {
  if (std::isnan(value))
    text = "NAN";
  else if (std::isinf(value))
    text = value < 0 ? "-INF" : "INF";
  else
    return false;
  return true;
}

std::string ExponentText(int exponent, int digits) {
  std::string text = std::to_string(std::abs(exponent));
  if (static_cast<int>(text.size()) < digits) text.insert(0, static_cast<size_t>(digits) - text.size(), '0');
  return text;
}

std::string General(const Decimal& d, int precision, int exponent_digits) {
  std::string text = d.negative ? "-" : "";
  if (d.count == 0) return "0";
  if (d.exponent > precision || d.exponent < -3) {
    text += d.digits[0];
    if (d.count > 1)
      text.append(1, Formats().decimal_separator).append(d.digits + 1, static_cast<size_t>(d.count) - 1);
    text += d.exponent - 1 < 0 ? "E-" : "E";
    return text + ExponentText(d.exponent - 1, exponent_digits);
  }
  for (int place = std::max(d.exponent - 1, 0); place >= 0; --place) text += d.At(place);
  if (d.count > d.exponent) {
    text += Formats().decimal_separator;
    for (int place = -1; place >= d.exponent - d.count; --place) text += d.At(place);
  }
  return text;
}

std::string Fixed(const Decimal& d, int decimals, bool thousands) {
  std::string text = d.negative ? "-" : "";
  for (int place = std::max(d.exponent - 1, 0); place >= 0; --place) {
    text += d.At(place);
    if (thousands && place > 0 && place % 3 == 0) text += Formats().thousand_separator;
  }
  if (decimals > 0) text += Formats().decimal_separator;
  for (int place = -1; place >= -decimals; --place) text += d.At(place);
  return text;
}

std::string Scientific(const Decimal& d, int precision, int exponent_digits) {
  std::string text = d.negative ? "-" : "";
  text += d.count > 0 ? d.digits[0] : '0';
  if (precision > 1) text += Formats().decimal_separator;
  for (int i = 1; i < precision; ++i) text += i < d.count ? d.digits[i] : '0';
  const int exponent = d.count > 0 ? d.exponent - 1 : 0;
  return text + (exponent < 0 ? "E-" : "E+") + ExponentText(exponent, exponent_digits);
}

}  // namespace

std::string IntToStr(std::int64_t value) { return std::to_string(value); }

std::string IntToHex(std::uint64_t value, int digits) {
  char text[16];
  const auto end = std::to_chars(text, text + sizeof text, value, 16);
  std::string out(text, end.ptr);
  for (char& c : out)
    if (c >= 'a') c = static_cast<char>(c - 32);
  if (static_cast<int>(out.size()) < digits) out.insert(0, static_cast<size_t>(digits) - out.size(), '0');
  return out;
}

std::string FloatToStr(long double value) { return FloatToStrF(value, FloatFormat::General, 15, 0); }
std::string FixedText(double value, int decimals) { return FloatToStrF(value, FloatFormat::Fixed, 15, decimals); }

std::string FloatToStrF(long double value, FloatFormat format, int precision, int digits) {
  std::string special;
  if (Special(value, special)) return special;
  precision = std::clamp(precision, 1, kMaxDigits);
  Decimal d(value);
  if (format == FloatFormat::General) {
    d.Round(precision);
    return General(d, precision, digits);
  }
  if (format == FloatFormat::Exponent) {
    d.Round(precision);
    return Scientific(d, precision, digits);
  }
  const int decimals = std::clamp(digits, 0, kMaxDigits);
  d.Round(std::min(precision, d.exponent + decimals));
  // More digits before the point than are known: the general form does not pretend.
  if (d.exponent > precision) return General(d, precision, 0);
  return Fixed(d, decimals, format == FloatFormat::Number);
}

namespace {

// One section of a number picture, taken apart.
struct Picture {
  std::string text;
  int integer_zeros = 0;  // places from the leftmost "0" to the point
  int integer_places = 0;
  int least_decimals = 0;
  int most_decimals = 0;
  int exponent_digits = 0;
  bool scientific = false;
  bool thousands = false;

  explicit Picture(std::string_view source) : text(source) {
    bool point = false, zero_seen = false;
    for (size_t i = 0; i < text.size(); ++i) {
      const char c = text[i];
      if (c == '"' || c == '\'') {
        i = std::min(text.find(c, i + 1), text.size());
      } else if (c == '0' || c == '#') {
        if (point) {
          ++most_decimals;
          if (c == '0') least_decimals = most_decimals;
        } else {
          ++integer_places;
          zero_seen |= c == '0';
          if (zero_seen) ++integer_zeros;
        }
      } else if (c == '.') {
        point = true;
      } else if (c == ',') {
        thousands = true;
      } else if (IsExponent(i)) {
        scientific = true;
        exponent_digits = 0;
        for (i += 2; i < text.size() && text[i] == '0'; ++i) ++exponent_digits;
        --i;
      }
    }
  }
  bool IsExponent(size_t i) const {
    return (text[i] == 'E' || text[i] == 'e') && i + 1 < text.size() && (text[i + 1] == '+' || text[i + 1] == '-');
  }
  int Exponent(const Decimal& d) const {
    return scientific && d.count > 0 ? d.exponent - std::max(integer_places, 1) : 0;
  }
  void RoundTo(Decimal& d) const {
    const int keep = scientific ? std::max(integer_places, 1) + most_decimals : d.exponent + most_decimals;
    d.Round(std::min(15, keep));
  }

  std::string Write(Decimal d) const {
    const int shift = Exponent(d);
    d.exponent -= shift;
    std::string out;
    const int first_place = std::max(d.count > 0 ? d.exponent : 0, integer_zeros) - 1;
    int place = integer_places - 1;  // of the placeholder that comes next
    bool started = false;
    const auto write_integer = [&](int from, int to) {
      for (int p = from; p >= to; --p) {
        out += d.At(p);
        if (thousands && p > 0 && p % 3 == 0) out += Formats().thousand_separator;
      }
    };
    int decimals = 0;
    const int shown = std::max(least_decimals, d.count > 0 ? std::min(most_decimals, d.count - d.exponent) : 0);
    bool point = false;
    for (size_t i = 0; i < text.size(); ++i) {
      const char c = text[i];
      if (c == '"' || c == '\'') {
        const size_t end = std::min(text.find(c, i + 1), text.size());
        out += text.substr(i + 1, end - i - 1);
        i = end;
      } else if (c == '0' || c == '#') {
        if (point) {
          if (++decimals <= shown) out += d.At(-decimals);
          continue;
        }
        if (!started) {
          started = true;
          write_integer(first_place, place + 1);  // digits without a placeholder of their own
        }
        if (place <= first_place) write_integer(place, place);
        --place;
      } else if (c == '.') {
        if (!started) {
          started = true;
          write_integer(first_place, 0);
        }
        if (!point && shown > 0) out += Formats().decimal_separator;
        point = true;
      } else if (c == ',') {
        continue;
      } else if (IsExponent(i)) {
        out += c;
        if (shift < 0)
          out += '-';
        else if (text[i + 1] == '+')
          out += '+';
        out += ExponentText(shift, exponent_digits);
        for (i += 2; i < text.size() && text[i] == '0'; ++i) {
        }
        --i;
      } else {
        out += c;
      }
    }
    return out;
  }
};

std::vector<std::string> Sections(const std::string& picture) {
  std::vector<std::string> sections(1);
  char quote = 0;
  for (const char c : picture) {
    if (quote) {
      if (c == quote) quote = 0;
    } else if (c == '"' || c == '\'') {
      quote = c;
    } else if (c == ';') {
      sections.emplace_back();
      continue;
    }
    sections.back() += c;
  }
  return sections;
}

}  // namespace

std::string FormatFloat(const std::string& picture, long double value) {
  std::string special;
  if (Special(value, special)) return special;
  const std::vector<std::string> sections = Sections(picture);
  const auto given = [&](size_t i) { return i < sections.size() && !sections[i].empty(); };
  Decimal d(value);
  size_t section = d.count == 0 && given(2) ? 2 : d.negative && given(1) ? 1 : 0;
  Picture chosen(sections[section]);
  chosen.RoundTo(d);
  if (d.count == 0 && section != 2) {  // rounded away
    section = given(2) ? 2 : 0;
    chosen = Picture(sections[section]);
  }
  if (sections[section].empty()) return FloatToStr(value);
  return (d.negative && section == 0 ? "-" : "") + chosen.Write(d);
}

}  // namespace quillbox
