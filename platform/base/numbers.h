#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace quillbox {

// ---- Arithmetic. The program's texts rest on all three kinds of rounding. ----
std::int64_t Round(long double value);  // nearest, halves to even; raises EMathError when out of range
int MulDiv(int a, int b, int c);        // a*b/c over 64 bits, halves away from zero, -1 when c is 0

// ---- The user's formats: one object serves every formatter and parser. ----
struct FormatSettings {
  char decimal_separator = '.';
  char thousand_separator = ',';
  char date_separator = '/';
  char time_separator = ':';
  std::string short_date_format = "MM/DD/yyyy";
  std::string long_date_format = "mmmm d, yyyy";
  std::string short_time_format = "hh:nn";
  std::string long_time_format = "hh:nn:ss";
};
FormatSettings& Formats();
void LoadFormatsFromEnvironment();  // by LC_NUMERIC and LC_TIME; unknown ones keep the defaults
// "de_AT.UTF-8": what the user has chosen for a category such as "LC_TIME", by LC_ALL or LANG where those hold.
std::string LocaleName(const char* category);

// ---- Numbers to text ----
std::string IntToStr(std::int64_t value);
std::string IntToHex(std::uint64_t value, int digits);
// The shortest general form with at most 15 significant digits: "3", "0.1", "1E20".
std::string FloatToStr(long double value);
enum class FloatFormat {
  General,   // shortest; `digits` is the least number of exponent digits
  Exponent,  // d.dddE+dddd
  Fixed,     // 1234.50
  Number,    // 1,234.50
};
// `precision`: significant digits kept (at most 18); `digits`: decimals, or the
// exponent's digits for General and Exponent.
std::string FloatToStrF(long double value, FloatFormat format, int precision, int digits);
std::string FixedText(double value, int decimals);  // FloatToStrF(value, Fixed, 15, decimals)
// "#,##0.00;(#,##0.00);zero", quoted literals, E+0 exponents.
std::string FormatFloat(const std::string& picture, long double value);
// printf-like with %s %d %u %x %f %e %g %n %m, width, precision, "-" and "%%";
// decimals in the user's separator. Raises EConvertError on a wrong format.
class FormatArg;
std::string Format(std::string_view format, std::initializer_list<FormatArg> args);

// ---- Text to numbers ----
bool TryStrToInt(std::string_view text, std::int64_t& value);  // leading blanks, sign, "$" or "0x" hex
std::int64_t StrToInt(std::string_view text);                  // "'abc' is not a valid integer value"
std::int64_t StrToIntDef(std::string_view text, std::int64_t fallback);
// Blanks around are allowed, a thousands separator is not.
bool TryStrToFloat(std::string_view text, double& value);
double StrToFloat(std::string_view text);  // "'abc' is not a valid floating point value"
double StrToFloatDef(std::string_view text, double fallback);
// The leading part that is a number; `code` is 0 or the 1-based place of the first
// character that does not belong. Always with "." as the decimal separator.
double Val(std::string_view text, int& code);
// The digits of a whole number with more than 15, which a double only comes near; none of any other text. The
// numbers of users and messages differ in the last ones.
std::string_view LongDigits(std::string_view text);

class FormatArg {
 public:
  FormatArg(int v) : kind_(Kind::Int), int_(v) {}
  FormatArg(long v) : kind_(Kind::Int), int_(v) {}
  FormatArg(long long v) : kind_(Kind::Int), int_(v) {}
  FormatArg(unsigned v) : kind_(Kind::Int), int_(v) {}
  FormatArg(unsigned long v) : kind_(Kind::Int), int_(static_cast<std::int64_t>(v)) {}
  FormatArg(double v) : kind_(Kind::Float), float_(v) {}
  FormatArg(long double v) : kind_(Kind::Float), float_(v) {}
  FormatArg(const char* v) : kind_(Kind::Text), text_(v) {}
  FormatArg(std::string_view v) : kind_(Kind::Text), text_(v) {}
  FormatArg(const std::string& v) : kind_(Kind::Text), text_(v) {}

 private:
  friend std::string Format(std::string_view, std::initializer_list<FormatArg>);
  enum class Kind { Int, Float, Text } kind_;
  std::int64_t int_ = 0;
  long double float_ = 0;
  std::string_view text_;
};

// ---- Random numbers: one 32-bit generator whose state can be read and set, so
// that the same seed gives the same sample and the same map again. ----
class RandomGenerator {
 public:
  explicit RandomGenerator(std::uint32_t seed = 0) : seed_(seed) {}
  std::uint32_t GetSeed() const { return seed_; }
  void Randomize();     // from the clock
  int Next(int range);  // 0 .. range-1; 0 for a range below 1
  double Next();        // 0 <= x < 1

 private:
  std::uint32_t seed_;
};

}  // namespace quillbox
