#include "platform/base/numbers.h"

#include <algorithm>
#include <charconv>
#include <chrono>
#include <cmath>
#include <cstdlib>
#include <limits>

#include "platform/base/ansi.h"
#include "platform/base/errors.h"
#include "platform/base/text_tools.h"

namespace quillbox {

std::int64_t Round(long double value) {
  const long double rounded = std::nearbyintl(value);
  constexpr long double kLimit = 9223372036854775808.0L;
  if (!(rounded >= -kLimit && rounded < kLimit)) throw EMathError("Number out of range");
  return static_cast<std::int64_t>(rounded);
}

int MulDiv(int a, int b, int c) {
  if (c == 0) return -1;
  const std::int64_t product = static_cast<std::int64_t>(a) * b;
  const std::int64_t half = std::abs(static_cast<std::int64_t>(c)) / 2;
  const std::int64_t result = (product >= 0 ? product + half : product - half) / c;
  return result < std::numeric_limits<int>::min() || result > std::numeric_limits<int>::max()
             ? -1
             : static_cast<int>(result);
}

FormatSettings& Formats() {
  static FormatSettings settings;
  return settings;
}

namespace {

constexpr std::string_view kBlanks = " \t\r\n";

// The sign, the value and the place after the last digit of "-12.5E3" at the start
// of `text`; 0 when no number stands there.
size_t ScanFloat(std::string_view text, char separator, double& value) {
  std::string plain;
  plain.reserve(text.size());
  size_t i = 0;
  if (i < text.size() && (text[i] == '+' || text[i] == '-')) {
    if (text[i] == '-') plain += '-';
    ++i;
  }
  int digits = 0;
  const auto take_digits = [&] {
    for (; i < text.size() && IsDigit(text[i]); ++i, ++digits) plain += text[i];
  };
  take_digits();
  if (i < text.size() && text[i] == separator) {
    plain += '.';
    ++i;
    take_digits();
  }
  if (digits == 0) return 0;
  if (i < text.size() && (text[i] == 'E' || text[i] == 'e')) {
    size_t j = i + 1;
    const bool negative = j < text.size() && text[j] == '-';
    if (j < text.size() && (text[j] == '+' || text[j] == '-')) ++j;
    if (j < text.size() && IsDigit(text[j])) {
      plain += negative ? "e-" : "e";
      for (i = j; i < text.size() && IsDigit(text[i]); ++i) plain += text[i];
    }
  }
  const auto result = std::from_chars(plain.data(), plain.data() + plain.size(), value);
  if (result.ec == std::errc::result_out_of_range) {
    // Too small is 0, too large is no number of ours.
    long double wide = 0;
    std::from_chars(plain.data(), plain.data() + plain.size(), wide);
    value = static_cast<double>(wide);
    const bool tiny = plain.find("e-") != std::string::npos || plain.find_first_of("123456789") > plain.find('.');
    if (std::fabs(value) >= 1 || !tiny) return 0;
  }
  return i;
}

}  // namespace

bool TryStrToInt(std::string_view text, std::int64_t& value) {
  text = TrimmedLeft(text, kBlanks);
  bool negative = false;
  if (!text.empty() && (text[0] == '-' || text[0] == '+')) {
    negative = text[0] == '-';
    text.remove_prefix(1);
  }
  int base = 10;
  if (!text.empty() && text[0] == '$') {
    base = 16;
    text.remove_prefix(1);
  } else if (text.size() > 1 && text[0] == '0' && (text[1] == 'x' || text[1] == 'X')) {
    base = 16;
    text.remove_prefix(2);
  }
  std::uint64_t magnitude = 0;
  const auto result = std::from_chars(text.data(), text.data() + text.size(), magnitude, base);
  if (text.empty() || result.ec != std::errc() || result.ptr != text.data() + text.size()) return false;
  const std::uint64_t limit =
      static_cast<std::uint64_t>(std::numeric_limits<std::int64_t>::max()) + (negative ? 1 : 0);
  if (base == 10 && magnitude > limit) return false;
  value = static_cast<std::int64_t>(negative ? 0 - magnitude : magnitude);
  return true;
}

std::int64_t StrToInt(std::string_view text) {
  std::int64_t value = 0;
  if (!TryStrToInt(text, value)) throw EConvertError("'" + std::string(text) + "' is not a valid integer value");
  return value;
}

std::int64_t StrToIntDef(std::string_view text, std::int64_t fallback) {
  std::int64_t value = 0;
  return TryStrToInt(text, value) ? value : fallback;
}

bool TryStrToFloat(std::string_view text, double& value) {
  text = Trimmed(text, kBlanks);
  double found = 0;
  const size_t length = ScanFloat(text, Formats().decimal_separator, found);
  if (length == 0 || length != text.size()) return false;
  value = found;
  return true;
}

double StrToFloat(std::string_view text) {
  double value = 0;
  if (!TryStrToFloat(text, value))
    throw EConvertError("'" + std::string(text) + "' is not a valid floating point value");
  return value;
}

double StrToFloatDef(std::string_view text, double fallback) {
  double value = 0;
  return TryStrToFloat(text, value) ? value : fallback;
}

double Val(std::string_view text, int& code) {
  const size_t blanks = std::min(text.find_first_not_of(' '), text.size());
  double value = 0;
  const size_t length = ScanFloat(text.substr(blanks), '.', value);
  const size_t end = blanks + length;
  code = length > 0 && end == text.size() ? 0 : static_cast<int>(end) + 1;
  return length > 0 ? value : 0;
}

std::string_view LongDigits(std::string_view text) {
  constexpr size_t kExactDigits = 15;
  text = TrimmedLeft(Trimmed(text), "0");
  const bool is_long = text.size() > kExactDigits && std::all_of(text.begin(), text.end(), IsDigit);
  return is_long ? text : std::string_view();
}

void RandomGenerator::Randomize() {
  const auto now = std::chrono::system_clock::now().time_since_epoch().count();
  seed_ = static_cast<std::uint32_t>(now ^ (now >> 32));
}

int RandomGenerator::Next(int range) {
  if (range < 1) return 0;
  seed_ = seed_ * 134775813u + 1;
  return static_cast<int>((static_cast<std::uint64_t>(seed_) * static_cast<std::uint32_t>(range)) >> 32);
}

double RandomGenerator::Next() {
  seed_ = seed_ * 134775813u + 1;
  return seed_ / 4294967296.0;
}

namespace {

struct Locale {
  const char* name;  // "de_AT" or a whole language "de"
  char decimal, thousand, date, time;
  const char* short_date;
};
constexpr char kNoBreakSpace = '\xA0';
constexpr Locale kLocales[] = {
    {"en_US", '.', ',', '/', ':', "MM/DD/yyyy"},
    {"en_CA", '.', ',', '-', ':', "yyyy-MM-DD"},
    {"en_ZA", '.', ',', '/', ':', "yyyy/MM/DD"},
    {"en", '.', ',', '/', ':', "DD/MM/yyyy"},
    {"de_CH", '.', '\'', '.', ':', "DD.MM.yyyy"},
    {"de", ',', '.', '.', ':', "DD.MM.yyyy"},
    {"fr_CA", ',', kNoBreakSpace, '-', ':', "yyyy-MM-DD"},
    {"fr_CH", '.', '\'', '.', ':', "DD.MM.yyyy"},
    {"fr", ',', kNoBreakSpace, '/', ':', "DD/MM/yyyy"},
    {"es_MX", '.', ',', '/', ':', "DD/MM/yyyy"},
    {"es", ',', '.', '/', ':', "DD/MM/yyyy"},
    {"it_CH", '.', '\'', '.', ':', "DD.MM.yyyy"},
    {"it", ',', '.', '/', ':', "DD/MM/yyyy"},
    {"pt", ',', '.', '/', ':', "DD/MM/yyyy"},
    {"nl", ',', '.', '-', ':', "DD-MM-yyyy"},
    {"da", ',', '.', '-', ':', "DD-MM-yyyy"},
    {"sv", ',', kNoBreakSpace, '-', ':', "yyyy-MM-DD"},
    {"nb", ',', kNoBreakSpace, '.', ':', "DD.MM.yyyy"},
    {"nn", ',', kNoBreakSpace, '.', ':', "DD.MM.yyyy"},
    {"fi", ',', kNoBreakSpace, '.', '.', "D.M.yyyy"},
    {"pl", ',', kNoBreakSpace, '.', ':', "DD.MM.yyyy"},
    {"cs", ',', kNoBreakSpace, '.', ':', "D.M.yyyy"},
    {"sk", ',', kNoBreakSpace, '.', ':', "D.M.yyyy"},
    {"hu", ',', kNoBreakSpace, '.', ':', "yyyy.MM.DD"},
    {"ro", ',', '.', '.', ':', "DD.MM.yyyy"},
    {"sl", ',', '.', '.', ':', "D.M.yyyy"},
    {"hr", ',', '.', '.', ':', "D.M.yyyy"},
    {"ru", ',', kNoBreakSpace, '.', ':', "DD.MM.yyyy"},
    {"uk", ',', kNoBreakSpace, '.', ':', "DD.MM.yyyy"},
    {"bg", ',', kNoBreakSpace, '.', ':', "D.M.yyyy"},
    {"el", ',', '.', '/', ':', "D/M/yyyy"},
    {"tr", ',', '.', '.', ':', "DD.MM.yyyy"},
    {"et", ',', kNoBreakSpace, '.', ':', "DD.MM.yyyy"},
    {"lv", ',', kNoBreakSpace, '.', ':', "DD.MM.yyyy"},
    {"lt", ',', kNoBreakSpace, '-', ':', "yyyy-MM-DD"},
};

const Locale* LocaleOf(const char* category) {
  const std::string name = LocaleName(category);
  for (const Locale& locale : kLocales)
    if (name.starts_with(locale.name)) return &locale;
  return nullptr;
}

}  // namespace

std::string LocaleName(const char* category) {
  for (const char* name : {"LC_ALL", category, "LANG"})
    if (const char* value = std::getenv(name); value && *value) return value;
  return {};
}

void LoadFormatsFromEnvironment() {
  FormatSettings settings;
  if (const Locale* numbers = LocaleOf("LC_NUMERIC")) {
    settings.decimal_separator = numbers->decimal;
    settings.thousand_separator = numbers->thousand;
  }
  if (const Locale* dates = LocaleOf("LC_TIME")) {
    settings.date_separator = dates->date;
    settings.time_separator = dates->time;
    settings.short_date_format = dates->short_date;
    for (char& c : settings.short_date_format)
      if (c == dates->date) c = '/';  // stands for the separator in a picture
  }
  Formats() = settings;
}

}  // namespace quillbox
