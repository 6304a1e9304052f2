#include <gtest/gtest.h>

#include <cmath>
#include <cstdlib>
#include <limits>

#include "platform/base/colors.h"
#include "platform/base/dates.h"
#include "platform/base/errors.h"
#include "platform/base/numbers.h"

namespace quillbox {
namespace {

struct WithFormats {
  FormatSettings old = Formats();
  ~WithFormats() { Formats() = old; }
};

TEST(Numbers, ThreeKindsOfRounding) {
  EXPECT_EQ(Round(0.5), 0);
  EXPECT_EQ(Round(1.5), 2);
  EXPECT_EQ(Round(-2.5), -2);
  EXPECT_THROW(Round(1e30), EMathError);
  EXPECT_THROW(Round(std::nan("")), EMathError);
  struct Case {
    int a, b, c, result;
  };
  for (const Case& t : {Case{5, 1, 2, 3},
                        {-5, 1, 2, -3},
                        {5, 1, -2, -3},
                        {7, 3, 0, -1},
                        {100000, 100000, 100000, 100000},
                        {2000000000, 3, 4, 1500000000},
                        {2000000000, 3, 1, -1},
                        {4, 1, 3, 1}})
    EXPECT_EQ(MulDiv(t.a, t.b, t.c), t.result) << t.a << "*" << t.b << "/" << t.c;
}

TEST(Numbers, GeneralText) {
  struct Case {
    long double value;
    const char* text;
  };
  const Case cases[] = {{0, "0"},
                        {-0.0, "0"},
                        {3, "3"},
                        {0.1, "0.1"},
                        {-12.5, "-12.5"},
                        {0.1 + 0.2, "0.3"},
                        {1.0 / 3, "0.333333333333333"},
                        {1e20, "1E20"},
                        {1.5e-7, "1.5E-7"},
                        {0.0001, "0.0001"},
                        {123456789012345, "123456789012345"},
                        {1234567890123456, "1.23456789012346E15"},
                        {999999999999999.9, "1E15"},
                        {100, "100"},
                        {INFINITY, "INF"},
                        {-INFINITY, "-INF"},
                        {0.1L, "0.1"},
                        {5e-324, "4.94065645841247E-324"},
                        {1e4000L, "1E4000"}};
  for (const Case& c : cases) EXPECT_EQ(FloatToStr(c.value), c.text);
}

TEST(Numbers, FixedExponentAndThousands) {
  struct Case {
    double value;
    FloatFormat format;
    int precision, digits;
    const char* text;
  };
  const Case cases[] = {{1234.5, FloatFormat::Fixed, 15, 2, "1234.50"},
                        {0.125, FloatFormat::Fixed, 15, 2, "0.13"},
                        {-0.004, FloatFormat::Fixed, 15, 2, "0.00"},
                        {0.999, FloatFormat::Fixed, 15, 2, "1.00"},
                        {0.06, FloatFormat::Fixed, 15, 1, "0.1"},
                        {0.04, FloatFormat::Fixed, 15, 1, "0.0"},
                        {1234567.891, FloatFormat::Fixed, 4, 2, "1.235E6"},
                        {7, FloatFormat::Fixed, 15, 0, "7"},
                        {1234567.5, FloatFormat::Number, 15, 2, "1,234,567.50"},
                        {-999.5, FloatFormat::Number, 15, 0, "-1,000"},
                        {12345, FloatFormat::Exponent, 3, 4, "1.23E+0004"},
                        {0, FloatFormat::Exponent, 3, 2, "0.00E+00"},
                        {1e-10, FloatFormat::General, 15, 3, "1E-010"}};
  for (const Case& c : cases) EXPECT_EQ(FloatToStrF(c.value, c.format, c.precision, c.digits), c.text);
}

TEST(Numbers, Pictures) {
  struct Case {
    const char* picture;
    double value;
    const char* text;
  };
  const Case cases[] = {{"#,##0.###", 1234567.8916, "1,234,567.892"},
                        {"#,##0.###", 0, "0"},
                        {"#,##0.###", 12, "12"},
                        {"0.00", 1.005e2, "100.50"},
                        {"#.##", 0.5, ".5"},
                        {"000", 7, "007"},
                        {"0.0", -0.04, "0.0"},
                        {"#,##0.00;(#,##0.00)", -1234.5, "(1,234.50)"},
                        {"0;-0;'none'", 0, "none"},
                        {"0;;none", 0.2, "none"},
                        {"#.0 \"x10\" E+0", 1234, "1.2 x10 E+3"},
                        {"00e-0", 1234, "12e2"},
                        {"00e-0", 0.0012, "12e-4"},
                        {"0%", 45.4, "45%"},
                        {"\"a;b\"0", 3, "a;b3"},
                        {"", 1.5, "1.5"},
                        {"$#,##0", 1234, "$1,234"}};
  for (const Case& c : cases) EXPECT_EQ(FormatFloat(c.picture, c.value), c.text) << c.picture << " " << c.value;
}

TEST(Numbers, FormatFillsPlaceholders) {
  EXPECT_EQ(Format("%3.1f%%", {45.25}), "45.3%");
  EXPECT_EQ(Format("%12.3f|%-6d|%6d|%.4d", {3.14159, 42, -42, 7}), "       3.142|42    |   -42|0007");
  EXPECT_EQ(Format("%s of %s: %.2s", {"a", std::string("b"), "xyz"}), "a of b: xy");
  EXPECT_EQ(Format("%1:s %0:s", {"a", "b"}), "b a");
  EXPECT_EQ(Format("%x %n %g %*d", {255, 1234.5, 0.5, 4, 1}), "FF 1,234.50 0.5    1");
  EXPECT_THROW(Format("%d", {"text"}), EConvertError);
  EXPECT_THROW(Format("%s %s", {"one"}), EConvertError);
  EXPECT_THROW(Format("%q", {1}), EConvertError);
  EXPECT_THROW(Format("50%", {1}), EConvertError);
}

TEST(Numbers, TextToNumbers) {
  struct Int {
    const char* text;
    bool valid;
    std::int64_t value;
  };
  const Int ints[] = {{"  42", true, 42},
                      {"-7", true, -7},
                      {"$ff", true, 255},
                      {"0x10", true, 16},
                      {"-$10", true, -16},
                      {"", false, 0},
                      {"4 ", false, 0},
                      {"4.5", false, 0},
                      {"--4", false, 0},
                      {"$", false, 0},
                      {"9223372036854775807", true, std::numeric_limits<std::int64_t>::max()},
                      {"-9223372036854775808", true, std::numeric_limits<std::int64_t>::min()},
                      {"9223372036854775808", false, 0}};
  for (const Int& c : ints) {
    std::int64_t value = 0;
    EXPECT_EQ(TryStrToInt(c.text, value), c.valid) << c.text;
    EXPECT_EQ(value, c.value) << c.text;
  }
  struct Float {
    const char* text;
    bool valid;
    double value;
  };
  const Float floats[] = {{" 1.5 ", true, 1.5}, {"-.5", true, -0.5}, {"+2.", true, 2},      {"1E3", true, 1000},
                          {"1e-400", true, 0},  {"0e999", true, 0},  {"1,000.5", false, 0}, {"1e", false, 0},
                          {"1e999", false, 0},  {"nan", false, 0},   {"0x10", false, 0},    {".", false, 0},
                          {"", false, 0},       {"1 2", false, 0}};
  for (const Float& c : floats) {
    double value = 0;
    EXPECT_EQ(TryStrToFloat(c.text, value), c.valid) << c.text;
    EXPECT_EQ(value, c.value) << c.text;
  }
  try {
    StrToFloat("abc");
    FAIL();
  } catch (const EConvertError& e) {
    EXPECT_EQ(e.Message(), "'abc' is not a valid floating point value");
  }
  int code = 0;
  EXPECT_EQ(Val("12.5abc", code), 12.5);
  EXPECT_EQ(code, 5);
  EXPECT_EQ(Val(" 12", code), 12);
  EXPECT_EQ(code, 0);
  Val("", code);
  EXPECT_EQ(code, 1);
}

TEST(Numbers, UserSeparatorsServeBothWays) {
  const WithFormats restore;
  Formats().decimal_separator = ',';
  Formats().thousand_separator = '.';
  EXPECT_EQ(FloatToStr(-0.5), "-0,5");
  EXPECT_EQ(Format("%.2f %n", {1.5, 1234.5}), "1,50 1.234,50");
  EXPECT_EQ(FormatFloat("#,##0.00", 1234.5), "1.234,50");
  EXPECT_EQ(StrToFloat("1,5"), 1.5);
  EXPECT_THROW(StrToFloat("1.5"), EConvertError);
  int code = 0;
  EXPECT_EQ(Val("1.5", code), 1.5);
}

TEST(Numbers, FormatsComeFromTheEnvironment) {
  const WithFormats restore;
  struct Case {
    const char *all, *numbers, *times, *float_text, *date_text;
  };
  for (const Case& c : {Case{"", "de_DE.UTF-8", "en_GB.UTF-8", "1.234,50", "07/02/2003"},
                        {"de_CH.UTF-8", "en_US", "en_US", "1'234.50", "07.02.2003"},
                        {"C.UTF-8", "de_DE", "de_DE", "1,234.50", "02/07/2003"}}) {
    setenv("LC_ALL", c.all, 1);
    setenv("LC_NUMERIC", c.numbers, 1);
    setenv("LC_TIME", c.times, 1);
    LoadFormatsFromEnvironment();
    EXPECT_EQ(FloatToStrF(1234.5, FloatFormat::Number, 15, 2), c.float_text);
    EXPECT_EQ(DateToStr(EncodeDate(2003, 2, 7)), c.date_text);
  }
  for (const char* name : {"LC_ALL", "LC_NUMERIC", "LC_TIME"}) unsetenv(name);
}

TEST(Numbers, RandomStateCanBeReadAndSet) {
  RandomGenerator a(12345);
  for (int i = 0; i < 100; ++i) {
    const int n = a.Next(10);
    ASSERT_TRUE(n >= 0 && n < 10);
    const double x = a.Next();
    ASSERT_TRUE(x >= 0 && x < 1);
  }
  RandomGenerator b(a.GetSeed());
  for (int i = 0; i < 100; ++i) ASSERT_EQ(a.Next(1000), b.Next(1000));
  EXPECT_EQ(a.Next(0), 0);
}

TEST(Dates, DaysAndCalendar) {
  EXPECT_EQ(EncodeDate(1899, 12, 30), 0);
  EXPECT_EQ(EncodeDate(2000, 1, 1), 36526);
  EXPECT_THROW(EncodeDate(2001, 2, 29), EConvertError);
  int y, m, d, h, n, s, ms;
  for (const double value : {36526.75, -1.25, 0.0, 45000.999999999}) {
    DecodeDate(value, y, m, d);
    DecodeTime(value, h, n, s, ms);
    const double date = EncodeDate(y, m, d), time = EncodeTime(h, n, s, ms);
    EXPECT_NEAR(date < 0 ? date - time : date + time, value, 1e-8);
  }
  EXPECT_EQ(DayOfWeek(EncodeDate(2000, 1, 1)), 7);
  EXPECT_EQ(DayOfWeek(EncodeDate(1890, 6, 1)), 1);
  EXPECT_EQ(IncMonth(EncodeDate(2000, 1, 31) + 0.5, 1), EncodeDate(2000, 2, 29) + 0.5);
  EXPECT_EQ(IncMonth(EncodeDate(2000, 1, 31), -2), EncodeDate(1999, 11, 30));
}

TEST(Dates, TextByTheUsersFormat) {
  const WithFormats restore;
  const TDateTime value = EncodeDate(2003, 2, 7) + EncodeTime(15, 4, 9, 50);
  EXPECT_EQ(DateToStr(value), "02/07/2003");
  EXPECT_EQ(DateTimeToStr(value), "02/07/2003 15:04:09");
  EXPECT_EQ(DateTimeToStr(EncodeDate(2003, 2, 7)), "02/07/2003");
  struct Case {
    const char* picture;
    const char* text;
  };
  const Case cases[] = {{"d.m.yy", "7.2.03"},
                        {"dddd, mmmm d", "Friday, February 7"},
                        {"ddd mmm", "Fri Feb"},
                        {"hh:mm", "15:04"},
                        {"h:nn am/pm", "3:04 pm"},
                        {"hh:nn:ss.zzz", "15:04:09.050"},
                        {"\"day\" d 'at' h", "day 7 at 15"},
                        {"yyyy-MM-DD", "2003-02-07"}};
  for (const Case& c : cases) EXPECT_EQ(FormatDateTime(c.picture, value), c.text) << c.picture;

  Formats().short_date_format = "DD/MM/yyyy";
  Formats().date_separator = '.';
  EXPECT_EQ(DateToStr(value), "07.02.2003");
  for (const char* text : {"07.02.2003", "7.2.2003", " 7 . 2 . 2003"})
    EXPECT_EQ(StrToDate(text), EncodeDate(2003, 2, 7));
  EXPECT_EQ(StrToDateTime("7.2.2003 3:04 pm"), EncodeDate(2003, 2, 7) + EncodeTime(15, 4, 0, 0));
  for (const char* text : {"", "7", "31.2.2003", "7/2/2003", "7.2.2003x", "7.2.2003 25:00"}) {
    TDateTime found = 0;
    EXPECT_FALSE(TryStrToDateTime(text, found) && found >= 1) << text;
  }
}

TEST(Colors, NamesAndNumbers) {
  for (const std::string& name : ColorNames()) EXPECT_EQ(ColorToString(StringToColor(name)), name);
  EXPECT_EQ(StringToColor("CLRED"), 0xFFu);
  EXPECT_EQ(ColorToString(0x123456), "$00123456");
  EXPECT_EQ(StringToColor("$00123456"), 0x123456u);
  EXPECT_THROW(StringToColor("clNothing"), EConvertError);
  SetSystemColor(5, 0x010203);
  EXPECT_EQ(ColorToRGB(clWindow), 0x010203u);
  SetSystemColor(5, clWhite);
}

}  // namespace
}  // namespace quillbox
